#include "Src/partners/agency/Agency.h"

#include "Library/dialogs/DVDialog.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/suppliers/SespaSupplierInfo.h"
#include "Src/partners/agency/AgencyReport.h"
#include "Src/partners/agency/IALArticlesNomForm.h"
#include "Src/partners/agency/IALReportForm.h"
#include "Src/partners/agency/PartnerSearch.h"
#include "Src/partners/agency/ProductList.h"
#include "Src/partners/agency/ZeroDays.h"
#include "Src/partners/Partners.h"
#include "Src/shared-ui/messages/CustomMessages.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

namespace {

class TSespaSaleCorrectionInfo : public TDVDialog {
public:
    PARAMETER(int, SespaSaleCorTypeID, "Тип :", 0,
              FillKeyedListsFromQuery(
                  "SELECT ID, NAME FROM N_SESPA_INV_COR_TYPE WHERE DOCUMENT_TYPE IN (0, 4) ORDER BY ID", "ID",
                  "NAME"));

    TSespaSaleCorrectionInfo() : TDVDialog("Данни СЕСПА") {}
};

// Called from time to time: asks to report what the agency hasn't been told of the last days.
void OfferSespaReport()
{
    if (!EnsureSespaNomenclature())
        return;
    TSespaPeriod Period;
    int Transactions = 0, ZeroDays = 0;
    {
        const TProgressMessage Progress("Проверка на данни (СЕСПА)...", 3);
        Period = GetSespaDuePeriod();
        Transactions = CountSespaTransactions(Period);
        ZeroDays = int(CollectSespaZeroDates(Period).NotRegistered.size());
    }
    QStringList Open;
    if (Transactions > 0)
        Open << Format("%d бр. транзакции", {Transactions});
    if (ZeroDays > 0)
        Open << Format("%d бр. нулеви дни", {ZeroDays});
    if (!Open.isEmpty() &&
        CustomConfirm(Format("За период %s - %s са открити данни за %s, които не са регистрирани в СЕСПА.\r\n"
                             "Желаете ли да направите преглед / изпращане на отчет към СЕСПА?",
                             {Period.First.toString("dd.MM.yyyy"), Period.Last.toString("dd.MM.yyyy"),
                              Open.join(" и ")}),
                      3))
        ShowIALReportForm(Period);
}

} // namespace

void ConnectAgency()
{
    CheckUnsentSespaData = OfferSespaReport;
    SearchSespaRecipient = SearchSespaRecipients;
    SearchSespaWholesaler = SearchSespaWholesalers;
}

bool EditSespaSaleCorrectionInfo(int& TypeID)
{
    TSespaSaleCorrectionInfo Info;
    Info.SespaSaleCorTypeID = TypeID;
    if (!Info.Execute())
        return false;
    TypeID = Info.SespaSaleCorTypeID;
    return true;
}

void ShowAgencyReport()
{
    ShowIALReportForm(GetSespaDuePeriod());
}

void ShowInitialAgencyReport()
{
    ShowIALReportForm(GetSespaInitialReportPeriod());
}

void ShowAgencySettings()
{
    ShowSespaSettings();
}

TForm* NewAgencyNomenclatureForm()
{
    return new TIALArticlesNomForm;
}

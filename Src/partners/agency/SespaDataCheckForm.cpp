#include "Src/partners/agency/SespaDataCheckForm.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/partners/agency/AgencyReport.h"
#include "Src/partners/agency/DataChecks.h"
#include "Src/partners/agency/PartnerEditing.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

#include <QSet>

namespace {

enum ENomType { ntSettings, ntSupplier, ntCustomer };

} // namespace

TIALSespaDataCheckForm::TIALSespaDataCheckForm(const TSespaPeriod& Period, QWidget* Owner)
    : TGridForm("Проверка на данните за отчет към ИАЛ", Owner),
      FPeriod(Period),
      FRows({{"NOM_KEY", TFieldType::Integer},
             {"NOM_TYPE", TFieldType::Integer},
             {"NOM_DESCRIPTION", TFieldType::String, 100},
             {"ISSUE_DESCRIPTION", TFieldType::String, 200},
             {"CONTRAGENT_NAME", TFieldType::String, 200}})
{
    FRows.Open();
    dgrData->SetDataSet(&FRows);
    ServeGrid(dgrData);
    cbAutoRefresh->setChecked(true);
    FormStore.Keep({cbAutoRefresh});
    acEdit->OnUpdate = [this] { acEdit->setEnabled(MayEdit()); };
    Lay({{"Открити са позиции от номенклатура клиенти / доставчици, при които липсват\nнеобходимите данни за "
          "генериране на отчет към ИАЛ!"},
         {Toolbar({acEdit, acRefresh, nullptr, acFilter, acColumns, nullptr, acExport, acPrint})},
         {dgrData},
         {cbAutoRefresh},
         {acClose}});
    FitToColumns();
    dgrData->setFocus();
}

int TIALSespaDataCheckForm::Execute()
{
    LoadData();
    if (!FRows.IsEmpty())
        ShowModal();
    return int(FRows.Rows().size());
}

void TIALSespaDataCheckForm::LoadData()
{
    const TProgressMessage Progress("Проверка на данни за клиенти / доставчици ...");
    QSet<std::pair<int, int>> Listed;
    const auto Add = [&](const TStatement& Found) {
        const std::pair Key(Found.Value(0).toInt(), Found.Value(1).toInt());
        if (Listed.contains(Key))
            return;
        Listed << Key;
        FRows.AppendRow({Key.second, Key.first, Found.Value(2), Found.Value(3), Found.Value(4)});
    };
    FRows.Refill([&] {
        ForEachRow(
            DM->MainTransaction,
            R"(SELECT NOM_TYPE, IIF(NOM_TYPE = 1, SUPPLIER_ID, CUSTOMER_ID), NOM_DESCRIPTION, ISSUE_DESCRIPTION,
                      CONTRAGENT_NAME
               FROM SP_SPR_SESPA_DATA_CHECK1(:FROM_DATE, :TO_DATE, :DEL_TYPE_ID, :TRADE_OBJECT_TYPE))",
            SespaParams(FPeriod), Add);
    });
}

bool TIALSespaDataCheckForm::MayEdit()
{
    if (FRows.IsEmpty())
        return false;
    const int Type = FRows["NOM_TYPE"].AsInteger();
    return Type == ntSettings || (Type == ntSupplier ? MayEditSespaSuppliers() : MayEditSespaCustomers());
}

void TIALSespaDataCheckForm::acEditExecute()
{
    const int Type = FRows["NOM_TYPE"].AsInteger(), Key = FRows["NOM_KEY"].AsInteger();
    if (Type == ntSupplier)
        EditSespaSupplier(Key);
    else if (Type == ntCustomer)
        EditSespaCustomer(Key);
    else
        ShowSespaSettings();
    if (cbAutoRefresh->isChecked())
        LoadData();
}

int CountSespaDataIssues(const TSespaPeriod& Period)
{
    return GetQueryValue(R"(SELECT COUNT(*)
                            FROM SP_SPR_SESPA_DATA_CHECK1(:FROM_DATE, :TO_DATE, :DEL_TYPE_ID, :TRADE_OBJECT_TYPE))",
                         SespaParams(Period))
        .toInt();
}

int RunSespaDataCheck(const TSespaPeriod& Period)
{
    return TIALSespaDataCheckForm(Period).Execute();
}

#include "Src/nzok-dialogs/editor/SaleNZOKEditDlgForm.h"

#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/people/EarlierSales.h"
#include "Src/customers/documents/OpenDocument.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/nzok-dialogs/editor/PrescriptionLine.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-prescriptions/blanks/Blanks.h"
#include "Src/reports/PersonContext.h"
#include "Src/reports/Reports.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/choosing/CheckedList.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QFileInfo>
#include <QPushButton>

static void TellWhatIsMissing(QStringList Problems)
{
    Problems.removeAll(QString());
    if (!Problems.isEmpty())
        ShowWarning("Не всичко може да се отпусне както е предписано:\r\n\r\n" + Problems.join("\r\n"));
}

void TSaleNZOKEditDlgForm::SetUpActions()
{
    const auto HasPatient = [this] { return FSale.Customer.ID() > DefaultCustomerID; };
    EnableWhen({acPatientReport}, HasPatient);
    EnableWhen({acDoctorReport}, [this] { return FSale.Doctor.ID() > 0; });
    EnableWhen({acReceiver}, [this] { return !IsReadOnly(); });
    EnableWhen({acChangeBooklet}, [this] {
        return !IsReadOnly() && FSale.PatientBookletID() >= 0 && !FSale.PatientBookletNo().isEmpty();
    });
    EnableWhen({acPrintChosenLines}, [this] {
        return !N18Mode && !FSale.IsNew() && !FSale.IsModified() && !FSale.IsTicketPrinted() &&
               AppOptions->IsCashRegisterConnected();
    });
    EnableWhen({acInsuranceStatus},
               [May = UserHasRight(GetCurrentUserID(), raCheckInsurance)] { return May; });
    acPrintChosenLines->setVisible(!N18Mode);
    acChangeBooklet->setToolTip("Тази книжка става текущата книжка на пациента");
    acBuyPriceTotals->setToolTip("Суми по покупни цени на пациента и на НЗОК");
    acBuyPriceTotals->setVisible(AppOptions->AdvancedOptions()->ShowPrescriptionBuyPriceTotal());
    if (acBuyPriceTotals->isVisible())
        FSale.CalcBuyPriceTotals();

    mnuMore.addActions({acEarlierPrescriptions, acPatientReport, acDoctorReport, acInsuranceStatus,
                        acFundDrugList, acPrintChosenLines});
    Offer(EOfferPlace::Buttons, acReceiver);
    Offer(EOfferPlace::Buttons, acMore);
    if (GeneralOptions->NhifServicesActive())
        OfferFundChecks();
}

void TSaleNZOKEditDlgForm::BeginNextPart(int SaleID)
{
    TPrescription Given;
    Given.Load(SaleID);
    if (Given.PrescriptionTypeID() != fbChronic || Given.PartID() >= 3)
        throw EError("Следваща част има само след част A или част B на хронична рецепта.");
    if (Given.HasCorrection)
        throw EError("Тази част на рецептата е сторнирана. Въведете я отново с F5.");
    FSale.SetPrescriptionTypeID(fbChronic);
    FSale.SetPartID(std::max(1, Given.PartID()) + 1);
    FSale.ApplyDefaultPrescriptionPeriod();
    FSale.SetDispDatePrevPart(Given.SaleDate().date());
    for (const char* Property : {"PrescriptionDate", "SIndex", "AmbSheetNo", "AmbSheetPrescrNo",
                                 "IsSpecialPrescription", "ProtocolTypeID", "ProtocolNo", "ProtocolDate"})
        FSale.setProperty(Property, Given.property(Property));
    FSale.Doctor.Load(Given.Doctor.ID());
    FSale.Customer.Load(Given.Customer.ID());
    FSale.PatientProtocol.Assign(Given.PatientProtocol);
    PatientChanged(false);
    FSale.IsHeaderPreset = true;
    FPreviousPartID = SaleID;
}

void TSaleNZOKEditDlgForm::CopyLines(int SaleID)
{
    TPrescription Earlier;
    Earlier.Load(SaleID);
    QList<TImportedLine> Lines;
    for (const TPrescriptionItem* Item : Earlier.Items())
        Lines.append({Item->Article.ID(), Item->PrescribedQuantity(), -1, Item->MKB(), Item->ItemPeriod()});
    ImportLines(Lines);
    LineAt(0).FocusField("PrescribedQuantity");
}

void TSaleNZOKEditDlgForm::ImportLines(const QList<TImportedLine>& Lines)
{
    QStringList Problems;
    for (const TImportedLine& Line : Lines)
        Problems << (Line.WhyMissing.isEmpty() ? ImportLine(Line) : Line.WhyMissing);
    Refresh();
    TellWhatIsMissing(Problems);
}

// Enters a line into the first free one. Answers what went wrong, or nothing.
QString TSaleNZOKEditDlgForm::ImportLine(const TImportedLine& Line)
{
    const int Free = int(FSale.Items().size());
    try {
        if (Free == TPrescription::LineCount)
            throw EError("В една рецепта се изписват най-много три лекарства.");
        return LineAt(Free).Import(Line);
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        TArticle Article;
        Article.Load(Line.ArticleID);
        return Article.CYR_NAME() + ": " + Error.Message();
    }
}

void TSaleNZOKEditDlgForm::acEarlierPrescriptionsExecute()
{
    if (FSale.Customer.ID() <= DefaultCustomerID)
        throw EError("Не е избран пациент!");
    const int SaleID = ExecutePatientPrescriptionsInfo(FSale.Customer.ID(), EEarlierSales::OfFund);
    if (SaleID >= 0 && SaleID != FSale.ID() && IsEditable())
        CopyLines(SaleID);
}

void TSaleNZOKEditDlgForm::acChangeBookletExecute()
{
    if (!Confirm(Format("Желаете ли книжка № %s да стане текущата рецептурна книжка на пациента?",
                        {FSale.PatientBookletNo()})))
        return;
    FSale.ChangePatientBookletID();
}

void TSaleNZOKEditDlgForm::acReceiverExecute()
{
    if (FSale.Receiver.Execute(this))
        FSale.SetModified(true);
}

void TSaleNZOKEditDlgForm::acMoreExecute()
{
    mnuMore.popup(ButtonOf(*acMore)->mapToGlobal(QPoint(0, -mnuMore.sizeHint().height())));
}

void TSaleNZOKEditDlgForm::acPatientReportExecute()
{
    TPersonReportContext Patient(FSale.Customer.ID());
    PreviewReport("Отпуснати лекарства на пациент - НЗОК", &Patient);
}

void TSaleNZOKEditDlgForm::acDoctorReportExecute()
{
    TPersonReportContext Doctor(FSale.Doctor.ID());
    PreviewReport("Отпуснати лекарства от лекар - НЗОК", &Doctor);
}

void TSaleNZOKEditDlgForm::acInsuranceStatusExecute()
{
    ShowInsuranceStatusReport(FSale.Customer.PatientEGN());
}

void TSaleNZOKEditDlgForm::acFundDrugListExecute()
{
    const QString File = TAppOptions::ProgramFolder() + "/Spisak.xls";
    if (FundListHooks.DownloadFundDrugList)
        FundListHooks.DownloadFundDrugList(); // if this fails, the list of an earlier day is used
    if (!QFileInfo::exists(File))
        throw EError(Format("Лекарственият списък на НЗОК още не е изтеглен.\r\nФайлът %s липсва.", {File}));
    OpenDocument(File);
}

void TSaleNZOKEditDlgForm::acPrintChosenLinesExecute()
{
    std::vector<TCheckedItem> Offered;
    for (const TPrescriptionItem* Item : FSale.Items())
        Offered.push_back({Item->Article.CYR_NAME(), Item->Index(), true});
    if (!SelectChecked("Позиции за фискалния бон", Offered, this))
        return;
    TPrescription::TChosenLines Chosen;
    for (const TCheckedItem& Item : Offered)
        Chosen[Item.Key.toInt()] = Item.Checked;
    FSale.PrintChosenLines(Chosen);
    Refresh();
}

void TSaleNZOKEditDlgForm::PrintBlank()
{
    ::PrintBlank(FSale);
}

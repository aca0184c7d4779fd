#include "Src/nzok-dialogs/editor/SaleNZOKEditDlgForm.h"

#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/documents/FundReports.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/nzok-dialogs/editor/PrescriptionLine.h"
#include "Src/nzok-prescriptions/periods/FundCounters.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/nzok-prescriptions/rules/FundRules.h"
#include "Src/settings/AppGeneralOptions.h"

bool TSaleNZOKEditDlgForm::Check()
{
    if (!CheckPeriod() || !CheckFundPrices())
        return false;
    OfferPapers();
    return CheckFundRules() && (!GeneralOptions->NhifServicesActive() || ConfirmPrescriber(Prescriber())) &&
           CheckStores();
}

int TSaleNZOKEditDlgForm::PrescriptionsLeft() const
{
    return GeneralOptions->GetNZOKRecipesLeft(FSale.SaleDate()) -
           CountNZOKPrescriptionsInHalfMonth(FSale.SaleDate().date());
}

bool TSaleNZOKEditDlgForm::CheckPeriod()
{
    const QDate Day = FSale.SaleDate().date();
    QDate First, Last;
    GetHalfMonthPeriod(Day, First, Last);
    const QString Period = First.toString("dd.MM.yyyy") + " - " + Last.toString("dd.MM.yyyy");

    QStringList Warnings;
    if (!HalfMonthHasNoPendingUpdate(Day))
        Warnings << Format("За периода %s има актуализация на НЗОК, която не е приложена.\r\n"
                           "Цените и сумите на фонда може да са стари.",
                           {Period});
    if (!FSale.IsNew() && IsReportedToFund(FSale.ID()) && IsAnsweredByFund(First, Last))
        Warnings << Format("НЗОК вече е изпратила месечното известие за периода %s.\r\n"
                           "Каквото е отказала, се връща с кредитно известие; отчетът не се прави отново.",
                           {Period});
    else if (IsNZOKHalfMonthReportDoneFor(Last.addDays(1), First, Last))
        Warnings << Format("Отчетът към НЗОК за периода %s вече е направен.\r\n"
                           "След тази рецепта той трябва да се направи отново.",
                           {Period});
    if (const int Returned = CountReturnedPrescriptionsInHalfMonth(Day);
        FSale.IsNew() && PrescriptionsLeft() <= 0)
        Warnings << Format("Максималният брой рецепти за периода %s е изчерпан.", {Period}) +
                        (Returned > 0 ? Format(" Сторнирани от тях: %d.", {Returned}) : QString());
    return Warnings.isEmpty() ||
           Confirm(Warnings.join("\r\n\r\n") + "\r\n\r\nЖелаете ли да продължите?", mtWarning);
}

// Checks the lines against the fund's present prices: another workstation may have applied a list of the fund
// since they were entered.
bool TSaleNZOKEditDlgForm::CheckFundPrices()
{
    if (!FSale.IsNew())
        return true;
    const auto OfFund = [](const TArticle& A) {
        return std::tuple(A.REINBURSEMENT(), A.MAX_PRICE(), A.MAX_PATIENT_PRICE());
    };
    QStringList Changed;
    for (TPrescriptionItem* Item : FSale.Items()) {
        const auto Before = OfFund(Item->Article);
        Item->Article.LoadForNHIFDate(Item->Article.ID(), FSale.SaleDate().date());
        if (OfFund(Item->Article) == Before)
            continue;
        Changed << Item->Article.CYR_NAME();
        FSale.Recalculate({.ItemIndex = Item->Index()});
    }
    if (Changed.isEmpty())
        return true;
    Refresh();
    ShowWarning(Format("Междувременно са приложени нови цени на НЗОК за %s.\r\n"
                       "Пациентът плаща %.2f лв. Кажете му новата сума и потвърдете отново.",
                       {Changed.join(", "), FSale.PatientTotal()}));
    return false;
}

bool TSaleNZOKEditDlgForm::CheckFundRules()
{
    QString Field;
    int Index = -1;
    if (Validate(FSale, Field, Index, !IsEditable()))
        return true;
    Refresh();
    if (Index < 0 && Field == "NZOK_CODE") // goes to a free line, where F8 has nothing to delete
        for (int Free = 0; Free < TPrescription::LineCount && Index < 0; ++Free)
            if (!FSale.GetItem(Free).HasArticle())
                Index = Free;
    if (Index >= 0)
        LineAt(Index).FocusField(Field);
    else
        FocusField(Field);
    return false;
}

bool TSaleNZOKEditDlgForm::CheckStores()
{
    const QStringList Foreign = IsEditable() ? FSale.GetNonNZOKDeliveryItemsList() : QStringList();
    if (Foreign.isEmpty())
        return true;
    if (!Confirm("Следните лекарства са взети от склада за свободна продажба:\r\n\r\n" +
                 Foreign.join("\r\n") + "\r\n\r\nЖелаете ли количествата да бъдат прехвърлени в склад НЗОК?"))
        return false;
    for (TPrescriptionItem* Item : FSale.Items())
        Item->ConvertGeneralStoreDeliveries();
    return true;
}

TPrescriber TSaleNZOKEditDlgForm::Prescriber() const
{
    return {FSale.Doctor.UIN(), FSale.Doctor.PracticeNo(), FSale.Doctor.SpecialtyVis(),
            FSale.PrescriptionDate()};
}

void TSaleNZOKEditDlgForm::OfferFundChecks()
{
    TAction* OfDoctor = NewPrescriberCheck(this, [this]() -> std::optional<TPrescriber> {
        if (!CommitPending())
            return {};
        if (FSale.Doctor.ID() <= 0)
            throw EError("Не е избран лекар!");
        return Prescriber();
    });
    TAction* OfPatient = NewDiagnosesCheck(this, [this]() -> std::optional<TPatientToCheck> {
        const TCustomer& Patient = FSale.Customer;
        if (!CommitPending())
            return {};
        if (Patient.ID() <= DefaultCustomerID)
            throw EError("Не е избран пациент!");
        const bool IsAbroad = Patient.HasEUData();
        return TPatientToCheck{IsAbroad ? Patient.PersonalIDNo() : Patient.PatientEGN(),
                               FSale.PrescriptionDate(), Patient.Name(), IsAbroad};
    });
    OfDoctor->setShortcut(QKeySequence("Ctrl+F7"));
    OfPatient->setShortcut(QKeySequence("Ctrl+F8"));
    Offer(EOfferPlace::Buttons, OfDoctor);
    Offer(EOfferPlace::Buttons, OfPatient);
}

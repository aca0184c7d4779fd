#include "Src/counter/closing/SaleClosing.h"

#include "Library/Controls/TypedField.h"
#include "Platform/forms/Form.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/WaitingScans.h"
#include "Src/counter/document/Lots.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/counter/saving/SalePaper.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/customers/Customers.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/documents/PaymentTypes.h"
#include "Src/fiscal/receipts/PrintReceipt.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QLineEdit>
#include <QScopedValueRollback>

TSaleClosing::TSaleClosing(TSaleWindow& Host, TSaleAddOns& AddOns, TClosingSteps Steps)
    : FHost(Host), FAddOns(AddOns), FSteps(std::move(Steps))
{}

bool TSaleClosing::MayHaveReceipt() const
{
    return FHost.Document().IsTicketPrinted() || FReceipt == EReceipt::Unknown;
}

bool TSaleClosing::IsChanged() const
{
    const TSaleDocument& Sale = FHost.Document();
    return Sale.IsNew() || Sale.IsModified() || Sale.Customer.IsModified();
}

bool TSaleClosing::Close(int& Result)
{
    if (FIsClosing) // a key has come while a device was at work
        return false;
    const QScopedValueRollback Closing(FIsClosing, true);
    return Run(Result);
}

bool TSaleClosing::Run(int& Result)
{
    const TSaleDocument& Sale = FHost.Document();
    const bool IsEmpty = Sale.Lines().isEmpty();
    const bool OwesReceipt = FReceipt && FReceipt != EReceipt::Printed;
    if (Result == mrCancel && !(IsEmpty && Sale.IsNew())) {
        if (FMustKeep && IsChanged()) {
            if (!IsEmpty)
                ShowInfo(
                    "ВНИМАНИЕ! Направените промени по данните за продажбата ще бъдат запазени автоматично "
                    "поради регистрирани заявки за отпускане в системата на БОВЛ.");
        } else if (IsChanged() || OwesReceipt) {
            const int Answer = AskAboutChanges();
            if (Answer != mrYes)
                return Answer == mrNo && Discard();
        } else if (!FIsUnderWay && !FSteps.WantsPaper()) {
            return true;
        }
    }
    if (Result == mrOk && IsEmpty && Sale.IsNew() && Sale.Doctor.ID() > 0 &&
        !ConfirmWithCare(
            "В рецептата няма лекарства и ще бъде анулирана.\r\nСигурни ли сте, че желаете това?"))
        return false;
    bool IsComplete = false;
    Guarded([&] { IsComplete = Confirm(); }); // what fails is told here, since packs are scanned meanwhile
    if (!IsComplete) {
        TWaitingScans::TellScansSinceF3(
            [this](const QString& Code) { return FAddOns.AllAgree(&TSaleAddOn::IsUnasked, Code); });
        return false;
    }
    Result = IsEmpty ? mrCancel : mrOk;
    return true;
}

// Asks what shall become of changes. Enter alone neither keeps nor drops them.
int TSaleClosing::AskAboutChanges() const
{
    const bool IsDue = OwesReceiptByLaw() && !FHost.Document().Lines().isEmpty();
    const QString Then = !IsDue ? ""
                         : FReceipt == EReceipt::Unknown
                             ? "\r\n\r\nС \"Да\" програмата първо проверява дали бонът вече е отпечатан."
                             : "\r\n\r\nС \"Да\" продажбата се приключва и се отпечатва фискален бон.";
    return ConfirmYesNoCancelWithCare(FSteps.ChangesQuestion + Then);
}

bool TSaleClosing::Confirm()
{
    TSaleDocument& Sale = FHost.Document();
    if (Sale.Lines().isEmpty())
        return CloseEmpty();
    if (!FSteps.MayInvoice() || !CheckN18DeviceConnection() || !StoreAndPrint() || !FSteps.Invoice())
        return false;
    FIsUnderWay = false; // a service that doesn't answer must not hold the counter: from here on Esc leaves
    if (!FAddOns.AllAgree(&TSaleAddOn::AfterReceipt))
        return false;
    Guarded([&] {
        if (Sale.IsCreatedNew)
            CheckPromotionGift(Sale.Traits().SaleType);
    });
    Guarded(FSteps.Finish);
    return true;
}

bool TSaleClosing::StoreAndPrint()
{
    if (FReceipt == EReceipt::Unknown)
        NoteReceipt(SettleReceipt(FHost.Document().ID()));
    if (FReceipt == EReceipt::Unknown)
        return false;
    return (IsChanged() ? CheckAndSave() : IsAsShown()) && PrintDueReceipt();
}

// Takes over what another till has changed. False when it
// did: nothing is printed that the cashier hasn't seen.
bool TSaleClosing::IsAsShown()
{
    if (!FHost.Document().FollowOthers())
        return true;
    FHost.Refresh();
    ShowWarning("Продажбата е променена от друго работно място. Прегледайте я и потвърдете отново.");
    return false;
}

bool TSaleClosing::CloseEmpty()
{
    const TSaleDocument& Sale = FHost.Document();
    if (N18Mode && Sale.IsCreatedNew)
        Annul();
    else if (!Sale.IsNew())
        DeleteSaleDocument(Sale.ID());
    FAddOns.Tell(&TSaleAddOn::Discarded);
    return true;
}

bool TSaleClosing::CheckAndSave()
{
    TSaleDocument& Sale = FHost.Document();
    const auto AddOnsPass = [this](bool IsTheirTurn) {
        return !IsTheirTurn || FAddOns.AllAgree(&TSaleAddOn::Check);
    };
    if (!AddOnsPass(FSteps.AddOnsCheckFirst) || !FSteps.Check() || !ConfirmGoodsForNothing() ||
        !CheckCustomer() || !ConfirmExpired() || !AddOnsPass(!FSteps.AddOnsCheckFirst) ||
        !FAddOns.AllAgree(&TSaleAddOn::BeforeSave))
        return false;
    SaveSaleDocument(Sale, [&] {
        FAddOns.Tell(&TSaleAddOn::Store);
        OwesReceiptByLaw() ? NoteOwedReceipt(Sale.ID()) : ForgetOwedReceipt(Sale.ID());
    });
    FIsUnderWay = true;
    const bool GoesOn = FSteps.Saved();
    FHost.Refresh();
    if (!GoesOn) {
        FReceipt = EReceipt::NotPrinted;
        return false;
    }
    if (FAddOns.AllAgree(&TSaleAddOn::AfterSave))
        return true;
    FMustKeep = true;
    Sale.SetModified(true);
    return false;
}

// Asks about goods that have come in without a price, which nobody may have noticed since. A line costs a
// cent at least, and several packs may cost one each.
bool TSaleClosing::ConfirmGoodsForNothing()
{
    const TSaleDocument& Sale = FHost.Document();
    const auto IsForNothing = [](const TLotPart* Part) {
        const auto Row = Part->Row();
        return Part->ID < 0 && std::min(Row.Total, Row.UnitSalePrice) <= Currency(0.01) &&
               LoadLot(Part->DeliveryItemID).SalePrice.IsZero();
    };
    QStringList Names;
    for (const TSaleLine* Line : Sale.Lines())
        if (std::ranges::any_of(Line->Parts(), IsForNothing))
            Names += Line->Article.CYR_NAME();
    return Names.isEmpty() || Sale.Traits().SaleType != stFreeSale ||
           ConfirmWithCare("Тези стоки са заприходени без продажна цена:\n" + Names.join('\n') +
                           "\n\nСигурни ли сте, че ги продавате така?");
}

bool TSaleClosing::CheckCustomer()
{
    TCustomer& Customer = FHost.Document().Customer;
    if (Customer.ID() >= 0 && !Customer.IsModified())
        return true;
    const QString Faulty = Customer.Validate();
    if (!Faulty.isEmpty())
        FHost.FocusField(Faulty);
    return Faulty.isEmpty();
}

// A stored sale may owe one, too, after it was paid in a way that needs none and that was put right.
bool TSaleClosing::OwesReceiptByLaw() const
{
    const TSaleDocument& Sale = FHost.Document();
    const bool MayHaveOne =
        Sale.IsCreatedNew || (!Sale.N18Document.N18UNP().isEmpty() && !Sale.HasCorrection);
    return N18Mode && MayHaveOne && !Sale.IsTicketPrinted() &&
           IsFiscalReceiptPaymentType(Sale.PaymentType(), FSteps.FundShare());
}

// Asks about expired goods. Those that a stored sale has already were asked about then.
bool TSaleClosing::ConfirmExpired()
{
    const TSaleDocument& Sale = FHost.Document();
    const QDate Day = Sale.IsNew() && Sale.UseSaveTimeAsSaleDate ? N18Date() : Sale.SaleDate().date();
    QStringList Expired;
    for (const TSaleLine* Line : Sale.Lines())
        for (const TLotPart* Part : Line->Parts())
            if (Part->ID < 0 && Part->ExpiryDate.isValid() && Part->ExpiryDate < Day)
                Expired << Format("%s - %s г.",
                                  {Line->Article.CYR_NAME(), Part->ExpiryDate.toString("dd.MM.yyyy")});
    const QString Names = Expired.join("\r\n");
    if (Expired.isEmpty() || Names == FConfirmedExpired)
        return true;
    if (!ConfirmWithCare("Срокът на годност на тези стоки е изтекъл:\r\n\r\n" + Names +
                         "\r\n\r\nЖелаете ли да ги продадете въпреки това?"))
        return false;
    FConfirmedExpired = Names;
    return true;
}

bool TSaleClosing::PrintDueReceipt()
{
    TSaleDocument& Sale = FHost.Document();
    const bool IsDue = N18Mode ? OwesReceiptByLaw()
                               : !Sale.IsTicketPrinted() &&
                                     IsFiscalReceiptPaymentType(Sale.PaymentType(), FSteps.FundShare()) &&
                                     FSteps.WantsReceipt();
    if (!IsDue) {
        FReceipt.reset();
        return true;
    }
    TReceiptSource Receipt = Sale.Receipt();
    Receipt.AsTexts = FSteps.WantsTexts();
    FAddOns.Tell(&TSaleAddOn::AddToReceipt, Receipt);
    FReceipt = EReceipt::Unknown; // stays so if printing raises
    NoteReceipt(PrintReceipt(Receipt, Sale.N18Document));
    if (!N18Mode && (!AppOptions->IsCashRegisterConnected() || Receipt.AsTexts))
        FReceipt.reset(); // no fiscal receipt was to be expected
    return !FReceipt || FReceipt == EReceipt::Printed;
}

void TSaleClosing::NoteReceipt(EReceipt Outcome)
{
    FReceipt = Outcome;
    FHost.Document().NoteReceipt(Outcome == EReceipt::Printed);
}

bool TSaleClosing::Discard()
{
    TSaleDocument& Sale = FHost.Document();
    const bool OwesReceipt = FReceipt && FReceipt != EReceipt::Printed;
    if (OwesReceipt) {
        NoteReceipt(SettleReceipt(Sale.ID()));
        if (FReceipt == EReceipt::Printed)
            ShowWarning("Фискалният бон е отпечатан и продажбата не може да бъде отказана.\r\n"
                        "Приключете я и при нужда я сторнирайте от списъка.");
        if (FReceipt != EReceipt::NotPrinted)
            return false;
    }
    if (N18Mode && (Sale.IsNew() || OwesReceipt)) {
        Annul();
    } else if (!Sale.IsNew()) {
        if (OwesReceipt)
            ShowWarning("Продажбата остава записана без фискален бон.\r\n"
                        "Можете да го отпечатате от списъка с F3.");
        return true;
    }
    FAddOns.Tell(&TSaleAddOn::Discarded);
    return true;
}

void TSaleClosing::Annul()
{
    CancelSaleDocument(FHost.Document());
    ShowN18Message("Продажбата е анулирана!");
}

bool ConfirmDeletion(const TSaleLine& Line)
{
    return Confirm(QString("Сигурни ли сте, че желаете да %1 тази позиция?\r\n\r\n%2")
                       .arg(N18Mode ? "анулирате" : "изтриете", Line.Article.CYR_NAME()));
}

bool IssueInvoice(TSaleDocument& Sale, const std::function<void()>& Print)
{
    if (!Sale.InvoiceNo().isNull() &&
        !Confirm(Format("Вече сте отпечатвали фактура с номер %10.10u.\r\n"
                        "Сигурни ли сте, че желаете отново да отпечатате тази фактура",
                        {Sale.InvoiceNo()})))
        return true;
    if (!MayBeInvoiced(Sale))
        return false;
    if (Sale.InvoiceNo().isNull() && !BeginInvoiceNumbering())
        return false;
    Print();
    return true;
}

bool AsksForCardReceipt(const TSaleDocument& Sale)
{
    return Sale.PaymentType() != ptCash && IsFiscalReceiptPaymentType(Sale.PaymentType()) &&
           Sale.GetTotalPrice() > 0 &&
           Confirm(
               "При картови разплащания съществува официална транзакция, за която трябва да бъде отпечатан "
               "фискален бон.\r\n\r\nЖелаете ли да отпечатате фискален бон?");
}

bool TInvoiceOffer::Make(const TSaleDocument& Sale)
{
    const bool IsByBank = Sale.PaymentType() == ptBank || Sale.PaymentType() == ptDeferred;
    if (FWanted.isChecked() || !IsByBank || Sale.GetTotalPrice() <= 0 || !Sale.InvoiceNo().isNull())
        return false;
    FIsOurs = Confirm("При плащания по банков път е задължително отпечатването на фактура.\r\n"
                      "За повече информация: НАРЕДБА № 4 от 16.02.1999 г. за регистриране и отчитане "
                      "на продажби в търговските обекти.\r\n\r\nЖелаете ли да отпечатате фактура?");
    FWanted.setChecked(FIsOurs);
    return FIsOurs;
}

void TInvoiceOffer::WithdrawWithoutData(const TSaleDocument& Sale)
{
    if (std::exchange(FIsOurs, false) && !Sale.Customer.HasInvoiceData())
        FWanted.setChecked(false);
}

bool UndoTyping(QWidget* Field)
{
    auto* Typed = dynamic_cast<TTypedField*>(Field);
    if (Typed && Typed->GiveUpUnknown())
        return true;
    auto* Edit = qobject_cast<QLineEdit*>(Field);
    if (!Edit || !Edit->isModified())
        return false;
    while (Edit->isUndoAvailable())
        Edit->undo();
    Edit->setModified(false);
    return true;
}

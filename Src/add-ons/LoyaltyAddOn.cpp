#include "Src/add-ons/LoyaltyAddOn.h"

#include "Platform/forms/FormPart.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/chain/loyalty/LoyaltyProgramme.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/Placard.h"
#include "Src/fiscal/receipts/ReceiptSource.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/messages/PopupMessage.h"
#include "Src/shared-ui/messages/WSOrderResponseForm.h"

#include <QLabel>
#include <QPlainTextEdit>
#include <QScopedValueRollback>
#include <QScopeGuard>

namespace {

constexpr QRgb ProgrammeColour = qRgb(0, 164, 138);
const QString RegisterInList =
    "За да донесе точки, приключете продажбата и я регистрирайте от списъка с продажби "
    "(с десния бутон).";
const QString UseInSale = "За да използвате точките по картата, изберете клиента отново.\r\n\r\n";

// When the service doesn't answer, the sale goes on without points, and the result is false.
bool AskOrLeaveToList(const std::function<void()>& Ask, const QString& Else = {})
{
    return Guarded([&] {
        try {
            Ask();
        } catch (const EAbort&) {
            throw EError(Else + RegisterInList);
        } catch (const EError& Error) {
            throw EError(Error.Message() + "\r\n\r\n" + Else + RegisterInList);
        }
    });
}

class TLoyaltyPage : public TFormPart {
public:
    TLoyaltyPage(TSaleHost& Host, TSale& Sale);

    TLoyaltyCard Card;
    TGeneratedPoints Points; // of the sale, as the last preview has told

    void AskCard();
    void AskSalePoints();
    void ShowAll();
    void ClosePopup() { delete FPopup; }

protected:
    void showEvent(QShowEvent* Event) override;
    void hideEvent(QHideEvent* Event) override;

private:
    CONTROL(QLabel, lblLPCustomerBarcodeData);
    CONTROL(QLabel, lblLPPointsAccumulatedData);
    CONTROL(QLabel, lblLPCurrentSalePointsData);
    CONTROL(QPlainTextEdit, memLoyaltyPointsGeneration);
    ACTION(acLoyaltyPointsGenerationCheck, "&Провери точките за текущата продажба", "");
    ACTION(acPointsToDiscountConversion, "Преобразуване на натрупани точки в ст-ст &отстъпка (лв.)", "");
    ACTION(acPointsToArticlesConversion, "Преобразуване на натрупани точки в &стоки", "");
    ACTION(acLoyaltySchemaDescription, "&Условия по програма \"Лоялност\"", "");
    ACTION(acLoyaltyBonusArticlesDescription, "&Бонус стоки", "");
    ACTION(acLoyaltySaleRemark, "&Коментар", "");

    void acLoyaltyPointsGenerationCheckExecute();
    void acPointsToDiscountConversionExecute();
    void acPointsToArticlesConversionExecute();
    void acLoyaltySchemaDescriptionExecute();
    void acLoyaltyBonusArticlesDescriptionExecute();
    void acLoyaltySaleRemarkExecute();
    void ShowPopup();

    TSaleHost& FHost;
    TSale& FSale;
    QPointer<TPopupFrm> FPopup;
};

TLoyaltyPage::TLoyaltyPage(TSaleHost& Host, TSale& Sale) : FHost(Host), FSale(Sale)
{
    memLoyaltyPointsGeneration->setReadOnly(true);
    memLoyaltyPointsGeneration->setTabChangesFocus(true);
    EnableWhen({acPointsToDiscountConversion},
               [this] { return FHost.IsEditable() && FSale.IsNew() && FSale.LoyaltyDiscountSum() <= 0; });
    acLoyaltySaleRemark->setToolTip("Коментар по продажбата по програма \"Лоялност\"");
    Lay({{"Баркод :", lblLPCustomerBarcodeData},
         {"Натрупани точки :", lblLPPointsAccumulatedData},
         {"Точки от текущата продажба :", lblLPCurrentSalePointsData},
         {acLoyaltyPointsGenerationCheck, acLoyaltySchemaDescription, acLoyaltySaleRemark},
         {acPointsToDiscountConversion},
         {acPointsToArticlesConversion, acLoyaltyBonusArticlesDescription},
         {memLoyaltyPointsGeneration}});
    const int Letter = fontMetrics().height();
    layout()->setContentsMargins(Letter, Letter, Letter, Letter);
}

void TLoyaltyPage::ShowAll()
{
    const bool IsRegistered = FSale.LoyaltyEventID() >= 0;
    const auto Whole = [](double Value) { return QString::number(qint64(Value)); };
    lblLPCustomerBarcodeData->setText(FSale.Customer.Barcode());
    lblLPPointsAccumulatedData->setText(IsRegistered && !Card.IsActive ? "-" : Whole(Card.Points));
    lblLPCurrentSalePointsData->setText(
        Whole(IsRegistered ? FSale.LoyaltyPointsGenerated() : Points.SalePoints));
    QString Text = Points.Description;
    if (Points.UnusedSum >= 0.01)
        Text += "\n\nНеусвоена сума: " + QString::number(Points.UnusedSum, 'f', 2) + " лв.";
    memLoyaltyPointsGeneration->setPlainText(Text);
    acPointsToDiscountConversion->setVisible(Card.Scheme.UsePointsDiscountConversion);
    acPointsToArticlesConversion->setVisible(Card.Scheme.UsePointsArticlesConversion);
    acLoyaltyBonusArticlesDescription->setVisible(Card.Scheme.UsePointsArticlesConversion);
    setEnabled(!IsRegistered);
    FHost.ShowPage(this, Card.IsActive || IsRegistered);
    ShowPopup();
}

void TLoyaltyPage::ShowPopup()
{
    delete FPopup;
    if (!Card.IsActive || isVisible() || !FHost.Window().isVisible()) // the page shows the same
        return;
    QString Text = "Клиентска карта No. : " + Card.Barcode +
                   "\r\nНатрупани точки преди продажбата: " + QString::number(qint64(Card.Points));
    if (FSale.LoyaltyDiscountSum() > 0)
        Text += "\r\nСт-ст ТО: " + MoneyText(FSale.LoyaltyDiscountSum());
    const QScopedValueRollback Colour(PopupColor, QColor(ProgrammeColour));
    const QRect Window = FHost.Window().geometry();
    FPopup = ShowPopupMessage(Text, mtInformation, {Window.left(), Window.bottom() - 200, 400, 0}, this);
    auto* const Words = FPopup->findChild<TMessageText*>();
    SetTextColour(*Words, Qt::white);
    QFont Font = Words->font();
    Font.setBold(true);
    Words->setFont(Font);
}

void TLoyaltyPage::AskCard()
{
    Card = {};
    Points = {};
    if (HasLoyaltyCard(FSale.Customer) && FSale.LoyaltyEventID() < 0)
        if (AskOrLeaveToList([this] { Card = AskLoyaltyCard(FSale.Customer); }, UseInSale) && !Card.IsActive)
            ShowWarning("Клиентската карта не е активна по програма \"Лоялност\"!");
    ShowAll();
}

void TLoyaltyPage::AskSalePoints()
{
    Points = AskPoints(FSale, Card);
    Card.Points = Points.Points;
    FSale.SetLoyaltyPointsGenerated(Points.SalePoints);
    ShowAll();
}

void TLoyaltyPage::showEvent(QShowEvent* Event)
{
    TFormPart::showEvent(Event);
    delete FPopup;
    if (Event->spontaneous() || !Card.IsActive || !FSale.IsNew() || FSale.Lines().isEmpty())
        return;
    CallSoon(this, [this] {
        if (isVisible())
            acLoyaltyPointsGenerationCheck->Execute();
    });
}

void TLoyaltyPage::hideEvent(QHideEvent* Event)
{
    TFormPart::hideEvent(Event);
    ShowPopup();
}

void TLoyaltyPage::acLoyaltyPointsGenerationCheckExecute()
{
    if (FSale.Lines().isEmpty())
        throw EError("Не са въведени данни за позиции по продажбата!");
    AskSalePoints();
}

void TLoyaltyPage::acPointsToDiscountConversionExecute()
{
    if (FHost.WorkingLine())
        throw EError("Първо добавете към продажбата позицията, която въвеждате.");
    SpendOnDiscount(FSale, Card);
    FHost.Refresh();
    ShowAll();
}

void TLoyaltyPage::acPointsToArticlesConversionExecute()
{
    delete FPopup;
    const auto Renew = qScopeGuard([this] { ShowAll(); });
    SpendOnGoods(FSale.Customer, Card);
}

void TLoyaltyPage::acLoyaltySchemaDescriptionExecute()
{
    TWSOrderResponseForm::ShowResponse(GetLoyaltySchemaDescription(Card.Barcode),
                                       "Условия по програма \"Лоялност\"");
}

void TLoyaltyPage::acLoyaltyBonusArticlesDescriptionExecute()
{
    TWSOrderResponseForm::ShowResponse(GetLoyaltyBonusArticlesDescription(Card.Barcode), "Бонус-стоки");
}

void TLoyaltyPage::acLoyaltySaleRemarkExecute()
{
    QString Remark = FSale.LoyaltySaleRemark();
    if (InputQueryDlg("Програма \"Лоялност\"", "Коментар", Remark))
        FSale.SetLoyaltySaleRemark(Remark);
}

class TLoyaltyAddOn : public TSaleAddOn {
public:
    explicit TLoyaltyAddOn(TSaleHost& Host)
        : FHost(Host), FSale(static_cast<TSale&>(Host.Document())), FPage(new TLoyaltyPage(Host, FSale))
    {
        Host.AddPage("Програма \"Лоялност\"", FPage);
        Host.ShowPage(FPage, false);
    }

    void Shown() override
    {
        FIsShown = true;
        CheckDiscount();
        FPage->AskCard();
    }

    void CustomerSet() override
    {
        const QString Barcode = HasLoyaltyCard(FSale.Customer) ? FSale.Customer.Barcode() : QString();
        if (FIsShown && Barcode != FPage->Card.Barcode)
            FPage->AskCard();
    }

    void CustomerChosen() override
    {
        if (FHost.Kind() == ESaleKind::Retail && FPage->Card.IsActive)
            FHost.FocusField("Items"); // he needs no further data
    }

    // A service that doesn't answer here isn't asked again for this sale.
    bool BeforeSave() override
    {
        if (!CheckDiscount())
            return false;
        if (HasDoubtfulDiscount(FSale) && SettleDoubtfulDiscount(FSale, FPage->Card)) {
            FHost.Refresh();
            return false; // the cashier tells the customer the new sum first
        }
        FIsSilent = IsDue() && !AskOrLeaveToList([this] { FPage->AskSalePoints(); });
        return true;
    }

    void Store() override
    {
        if (FIsUnstored)
            RefuseLostDiscount(FSale);
    }

    // The receipt shows the card's points with those of this sale.
    // After an earlier registration the card has them already.
    void AddToReceipt(TReceiptSource& Receipt) override
    {
        if (!AppOptions->AdvancedOptions()->ShowLoyaltyPointsTextInTicket())
            return;
        double Points = 0;
        if (FSale.LoyaltyEventID() >= 0)
            Points = PointsOnCard();
        else if (FPage->Card.IsActive && !FIsSilent)
            Points = PointsWithSale();
        if (Points > 0)
            Receipt.LoyaltyPoints = Points;
    }

    bool AfterReceipt() override
    {
        if (!IsDue() || FIsSilent)
            return true;
        const bool IsRegistered = AskOrLeaveToList([this] { RegisterForPoints(FSale, FPage->Card); });
        FPage->ShowAll();
        return FShowsPoints = IsRegistered;
    }

    void Discarded() override { GiveUpDiscount(FSale); }
    void Completed() override
    {
        FPage->ClosePopup(); // a finishing window may follow
        if (FShowsPoints)
            ShowSalePoints(FSale.LoyaltyPointsGenerated(), PointsWithSale());
    }

private:
    bool IsDue() const { return FPage->Card.IsActive && FSale.LoyaltyEventID() < 0; }

    // The card's points were asked for before the sale added its own.
    double PointsWithSale() const { return FPage->Card.Points + FSale.LoyaltyPointsGenerated(); }

    double PointsOnCard() const
    {
        try {
            return HasLoyaltyCard(FSale.Customer) ? CheckLoyaltyCustomerCard(FSale.Customer.Barcode()).Points
                                                  : 0;
        } catch (const EError&) { // the receipt does without the points
            return 0;
        }
    }

    bool CheckDiscount()
    {
        FIsUnstored = FSale.IsNew();
        if (!FIsUnstored || KeepsDiscount(FSale))
            return true;
        FHost.Refresh();
        return false;
    }

    TSaleHost& FHost;
    TSale& FSale;
    TLoyaltyPage* const FPage;
    bool FIsShown = false;
    bool FIsUnstored = true;
    bool FShowsPoints = false; // the sale was registered here
    bool FIsSilent = false;    // the service didn't answer when it was asked for this sale's points
};

} // namespace

std::unique_ptr<TSaleAddOn> MakeLoyaltyAddOn(TSaleHost& Host)
{
    const bool IsRetail = Host.Kind() == ESaleKind::Retail;
    if (!IsRetail && Host.Kind() != ESaleKind::Wholesale)
        return nullptr;
    // A sale that was interrupted in the wholesale goes on in the retail window.
    const bool HasDiscount = static_cast<TSale&>(Host.Document()).LoyaltyDiscountSum() > 0;
    const bool IsServed = GeneralOptions->LoyaltyProgramIsActive() && (!IsRetail || IsVirelanMode());
    return IsServed || HasDiscount ? std::make_unique<TLoyaltyAddOn>(Host) : nullptr;
}

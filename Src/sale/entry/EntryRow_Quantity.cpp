#include "Platform/forms/EnterKey.h"
#include "Src/sale/entry/EntryRow.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Library/values/Variants.h"
#include "Platform/forms/FocusMoves.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/SaleRestoDialog.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/sale/entry/ArticleNotes.h"
#include "Src/sale/entry/SaleDiscounts.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/stock/Stock.h"

#include <QHeaderView>
#include <QKeyEvent>
#include <QScopedValueRollback>

namespace {

// The lots of the working line. A lot part bounds any number in silence. Here a barcode that was scanned into
// a cell is refused, and the user learns when his discount was not given in full.
class TLotPartsView : public TObjectView {
public:
    TLotPartsView(TSaleItem& Line, TArticleNotes& Notes, std::function<void()> Changed, QObject* Owner)
        : TObjectView(Owner), FLine(Line), FNotes(Notes), FChanged(std::move(Changed))
    {}

protected:
    void DoSetValue(int Row, int Field, const QVariant& Typed) override
    {
        const double Number = VarToFloatDef(Typed, 0);
        const bool IsDiscount = Field == FieldIndex("DISCOUNT");
        if (IsDiscount && Number > 100)
            throw EError("Отстъпката е най-много 100 %. Въведете я отново.");
        if (std::abs(Number) >= ImplausibleAmount.ToDouble())
            throw EError("Това не е сума. Въведете я отново.");
        TObjectView::DoSetValue(Row, Field, Typed);
        FLine.SetModified(true);
        const double Given = VarToFloatDef(Value(Row, Field), 0);
        FNotes.Note(TArticleNotes::DiscountLimit,
                    IsDiscount && Given < Number - 0.01
                        ? Format("Отстъпката по позицията е ограничена до %.2f", {Given}) + " %."
                        : QString());
        FChanged();
    }

    void DoCancel(int Row, bool IsNew, const QVariantList& OldValues) override
    {
        TObjectView::DoCancel(Row, IsNew, OldValues);
        CallSoon(this, FChanged); // the line may just be leaving the row
    }

private:
    TSaleItem& FLine;
    TArticleNotes& FNotes;
    const std::function<void()> FChanged;
};

// Takes from the lot what the line's other lots don't give. Their quantities stay as they are.
void DistributeIntoLot(TSaleItem& Line, int LotID)
{
    const int Asked = Line.Quantity();
    std::vector<std::unique_ptr<TDeliverySale>> Others;
    for (int At = Line.DeliverySales.Count() - 1; At >= 0; --At)
        if (Line.DeliverySales[At].DeliveryItemID != LotID)
            Others.push_back(Line.DeliverySales.Take(At));
    int OfOthers = 0;
    for (const auto& Part : Others)
        OfOthers += Part->GivenQuantity();
    Line.SetQuantity(Asked - OfOthers);
    Line.DistributeAutomatically(LotID);
    Line.NotDistributed = Line.Quantity() + OfOthers < Asked;
    Line.SetQuantity(Line.Quantity() + OfOthers);
    for (auto& Part : Others)
        Line.DeliverySales.Add(std::move(Part), 0);
}

} // namespace

void TEntryRow::SetUpQuantity()
{
    edQuantity->OnTyped = [this](const QString& Text) { QuantityTyped(Text); };
    connect(cbxMeasure, &QComboBox::activated, this,
            [this] { Guarded([this] { SetMeasure(cbxMeasure->KeyValue()); }); });
    // Quantity and measure are one entry, which counts when the user leaves both.
    OnFocusMoved(*this, [this](QWidget* From, QWidget* To) {
        const auto IsQuantity = [this](QWidget* Field) { return Field == edQuantity || Field == cbxMeasure; };
        if (IsQuantity(From) && !IsQuantity(To) && FQuantityTyped)
            Guarded([this] { ApplyQuantity(); });
    });
    connect(&tmrBlink, &QTimer::timeout, this, [this] {
        if (!edQuantity->hasFocus() || FBlinks == 0)
            return tmrBlink.stop();
        QPalette Colours = edQuantity->palette();
        Colours.setColor(QPalette::Base, --FBlinks % 2 ? QColor(252, 146, 148) : edQuantity->FocusColor);
        edQuantity->setPalette(Colours);
    });

    TGrid& Lots = *dgrSaleDeliveryItems;
    ovSaleDeliveryItems = new TLotPartsView(FLine, FNotes, [this] { OnChanged(); }, this);
    Lots.SetDataSet(ovSaleDeliveryItems);
    ovSaleDeliveryItems->Open(FLine.DeliverySales);
    Lots.Change("UNIT_PRICE", Editable(UserHasRight(GetCurrentUserID(), raChangeUnitPrice)));
    for (const char* Field : {"SUPPLIER", "INVOICE_NO", "INVOICE_DATE"})
        Lots.Change(Field, Optional(false),
                    Hidden(!AppOptions->AdvancedOptions()->ShowSaleDeliveryItemSupplierInvoiceNoAndDate()));
    // One selected cell shows whether digits are a discount or a sum.
    Lots.setSelectionBehavior(QAbstractItemView::SelectItems);
    Lots.setFixedHeight(7 * fontMetrics().height());
}

void TEntryRow::TakeFirstQuantity(int LotID, int Quantity)
{
    if (LotID < 0 && Mode() != dstStandard)
        return; // in the other modes the user says how many
    if (Quantity > 0)
        FLine.SetQuantity(Quantity);
    const int Asked = FLine.Quantity();
    Distribute(LotID);
    if (FLine.Quantity() < Asked)
        TellShortage(LotID);
    if (LotID >= 0)
        Commit();
}

void TEntryRow::TakeMore(int LotID, int Quantity)
{
    const int Before = FLine.Quantity();
    const auto& Measures = FLine.Article.Measures();
    const auto Own =
        std::ranges::find(Measures, FLine.Article.SALE_DEFAULT_MEASURE_ID(), &TArticleMeasure::ID);
    const int InPack =
        FRules.RepeatsInSaleMeasure && Own != Measures.end() ? Own->Factor : FLine.Measure().Factor;
    const int Asked = Before + (Quantity > 0 ? Quantity : FLine.AtomicFactor() / InPack);
    if (LotID < 0 && Mode() == dstChooseLots) {
        FQuantityTyped = AppOptions->AdvancedOptions()->AutoAddPackDirectSaleHandSelectMode();
        if (FQuantityTyped)
            FLine.SetQuantity(Asked);
        return;
    }
    FLine.SetQuantity(Asked);
    Distribute(LotID);
    if (FLine.Quantity() <= Before) // the line stays as it was, with its discounts
        Open(*FSale.FindItemByArticleID(FLine.Article.ID()));
    if (FLine.Quantity() < Asked)
        TellShortage(LotID);
    if (LotID >= 0 || (Mode() == dstStandard && !FGoesToQuantity))
        Commit();
    else
        StartBlink();
}

void TEntryRow::QuantityTyped(const QString& Text)
{
    SetTypedQuantity(FLine, Text);
    FQuantityTyped = true;
    edQuantity->Show(FLine.QuantityVisual());
}

void TEntryRow::SetMeasure(int MeasureID)
{
    if (MeasureID == FLine.MeasureID())
        return;
    FLine.ChangeMeasure(MeasureID);
    FQuantityTyped = true;
    Changed();
}

void TEntryRow::NextMeasure()
{
    if (!IsUsable())
        return;
    if (IsInArticle() && !FIsTakenBack) // there the number that follows would name another article
        edQuantity->Enter();
    SetMeasure(cbxMeasure->itemData((cbxMeasure->currentIndex() + 1) % cbxMeasure->count()).toInt());
    const QWidget* Field = window()->focusWidget();
    if (FQuantityTyped && Field != edQuantity && Field != cbxMeasure)
        ApplyQuantity();
}

// False when the lots had less than was typed, and the user was told.
bool TEntryRow::ApplyQuantity()
{
    FQuantityTyped = false;
    auto IsBrokenOff = qScopeGuard([this] { FQuantityTyped = true; });
    OfferTransfer();
    const int Asked = FLine.Quantity();
    Distribute();
    IsBrokenOff.dismiss();
    Changed();
    const bool IsCut = FLine.Quantity() < Asked && !FLine.NotDistributed;
    if (IsCut)
        TellShortage();
    return !IsCut;
}

bool TEntryRow::EndQuantity()
{
    edQuantity->TakeTyped();
    if (!FQuantityTyped)
        return true;
    bool IsWhole = false;
    Insist([&] { IsWhole = ApplyQuantity(); });
    if (IsWhole && FLine.Quantity() > 0)
        return true;
    edQuantity->Enter(); // who corrects it names no article
    return false;
}

void TEntryRow::OfferTransfer()
{
    if (!acTransferNZOKQuantities->isVisible() ||
        !AppOptions->AdvancedOptions()->EnableAutoNZOKToFreeSaleTransfer())
        return;
    const int ArticleID = FLine.Article.ID();
    const int Missing = FLine.Quantity() - GetArticleQuantityLeft(ArticleID, dkFreeSale);
    const int InFundStore = Missing > 0 ? GetArticleQuantityLeft(ArticleID, dkNZOK) : 0;
    if (InFundStore < 1)
        return;
    const char* Question =
        InFundStore >= Missing
            ? "Няма достатъчна наличност по стока \r\n%s в склад \"Своб. продажба\".\r\nНеобходимото количество "
              "може да бъде прехвърлено от склад \"НЗОК\".\r\nЖелаете ли да осъществите прехвърлянето?"
            : "Няма достатъчна наличност по стока \r\n%s в склад \"Своб. продажба\", \r\nкакто и достатъчна "
              "наличност в склад \"НЗОК\". \r\nЧаст от необходимото количество може да бъде прехвърлено от "
              "склад \"НЗОК\".\r\nЖелаете ли да осъществите прехвърлянето?";
    if (!Confirm(Format(Question, {FLine.Article.CYR_NAME()})))
        return;
    int Moved = ArticleID;
    const int Pack = FLine.AtomicFactor(); // no pack is broken over two stores
    ExecuteNZOKToFreeSaleTransfer(Moved, (Missing + Pack - 1) / Pack * Pack);
    FLine.RefreshQuantityLeft();
}

// Takes the quantity from the lots and prices it. Where the user gives that up, the line holds nothing.
void TEntryRow::Distribute(int LotID)
{
    FQuantityTyped = false;
    const int Asked = FLine.Quantity();
    const TTypedDiscounts Typed(FLine);
    FLine.NotDistributed = false;
    if (LotID >= 0)
        DistributeIntoLot(FLine, LotID);
    else if (FImportLog)
        FLine.DistributeAutomatically();
    else
        FLine.DistributeQuantity();
    if (FLine.NotDistributed || FLine.Quantity() == 0) {
        FLine.SetQuantity(0);
        FLine.DeliverySales.Clear();
    }
    ApplyDefaultDiscount(FLine);
    FNotes.Note(TArticleNotes::DiscountLimit,
                Typed.Restore(FLine)
                    ? QString()
                    : "Въведената отстъпка е само за част от партидите. Проверете сумата на позицията (F4).");
    FLine.ExpiryWarningState =
        (FLine.Quantity() != Asked ? lmQuantityCut : 0) | (FindExpiringPart(FLine) ? lmExpiring : 0);
    RefreshLots();
}

std::unique_ptr<TSaleItem> TEntryRow::AsItWillBeSold() const
{
    const bool IsDistributed = FLine.DistributedQuantity() == FLine.Quantity();
    if (!IsUsable() || FLine.Quantity() <= 0 || (FIsTakenBack && !IsDistributed))
        return {};
    auto Line = std::make_unique<TSaleItem>(FSale);
    Line->Assign(FLine);
    if (!IsDistributed) {
        Line->DistributeAutomatically();
        ApplyDefaultDiscount(*Line);
    }
    return Line;
}

void TEntryRow::TellShortage(int LotID)
{
    FShortArticleID = FLine.Article.ID();
    const bool IsLeftShort = FLine.Quantity() > 0 && (FImportLog || FLine.ExpiryWarningState & lmQuantityCut);
    const QString Message = Format(LotID >= 0 ? "Няма налично количество от тази партида\r\n%s"
                                   : IsLeftShort ? "Недостатъчно налично количество от %s!"
                                                 : "Няма налично количество от\r\n%s",
                                   {FLine.Article.CYR_NAME()});
    if (FImportLog) {
        *FImportLog << Message;
        return;
    }
    Refresh();
    QString More;
    if (FLine.Quantity() > 0)
        More = Format("\r\nВ продажбата остават %s %s.", {FLine.QuantityVisual(), FLine.Measure().Name});
    if (const int Elsewhere = GetArticleQuantityLeft(FLine.Article.ID(), dkNZOK); Elsewhere > 0)
        More +=
            Format("\r\nВ склад \"НЗОК\" има %s %s.", {FLine.QuantityText(Elsewhere), FLine.Measure().Name}) +
            (acTransferNZOKQuantities->isVisible() ? " Ctrl+Shift+M ги прехвърля." : "");
    if (const QString HeldBack = HeldBackNote(FLine.Article.ID(), dkFreeSale); !HeldBack.isEmpty())
        More += "\r\n" + HeldBack;
    OfferDenial(Message + More, FLine.Article.ID(), FSale.SaleDate());
}

void TEntryRow::RefreshLots()
{
    if (!dgrSaleDeliveryItems->isHidden()) // only lots that have been shown: most scans never do so
        ovSaleDeliveryItems->Refresh();
}

void TEntryRow::ToggleLots()
{
    const bool Show = dgrSaleDeliveryItems->isHidden();
    if (!Show && IsUsable())
        edQuantity->Enter();
    ovSaleDeliveryItems->Refresh();
    dgrSaleDeliveryItems->setVisible(Show);
    if (Show && IsUsable())
        FocusLots();
}

void TEntryRow::FocusLots()
{
    if (FQuantityTyped)
        ApplyQuantity();
    if (FLine.Quantity() == 0)
        return edQuantity->Enter();
    dgrSaleDeliveryItems->setFocus();
    dgrSaleDeliveryItems->SetCurrentField("DISCOUNT");
}

void TEntryRow::StartBlink()
{
    FBlinks = 6; // on and off, three times
    tmrBlink.start(200);
}

// Goes where Enter leads from the article.
void TEntryRow::MoveOn()
{
    FIsInDoubt = FIsCorrected = false;
    if (!IsUsable())
        return Focus();
    Insist([this] {
        if (Mode() == dstStandard && Commit())
            return;
        Changed();
        edQuantity->Enter();
    });
}

// Takes the text of the article's field, and what was scanned while a message about it stood on the screen.
void TEntryRow::TakeScans()
{
    const QScopedValueRollback Straight(FGoesStraightIn, Mode() == dstStandard);
    Insist([this] {
        edArticle->TakeTyped();
        MoveOn();
    });
    TakeWaitingScans();
}

void TEntryRow::TakeWaitingScans()
{
    while (const std::optional<QString> Code = FWaiting.TakeNext())
        Insist([&] { TakeScan(*Code); });
}

// False in the quantity and the measure. A kind of sale's own fields read codes, so that a scan doesn't pass
// over what they ask.
bool TEntryRow::ReadsCodes() const
{
    const QWidget* Field = window()->focusWidget();
    return Field == edArticle || (FOwnFields && FOwnFields->isAncestorOf(Field));
}

void TEntryRow::TakeScan(const QString& Code)
{
    if (!isVisible() || !isEnabled())
        throw EError(Format("Кодът \"%s\" не е въведен. Сканирайте го отново.", {Code}));
    EndLine(Code);
    Typed(Code);
    MoveOn();
}

// Stores the line to which the scanned code doesn't belong.
void TEntryRow::EndLine(const QString& Code)
{
    if (!Commit())
        throw EError(
            Format("Кодът \"%s\" не е въведен. Довършете позицията и го сканирайте отново.", {Code}));
}

bool TEntryRow::HandleKey(QKeyEvent& Key)
{
    FIsScanned = !FSpeed.See(Key).empty();
    QWidget* const From = window()->focusWidget();
    const bool IsInLots = From == dgrSaleDeliveryItems || dgrSaleDeliveryItems->isAncestorOf(From);

    if (From == edArticle &&
        Key.key() == Qt::Key_Tab) { // Tab leads to the quantity, also where Enter wouldn't stop there
        const QScopedValueRollback Goes(FGoesToQuantity, true);
        edArticle->TakeTyped();
        if (IsUsable())
            edQuantity->Enter();
        return IsUsable();
    }
    if (!IsEnter(Key))
        return false;
    if (Key.modifiers() & Qt::ShiftModifier) {
        FIsCorrected = true;
        if (From != edArticle)
            (From == edQuantity || From == cbxMeasure ? edArticle : edQuantity)->Enter();
        return From != edArticle;
    }
    if (From == edArticle) {
        TakeScans();
        return true;
    }
    edQuantity->TakeTyped();
    if (auto* Entry = dynamic_cast<IPendingEntry*>(From); Entry && !Entry->CommitEntry())
        return true;
    if ((From == edQuantity || From == cbxMeasure) && !EndQuantity())
        return true;
    const qsizetype Next = FEnterPath.indexOf(From) + 1;
    if (!IsInLots && Next < FEnterPath.size())
        FEnterPath[Next]->setFocus(Qt::TabFocusReason); // selects the text, so that typing replaces it
    else if (!IsInLots && Mode() == dstChooseLots && dgrSaleDeliveryItems->isVisible())
        FocusLots();
    else
        Insist([this] { Commit(); });
    return true;
}

#include "Src/counter/blank/LotGrid.h"

#include "Platform/forms/Guard.h"
#include "Src/nomenclatures/articles/Article.h"

#include <QKeyEvent>
#include <QSplitter>

namespace {

const TFieldDefs LotFields{
    {"STICKER", TFieldType::String, 2},         {"SUPPLIER_NAME", TFieldType::String, 100},
    {"ATOMIC_QUANTITY", TFieldType::Integer},   {"OP_QUANTITY", TFieldType::Integer},
    {"GIVEN_QUANTITY", TFieldType::String, 20}, {"PARCEL_NO", TFieldType::String, 50},
    {"EXPIRY_DATE", TFieldType::Date},          {"DOCUMENT_NO", TFieldType::Integer},
    {"SALE_PRICE", TFieldType::Currency},       {"DEL_TYPE_NAME", TFieldType::String, 10},
    {"SHELF_NAME", TFieldType::String, 50},     {"DELIVERY_ITEM_ID", TFieldType::Integer},
};

const TFieldDefs SoldFields{
    {"STICKER", TFieldType::String, 2},       {"OP_QUANTITY", TFieldType::String, 20},
    {"ATOMIC_QUANTITY", TFieldType::Integer}, {"PARCEL_NO", TFieldType::String, 50},
    {"EXPIRY_DATE", TFieldType::Date},
};

QVariant DateOrNull(QDate Date)
{
    return Date.isValid() ? QVariant(Date) : QVariant();
}

} // namespace

TLotGrid::TLotGrid(const TArticle& Article, QList<TLot>& Lots)
    : FArticle(Article),
      FLots(Lots),
      FPack(std::max(1, Article.AtomicMeasureFactor())),
      mtblStickers(new TMemTable(LotFields, this)),
      mtblSold(new TMemTable(SoldFields, this))
{
    mtblStickers->Open();
    mtblSold->Open();
    dgrSticker->SetDataSet(mtblStickers);
    lvSold->SetDataSet(mtblSold);
    lvSold->setFocusPolicy(Qt::NoFocus);
    for (const TGridColumn& Column : TGridColumns(dgrSticker->Columns()))
        dgrSticker->Change(Column.Field, Searched(false));
    dgrSticker->SetCurrentField("GIVEN_QUANTITY");
    mtblStickers->BeforePost = [this] { TakeSticker(); };
    connect(dgrSticker, &TGrid::DoubleClicked, this, [this](const QString& Field) {
        if (Field != "STICKER" || !dgrSticker->IsEditable())
            Guarded([this] { Give(CurrentLot(), FPack); });
    });

    auto* Both = TakeControl("splLots", new QSplitter(Qt::Vertical));
    Both->setChildrenCollapsible(false);
    Both->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Both->addWidget(dgrSticker);
    Both->addWidget(lvSold);
    Both->setStretchFactor(0, 1);
    Both->setSizes({fontMetrics().height() * 14, fontMetrics().height() * 7});
    Lay({{Both}});
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setFocusProxy(dgrSticker);
}

void TLotGrid::AllowStickerChange(const QStringList& Offered)
{
    TPickList Stickers;
    for (const QString& Sticker : Offered)
        Stickers.emplace_back(Sticker, Sticker);
    dgrSticker->Change("STICKER", Editable(), PickList(Stickers));
}

void TLotGrid::ShowLots(int Required)
{
    static const QStringList StoreNames{"", "своб.", "НЗОК", "консиг."};
    FRequired = Required;
    mtblStickers->Clear();
    for (const TLot& Lot : std::as_const(FLots))
        mtblStickers->AppendRow({Lot.Sticker, Lot.Supplier, Lot.Available, Lot.Available / FPack,
                                 QuantityText(Lot.Taken), Lot.ParcelNo, DateOrNull(Lot.ExpiryDate),
                                 Lot.DeliveryNo, Lot.SalePrice, StoreNames.value(Lot.DeliveryType), Lot.Shelf,
                                 Lot.ID});
    mtblStickers->First();
    ShowTaken();
}

void TLotGrid::PutBack(const QList<TLot>& Before)
{
    mtblStickers->Cancel();
    const int Current = mtblStickers->Current()["DELIVERY_ITEM_ID"].toInt();
    FLots = Before;
    ShowLots(FRequired);
    mtblStickers->Locate("DELIVERY_ITEM_ID", Current);
}

QString TLotGrid::QuantityText(int Quantity) const
{
    return QuantityToMeasuresText(Quantity, FArticle.PackMeasureID(), FArticle.Measures());
}

TLot& TLotGrid::CurrentLot()
{
    return *std::ranges::find(FLots, mtblStickers->Current()["DELIVERY_ITEM_ID"].toInt(), &TLot::ID);
}

bool TLotGrid::TakeKey(const QKeyEvent& Key)
{
    if (window()->focusWidget() != dgrSticker || mtblStickers->IsEmpty() ||
        Key.modifiers() & (Qt::ControlModifier | Qt::AltModifier))
        return false;
    TLot& Lot = CurrentLot();
    const int Unit = WholePacksOnly ? 0 : 1;
    switch (Key.key()) {
    case Qt::Key_Plus:
    case Qt::Key_Equal:
        Give(Lot, FPack);
        return true;
    case Qt::Key_Minus:
        Give(Lot, -FPack);
        return true;
    case Qt::Key_Insert:
        Give(Lot, Unit);
        return true;
    case Qt::Key_Delete:
        Give(Lot, -Unit);
        return true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
        if (mtblStickers->IsEditing())
            mtblStickers->Post();
        else if (Lot.Taken == 0 && TotalTaken(FLots) > 0)
            TakeOver(Lot);
        else
            focusNextPrevChild(!(Key.modifiers() & Qt::ShiftModifier));
        return true;
    default:
        return false;
    }
}

void TLotGrid::Give(TLot& Lot, int Delta)
{
    mtblStickers->CheckBrowse();
    Lot.Take(Lot.Taken + std::min(Delta, std::max(0, Missing())));
    const THeldStill Still(*mtblStickers);
    const TDataSet::TBookmark Current = mtblStickers->Bookmark();
    mtblStickers->Locate("DELIVERY_ITEM_ID", Lot.ID);
    mtblStickers->Edit();
    mtblStickers->Field("GIVEN_QUANTITY") = QuantityText(Lot.Taken);
    mtblStickers->Post();
    mtblStickers->GoTo(Current);
    ShowTaken();
}

// Moves the quantity of the first lot to another one, in whole
// packs: the first may lose more than the other can give.
void TLotGrid::TakeOver(TLot& Target)
{
    TLot& Source = *std::ranges::find_if(FLots, [](const TLot& Lot) { return Lot.Taken > 0; });
    const int Moved = (std::min(Target.Available, Source.Taken) + FPack - 1) / FPack * FPack;
    Give(Source, -Moved);
    Give(Target, Moved);
}

void TLotGrid::TakeSticker()
{
    TLot& Lot = CurrentLot();
    TLot Changed = Lot;
    Changed.Sticker = mtblStickers->Field("STICKER").AsString();
    if (Changed.Sticker == Lot.Sticker)
        return;
    if (CheckSticker)
        CheckSticker(Changed);
    Lot = Changed;
    ShowTaken();
}

void TLotGrid::ShowTaken()
{
    QList<TLot> Sold;
    for (const TLot& Lot : std::as_const(FLots)) {
        const auto Same = std::ranges::find_if(Sold, [&](const TLot& Other) {
            return Other.Sticker == Lot.Sticker && Other.ParcelNo == Lot.ParcelNo;
        });
        if (Same != Sold.end())
            Same->Taken += Lot.Taken;
        else if (Lot.Taken > 0)
            Sold += Lot;
    }
    mtblSold->Clear();
    for (const TLot& Lot : std::as_const(Sold))
        mtblSold->AppendRow(
            {Lot.Sticker, QuantityText(Lot.Taken), Lot.Taken, Lot.ParcelNo, DateOrNull(Lot.ExpiryDate)});
}

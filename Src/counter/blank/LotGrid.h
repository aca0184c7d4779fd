#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/forms/FormPart.h"
#include "Platform/grid/Grid.h"
#include "Src/counter/document/Lots.h"

class TArticle;

// The lots of an article, among which the pharmacist moves a quantity with the keys: + and - by packs, Insert
// and Delete by units, Enter to the lot that he stands on. Below them stands what is given of each sticker
// and parcel. The grid changes Taken and Sticker of the lots that it was given, and nothing else.
class TLotGrid : public TFormPart {
    Q_OBJECT

public:
    CONTROL(TGrid, dgrSticker,
            {
                {"STICKER", "Стикер", 7},
                {"SUPPLIER_NAME", "Доставчик", 23},
                {"ATOMIC_QUANTITY", "Кол. табл.", 7},
                {"OP_QUANTITY", "Кол оп.", 6},
                {"GIVEN_QUANTITY", "Отпуснато кол.", 10, Aligned(Qt::AlignCenter)},
                {"PARCEL_NO", "Партида", 11},
                {"EXPIRY_DATE", "Срок на годност", 10},
                {"DOCUMENT_NO", "Номер доставка", 9},
                {"SALE_PRICE", "Прод. цена", 8, "0.00"},
                {"DEL_TYPE_NAME", "Тип", 7, Hidden()},
                {"SHELF_NAME", "Рафт", 6, Hidden()},
            });
    CONTROL(TGrid, lvSold,
            {
                {"STICKER", "Доставчик", 12},
                {"OP_QUANTITY", "Кол. оп.", 9, Aligned(Qt::AlignRight)},
                {"ATOMIC_QUANTITY", "Кол. табл.", 10},
                {"PARCEL_NO", "Партида", 14},
                {"EXPIRY_DATE", "Срок на годност", 16},
            });

    TLotGrid(const TArticle& Article, QList<TLot>& Lots);

    bool WholePacksOnly = false;                              // Insert and Delete do nothing
    std::function<void(const TLot& Changed)> CheckSticker;    // raises to refuse the sticker
    void AllowStickerChange(const QStringList& Offered = {}); // when none are offered, any may be typed

    // Call it whenever the list of lots is another one; more than Required can't be taken.
    void ShowLots(int Required);
    void PutBack(const QList<TLot>& Before);
    int Missing() const { return FRequired - TotalTaken(FLots); }
    QString QuantityText(int Quantity) const; // "2" for whole packs, else "2/5"

    bool TakeKey(const QKeyEvent& Key); // for the window's KeyPreview

private:
    TLot& CurrentLot();
    void Give(TLot& Lot, int Delta);
    void TakeOver(TLot& Target);
    void TakeSticker();
    void ShowTaken();

    const TArticle& FArticle;
    QList<TLot>& FLots;
    const int FPack; // atomic units in a pack
    int FRequired = 0;
    TMemTable* const mtblStickers;
    TMemTable* const mtblSold;
};

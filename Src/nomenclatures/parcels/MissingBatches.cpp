#include "Src/nomenclatures/parcels/MissingBatches.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/parcels/Batches.h"

namespace {

template <typename TList>
TList Joined(TList First, const TList& Others)
{
    First.insert(First.end(), Others.begin(), Others.end());
    return First;
}

TFieldDefs LotFields()
{
    using enum TFieldType;
    return {{"DELIVERY_ITEM_ID", Integer}, {"DOCUMENT_NO", Integer},      {"DEL_TYPE_NAME", String, 20},
            {"DEL_DATE", DateTime},        {"INVOICE_NO", String, 20},    {"INVOICE_DATE", Date},
            {"PARCEL_ID", Integer},        {"PARCEL_NO", String, 20},     {"EXPIRY_DATE", Date},
            {"ARTICLE_ID", Integer},       {"ARTICLE_NAME", String, 100}, {"NZOK_CODE", String, 10}};
}

TGridColumns LotColumns(bool ReadOnly)
{
    const TColumnWord AsToolTip = Coloured(QColor(255, 255, 225));
    const TColumnWord MayEnter = Editable(!ReadOnly), Marked = ReadOnly ? Editable(false) : AsToolTip;
    return {{"DOCUMENT_NO", "Доставка|Номер", 7},
            {"DEL_TYPE_NAME", "Доставка|Тип", 15},
            {"DEL_DATE", "Доставка|Дата", 10, "dd.mm.yyyy"},
            {"INVOICE_NO", "Доставка|Ф-ра No", 12},
            {"INVOICE_DATE", "Доставка|Ф-ра Дата", 10},
            {"PARCEL_NO", "Партида|Номер", 15, MayEnter, Marked},
            {"EXPIRY_DATE", "Партида|Срок на годност", 12, MayEnter, Marked},
            {"ARTICLE_ID", "Стока|Код", 8},
            {"ARTICLE_NAME", "Стока|Наименование", 30},
            {"NZOK_CODE", "Стока|НЗОК Код", 9}};
}

} // namespace

TMissingBatches::TMissingBatches(const QString& Key, bool ReadOnly, TFieldDefs Fields, TGridColumns Columns)
    : TGUIGenerator("Проверка за липсващи данни за партидни номера", Key, Joined(Fields, LotFields()),
                    Joined(Columns, LotColumns(ReadOnly))),
      FReadOnly(ReadOnly)
{}

void TMissingBatches::AddLot(int DeliveryItemID, const QVariantList& Before)
{
    const auto Lot = OpenQuery(R"(SELECT L.*, T.NAME DEL_TYPE_NAME, A.CYR_NAME, Z.NZOK_CODE
                                  FROM LOT L
                                  LEFT JOIN N_DELIVERY_TYPE T ON T.ID = L.DEL_TYPE_ID
                                  LEFT JOIN ARTICLE A ON A.ID = L.ARTICLE_ID
                                  LEFT JOIN ARTICLE_NZOK Z ON Z.ID = L.ARTICLE_ID
                                  WHERE L.ID = :ID)",
                               {{"ID", DeliveryItemID}});
    QVariantList Values = Before + QVariantList{DeliveryItemID};
    for (const char* Column :
         {"DOCUMENT_NO", "DEL_TYPE_NAME", "DEL_DATE", "INVOICE_NO", "INVOICE_DATE", "PARCEL_ID", "PARCEL_NO",
          "EXPIRY_DATE", "ARTICLE_ID", "CYR_NAME", "NZOK_CODE"})
        Values << (*Lot)[Column].Value();
    Rows.AppendRow(Values);
}

void TMissingBatches::Execute()
{
    Rows.First();
    if (FReadOnly)
        ShowWarning("Потребителят няма право за редактиране на складови разписки.\r\n"
                    "Ще можете да използвате данните от проверката само справочно.");
    else
        Rows.BeforePost = [this] { StoreBatch(); };
    Grid().SetCurrentField("PARCEL_NO");
    ShowModal();
}

// Stores the typed batch. Another delivery of the article may
// have it already, with an expiry that nobody has typed here.
void TMissingBatches::StoreBatch()
{
    const int ArticleID = Rows["ARTICLE_ID"].AsInteger();
    const QString No = Rows["PARCEL_NO"].AsString().trimmed();
    QDate Expiry = Rows["EXPIRY_DATE"].AsDate();
    const bool IsAgreed =
        SettleExpiry(No, KnownExpiry(ArticleID, No, Expiry, Rows["DELIVERY_ITEM_ID"].AsInteger()), Expiry);
    int ParcelID = -1;
    ChangeDatabase({lkStock, lkArticles}, [&] {
        ParcelID = FindOrCreateParcel(ArticleID, No, Expiry, IsAgreed, Rows["DELIVERY_ITEM_ID"].AsInteger());
        KeepCounted({ArticleID}, [&] {
            ExecSQL("UPDATE DELIVERY_ITEM SET PARCEL_ID = :PARCEL WHERE ID = :ID",
                    {{"PARCEL", ParcelID}, {"ID", Rows["DELIVERY_ITEM_ID"].Value()}});
        });
        KeepBlocked(Rows["PARCEL_ID"].AsInteger(), ParcelID);
        ExecStoredProc("SP_DELETE_PARCEL", {{"PARCEL_ID", Rows["PARCEL_ID"].Value()}});
    });
    Rows["PARCEL_ID"] = ParcelID;
    Rows["EXPIRY_DATE"] = Expiry.isValid() ? QVariant(Expiry) : QVariant();
    Grid().SetCurrentField("PARCEL_NO"); // the next one is typed below it
}

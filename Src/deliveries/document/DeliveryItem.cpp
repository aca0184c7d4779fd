#include "Src/deliveries/document/DeliveryItem.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/Rivals.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/users/Session.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/parcels/Batches.h"

const char SelectDeliveryItems[] = R"(
    SELECT DI.*, P.PARCEL_NO, P.EXPIRY_DATE, A.VAT ARTICLE_VAT, A.CYR_NAME ARTICLE_NAME, AN.NZOK_CODE,
           AN.IS_FULLY_PAID, MN.NAME MEASURE_NAME,
           (SELECT MAX(FACTOR) FROM MEASURE WHERE ARTICLE_ID = A.ID AND IS_ATOMIC = 'T') AFACTOR,
           IIF(C.ID IS NULL, 'F', 'T') IS_CHECKED
    FROM DELIVERY_ITEM DI
    LEFT JOIN PARCEL P ON P.ID = DI.PARCEL_ID
    LEFT JOIN ARTICLE A ON A.ID = DI.ARTICLEID
    LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
    LEFT JOIN MEASURE M ON M.ID = DI.MEASURE_ID
    LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
    LEFT JOIN DELIVERY_ITEM_CHECK C ON C.ID = DI.ID
)";

namespace {

QVariant TextOrNull(const QString& Text)
{
    return Text.isEmpty() ? QVariant() : Text;
}

TParams LotColumns(const TDeliveryItem& Item, int Quantity)
{
    return {{"ID", Item.ID},
            {"DELIVERY_ID", Item.DELIVERY_ID},
            {"PARCEL_ID", Item.PARCEL_ID},
            {"SHELF_ID", Item.SHELF_ID},
            {"MEASURE_ID", Item.MEASURE_ID},
            {"QUANTITY", Quantity},
            {"SUPPLIER_UNIT_PRICE", Item.SUPPLIER_UNIT_PRICE},
            {"SUPPLIER_DISCOUNT", Item.SUPPLIER_DISCOUNT},
            {"REBATE", Item.REBATE},
            {"VAT", Item.VAT},
            {"BUY_PRICE", Item.BUY_PRICE},
            {"OVERRATE", Item.OVERRATE},
            {"SALE_PRICE", Item.SALE_PRICE},
            {"CERTIFICATE_NO", TextOrNull(Item.CERTIFICATE_NO)},
            {"CERTIFICATE_DATE", Item.CERTIFICATE_NO.isEmpty() ? QDate() : Item.CERTIFICATE_DATE},
            {"STICKER", TextOrNull(Item.STICKER)},
            {"IS_NOT_FOR_SALE", Item.IS_NOT_FOR_SALE}};
}

// Goods that only move keep their batch row, also when the same number has several expiries.
int FindOrCreateParcelOf(TDeliveryItem& Item)
{
    if (!Item.IsExpiryAgreed && QueryHasRows(R"(SELECT 1 FROM PARCEL
                                                WHERE ID = :ID AND ARTICLE_ID = :ARTICLE AND PARCEL_NO IS NOT DISTINCT FROM :NO
                                                  AND EXPIRY_DATE = :EXPIRY)",
                                             {{"ID", Item.PARCEL_ID},
                                              {"ARTICLE", Item.ARTICLE_ID},
                                              {"NO", TextOrNull(Item.PARCEL_NO)},
                                              {"EXPIRY", Item.EXPIRY_DATE}}))
        return Item.PARCEL_ID;
    return FindOrCreateParcel(Item.ARTICLE_ID, Item.PARCEL_NO, Item.EXPIRY_DATE, Item.IsExpiryAgreed,
                              Item.ID);
}

void RenewArticleFigures(int ArticleID)
{
    ExecSQL("EXECUTE PROCEDURE SP_UPDATE_ARTICLE_DENORM_VALUES (:ID, NULL, NULL)", {{"ID", ArticleID}});
}

void DeleteUnusedParcel(int ID)
{
    ExecStoredProc("SP_DELETE_PARCEL", {{"PARCEL_ID", ID}});
}

// What has come of a lot, in words that follow "съществуват". Null when nothing has.
QVariant WhatCameOfLot(int ID)
{
    return GetQueryValue("SELECT FN_LOT_WENT_ON(:ID) FROM RDB$DATABASE", {{"ID", ID}});
}

// Takes over what only others have changed since the line was
// loaded. Refuses values that both have changed differently.
void FollowStored(TDeliveryItem& Item, const TDeliveryItem& Stored)
{
    if (!Item.Loaded)
        return;
    const TDeliveryItem& Loaded = *Item.Loaded;
    const auto Follow = [&](auto Field, const char* Of) {
        Settle(Item.*Field, Loaded.*Field, Stored.*Field, Of + (" на " + Item.ARTICLE_NAME));
    };
    using T = TDeliveryItem;
    Settle(Item.QUANTITY, Loaded.QUANTITY, Stored.QUANTITY,
           Format("количеството на %s (вече е %g оп.)",
                  {Item.ARTICLE_NAME, double(Stored.QUANTITY) / Stored.Factor()}));
    Follow(&T::ARTICLE_ID, "стоката в реда");
    Follow(&T::PARCEL_NO, "партидата");
    Follow(&T::EXPIRY_DATE, "срока на годност");
    Follow(&T::CERTIFICATE_NO, "сертификата");
    Follow(&T::CERTIFICATE_DATE, "датата на сертификата");
    Follow(&T::SHELF_ID, "рафта");
    Follow(&T::STICKER, "стикера");
    Follow(&T::IS_NOT_FOR_SALE, "разрешението за продажба");
    Follow(&T::MEASURE_ID, "мярката");
    Follow(&T::SUPPLIER_UNIT_PRICE, "цената на доставчика");
    Follow(&T::SUPPLIER_DISCOUNT, "отстъпката на доставчика");
    Follow(&T::REBATE, "рабата");
    Follow(&T::VAT, "ДДС");
    Follow(&T::BUY_PRICE, "доставната цена");
    Follow(&T::SALE_PRICE, "продажната цена");
    if (Item.OVERRATE == Loaded.OVERRATE) // the overrate follows from the prices
        Item.OVERRATE = Stored.OVERRATE;
}

} // namespace

void TDeliveryItem::SetArticle(const TArticle& Article)
{
    ARTICLE_ID = Article.ID();
    ARTICLE_NAME = Article.CYR_NAME();
    ARTICLE_VAT = Article.VAT();
    NZOK_CODE = Article.NZOK_CODE();
    IS_FULLY_PAID = Article.IS_FULLY_PAID();
    AFACTOR = Article.AtomicMeasureFactor();
}

void TDeliveryItem::ChangeQuantity(int Quantity)
{
    QUANTITY_LEFT += Quantity - QUANTITY;
    QUANTITY = Quantity;
}

bool TDeliveryItem::ConvertToFactor(int NewFactor)
{
    const std::initializer_list<int*> Quantities{&QUANTITY, &QUANTITY_LEFT};
    if (std::ranges::any_of(Quantities,
                            [&](const int* Each) { return qint64(*Each) * NewFactor % Factor(); }))
        return false;
    for (int* Each : Quantities)
        *Each = int(qint64(*Each) * NewFactor / Factor());
    AFACTOR = NewFactor;
    if (Loaded) {
        const auto Converted = std::make_shared<TDeliveryItem>(*Loaded);
        Converted->ConvertToFactor(NewFactor);
        Loaded = Converted;
    }
    return true;
}

bool TDeliveryItem::Load(int LotID)
{
    const auto Row = OpenQuery(QString(SelectDeliveryItems) + "WHERE DI.ID = :ID", {{"ID", LotID}});
    if (!Row->IsEmpty())
        LoadFromDataSet(*Row);
    return !Row->IsEmpty();
}

void TDeliveryItem::LoadFromDataSet(TDataSet& Row)
{
    ID = Row["ID"].AsInteger();
    DELIVERY_ID = Row["DELIVERY_ID"].AsInteger();
    ARTICLE_ID = Row["ARTICLEID"].AsInteger();
    PARCEL_ID = Row["PARCEL_ID"].AsInteger();
    PARCEL_NO = Row["PARCEL_NO"].AsString();
    EXPIRY_DATE = Row["EXPIRY_DATE"].AsDate();
    CERTIFICATE_NO = Row["CERTIFICATE_NO"].AsString();
    CERTIFICATE_DATE = Row["CERTIFICATE_DATE"].AsDate();
    SHELF_ID = Row["SHELF_ID"].AsInteger();
    STICKER = Row["STICKER"].AsString();
    IS_NOT_FOR_SALE = Row["IS_NOT_FOR_SALE"].AsBoolean();
    MEASURE_ID = Row["MEASURE_ID"].AsInteger();
    QUANTITY = Row["QUANTITY"].AsInteger();
    QUANTITY_LEFT = Row["QUANTITY_LEFT"].AsInteger();
    AFACTOR = Row["AFACTOR"].AsInteger();
    SUPPLIER_UNIT_PRICE = Row["SUPPLIER_UNIT_PRICE"].AsCurrency();
    SUPPLIER_DISCOUNT = Row["SUPPLIER_DISCOUNT"].AsFloat();
    REBATE = Row["REBATE"].AsFloat();
    VAT = Row["VAT"].AsFloat();
    BUY_PRICE = Row["BUY_PRICE"].AsCurrency();
    OVERRATE = Row["OVERRATE"].AsFloat();
    SALE_PRICE = Row["SALE_PRICE"].AsCurrency();
    ARTICLE_NAME = Row["ARTICLE_NAME"].AsString();
    NZOK_CODE = Row["NZOK_CODE"].AsString();
    MEASURE_NAME = Row["MEASURE_NAME"].AsString();
    ARTICLE_VAT = Row["ARTICLE_VAT"].AsFloat();
    IS_FULLY_PAID = Row["IS_FULLY_PAID"].AsBoolean();
    IsChecked = Row["IS_CHECKED"].AsBoolean();
    IsModified = false;
    RememberAsLoaded();
}

void TDeliveryItem::RememberAsLoaded()
{
    Loaded.reset(); // what was loaded doesn't need what was loaded before it
    Loaded = std::make_shared<TDeliveryItem>(*this);
}

void TDeliveryItem::Insert()
{
    Check(QUANTITY == QUANTITY_LEFT, QString("Разлика м/у QUANTITY и QUANTITY_LEFT %1").arg(ARTICLE_ID));
    ID = NextID("DELIVERY_ITEM_ID");
    PARCEL_ID = FindOrCreateParcelOf(*this);
    ExecSQL(R"(INSERT INTO DELIVERY_ITEM (
                   ID, DELIVERY_ID, PARCEL_ID, SHELF_ID, MEASURE_ID, QUANTITY, QUANTITY_LEFT, SUPPLIER_UNIT_PRICE,
                   SUPPLIER_DISCOUNT, REBATE, VAT, BUY_PRICE, OVERRATE, SALE_PRICE, CERTIFICATE_NO,
                   CERTIFICATE_DATE, STICKER, IS_NOT_FOR_SALE)
               VALUES (
                   :ID, :DELIVERY_ID, :PARCEL_ID, :SHELF_ID, :MEASURE_ID, :QUANTITY, :QUANTITY, :SUPPLIER_UNIT_PRICE,
                   :SUPPLIER_DISCOUNT, :REBATE, :VAT, :BUY_PRICE, :OVERRATE, :SALE_PRICE, :CERTIFICATE_NO,
                   :CERTIFICATE_DATE, :STICKER, :IS_NOT_FOR_SALE))",
            LotColumns(*this, QUANTITY));
    RenewArticleFigures(ARTICLE_ID);
    IsModified = false;
    RememberAsLoaded();
}

void TDeliveryItem::Update()
{
    TDeliveryItem Stored;
    if (!Stored.Load(ID))
        throw EError(ARTICLE_NAME +
                     "\r\nПозицията е изтрита от друго работно място. Отворете доставката отново.");
    FollowStored(*this, Stored);
    const int Delta = QUANTITY - Stored.QUANTITY;
    if (const QVariant What = ARTICLE_ID == Stored.ARTICLE_ID ? QVariant() : WhatCameOfLot(ID);
        !What.isNull())
        throw EError(Format("%s\r\nКъм тази позиция съществуват %s. Стоката ѝ не може да бъде сменена.",
                            {Stored.ARTICLE_NAME, What}));
    if (Delta != 0 &&
        QueryHasRows("SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = :ID", {{"ID", ID}}))
        throw EError(ARTICLE_NAME +
                     "\r\nКоличеството е дошло с трансфер от другия склад. Върнете го с трансфер.");
    if (Delta < -qMax(Stored.QUANTITY_LEFT, 0))
        throw EError(
            Format("%s\r\nМеждувременно от тази позиция е продадено или изписано. Въведете поне %g оп.",
                   {ARTICLE_NAME, double(Stored.QUANTITY - Stored.QUANTITY_LEFT) / Stored.Factor()}));
    const bool SameParcel =
        ARTICLE_ID == Stored.ARTICLE_ID && PARCEL_NO == Stored.PARCEL_NO && EXPIRY_DATE == Stored.EXPIRY_DATE;
    PARCEL_ID = SameParcel ? Stored.PARCEL_ID : FindOrCreateParcelOf(*this);

    KeepCounted({Stored.ARTICLE_ID}, [&] {
        ExecSQL(R"(UPDATE DELIVERY_ITEM
                   SET DELIVERY_ID = :DELIVERY_ID, PARCEL_ID = :PARCEL_ID, SHELF_ID = :SHELF_ID, MEASURE_ID = :MEASURE_ID,
                       QUANTITY = QUANTITY + :QUANTITY, QUANTITY_LEFT = QUANTITY_LEFT + :QUANTITY,
                       SUPPLIER_UNIT_PRICE = :SUPPLIER_UNIT_PRICE, SUPPLIER_DISCOUNT = :SUPPLIER_DISCOUNT,
                       REBATE = :REBATE, VAT = :VAT, BUY_PRICE = :BUY_PRICE, OVERRATE = :OVERRATE,
                       SALE_PRICE = :SALE_PRICE, CERTIFICATE_NO = :CERTIFICATE_NO, CERTIFICATE_DATE = :CERTIFICATE_DATE,
                       STICKER = :STICKER, IS_NOT_FOR_SALE = :IS_NOT_FOR_SALE
                   WHERE ID = :ID)",
                LotColumns(*this, Delta));
    });
    if (PARCEL_ID != Stored.PARCEL_ID) {
        if (PARCEL_NO == Stored.PARCEL_NO || !NamesBatch(Stored.PARCEL_NO)) // these are still the same goods
            KeepBlocked(Stored.PARCEL_ID, PARCEL_ID);
        DeleteUnusedParcel(Stored.PARCEL_ID);
    }
    if (ARTICLE_ID != Stored.ARTICLE_ID)
        RenewArticleFigures(Stored.ARTICLE_ID);
    RenewArticleFigures(ARTICLE_ID);

    QUANTITY_LEFT = Stored.QUANTITY_LEFT + Delta;
    IsModified = false;
    RememberAsLoaded();
}

void RefuseLotThatWentOn(int ID)
{
    if (const QVariant What = WhatCameOfLot(ID); !What.isNull())
        throw EError(Format(
            "Към тази позиция съществуват %s.\r\nТриенето не се позволява. Опитайте редакция.", {What}));
}

void DeleteDeliveryItem(int ID)
{
    TDeliveryItem Lot;
    if (!Lot.Load(ID))
        return;
    try {
        RefuseLotThatWentOn(ID);
    } catch (const EError& Refusal) {
        throw EError(Lot.ARTICLE_NAME + "\r\n" + Refusal.Message());
    }
    DeleteEMVSItemInfo(pdDelivery, ID);
    ExecStoredProc("SP_DELETE_DELIVERY_ITEM", {{"DELIVERY_ITEM_ID", ID}, {"AUSER_ID", GetCurrentUserID()}});
    DeleteUnusedParcel(Lot.PARCEL_ID);
}

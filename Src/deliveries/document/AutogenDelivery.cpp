#include "Src/deliveries/document/AutogenDelivery.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/prices/DeliveryPrices.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/SupplierData.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

constexpr int ForPrescription = 1; // GEN_TYPE_ID

int FindAutogenSupplier()
{
    if (const int Chosen = GeneralOptions->NZOKPseudoSaleItemsSupplierID();
        RecordExistsByKey("SUPPLIER", "ID", Chosen))
        return Chosen;
    const QVariant Nameless = GetQueryValue("SELECT FIRST 1 ID FROM SUPPLIER WHERE STICKER = '00'");
    if (Nameless.isNull())
        throw EError(
            "Не може да бъде генерирана автоматична доставка!\r\nПроверете настройките на доставчик!");
    return Nameless.toInt();
}

int RecordGeneratedDelivery(const TDelivery& Delivery)
{
    const int ID = NextID("Z_AUTOGEN_DELIVERY_ID");
    ExecSQL(R"(INSERT INTO Z_AUTOGEN_DELIVERY (ID, DELIVERY_ID, AUTOGEN_DATE, DEL_TYPE_ID, GEN_TYPE_ID)
               VALUES (:ID, :DELIVERY, :TODAY, :TYPE, :REASON))",
            {{"ID", ID},
             {"DELIVERY", Delivery.ID()},
             {"TODAY", N18Date()},
             {"TYPE", Delivery.DEL_TYPE_ID()},
             {"REASON", ForPrescription}});
    return ID;
}

void RecordGeneratedLot(int GenerationID, int LotID)
{
    ExecSQL(R"(INSERT INTO Z_AUTOGEN_DELIVERY_ITEM (
                   ID, Z_AUTOGEN_DELIVERY_ID, USER_ID, GENERATION_DATE, DELIVERY_ITEM_ID, QUANTITY, BUY_PRICE, SALE_PRICE)
               SELECT NEXT VALUE FOR Z_AUTOGEN_DELIVERY_ITEM_ID, :GENERATION, :USER_ID, :MOMENT, ID, QUANTITY,
                      BUY_PRICE, SALE_PRICE
               FROM DELIVERY_ITEM
               WHERE ID = :LOT)",
            {{"GENERATION", GenerationID},
             {"USER_ID", GetCurrentUserID()},
             {"MOMENT", N18Now()},
             {"LOT", LotID}});
}

} // namespace

// Loads the day's delivery that has room left, and answers its record. Prepares a new delivery and answers 0
// when there is none.
int TAutogenDelivery::OpenTodaysDelivery(TDelivery& Delivery, int SupplierID) const
{
    const auto Newest = OpenQuery(R"(
        SELECT FIRST 1 Z.ID, D.DOCUMENT_NO, (SELECT COUNT(*) FROM DELIVERY_ITEM WHERE DELIVERY_ID = D.ID) LINES
        FROM Z_AUTOGEN_DELIVERY Z
        JOIN DELIVERY D ON D.ID = Z.DELIVERY_ID
        WHERE Z.AUTOGEN_DATE = :TODAY AND Z.DEL_TYPE_ID = :TYPE AND Z.GEN_TYPE_ID = :REASON
          AND D.SUPPLIER_ID = :SUPPLIER
        ORDER BY Z.ID DESC)",
                                  {{"TODAY", N18Date()},
                                   {"TYPE", Delivery.DEL_TYPE_ID()},
                                   {"REASON", ForPrescription},
                                   {"SUPPLIER", SupplierID}});
    if (!Newest->IsEmpty() &&
        (*Newest)["LINES"].AsInteger() < GeneralOptions->MaxStoreTransferDocItemsCount()) {
        Delivery.LoadByDocumentNo((*Newest)["DOCUMENT_NO"].AsInteger());
        return (*Newest)["ID"].AsInteger();
    }
    Delivery.SetSUPPLIER_ID(SupplierID);
    Delivery.SetIS_TAXED(IsSupplierTaxRegistered(SupplierID));
    Delivery.SetREMARK("Авт. генерирана");
    return 0;
}

int TAutogenDelivery::GenerateItem(int ArticleID, int Quantity, Currency SupplierUnitPrice, Currency BuyPrice,
                                   Currency SalePrice) const
{
    const int SupplierID = FindAutogenSupplier();
    TArticle Article;
    if (!Article.Load(ArticleID))
        throw EError("Не са указани необходимите параметри за автоматичното генериране на доставка!");
    if (Article.IsCentralLocked())
        throw EError("Стоката е заключена на централно ниво!");
    if (Article.IS_DRUG())
        throw EError(
            "Избраната стока е опиат!\r\nНе може да бъде създадена автоматична позиция по доставка, \r\n"
            "т.к. тези стоки подлежат на специален режим на доставяне и изписване.");

    TDelivery Delivery(FKind);
    ChangeDatabase({lkStock, lkArticles}, [&] {
        const int GenerationID = OpenTodaysDelivery(Delivery, SupplierID);
        TDeliveryItem& Lot = Delivery.AddItem(Article, Quantity);
        Lot.STICKER = DistributorSticker;
        Lot.SUPPLIER_UNIT_PRICE = SupplierUnitPrice;
        Lot.BUY_PRICE = BuyPrice;
        Lot.SALE_PRICE = SalePrice;

        TDeliveryPriceCalculation Prices(Delivery);
        Prices.VAT = Article.VAT();
        Prices.ReadFrom(Lot);
        Lot.SUPPLIER_DISCOUNT = Round2(Prices.LineDiscountFromPrices());
        Lot.OVERRATE = Round2(Prices.OverrateFromSalePrice());

        Delivery.Save();
        RecordGeneratedLot(GenerationID ? GenerationID : RecordGeneratedDelivery(Delivery),
                           Delivery.Items.back().ID);
    });
    return Delivery.Items.back().ID;
}

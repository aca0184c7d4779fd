#pragma once

#include "Tests/Support/OpenPharmacy.h"

inline Currency Leva(const char* Text)
{
    return Currency::FromString(Text);
}

// A pharmacy that charges VAT, where each test makes the articles and lots that it needs.
class TOwnStockTest : public TOpenPharmacyTest {
protected:
    TOwnStockTest() { General.SetIS_TAX_REGISTERED(true); }

    struct TLotOf {
        int Units = 0;
        int DeliveryType = 2;
        Currency SupplierPrice = 1; // without VAT; also the buy price
        Currency SalePrice = 10;
        QString Sticker = "AA";
    };

    static void InsertArticle(int ID, const QString& Name, int UnitsInPack, double VAT)
    {
        Change(R"(INSERT INTO ARTICLE (ID, NAME, CYR_NAME, GROUP_ID, VAT, IS_SALABLE, SHELF_ID)
                  VALUES (:ID, :NAME, :NAME, 1, :VAT, 'T', 1))",
               {{"ID", ID}, {"NAME", Name}, {"VAT", VAT}});
        for (const int Factor : QSet{1, UnitsInPack})
            Change(R"(INSERT INTO MEASURE (ID, ARTICLE_ID, FACTOR, IS_ATOMIC, MEASURE_NAME_ID)
                      VALUES (NEXT VALUE FOR MEASURE_ID, :ID, :FACTOR, :ATOMIC, :NAME))",
                   {{"ID", ID},
                    {"FACTOR", Factor},
                    {"ATOMIC", Factor == UnitsInPack},
                    {"NAME", Factor == 1 ? 1 : 2}});
    }

    // Adds a lot that is newer than those made before it, and expires earlier.
    static int NewLot(int ArticleID, const TLotOf& Lot)
    {
        const int ID = NextID("DELIVERY_ITEM_ID");
        const int Parcel = NextID("PARCEL_ID");
        Change(R"(INSERT INTO PARCEL (ID, ARTICLE_ID, PARCEL_NO, EXPIRY_DATE)
                  VALUES (:PARCEL, :ARTICLE, 'П' || CAST(:ID AS INTEGER), CURRENT_DATE + 3000 - CAST(:ID AS INTEGER)))",
               {{"PARCEL", Parcel}, {"ARTICLE", ArticleID}, {"ID", ID}});
        Change(R"(INSERT INTO DELIVERY_ITEM (ID, DELIVERY_ID, PARCEL_ID, SHELF_ID, QUANTITY, QUANTITY_LEFT,
                                             SUPPLIER_UNIT_PRICE, VAT, BUY_PRICE, SALE_PRICE, STICKER)
                  VALUES (:ID, (SELECT MIN(ID) FROM DELIVERY WHERE DEL_TYPE_ID = :STORE), :PARCEL, 1, :UNITS, :UNITS,
                          :BUY, 0, :BUY, :PRICE, :STICKER))",
               {{"ID", ID},
                {"STORE", Lot.DeliveryType},
                {"PARCEL", Parcel},
                {"UNITS", Lot.Units},
                {"BUY", Lot.SupplierPrice},
                {"PRICE", Lot.SalePrice},
                {"STICKER", Lot.Sticker.isEmpty() ? QVariant() : Lot.Sticker}});
        return ID;
    }
};

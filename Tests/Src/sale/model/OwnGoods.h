#pragma once

#include "Src/sale/model/RetailSale.h"
#include "Tests/Support/OpenPharmacy.h"

inline Currency Lv(const char* Text)
{
    return Currency::FromString(Text);
}

// A pharmacy where each test makes the articles and lots that it sells.
class TOwnGoodsTest : public TOpenPharmacyTest {
protected:
    TOwnGoodsTest() { General.SetIS_TAX_REGISTERED(true); }

    static int NewArticle(int UnitsInPack = 1, double VAT = 20)
    {
        const int ID = NextID("ARTICLE_ID");
        Change(R"(INSERT INTO ARTICLE (ID, NAME, CYR_NAME, GROUP_ID, VAT, IS_SALABLE, SHELF_ID)
                  VALUES (:ID, :NAME, :NAME, 1, :VAT, 'T', 1))",
               {{"ID", ID}, {"NAME", QString("Стока %1").arg(ID)}, {"VAT", VAT}});
        for (const int Factor : QSet{1, UnitsInPack})
            Change(R"(INSERT INTO MEASURE (ID, ARTICLE_ID, FACTOR, IS_ATOMIC, MEASURE_NAME_ID)
                      VALUES (NEXT VALUE FOR MEASURE_ID, :ID, :FACTOR, :ATOMIC, :NAME))",
                   {{"ID", ID},
                    {"FACTOR", Factor},
                    {"ATOMIC", Factor == UnitsInPack},
                    {"NAME", Factor == 1 ? 1 : 2}});
        return ID;
    }

    // Delivered after those made before it, and expiring before them.
    static int NewLot(int ArticleID, int Units, Currency Price, Currency SupplierPrice = 1)
    {
        const int ID = NextID("DELIVERY_ITEM_ID");
        const int Parcel = NextID("PARCEL_ID");
        Change(R"(INSERT INTO PARCEL (ID, ARTICLE_ID, PARCEL_NO, EXPIRY_DATE)
                  VALUES (:PARCEL, :ARTICLE, 'П' || CAST(:ID AS INTEGER), CURRENT_DATE + 3000 - CAST(:ID AS INTEGER)))",
               {{"PARCEL", Parcel}, {"ARTICLE", ArticleID}, {"ID", ID}});
        Change(R"(INSERT INTO DELIVERY_ITEM (ID, DELIVERY_ID, PARCEL_ID, SHELF_ID, QUANTITY, QUANTITY_LEFT,
                                             SUPPLIER_UNIT_PRICE, VAT, BUY_PRICE, SALE_PRICE)
                  VALUES (:ID, (SELECT MIN(ID) FROM DELIVERY WHERE DEL_TYPE_ID = 1), :PARCEL, 1, :UNITS, :UNITS,
                          :BUY, 0, :BUY, :PRICE))",
               {{"ID", ID}, {"PARCEL", Parcel}, {"UNITS", Units}, {"BUY", SupplierPrice}, {"PRICE", Price}});
        return ID;
    }

    // An article with one lot of a hundred packs.
    static int Stocked(const char* Price, int UnitsInPack = 1, double VAT = 20)
    {
        const int ID = NewArticle(UnitsInPack, VAT);
        NewLot(ID, 100 * UnitsInPack, Lv(Price));
        return ID;
    }

    static std::unique_ptr<TSale> NewSale()
    {
        auto Sale = std::make_unique<TSale>();
        Sale->Customer.Load(DefaultCustomerID);
        return Sale;
    }

    static std::unique_ptr<TSale> Loaded(int SaleID)
    {
        auto Sale = std::make_unique<TSale>();
        Sale->Load(SaleID, true);
        return Sale;
    }

    static TSaleItem& Sell(TSale& Sale, int ArticleID, const QString& Quantity = "1", double Discount = 0)
    {
        TSaleItem& Line = Sale.EditItem();
        Line.SetArticle(ArticleID);
        Line.SetQuantityVisual(Quantity);
        Line.DistributeAutomatically();
        Line.SetDiscount(Discount);
        return *Sale.AddEditItemToItems();
    }

    static QList<int> Quantities(const TSaleLine& Line)
    {
        QList<int> Result;
        for (const TLotPart* Part : Line.Parts())
            Result += Part->GivenQuantity();
        return Result;
    }

    int Left(int LotID)
    {
        return There(QString("SELECT QUANTITY_LEFT FROM DELIVERY_ITEM WHERE ID = %1").arg(LotID)).toInt();
    }
    int RowsOf(const QString& From) { return There("SELECT COUNT(*) FROM " + From).toInt(); }
};

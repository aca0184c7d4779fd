#pragma once

#include "Src/sale/model/RetailSale.h"
#include "Tests/Support/OwnStock.h"

// A pharmacy where each test makes its own articles and lots to sell.
class TOwnGoodsTest : public TOwnStockTest {
protected:
    static int NewArticle(int UnitsInPack = 1, double VAT = 20)
    {
        const int ID = NextID("ARTICLE_ID");
        InsertArticle(ID, QString("Стока %1").arg(ID), UnitsInPack, VAT);
        return ID;
    }

    // Adds a lot for free sale.
    static int NewLot(int ArticleID, int Units, Currency Price, Currency SupplierPrice = 1)
    {
        return TOwnStockTest::NewLot(ArticleID, {Units, 1, SupplierPrice, Price, ""});
    }

    // Makes an article with one lot of a hundred packs.
    static int Stocked(const char* Price, int UnitsInPack = 1, double VAT = 20)
    {
        const int ID = NewArticle(UnitsInPack, VAT);
        NewLot(ID, 100 * UnitsInPack, Leva(Price));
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
        TSaleItem* const Sold = Sale.AddEditItemToItems();
        Check(Sold, "Nothing is left to sell");
        return *Sold;
    }

    static QList<int> Quantities(const TSaleLine& Line)
    {
        QList<int> Result;
        for (const TLotPart* Part : Line.Parts())
            Result += Part->GivenQuantity();
        return Result;
    }
};

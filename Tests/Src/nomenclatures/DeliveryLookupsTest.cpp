#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Tests/Support/Pharmacy.h"

namespace {

class DeliveryLookups : public TPharmacyTest {
protected:
    // Makes lots of a new article, the oldest first.
    DeliveryLookups()
    {
        Change("INSERT INTO ARTICLE (ID, CYR_NAME) VALUES (9000, 'Нова')");
        Change("INSERT INTO PARCEL (ID, ARTICLE_ID) VALUES (9000, 9000)");
        struct TLot {
            int ID, Type;
            const char* Date;
            double SupplierPrice, BuyPrice, VAT;
        };
        for (const TLot& Lot :
             {TLot{9001, 1, "2024-01-10", 1.0, 1.005, 20}, TLot{9002, 3, "2024-02-10", 1.235, 1.1, 20},
              TLot{9003, 2, "2024-03-10", 7, 8, 9}, TLot{9004, 1, "2024-04-10", 0.005, 0, 20},
              TLot{9005, 1, "2024-05-10", 3, 3, 20}}) {
            Change(R"(INSERT INTO DELIVERY (ID, DEL_TYPE_ID, DOCUMENT_NO, DEL_DATE, SUPPLIER_ID, INVOICE_NO)
                      VALUES (:ID, :TYPE, :ID, :DATE, 1, 'О''Х-' || :ID))",
                   {{"ID", Lot.ID}, {"TYPE", Lot.Type}, {"DATE", QDate::fromString(Lot.Date, Qt::ISODate)}});
            Change(R"(INSERT INTO DELIVERY_ITEM (ID, DELIVERY_ID, PARCEL_ID, QUANTITY, QUANTITY_LEFT,
                                                 SUPPLIER_UNIT_PRICE, BUY_PRICE, SALE_PRICE, VAT)
                      VALUES (:ID, :ID, 9000, 1, 1, :SUPPLIER_PRICE, :BUY_PRICE, 9.9, :VAT))",
                   {{"ID", Lot.ID},
                    {"SUPPLIER_PRICE", Lot.SupplierPrice},
                    {"BUY_PRICE", Lot.BuyPrice},
                    {"VAT", Lot.VAT}});
        }
    }
};

} // namespace

TEST_F(DeliveryLookups, EarlierPricesSkipLotsWithoutOne)
{
    EXPECT_EQ(GetPreviousSupplierPriceWithVAT(9000, 9005, dkFreeSale), Currency(1.48));
    EXPECT_EQ(GetPreviousSupplierPriceWithVAT(9000, 9002, dkFreeSale), Currency(1.2));
    EXPECT_EQ(GetPreviousSupplierPriceWithVAT(9000, 9005, dkNZOK), Currency(7.63));
    EXPECT_EQ(GetPreviousSupplierPriceWithVAT(9000, 9001, dkFreeSale), Currency(0));
    EXPECT_EQ(GetPreviousBuyPrice(9000, 9002, dkFreeSale), Currency(1.01));
    EXPECT_EQ(GetLastNZOKDeliverySalePrice(9000), Currency(9.9));
    EXPECT_EQ(GetArticleLastDeliverySalePrice(9000, dkConsignment), 9.9);
    EXPECT_EQ(GetDeliveryItemDelType(9002), 3);
}

TEST_F(DeliveryLookups, ASecondInvoiceIsAskedAboutOrRefused)
{
    Answers.Click("Yes");
    EXPECT_TRUE(ConfirmDuplicateDeliveryInvoice("О'Х-9002", 1));
    Answers.Click("OK");
    Options->AdvancedOptions()->SetDoNotAskForAlreadyExistingDelInvoiceNo(true);
    EXPECT_FALSE(ConfirmDuplicateDeliveryInvoice("О'Х-9002", 1));
    EXPECT_EQ(Answers.Seen().last().section('\n', -1),
              "Номер: 9002, Дата: 10.02.2024, Тип: консигнация");
}

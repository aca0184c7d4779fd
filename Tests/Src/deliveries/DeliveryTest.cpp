#include "Src/deliveries/document/AutogenDelivery.h"
#include "Src/deliveries/payments/SupplierPayments.h"
#include "Src/deliveries/prices/DeliveryPrices.h"
#include "Src/nomenclatures/parcels/Batches.h"
#include "Tests/Src/deliveries/Goods.h"

#include <QTemporaryDir>

using Deliveries = TGoodsTest;

TEST_F(Deliveries, BringTheirLotsIntoStockUnderTheNextNumber)
{
    const int Stock = GetArticleQuantityLeft(Tablets.ID(), dkFreeSale);
    TDelivery First, Second;
    EXPECT_FALSE(First.Save()) << "without lines";
    Head(First);
    Head(Second);
    Line(First, Tablets, 3, "A1").BUY_PRICE = Currency(12.34);
    TDeliveryItem& Agreed = Line(Second, Tablets, 10, "A1");
    Agreed.EXPIRY_DATE = QDate(2040, 1, 31);
    Agreed.IsExpiryAgreed = true;
    Line(Second, Tablets, 10, "A1").EXPIRY_DATE = {}; // many suppliers' files leave it empty
    Line(Second, Tablets, 10, "").SALE_PRICE = 17;
    Second.Items[0].IsChecked = true;
    ASSERT_TRUE(First.Save() && Second.Save());

    EXPECT_EQ(Second.DOCUMENT_NO(), First.DOCUMENT_NO() + 1);
    EXPECT_EQ(GetArticleQuantityLeft(Tablets.ID(), dkFreeSale), Stock + 33);
    EXPECT_EQ(Lot(First.Items[0].ID).EXPIRY_DATE, QDate(2040, 1, 31)) << "one batch, one parcel";
    Tablets.Load(Tablets.ID());
    EXPECT_EQ(Tablets.LAST_DELIVERY_ITEM_SALE_PRICE(), Currency(17));

    TDelivery Read;
    Read.LoadByDocumentNo(First.DOCUMENT_NO());
    EXPECT_EQ(Read.TOTAL_BUY_PRICE(), Currency(3.70));
    EXPECT_EQ(Read.TOTAL_BUY_PRICE_VAT(), Currency(0.62));
    EXPECT_TRUE(Read.SPECIAL_FORM_NO().isNull());
    Read.LoadByDocumentNo(Second.DOCUMENT_NO());
    EXPECT_TRUE(Read.Items[0].IsChecked && !Read.Items[1].IsChecked);
}

TEST_F(Deliveries, NeverLowerALotBelowWhatWasSoldMeanwhile)
{
    for (const auto [Wanted, Quantity, Left] : {std::array{7, 7, 0}, {12, 12, 5}, {8, 8, 1}}) {
        TDelivery Delivery;
        Head(Delivery);
        Line(Delivery, Syrup, 10, "OLD");
        Delivery.Save();
        TDeliveryItem& Item = Delivery.Items[0];
        Sell(Item.ID, 7);
        Item.IsModified = Delivery.ItemsChanged = true;
        Item.ChangeQuantity(2);
        EXPECT_REFUSAL(Delivery.Save(), "Междувременно от тази позиция");
        Item.ChangeQuantity(Wanted);
        Item.PARCEL_NO = "NEW";
        Delivery.Save();
        Item.IsModified = true;
        Delivery.Save(); // must not add the quantity again
        EXPECT_EQ(Lot(Item.ID).QUANTITY, Quantity);
        EXPECT_EQ(Lot(Item.ID).QUANTITY_LEFT, Left);
        EXPECT_EQ(Delivery.TOTAL_BUY_PRICE(), Currency(12) * Quantity);
        EXPECT_EQ(RowsOf("PARCEL WHERE PARCEL_NO = 'OLD'"), 0);
    }
}

TEST_F(Deliveries, TakeACorrectionThatTwoPeopleTypeOnce)
{
    for (const int There : {8, 9}) {
        TDelivery Delivery, Elsewhere;
        Head(Delivery);
        Line(Delivery, Syrup, 11, "A");
        Delivery.Save();
        Elsewhere.LoadByDocumentNo(Delivery.DOCUMENT_NO());
        for (const auto [Open, Quantity] : {std::pair(&Elsewhere, There), {&Delivery, 8}}) {
            Open->Items[0].ChangeQuantity(Quantity);
            Open->Items[0].IsModified = Open->ItemsChanged = true;
        }
        Elsewhere.Save();
        if (There == 8)
            Delivery.Save();
        else
            EXPECT_REFUSAL(Delivery.Save(), "Затворете без запис и отворете отново");
        EXPECT_EQ(Lot(Delivery.Items[0].ID).QUANTITY, There);
    }
}

TEST_F(Deliveries, LeaveWhatOthersHaveChangedInTheirLots)
{
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Syrup, 10, "A").IS_NOT_FOR_SALE = true;
    Delivery.Save();
    TDeliveryItem& Item = Delivery.Items[0];
    const TParams OfLot{{"ID", Item.ID}};
    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = 21, IS_NOT_FOR_SALE = 'F' WHERE ID = :ID", OfLot);
    Item.CERTIFICATE_NO = "7";
    Item.IsModified = true;
    Delivery.Save();
    EXPECT_EQ(Lot(Item.ID).SALE_PRICE, 21);
    EXPECT_EQ(Item.SALE_PRICE, 21);
    EXPECT_FALSE(Lot(Item.ID).IS_NOT_FOR_SALE);
    EXPECT_EQ(Lot(Item.ID).CERTIFICATE_NO, "7");

    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = 22 WHERE ID = :ID", OfLot);
    Item.SALE_PRICE = 20;
    Item.IsModified = true;
    EXPECT_REFUSAL(Delivery.Save(), "после можете да го промените отново");
    EXPECT_EQ(Lot(Item.ID).SALE_PRICE, 22);
}

TEST_F(Deliveries, KeepTheArticleOfALotThatWasSold)
{
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Syrup, 10, "A");
    Delivery.Save();
    Sell(Delivery.Items[0].ID, 1);
    Delivery.Items[0].SetArticle(Tablets);
    Delivery.Items[0].IsModified = true;
    EXPECT_REFUSAL(Delivery.Save(), "Към тази позиция съществуват продажби");
    EXPECT_EQ(Lot(Delivery.Items[0].ID).ARTICLE_ID, Syrup.ID());
}

TEST_F(Deliveries, KeepABatchBlockedThatComesAgain)
{
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Syrup, 10, "RECALL");
    Delivery.Save();
    Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE PARCEL_NO = 'RECALL'");
    for (const char* No : {"OTHER", "RECALL"}) {
        Delivery.Items[0].PARCEL_NO = No;
        Delivery.Items[0].IsModified = true;
        Delivery.Save();
    }
    EXPECT_EQ(RowsOf("PARCEL WHERE PARCEL_NO = 'RECALL' AND IS_BLOCKED = 'T'"), 1);
    EXPECT_EQ(RowsOf("PARCEL WHERE PARCEL_NO IN ('RECALL', 'OTHER')"), 1);
}

// Suppliers without batch numbers write the same sign for each batch, so only the expiry tells them apart.
TEST_F(Deliveries, BlockGoodsWithoutANumberByTheirExpiry)
{
    const auto Receive = [&](const char* No, int Year, int Day = 30) {
        TDelivery Delivery;
        Head(Delivery);
        Line(Delivery, Syrup, 1, No).EXPIRY_DATE = QDate(Year, 6, Day);
        Delivery.Save();
        return Delivery.Items[0].PARCEL_ID;
    };
    const auto IsBlocked = [this](int ParcelID) {
        return There(QString("SELECT IS_BLOCKED FROM PARCEL WHERE ID = %1").arg(ParcelID)) == "T";
    };
    for (const char* No : {"1", "-", "", "R1"}) {
        const bool IsNamed = QString(No) == "R1"; // then it has one expiry
        const int Before = Receive(No, 2043), Recalled = Receive(No, 2042);
        Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE ID = :ID", {{"ID", Recalled}});
        EXPECT_EQ(IsBlocked(Before), IsNamed) << No;
        EXPECT_EQ(IsBlocked(Receive(No, 2044)), IsNamed) << No;
        EXPECT_TRUE(IsBlocked(Receive(No, 2042))) << No;
        EXPECT_TRUE(IsBlocked(Receive(No, 2042, 1))) << No << ": many files name the first of the month";
        for (const int Year : {2042, 2044})
            EXPECT_EQ(FindBatch(Syrup.ID(), No, {Year, 6, 15}).IsBlocked, IsNamed || Year == 2042) << No;
    }
    for (const char* No : {"-", ""}) {
        const int Bandages = Receive(No, 0); // they don't expire
        EXPECT_FALSE(FindBatch(Syrup.ID(), No, {}).IsBlocked);
        Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE ID = :ID", {{"ID", Bandages}});
        EXPECT_TRUE(FindBatch(Syrup.ID(), No, {}).IsBlocked) << "the receipt says so";
        EXPECT_TRUE(IsBlocked(Receive(No, 0)));
        EXPECT_FALSE(IsBlocked(Receive(No, 2045)));
    }
}

// Two parcels of one batch can come from merged articles or from an earlier program.
TEST_F(Deliveries, KeepAnExpiryThatSomeOfTheBatchHas)
{
    TDelivery OnShelf;
    Head(OnShelf);
    Line(OnShelf, Syrup, 1, "R7");
    Line(OnShelf, Syrup, 1, "r7");
    OnShelf.Save();
    const QDate First = OnShelf.Items[0].EXPIRY_DATE, Second = First.addYears(1);
    Change("UPDATE PARCEL SET EXPIRY_DATE = :DAY_OF WHERE PARCEL_NO = 'r7'", {{"DAY_OF", Second}});
    for (const QDate Typed : {First, Second}) {
        TDelivery Delivery;
        Head(Delivery);
        Line(Delivery, Syrup, 1, "R7").EXPIRY_DATE = Typed;
        Delivery.Save();
        EXPECT_EQ(Lot(Delivery.Items[0].ID).EXPIRY_DATE, Typed);
        EXPECT_EQ(KnownExpiry(Syrup.ID(), "R7", Typed, -1), Typed);
    }
}

TEST_F(Deliveries, KnowABatchHoweverItIsTyped)
{
    TDelivery OnShelf, New;
    for (TDelivery* Each : {&OnShelf, &New})
        Head(*Each);
    const QDate Expired = N18Date().addDays(-5);
    Line(OnShelf, Syrup, 10, "RE100").EXPIRY_DATE = Expired;
    const QDate OfOthers = Line(OnShelf, Tablets, 10, "re100").EXPIRY_DATE;
    OnShelf.Save();
    Line(New, Syrup, 10, "rе100"); // the second letter is a Cyrillic one
    New.Save();
    TDeliveryItem& Item = New.Items[0];
    EXPECT_EQ(Lot(Item.ID).EXPIRY_DATE, Expired) << "nobody has agreed to another";
    EXPECT_EQ(Lot(Item.ID).PARCEL_NO, "rе100");

    Item.EXPIRY_DATE = QDate(2040, 1, 31);
    Item.IsExpiryAgreed = Item.IsModified = true;
    New.Save();
    EXPECT_EQ(Lot(OnShelf.Items[0].ID).EXPIRY_DATE, QDate(2040, 1, 31));
    EXPECT_EQ(Lot(OnShelf.Items[1].ID).EXPIRY_DATE, OfOthers) << "another article with the same number";

    Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE PARCEL_NO = 'RE100'");
    TDeliveryItem& Again = Line(New, Syrup, 1, "Re100");
    Again.EXPIRY_DATE = QDate(2041, 1, 31);
    Again.IsExpiryAgreed = true;
    New.Save();
    EXPECT_EQ(Lot(OnShelf.Items[0].ID).EXPIRY_DATE, QDate(2041, 1, 31));
    EXPECT_EQ(RowsOf("PARCEL WHERE IS_BLOCKED = 'T' AND UPPER(PARCEL_NO) LIKE 'R%100'"), 3);
    Change("UPDATE PARCEL SET IS_BLOCKED = 'F' WHERE PARCEL_NO = 'Re100'");
    EXPECT_EQ(RowsOf("PARCEL WHERE IS_BLOCKED = 'T' AND UPPER(PARCEL_NO) LIKE 'R%100'"), 0);
}

TEST_F(Deliveries, NameTheGoodsThatAreCountedMeanwhile)
{
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Syrup, 10, "A");
    Line(Delivery, Tablets, 10, "A");
    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = :ID", {{"ID", Tablets.ID()}});
    EXPECT_REFUSAL(Delivery.Save(),
                   (Tablets.CYR_NAME() + "\r\n\r\nТази стока е в режим на инвентаризация").toStdString());
}

TEST_F(Deliveries, AreNotMovedBehindTheirFirstSale)
{
    TDelivery Delivery;
    Head(Delivery);
    Delivery.SetDEL_DATE(N18Now().addDays(-9));
    Line(Delivery, Syrup, 10, "A");
    Delivery.Save();
    Sell(Delivery.Items[0].ID, 1);
    Change("UPDATE SALE SET SALE_DATE = :MOMENT WHERE ID = (SELECT MAX(ID) FROM SALE)",
           {{"MOMENT", N18Now().addDays(-5)}});
    Delivery.SetDEL_DATE(N18Now().addDays(-5));
    Delivery.Save();
    Delivery.SetDEL_DATE(N18Now().addDays(-4));
    EXPECT_REFUSAL(Delivery.Save(), "Разписката не може да е с по-късна дата");
}

TEST_F(Deliveries, KeepGoodsBlockedThatGetTheirBatchLater)
{
    const auto IsBlocked = [this](const TDelivery& Delivery) {
        return RowsOf(QString("LOT WHERE ID = %1 AND IS_BLOCKED = 'T'").arg(Delivery.Items[0].ID)) > 0;
    };
    for (const QString None : {"", "1"}) {
        TDelivery Delivery, Next;
        Head(Delivery);
        Line(Delivery, Syrup, 10, None);
        Delivery.Save();
        Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE ID = :ID", {{"ID", Delivery.Items[0].PARCEL_ID}});
        Delivery.Items[0].PARCEL_NO = "NAMED" + None;
        Delivery.Items[0].IsModified = true;
        Delivery.Save();
        EXPECT_TRUE(IsBlocked(Delivery)) << None.toStdString();

        Head(Next);
        Line(Next, Syrup, 10, None).EXPIRY_DATE = N18Date().addYears(4);
        Next.Save();
        EXPECT_FALSE(IsBlocked(Next)) << None.toStdString();
    }
}

TEST_F(Deliveries, LoseRemovedLinesButNotSoldOnesNorThoseOfOthers)
{
    TDelivery Delivery, Elsewhere;
    Head(Delivery);
    Line(Delivery, Syrup, 1, "GONE");
    Line(Delivery, Tablets, 10, "SOLD");
    Delivery.Save();
    Elsewhere.LoadByDocumentNo(Delivery.DOCUMENT_NO());
    Line(Elsewhere, Syrup, 2, "ADDED");
    Elsewhere.Save();
    const TDeliveryItem Sold = Delivery.Items[1];
    Sell(Sold.ID, 1);

    Delivery.Items.clear();
    EXPECT_REFUSAL(Delivery.Save(), "Към тази позиция съществуват продажби");
    EXPECT_EQ(RowsOf("PARCEL WHERE PARCEL_NO = 'GONE'"), 1);

    const int Logged = RowsOf("DELETED_ITEM");
    Delivery.Items = {Sold};
    Delivery.Save();
    EXPECT_EQ(RowsOf("PARCEL WHERE PARCEL_NO = 'GONE'"), 0);
    EXPECT_EQ(RowsOf("DELETED_ITEM"), Logged + 1);
    EXPECT_EQ(Delivery.TOTAL_BUY_PRICE(), Currency(36));

    TDelivery Emptied;
    Head(Emptied);
    Line(Emptied, Syrup, 1, "E");
    Emptied.Save();
    Emptied.Items.clear();
    AddPayment(Emptied.ID(), sdDelivery, dpCash, N18Date(), 5);
    EXPECT_REFUSAL(Emptied.Save(), "Към документа има плащания");
    Change("DELETE FROM DELIVERY_PAYMENT WHERE DOCUMENT_ID = :ID", {{"ID", Emptied.ID()}});
    EXPECT_FALSE(Emptied.Save());
    EXPECT_FALSE(RecordExistsByKey("DELIVERY", "ID", Emptied.ID()));
}

TEST_F(Deliveries, AreStoredWholeOrNotAtAll)
{
    const int Lots = RowsOf("DELIVERY_ITEM");
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Syrup, 1, "A");
    Line(Delivery, Tablets, 1, "B").QUANTITY_LEFT = 2;
    EXPECT_REFUSAL(Delivery.Save(), "QUANTITY и QUANTITY_LEFT");
    EXPECT_EQ(RowsOf("DELIVERY_ITEM"), Lots);
    EXPECT_TRUE(Delivery.IsNew() && Delivery.Items[0].ID < 0);

    // The line was entered when a pack had twenty units.
    Delivery.Items[1].QUANTITY_LEFT = 1;
    Delivery.Items[1].AFACTOR = 20;
    EXPECT_REFUSAL(Delivery.Save(), "са били променени от друг компютър");
    Delivery.Items[1].ChangeQuantity(30);
    const auto FailLater = [&] {
        Delivery.Save();
        throw EAbort();
    };
    EXPECT_THROW(ChangeDatabase({lkStock, lkArticles}, FailLater), EAbort);
    EXPECT_TRUE(Delivery.IsNew());
    Delivery.Save();
    EXPECT_EQ(Lot(Delivery.Items[1].ID).QUANTITY, 15);
    EXPECT_EQ(Delivery.TOTAL_BUY_PRICE(), Currency(30));
}

TEST_F(Deliveries, OfOneInvoiceAreKnownWhetherZerosWereTypedOrNot)
{
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Tablets, 10, "T1");
    Delivery.SetINVOICE_NO("3009006");
    Delivery.Save();
    const int ID = Delivery.ID();
    EXPECT_EQ(TDelivery::NewestOfInvoice("0003009006", Multiplying), ID);
    EXPECT_EQ(TDelivery::NewestOfInvoice("0003009006", Multiplying, ID), 0);
    EXPECT_EQ(TDelivery::NewestOfInvoice("0000", Multiplying), 0);
}

TEST_F(Deliveries, AreResumedWithTheirUnsavedChanges)
{
    const QTemporaryDir Folder;
    TDelivery Delivery;
    Head(Delivery);
    Delivery.SetREBATE_AMOUNT(5);
    Line(Delivery, Syrup, 1, "REMOVED");
    Line(Delivery, Tablets, 10, "CHANGED");
    Delivery.Save();
    Delivery.SetINVOICE_NO("Ф-17");
    Delivery.Items[1].ChangeQuantity(25);
    Delivery.Items[1].IsModified = true;
    Line(Delivery, Syrup, 4, "").EXPIRY_DATE = {};
    Delivery.WriteRecoverFile(Folder.filePath("new/a.rci"), {Delivery.Items[1], Delivery.Items[2]});

    TDelivery Elsewhere, Resumed, Read;
    Elsewhere.LoadByDocumentNo(Delivery.DOCUMENT_NO());
    Line(Elsewhere, Syrup, 1, "ADDED SINCE");
    Elsewhere.Save();
    Resumed.ReadRecoverFile(Folder.filePath("new/a.rci"));
    Resumed.Save();
    Read.LoadByDocumentNo(Delivery.DOCUMENT_NO());
    ASSERT_EQ(Read.Items.size(), 3);
    EXPECT_EQ(Read.Items[0].QUANTITY_LEFT, 25);
    EXPECT_EQ(Read.Items[0].EXPIRY_DATE, N18Date().addYears(2));
    EXPECT_FALSE(Read.Items[2].EXPIRY_DATE.isValid());
    EXPECT_EQ(Read.INVOICE_NO(), "Ф-17");
    EXPECT_EQ(Read.REBATE_AMOUNT(), Currency(5));
    EXPECT_EQ(Read.TOTAL_BUY_PRICE(), Currency(90));
}

TEST_F(Deliveries, AreGeneratedOnceADayUntilTheyAreFull)
{
    General.SetNZOKPseudoSaleItemsSupplierID(Dividing);
    General.SetMaxStoreTransferDocItemsCount(2);
    const auto Generate = [&] { return Lot(TAutogenDelivery(dkNZOK).GenerateItem(Funded.ID(), 7, 0, 0, 9)); };
    const int Stock = GetArticleQuantityLeft(Funded.ID(), dkNZOK);
    const TDeliveryItem First = Generate(), Second = Generate(), Third = Generate();
    EXPECT_EQ(First.DELIVERY_ID, Second.DELIVERY_ID);
    EXPECT_NE(Second.DELIVERY_ID, Third.DELIVERY_ID);
    EXPECT_EQ(Second.SUPPLIER_DISCOUNT + Second.OVERRATE, 0);
    EXPECT_EQ(GetArticleQuantityLeft(Funded.ID(), dkNZOK), Stock + 21);
    EXPECT_EQ(RowsOf("Z_AUTOGEN_DELIVERY_ITEM WHERE QUANTITY = 7 AND SALE_PRICE = 9"), 3);

    const int Controlled = GetQueryValue("SELECT MIN(ID) FROM ARTICLE WHERE DRUG_TYPE_ID > 0").toInt();
    EXPECT_REFUSAL(TAutogenDelivery(dkNZOK).GenerateItem(Controlled, 1, 0, 0, 9),
                   "Не може да бъде създадена автоматична");
}

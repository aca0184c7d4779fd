#include "Src/deliveries/supplier-files/AutomaticDelivery.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/deliveries/supplier-files/AutomaticDeliveryConfirmForm.h"
#include "Src/deliveries/supplier-files/DeliveredArticle.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Tests/Folders.h"
#include "Tests/Src/deliveries/Goods.h"
#include "Tests/Src/deliveries/Windows.h"

#include <QDir>
#include <QTemporaryDir>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class SupplierFiles : public TGoodsTest {
protected:
    SupplierFiles()
    {
        AppOptions->SetUseRecoveryCheck(false);
        General.SetAD_PRICE_SOURCE(0);
        General.SetSALE_PRICE_CALC_TYPE(1);
        General.Save();
    }

    // The text of a file; bars stand for tabs.
    static QByteArray Text(QString Lines)
    {
        return ToWin1251(Lines.replace('|', '\t').replace("\n", "\r\n"));
    }

    static QByteArray Xml(const QString& Header, const QString& Articles)
    {
        return Text(
            "<document>77</document><delivery_type>F</delivery_type><invoice_date>02.03.2026</invoice_date>" +
            Header + "\n" + Articles);
    }

    TDeliveryFile Put(const QString& Name, const QByteArray& Bytes) const
    {
        WriteFile(Folder.filePath(Name), [&](QIODevice& File) { WriteAll(File, Bytes); });
        return DescribeDeliveryFile(Folder.filePath(Name)).value_or(TDeliveryFile());
    }

    std::unique_ptr<TADelivery> Read(const QByteArray& Bytes, const QString& Name = "1.S$$") const
    {
        auto Delivery = std::make_unique<TADelivery>(Put(Name, Bytes), Multiplying);
        Delivery->Read();
        return Delivery;
    }

    // Answers the two windows after the confirmation: the remarks, and the one that finishes the import.
    void ExpectFinish()
    {
        for (int Window = 0; Window < 2; ++Window)
            Answers.CloseWith(mrCancel);
    }

    std::string Files() const { return QDir(Folder.path()).entryList(QDir::Files).join(' ').toStdString(); }

    const QString SyrupLine = "1S|" + Syrup.CYR_NAME() + "|2|ОП|10|9|20350101|L1||14\n";
    QTemporaryDir Folder;
};

} // namespace

TEST_F(SupplierFiles, AreToldByTheirNamesAndHeaders)
{
    for (const char* Name : {"1.S$$", "2.k_", "3.X$$", ".S$$", "4.SI$", "5.txt", "6.avd"})
        Put(Name, "<document>6</document><delivery_type>X</delivery_type>");
    Put("7.AVD", "<document>A-7</document><delivery_type>NZOK</delivery_type>");
    const QString Cyrillic = "<document>Ф-%1</document><delivery_type>F</delivery_type>";
    Put("8.avd", ToWin1251(Cyrillic.arg(8)));
    Put("9.avd", Cyrillic.arg(9).toUtf8());
    std::vector<std::string> Found;
    for (const TDeliveryFile& File : ScanFolder(Folder.path()))
        Found.push_back(QString("%1 %2").arg(File.InvoiceNo).arg(StoreID(File.Kind)).toStdString());
    EXPECT_THAT(Found, ElementsAre("1 1", "2 2", "A-7 2", "Ф-8 1", "Ф-9 1"));
}

TEST_F(SupplierFiles, TextLinesAreReadAndTheBadOnesNamed)
{
    const auto Delivery = Read(Text("ANSI\n  5678S|Чай №5 |12,9|ОП|1,25|1.2|20351305|@@A1||2|\n"
                                    "2S|Без цена|1|ОП||1|20350101|B\n"
                                    "3S|Зле|много|ОП|1|1|20350231|C\n\n4S|Бръшлян|1||1|1|203505|\n"
                                    "5S|Прекъснат|1|ОП|1|1"));
    const TADeliveryItems& Lines = Delivery->Lines;
    ASSERT_EQ(Lines.Count(), 2);
    EXPECT_EQ(Lines[0].SupplierCode, "5678");
    EXPECT_EQ(Lines[0].FileArticleName, "Чай N5");
    EXPECT_EQ(Lines[0].FileQuantity, 12.9);
    EXPECT_EQ(Lines[0].SUPPLIER_UNIT_PRICE, Currency(1.25));
    EXPECT_EQ(Lines[0].EXPIRY_DATE, QDate(2035, 5, 13));
    EXPECT_EQ(Lines[0].PARCEL_NO, "A1");
    EXPECT_EQ(Lines[1].EXPIRY_DATE, QDate(2035, 5, 1));
    EXPECT_EQ(Delivery->FormatFaults().join('\n'),
              "Ред 3: липсва цена (не се завежда)\n"
              "Ред 4: количество „много“ не е допустимо число; срок на годност „20350231“ не е дата\n"
              "Ред 7: редът е непълен, полетата му са 6 вместо поне 8, разделени с табулация (не се завежда)\n"
              "Зле: няма количество (не се завежда)");
}

// A spreadsheet program puts quotes around cells when it saves a table as text.
TEST_F(SupplierFiles, CellsLoseTheQuotesOfASpreadsheet)
{
    const auto Delivery = Read(Text("1S|\"Шампоан \"\"Коприва\"\"\"|1|ОП|\"34,78\"|\"34,78\"|20350101|A\n"
                                    "2S|\"Коприва\" шампоан|1|ОП|1|1|20350101|A"));
    ASSERT_EQ(Delivery->Lines.Count(), 2);
    EXPECT_EQ(Delivery->Lines[0].FileArticleName, "Шампоан \"Коприва\"");
    EXPECT_EQ(Delivery->Lines[0].BUY_PRICE, Currency(34.78));
    EXPECT_EQ(Delivery->Lines[1].FileArticleName, "\"Коприва\" шампоан");
}

TEST_F(SupplierFiles, AFileHasOneEncoding)
{
    const QString Line = "1S\t%1\t1\t\t1\t1\t\t%2";
    const QString Signs = "Тусин® „Форте“ – 5", Batch = "„А1“";
    const auto Modern = Read(ToWin1251(Line.arg(Signs, Batch)));
    EXPECT_EQ(Modern->Lines[0].FileArticleName, Signs);
    EXPECT_EQ(Modern->Lines[0].PARCEL_NO, Batch);
    EXPECT_EQ(Read(ToMik(Line.arg("Бръшлян щ №3", "Я")))->Lines[0].FileArticleName, "Бръшлян щ N3");
    EXPECT_EQ(Read(ToWin1251(Line.arg("NIVELIA® №3", "А1")))->Lines[0].FileArticleName, "NIVELIA® N3");
    EXPECT_EQ(Read(ToMik(Line.arg("NIVELIA 50 г", "А1")))->Lines[0].PARCEL_NO, "А1");
    const auto FromPharmacy = Read(ToWin1251(u"1S\tNIVELIA 50 мл\t1\t") + ToMik(u"БР") + "\t1\t1\t\tB1");
    EXPECT_EQ(FromPharmacy->Lines[0].FileArticleName, "NIVELIA 50 мл");
}

TEST_F(SupplierFiles, HalfPacksAreReceivedWhereTheArticleCanBeDivided)
{
    const QString Line = "1S|%1|2.5||10|9||L1||14";
    const auto Divided = Read(Text(Line.arg(Tablets.CYR_NAME()))),
               Whole = Read(Text(Line.arg(Syrup.CYR_NAME())));
    Divided->MakeLots();
    EXPECT_EQ(Divided->Items[0].QUANTITY, 25);
    EXPECT_REFUSAL(Whole->MakeLots(), "защото стоката не се дели така");
}

TEST_F(SupplierFiles, AFileThatIsOpenTwiceIsReceivedOnce)
{
    const auto Here = Read(Text(SyrupLine)), There = Read(Text(SyrupLine));
    for (TADelivery* Delivery : {Here.get(), There.get()})
        Delivery->MakeLots();
    There->Store();
    EXPECT_REFUSAL(Here->Store(), "междувременно е заведена от друго работно");
    EXPECT_EQ(RowsOf("DELIVERY WHERE SUPPLIER_ID = 3 AND INVOICE_NO = '1'"), 1);
}

TEST_F(SupplierFiles, KnownBatchesKeepTheirExpiryAndBlockedOnesAreRemarked)
{
    TDelivery Known;
    Head(Known);
    Line(Known, Syrup, 1, "l1");
    Known.Save();
    Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE PARCEL_NO = 'l1'");
    for (const char* Expiry : {"20350101", "когато"}) {
        const auto Delivery = Read(Text("1S|" + Syrup.CYR_NAME() + "|2||10|9|" + Expiry + "|L1||14"));
        Delivery->MakeLots();
        std::vector<TInfoType> Types;
        for (const TInfoItem& Info : Delivery->Infos)
            Types.push_back(Info.InfoType);
        if (QString(Expiry) == "когато")
            EXPECT_THAT(Types, ElementsAre(itBadFormat, itBlockedBatch));
        else
            EXPECT_THAT(Types, ElementsAre(itBlockedBatch, itOtherExpiry));
        EXPECT_EQ(Delivery->Items[0].EXPIRY_DATE, Known.Items[0].EXPIRY_DATE);
    }
}

TEST_F(SupplierFiles, ABatchThatWasSoldOutLongAgoSaysNothingOfNewGoods)
{
    TDelivery Known;
    Head(Known);
    Line(Known, Syrup, 1, "L1");
    Known.Save();
    const QDate Then = Known.Items[0].EXPIRY_DATE, InFile(2035, 1, 1);
    const auto Receive = [&] {
        auto Delivery = Read(Text("1S|" + Syrup.CYR_NAME() + "|2||10|9|20350101|L1||14"));
        Delivery->MakeLots();
        return Delivery;
    };
    const auto OnShelf = Receive();
    EXPECT_THAT(OnShelf->OtherExpiries().toStdString(), HasSubstr("във файла е 01.01.2035"));
    OnShelf->TakeFilesExpiries();
    EXPECT_EQ(OnShelf->Items[0].EXPIRY_DATE, InFile);

    Sell(Known.Items[0].ID, 1);
    const auto New = Receive();
    EXPECT_EQ(New->OtherExpiries(), "");
    New->Store();
    EXPECT_EQ(std::pair(Lot(Known.Items[0].ID).EXPIRY_DATE, Lot(New->Items[0].ID).EXPIRY_DATE),
              std::pair(Then, InFile));
}

TEST_F(SupplierFiles, AShortExpiryIsRemarkedAlsoWhenItIsTheFilesThatWasTaken)
{
    TDelivery Known;
    Head(Known);
    Line(Known, Syrup, 1, "L1");
    Known.Save();
    const QString Soon = N18Date().addDays(40).toString("yyyyMMdd");
    const auto Delivery = Read(Text("1S|" + Syrup.CYR_NAME() + "|2||10|9|" + Soon + "|L1||14"));
    Delivery->MakeLots();
    Delivery->TakeFilesExpiries();
    ASSERT_EQ(Delivery->Infos.size(), 1);
    EXPECT_EQ(Delivery->Infos[0].InfoType, itShortExpiry);
}

TEST_F(SupplierFiles, GoodsWithoutANumberOfTheirOwnKeepTheirExpiry)
{
    for (const QString No : {"1", "-", "--"}) {
        TDelivery OnShelf;
        Head(OnShelf);
        Line(OnShelf, Syrup, 1, No);
        OnShelf.Save();
        const QDate Then = OnShelf.Items[0].EXPIRY_DATE;
        auto New = Read(Text("1S|" + Syrup.CYR_NAME() + "|2||10|9|20350101|" + No + "||14\n1S|" +
                             Syrup.CYR_NAME() + "|2||10|9|20360101|" + No + "||14"));
        New->MakeLots();
        EXPECT_EQ(New->OtherExpiries(), "");
        New->Store();
        EXPECT_EQ(std::tuple(Lot(OnShelf.Items[0].ID).EXPIRY_DATE, Lot(New->Items[0].ID).EXPIRY_DATE,
                             Lot(New->Items[1].ID).EXPIRY_DATE),
                  std::tuple(Then, QDate(2035, 1, 1), QDate(2036, 1, 1)))
            << No.toStdString();
    }
}

TEST_F(SupplierFiles, WhatCantBeReadIsRefusedWithItsReason)
{
    const std::tuple<const char*, QByteArray, const char*> Cases[] = {
        {"1.S$$", "", "Файлът не съдържа данни!"},
        {"1.S$$", "a;b;c", "Ред 1: редът е непълен"},
        {"1.S$$", QByteArray("1\0S", 3), "файлът не е текст"},
        {"1.avd", Xml("<payment_date>31.02.2026</payment_date>", ""), "payment_date „31.02.2026“ не е дата"},
        {"1.avd", Xml("<payment_date>01.04.2026</payment_date>", "<article><quantity>1"),
         "Ред 2: позицията е прекъсната"},
    };
    for (const auto& [Name, Bytes, Reason] : Cases)
        EXPECT_THAT([&] { ImportDeliveryFile(Put(Name, Bytes), Multiplying); },
                    testing::ThrowsMessage<EError>(HasSubstr(Reason)));
    EXPECT_REFUSAL(ImportDeliveryFile(Put("1.S$$", Text(SyrupLine)), 4711),
                   "Въведете го в номенклатурата и прочетете");
    EXPECT_EQ(Files(), "1.avd 1.S$$");
}

TEST_F(SupplierFiles, NamesAreReadAsASpreadsheetOfAnyWindowsSavesThem)
{
    const QString Line = "1S|Нов сироп|2||10|9|20350101|L1||14";
    const QString Tabbed = QString(Line).replace('|', '\t');
    QByteArray Wide("\xFF\xFE");
    for (const QChar Sign : Tabbed)
        Wide.append(char(Sign.unicode() & 0xFF)).append(char(Sign.unicode() >> 8));
    for (const QByteArray& Saved : {Text(Line), Tabbed.toUtf8(), "\xEF\xBB\xBF" + Tabbed.toUtf8(), Wide}) {
        const auto Delivery = Read(Saved);
        EXPECT_EQ(Delivery->Lines[0].FileArticleName, "Нов сироп");
        EXPECT_EQ(Delivery->Lines[0].SupplierCode, "1");
    }
}

TEST_F(SupplierFiles, XmlLinesAreMatchedAndKeepTheirRebates)
{
    const auto Article = [](const QString& Key) {
        return "<article>" + Key +
               "<quantity>2</quantity><price>10</price><price_with_discount>10</price_with_discount>"
               "<sale_price>14</sale_price><expiry_date>30.06.2035</expiry_date><discount>5</discount></article>\n";
    };
    const auto Delivery =
        Read(Xml("<payment_date>01.04.2099</payment_date><special_form_no>123456789012</special_form_no>"
                 "<special_form_date>01.03.2026</special_form_date><rebate_discount>T</rebate_discount>"
                 "<rebate_amount>1,5</rebate_amount>",
                 Article("<barcode1>" + Syrup.BARCODE1() + "</barcode1><description>Нов</description>") +
                     Article("<nzok_code>" + Funded.NZOK_CODE().toLower() + "</nzok_code>") +
                     Article("<supplier_code>9</supplier_code><cyr_name>" + Tablets.ANAME().toLower() +
                             "</cyr_name>")),
             "a.avd");
    Delivery->MakeLots();
    Delivery->Store();

    EXPECT_TRUE(Delivery->Infos.empty());
    EXPECT_EQ(Read(Xml("<payment_date>02.03.2026</payment_date>", Article("")), "b.avd")->PAYMENT_DATE(),
              N18Date())
        << "paid in cash";
    const QString DueToday = N18Date().toString("'<payment_date>'dd.MM.yyyy'</payment_date>'");
    EXPECT_GT(Read(Xml(DueToday, Article("")), "c.avd")->PAYMENT_DATE(), N18Date()) << "isn't paid yet";
    EXPECT_EQ(RowsOf(R"(DELIVERY WHERE INVOICE_NO = '77' AND IS_REBATE = 'T' AND REBATE_AMOUNT = 1.5
                      AND SPECIAL_FORM_NO = '3456789012' AND INVOICE_DATE = '2026-03-02' AND TOTAL_BUY_PRICE = 72)"),
              1);
    for (int At = 0; const TArticle* Expected : {&Syrup, &Funded, &Tablets}) {
        const TDeliveryItem Stored = Lot(Delivery->Items[At++].ID);
        EXPECT_EQ(Stored.ARTICLE_ID, Expected->ID());
        EXPECT_EQ(Stored.QUANTITY_LEFT, 2 * Expected->AtomicMeasureFactor());
        EXPECT_EQ(Stored.REBATE, 5);
        EXPECT_EQ(Stored.STICKER, "SA");
    }
    EXPECT_EQ(RowsOf("ARTICLE WHERE DESCRIPTION = 'Нов'"), 1);
    EXPECT_EQ(RowsOf("SUPPLIER_CODE WHERE SUPPLIER_ID = 3"), 1) << "lines without a code teach nothing";
}

TEST_F(SupplierFiles, AnArticleThatTheFundNoLongerListsIsNotMatchedForIt)
{
    LinkSupplierCode(Multiplying, Funded.ID(), "8");
    Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'F' WHERE ID = :ID", {{"ID", Funded.ID()}});
    const QByteArray Line = Text("8K|Нещо|1||1|1||");
    EXPECT_EQ(Read(Line, "1.K$$")->Lines[0].ARTICLE_ID, -1);
    EXPECT_EQ(Read(Line, "1.S$$")->Lines[0].ARTICLE_ID, Funded.ID());
}

TEST_F(SupplierFiles, EachSourceGivesItsPrice)
{
    const Currency Last =
        Lot(GetQueryValue(R"(SELECT MAX(L.ID) FROM DELIVERY_ITEM L JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                             WHERE L.ARTICLEID = :ID AND D.DEL_TYPE_ID = 1)",
                          {{"ID", Syrup.ID()}})
                .toInt())
            .SALE_PRICE;
    Change("UPDATE SUPPLIER SET SUPPLIER_OVERRATE = 50");
    Change("UPDATE ARTICLE SET MAX_OVERRATE = 25 WHERE ID = :ID", {{"ID", Syrup.ID()}});
    General.SetAdditionalPriceToDeliverySalePriceDirectSale(1);
    General.SetOVERRATE_GROUP_B(10);
    General.SetOVERRATE_GROUP_A(10);
    AppOptions->SetUseAutoDelExtPricingInfo(true);
    const std::tuple<int, const char*, Currency, TPriceSourceType> Cases[] = {
        {0, "1/2/3", 14, psFile},
        {1, "1/2/3", Currency(13.5), psArticle},
        {1, "2/1", Currency(16.2), psSupplier},
        {1, "", Currency(11.88), psPriceGroups},
        {2, "", Last, psLastPrice},
        {3, "", Currency(11.5), psDefaultPrice},
        {4, "", 13, psHardOverrate},
    };
    for (const auto& [Source, Priorities, Price, From] : Cases) {
        SCOPED_TRACE(From);
        General.SetAD_PRICE_SOURCE(Source);
        General.SetFreeSalePricingPriorityList(Priorities);
        const auto Delivery = Read(Text(SyrupLine));
        Delivery->ShowSalePrice(Delivery->Lines[0]);
        Delivery->MakeLots();
        EXPECT_EQ(Delivery->Lines[0].PriceSourceType, From);
        EXPECT_EQ(Delivery->Lines[0].ShownSalePrice, Price);
        EXPECT_EQ(Delivery->Items[0].SALE_PRICE, Price);
        EXPECT_EQ(Delivery->Items[0].BUY_PRICE, Currency(10.8));
        EXPECT_EQ(Delivery->Items[0].SUPPLIER_DISCOUNT, 10);
    }
}

TEST_F(SupplierFiles, ALinesArticleAgreesWithItsWholeRecord)
{
    Change("INSERT INTO SUPPLIER_AUTO_DEL_MEASURE VALUES (900, :MEASURE, :ID, :SUPPLIER)",
           {{"MEASURE", Tablets.AtomicMeasureID()}, {"ID", Tablets.ID()}, {"SUPPLIER", Multiplying}});
    for (const QString& ID : FillStringsFromQuery("SELECT ID FROM ARTICLE WHERE ID > 0", "ID")) {
        SCOPED_TRACE(ID.toInt());
        TArticle Whole;
        Whole.Load(ID.toInt());
        for (const int Supplier : {int(Multiplying), 5})
            EXPECT_EQ(LoadDeliveredArticle(Whole.ID(), Supplier)
                          .Article->GetAutoDeliveryMeasureForSupplier(Supplier),
                      Whole.GetAutoDeliveryMeasureForSupplier(Supplier));
        const TDeliveredArticle Found = LoadDeliveredArticle(Whole.ID(), Multiplying);
        EXPECT_EQ(Found.LastFreeSalePrice, Whole.LAST_DELIVERY_ITEM_SALE_PRICE());
        for (const char* Property : {"ID",
                                     "VAT",
                                     "GROUP_ID",
                                     "PRODUCER_ID",
                                     "SHELF_ID",
                                     "IS_MEDICINE",
                                     "IS_DRUG",
                                     "WITH_PRESCRIPTION_ONLY",
                                     "IS_MINISTRY_PRICE",
                                     "BASE_PRICE",
                                     "DIRECT_SALE_MAX_PRICE",
                                     "MAX_OVERRATE",
                                     "DEFAULT_NZOK_SALE_PRICE",
                                     "NZOK_CODE",
                                     "NZOK_SHELF_ID",
                                     "PRODUCT_GROUP_ID",
                                     "MAX_PRICE",
                                     "REINBURSEMENT",
                                     "IS_FULLY_PAID",
                                     "AtomicMeasureFactor",
                                     "PackMeasureID"})
            EXPECT_EQ(Found.Article->property(Property), Whole.property(Property)) << Property;
    }
    EXPECT_FALSE(LoadDeliveredArticle(999'999, Multiplying).Article);
}

TEST_F(SupplierFiles, WhatTheSupplierCountsInTabletsIsStoredByThePack)
{
    Change("UPDATE ARTICLE SET AUTO_DELIVERY_MEASURE_ID = :MEASURE WHERE ID = :ID",
           {{"MEASURE", Tablets.AtomicMeasureID()}, {"ID", Tablets.ID()}});
    for (const bool ShowsPricing : {false, true}) { // prices are typed for a pack in both modes
        constexpr int Typed = 7;
        AppOptions->SetUseAutoDelExtPricingInfo(ShowsPricing);
        const auto Delivery =
            Read(Text(QString("1S|%1|25||0.4|0.4||A||0.6\n").arg(Tablets.CYR_NAME()).repeated(2)));
        TAutomaticDeliveryConfirmForm Form(*Delivery);
        TDataSet& Lines = GridRows(Form, "dgrDeliveryItems");
        EnterCell(Lines, 0, "SALE_PRICE", Typed);
        EnterCell(Lines, 1, "SALE_PRICE", Typed);
        EnterCell(Lines, 1, "OVERRIDE_PRICE", false);
        Answers.Click("No"); // a single Esc doesn't lose typed prices
        Form.CloseWith(mrCancel);
        EXPECT_THAT(Answers.Last(), HasSubstr("Въвели сте продажни цени"));
        RunAction(Form, "acImport");
        ASSERT_EQ(Delivery->Items.size(), 2u);
        EXPECT_EQ(Lot(Delivery->Items[0].ID).QUANTITY, 25);
        EXPECT_EQ(Lot(Delivery->Items[0].ID).SUPPLIER_UNIT_PRICE, 4);
        EXPECT_EQ(Lot(Delivery->Items[0].ID).SALE_PRICE, 7);
        EXPECT_EQ(Lot(Delivery->Items[1].ID).SALE_PRICE, 6);
    }
}

TEST_F(SupplierFiles, ANewArticleLeadsToTheNextUnknownLineOrStaysForItsPrice)
{
    const auto Delivery =
        Read(Text("7S|Нова стока 1|1|ОП|10|9|20350101|A||14\n" + SyrupLine +
                  "8S|Нова стока 2|1|ОП|10|9|20350101|A||14\n" + QString(SyrupLine).replace("1S", "2S")));
    TAutomaticDeliveryConfirmForm Form(*Delivery);
    Activate(Form);
    TDataSet& Lines = GridRows(Form, "dgrDeliveryItems");
    Lines.SetFilter({{{"ARTICLE_NAME_INV"}, EIs::Containing, "няма такава"}});
    Answers.Click("OK");
    RunAction(Form, "acImport");
    EXPECT_THAT(Answers.Last(), HasSubstr("позиции без съответствие"));
    Lines.SetFilter({});
    Lines.First();
    for (int Time = 0; Time < 2; ++Time) {
        Answers.Do([](TForm& Card) { RunAction(Card, "acOK"); });
        RunAction(Form, "acNewArticle");
        EXPECT_EQ(Lines["ARTICLE_NAME_INV"].AsString(), "Нова стока 2");
    }
    EXPECT_GT(Lines["ARTICLE_ID"].AsInteger(), 0);
}

TEST_F(SupplierFiles, TwoNamesUnderOneCodeAreTold)
{
    const auto Delivery = Read(Text("7S|Крем с роза|1|ОП|10|9|20350101|A||14\n"
                                    "7S|Крем с лайка|1|ОП|10|9|20350101|A||14\n"));
    TAutomaticDeliveryConfirmForm Form(*Delivery);
    Answers.Do([](TForm& Card) { RunAction(Card, "acOK"); });
    Answers.Click("OK");
    RunAction(Form, "acNewArticle");
    EXPECT_THAT(Answers.Last(), HasSubstr("Крем с лайка"));
}

TEST_F(SupplierFiles, UnreadablePricesAndNegativeQuantitiesDoNotBecomeStock)
{
    const auto Delivery =
        Read(Text("1S|" + Syrup.CYR_NAME() + "|1||3.3З|3||A\n2S|" + Tablets.CYR_NAME() + "|-5||2|2||B\n"));
    ASSERT_EQ(Delivery->Lines.Count(), 1);
    EXPECT_THAT(Delivery->FormatFaults().join('\n').toStdString(), HasSubstr("отрицателно"));
    Delivery->Lines[0].TypedSalePrice = 5;
    EXPECT_REFUSAL(Delivery->MakeLots(), "не може да бъде прочетена от файла") << "the goods aren't free";
    Delivery->Lines[0].TypeBuyPrice(3);
    Delivery->MakeLots();
    EXPECT_EQ(Delivery->Items[0].SALE_PRICE, 5);
    EXPECT_EQ(Delivery->Items[0].BUY_PRICE, Currency(3.6));
}

TEST_F(SupplierFiles, FreeGoodsZeroPricesAndLimitsAreRemarked)
{
    General.SetUseAvgBuyPricesForRebateAutoDel(true);
    Change("UPDATE ARTICLE SET DIRECT_SALE_MAX_PRICE = 13 WHERE ID = :ID", {{"ID", Syrup.ID()}});
    const auto Delivery = Read(Text(SyrupLine + "1S|" + Syrup.CYR_NAME() + "|1||0|0|" +
                                    N18Date().addDays(100).toString("yyyyMMdd") + "|L2\n2S|" +
                                    Tablets.CYR_NAME() + "|1||0|0||\n"));
    Delivery->MakeLots();
    EXPECT_EQ(Delivery->Items[0].BUY_PRICE, Currency(7.2));
    EXPECT_EQ(Delivery->Items[1].SUPPLIER_UNIT_PRICE, 10);
    EXPECT_EQ(Delivery->Items[2].SALE_PRICE, Tablets.LAST_DELIVERY_ITEM_SALE_PRICE());
    std::vector<TInfoType> Types;
    for (const TInfoItem& Info : Delivery->Infos)
        Types.push_back(Info.InfoType);
    EXPECT_THAT(Types, ElementsAre(itAboveFreeSalePrice, itNoSalePrice, itShortExpiry, itNoSalePrice));
}

TEST_F(SupplierFiles, TheSecondFileMatchesByTheCodesLearnedFromTheFirst)
{
    const QString Unknown = "2S|МИГРЕН. ТБ.|3||4|4|20350101|M||6\n";
    const int Stock = GetArticleQuantityLeft(Tablets.ID(), dkFreeSale);
    Answers.Do([&](TForm& Form) {
        Answers.Click("OK");
        RunAction(Form, "acImport");
        EXPECT_THAT(Answers.Last(), HasSubstr("позиции без съответствие"));
        EXPECT_EQ(GridRows(Form, "dgrDeliveryItems").Row(), 1) << "F6 must not link a line that is known";
        Answers.Do([&](TForm& Lookup) {
            Lookup.findChild<TGrid*>()->DataSet()->Locate("ID", Tablets.ID());
            Lookup.CloseWith(mrOk);
        });
        RunAction(Form, "acLink");
        ExpectFinish();
        RunAction(Form, "acImport");
    });
    EXPECT_TRUE(ImportDeliveryFile(Put("1.S$$", Text(SyrupLine + Unknown + Unknown)), Multiplying));
    EXPECT_EQ(GetArticleQuantityLeft(Tablets.ID(), dkFreeSale), Stock + 60);

    const TDeliveryFile Again = Put("1.S$$", Text(Unknown + "1S|Друго име|1||1|1||||2\n"));
    Answers.Click("No");
    EXPECT_FALSE(ImportDeliveryFile(Again, Multiplying));
    EXPECT_THAT(Answers.Last(), HasSubstr("със същия номер на фактура"));
    Answers.Click("Yes");
    Answers.Click("acImport");
    ExpectFinish();
    EXPECT_TRUE(ImportDeliveryFile(Again, Multiplying));
    EXPECT_EQ(Files(), "1 (2).SI$ 1.SI$");
}

TEST_F(SupplierFiles, APowerCutBehindTheImportLeadsBackToTheLastWindow)
{
    struct TPowerCut {};
    Answers.Click("acImport");
    Answers.CloseWith(mrCancel);                   // the remarks
    Answers.Do([](TForm&) { throw TPowerCut(); }); // here the days until the payment are typed
    EXPECT_THROW(ImportDeliveryFile(Put("1.S$$", Text(SyrupLine)), Multiplying), TPowerCut);

    Answers.Click("OK", "била записана преди прекъсването");
    Answers.Do([](TForm& Form) {
        Enter(Form, "edPayAfter", "50");
        RunAction(Form, "acOK");
    });
    Answers.Click("acCancel"); // begins no other delivery
    ReceiveFreeSaleGoods();
    EXPECT_EQ(RowsOf("DELIVERY WHERE SUPPLIER_ID = 3 AND PAYMENT_DATE = CURRENT_DATE + 50"), 1);
}

TEST_F(SupplierFiles, AFailureLeavesDeliveriesCodesAndFileAsTheyWere)
{
    LinkSupplierCode(Multiplying, Tablets.ID(), "T");
    const int Deliveries = RowsOf("DELIVERY");
    Answers.Do([&](TForm& Form) {
        LinkSupplierCode(Multiplying, Funded.ID(), "2"); // linked at another workstation
        Answers.Click("OK");
        RunAction(Form, "acImport");
        EXPECT_THAT(Answers.Last(), HasSubstr("вече използва този код"));
        RunAction(Form, "acCancel");
    });
    EXPECT_FALSE(ImportDeliveryFile(Put("1.S$$", Text(SyrupLine + "2S|" + Tablets.CYR_NAME() + "|1||1|1||")),
                                    Multiplying));
    EXPECT_EQ(RowsOf("DELIVERY"), Deliveries);
    EXPECT_EQ(RowsOf("SUPPLIER_CODE WHERE SUPPLIER_ID = 3"), 2);
    EXPECT_EQ(Files(), "1.S$$");
}

TEST_F(SupplierFiles, TheSampleXmlFileIsReceivedFromItsFolder)
{
    Put("a.avd", ReadFile(SourcePath("Database/sample/supplier-files/0002009002.avd")));
    const std::unique_ptr<TForm> Form(NewAutomaticDeliveryForm());
    Answers.Choose({Folder.path()});
    RunAction(*Form, "acFromHard");
    Answers.Click("acImport");
    ExpectFinish();
    RunAction(*Form, "acImport");
    EXPECT_TRUE(Answers.Seen().join(' ').contains("приключи без грешки"));
    EXPECT_EQ(RowsOf("DELIVERY WHERE SUPPLIER_ID = 2 AND INVOICE_NO = '0002009002'"), 1);
    EXPECT_TRUE(GridRows(*Form, "dgrFiles").IsEmpty());
    EXPECT_EQ(Files(), "a.A~~");
}

TEST_F(SupplierFiles, AFileThatIsRefusedStaysCurrent)
{
    for (const char* No : {"1", "2"})
        Put(No + QString(".avd"), QByteArray("<document>") + No + "</document><delivery_type>F</delivery_type>");
    const std::unique_ptr<TForm> Form(NewAutomaticDeliveryForm());
    Answers.Choose({Folder.path()});
    RunAction(*Form, "acFromHard");
    TDataSet& Listed = GridRows(*Form, "dgrFiles");
    Listed.Last();
    Answers.Click("OK");
    RunAction(*Form, "acImport");
    EXPECT_EQ(Listed["INVOICE_NO"].AsString(), "2");
}

TEST_F(SupplierFiles, ADespatchAdviceNamesItsArticles)
{
    LinkSupplierCode(Multiplying, Funded.ID(), "F");
    Change("UPDATE OR INSERT INTO SUPPLIER_ADD (ID, GLN) VALUES (3, '380')");
    const auto Line = [](const QString& Item, const QString& More = {}) {
        return "<Line><line-item><LineNumber>1</LineNumber>" + Item + "</line-item>" + More + "</Line>\r\n";
    };
    const QString OwnCode = "<BuyerItemCode>" + QString::number(Tablets.ID()) + "</BuyerItemCode>";
    Put("a.xml",
        ("<Document-DespatchAdvice><DespatchAdvice-Parties><Seller><ILN>380</ILN></Seller>"
         "</DespatchAdvice-Parties><Packing-Sequence>" +
         Line("<EAN>" + Syrup.BARCODE1() + "</EAN><QuantityDespatched>2.5</QuantityDespatched>" + OwnCode) +
         Line(OwnCode) +
         Line("<SupplierItemCode>F</SupplierItemCode>",
              "<Line-Order><BuyerOrderNumber>41</BuyerOrderNumber></Line-Order>") +
         "</Packing-Sequence></Document-DespatchAdvice>")
            .toUtf8());
    Answers.Choose({Folder.filePath("a.xml")});
    Answers.Do([&](TForm& Form) {
        const TDataSet& Lines = GridRows(Form, "dgrOrderItems");
        for (int Row = 0; const TArticle* Expected : {&Syrup, &Tablets, &Funded})
            EXPECT_EQ(Lines.Value(Row++, "ARTICLE_NAME"), Expected->CYR_NAME());
        EXPECT_EQ(Lines.Value(0, "QUANTITY_DESPATCHED"), 2.5);
        EXPECT_EQ(Find<QLineEdit>(Form, "edBuyerOrderNumber")->text(), "41");
        EXPECT_TRUE(Find<QLineEdit>(Form, "edUltimateConsigneeILN")->isHidden());
        RunAction(Form, "acClose");
    });
    ShowDespatchAdvice();

    Put("a.xml", "<Document-Order></Document-Order>");
    Answers.Choose({Folder.filePath("a.xml")});
    EXPECT_REFUSAL(ShowDespatchAdvice(), "Невалиден тип на XML-файл");
}

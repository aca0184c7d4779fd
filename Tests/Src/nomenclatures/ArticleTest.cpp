#include "Src/nomenclatures/articles/Article.h"
#include "Library/streams/DVBinWriter.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QMetaProperty>

namespace {

constexpr int Tablets = 1; // the first article of the sample: 20 tablets in 2 blisters

using Articles = TOpenPharmacyTest;

} // namespace

TEST(ArticleMeasures, WriteAndReadQuantities)
{
    const TArticleMeasures Measures{{1, 1, 1}, {2, 3, 2}, {3, 2, 20, true}};
    const struct {
        int MeasureID, Quantity;
        const char* Text;
    } Cases[] = {{1, 45, "2/0/5"}, {1, 40, "2"},   {1, 50, "2/1"},     {1, 5, "0/0/5"},
                 {1, 0, "0"},      {2, 45, "4/5"}, {1, -45, "-2/0/5"}, {99, 45, "2/0/5"}};
    for (const auto& Case : Cases) {
        EXPECT_EQ(QuantityToMeasuresText(Case.Quantity, Case.MeasureID, Measures), Case.Text);
        int Quantity = 0;
        EXPECT_TRUE(ParseMeasuresQuantity(Case.Text, Quantity, Case.MeasureID, Measures)) << Case.Text;
        EXPECT_EQ(Quantity, Case.Quantity);
    }
    int Quantity = 7;
    EXPECT_TRUE(ParseMeasuresQuantity("2 / 5", Quantity, 1, Measures));
    EXPECT_EQ(Quantity, 90) << "two packs and five blisters";
    for (const char* Text : {"", "2//5", "2/x", "1.5", "200000000"})
        EXPECT_FALSE(ParseMeasuresQuantity(Text, Quantity, 1, Measures)) << Text;
    EXPECT_EQ(Quantity, 90);
}

TEST_F(Articles, KeepAllThatBelongsToThem)
{
    TArticle Article;
    Article.MakeNew(30, "таблетка");
    Article.SetCYR_NAME("Д'Артанова билка 500 мг");
    Article.SetANAME("D'Artan 500 mg");
    Article.SetDIRECT_SALE_MAX_PRICE(Currency(12.34));
    Article.SetIS_MEDICINE(true);
    Article.SetDRUG_TYPE_ID(2);
    Article.SetNZOK_CODE("CF123");
    Article.SetREINBURSEMENT(Currency(3.5));
    Article.SetADDITIONAL_INFO("С храна");
    Article.SetNSCRLP_IS_PRIL2(true);
    Article.SetBlockedForDirectSale({2});
    Article.SetSupplierAutoDeliveryMeasures({{3, 2}});
    Article.GetSubstitudes().AddArticle(Tablets);
    TArticlePromotion& Promotion = Article.Promotions.Add();
    Promotion.SetDISCOUNT_PERCENT(5);
    Promotion.SetSTART_DATE(QDateTime(QDate(2026, 3, 1), QTime(8, 0)));
    Article.RepeatablePromotions.SetGiveRepeatablePromotion(true);
    Article.RepeatablePromotions.Weekdays[1].SetDiscount(10);
    ASSERT_EQ(Article.Validate(), "");
    Article.Save();

    EXPECT_EQ(There(QString("SELECT IS_DRUG FROM ARTICLE WHERE ID = %1").arg(Article.ID())),
              Article.IS_DRUG() ? "T" : "F");
    TArticle Stored;
    ASSERT_TRUE(Stored.Load(Article.ID()));
    for (int At = 1; At < Article.metaObject()->propertyCount(); ++At) {
        const QMetaProperty Property = Article.metaObject()->property(At);
        EXPECT_EQ(Property.read(&Stored), Property.read(&Article)) << Property.name();
    }
    EXPECT_FALSE(Stored.IsModified());
    EXPECT_EQ(Stored.Measures(), Article.Measures());
    EXPECT_EQ(Stored.AtomicMeasureFactor(), 30);
    EXPECT_TRUE(Stored.BlockedForDirectSale().IsBlocked(2));
    EXPECT_EQ(Stored.GetAutoDeliveryMeasureForSupplier(3), Stored.AtomicMeasureID());
    EXPECT_EQ(Stored.GetAutoDeliveryMeasureForSupplier(4), Stored.PackMeasureID());
    EXPECT_EQ(Stored.GetSubstitudes().IndexOfArticle(Tablets), 0);
    ASSERT_EQ(Stored.Promotions.Count(), 1);
    EXPECT_FALSE(Stored.Promotions[0].END_DATE().isValid());
    EXPECT_TRUE(Stored.RepeatablePromotions == Article.RepeatablePromotions);

    Stored.SetNZOK_CODE("");
    Stored.Promotions.Take(0);
    Stored.SetBlockedForDirectSale({});
    Stored.Save();
    ASSERT_TRUE(Article.Load(Stored.ID()));
    EXPECT_FALSE(Article.HasNZOKData());
    EXPECT_EQ(Article.Promotions.Count(), 0);
    EXPECT_EQ(Article.BlockedForDirectSale().size(), 0);

    Change("INSERT INTO DELIVERY_ORDER (ID) VALUES (99999)");
    Change("INSERT INTO DELIVERY_ORDER_ITEM VALUES (99999, 99999, :ID, 0, 1, 0)", {{"ID", Article.ID()}});
    EXPECT_REFUSAL(Article.Delete(), "Стоката участва в документи и не може") << "it is ordered";
    Change("DELETE FROM DELIVERY_ORDER_ITEM WHERE ID = 99999");
    Article.Delete();
    EXPECT_FALSE(Stored.Load(Article.ID()));
}

TEST_F(Articles, TravelPackedWithTheirMeasures)
{
    TArticle Article, Arrived;
    ASSERT_TRUE(Article.Load(Tablets));
    QBuffer Stream;
    Stream.open(QIODevice::ReadWrite);
    Article.SaveToPackedStream(Stream);
    Stream.seek(0);
    Arrived.LoadFromPackedStream(Stream);
    EXPECT_EQ(Arrived.CYR_NAME(), Article.CYR_NAME());
    EXPECT_EQ(Arrived.Measures(), Article.Measures());
}

// The chain's server knows the values only by their order. So a new column of an article belongs in the
// second list of its table, which isn't sent.
TEST_F(Articles, TravelInTheOrderThatTheServerKnows)
{
    TArticle Article;
    const QMetaObject& Class = TArticle::staticMetaObject;
    for (int At = Class.propertyOffset(); At < Class.propertyCount(); ++At) {
        const QMetaProperty Property = Class.property(At);
        const int Number = qChecksum(QByteArrayView(Property.name())) % 100;
        if (Property.metaType() == QMetaType::fromType<Currency>())
            Property.write(&Article, QVariant::fromValue(Currency(Number)));
        else if (Property.typeId() == QMetaType::QString)
            Property.write(&Article, QString(Property.name()).right(3));
        else
            Property.write(&Article, Number);
    }
    QBuffer Stream;
    Stream.open(QIODevice::WriteOnly);
    TDVBinWriter Writer(&Stream);
    Article.WriteToStream(Writer);
    EXPECT_EQ(QString(Stream.data().toHex()),
              "02ff0603414d450603414d4506034445310603444532023a020f0603494f4e0500000000000000e80340090229090603"
              "494341060349545906034f444510a04a0b00000000000910b0000900000000000500000000000000ec04400500000000"
              "00000080034010e0e60b0000000000103075000000000000090902130902450248050000000000000084054005000000"
              "00000000e00340020c0902ff06034f4445022110601f0d00000000001050340300000000001060ea00000000000010d0"
              "dd06000000000010e0e60b00000000000262022c02450242090909090909090500000000000000960540050000000000"
              "0000a605400902160500000000000000be054002580500000000000000b803400500000000000000a805400500000000"
              "000000b00440023802ff06034e464f0909090902ff0603414d450603494e4e060350525506034f44451000350c000000"
              "0000090909090200");
}

TEST_F(Articles, TakeTheirQuantitiesToANewAtomicMeasure)
{
    const auto Left = [] {
        return GetQueryValue(
                   "SELECT SUM(QUANTITY_LEFT), SUM(QUANTITY) FROM DELIVERY_ITEM WHERE ARTICLEID = 1")
            .toList();
    };
    const QVariantList Before = Left();
    ASSERT_GT(Before[0].toInt(), 0);
    TArticle Article;
    ASSERT_TRUE(Article.Load(Tablets));
    TArticleMeasures Measures = Article.Measures();
    Measures.back().Factor = 40;
    Article.SetMeasures(Measures);
    Article.Save();
    EXPECT_EQ(Left()[0].toInt(), 2 * Before[0].toInt());
    EXPECT_EQ(Left()[1].toInt(), 2 * Before[1].toInt());

    LeaveInLots(3, "ID = (SELECT MIN(ID) FROM DELIVERY_ITEM WHERE ARTICLEID = 1)");
    const QVariantList Odd = Left();
    Measures.back().Factor = 20;
    Article.SetMeasures(Measures);
    EXPECT_REFUSAL(Article.Save(), "които не могат да бъдат изразени в новата") << "three halves of a tablet";
    EXPECT_EQ(Left(), Odd);
    EXPECT_EQ(GetQueryValue("SELECT MAX(FACTOR) FROM MEASURE WHERE ARTICLE_ID = 1").toInt(), 40);
}

TEST_F(Articles, KeepTheMeasuresThatAnotherCardHasGivenThem)
{
    TArticle Here, HereToo, Elsewhere;
    for (TArticle* Card : {&Here, &HereToo, &Elsewhere})
        ASSERT_TRUE(Card->Load(Tablets));
    TArticleMeasures Measures = Here.Measures();
    Measures.back().Factor = 40;
    Elsewhere.SetMeasures(Measures);
    Elsewhere.Save();
    Measures.back().Factor = 60;
    Here.SetMeasures(Measures);
    EXPECT_THAT([&] { Here.Save(); }, testing::ThrowsMessage<EError>(
                                          testing::HasSubstr("Друго работно място междувременно промени")));
    HereToo.SetDESCRIPTION("само това");
    HereToo.Save();
    EXPECT_EQ(AtomicFactor(LoadArticleMeasures(Tablets)), 40);
}

TEST_F(Articles, RefuseWhatWouldConfuseThem)
{
    const QString Taken = GetQueryValue("SELECT BARCODE1 FROM ARTICLE WHERE ID = 2").toString();
    const struct {
        const char* Property;
        QVariant Value;
    } Cases[] = {
        {"CYR_NAME", " "}, {"BARCODE2", Taken}, {"BARCODE2", '0' + Taken}, // as the square code gives it
        {"BARCODE2", "2"}, {"NZOK_CODE", "1"},  {"MAX_RESERVE", 1}};
    for (const auto& Case : Cases) {
        TArticle Article;
        ASSERT_TRUE(Article.Load(Tablets));
        Article.SetMIN_RESERVE(2);
        EXPECT_EQ(Article.Validate(), "");
        Article.setProperty(Case.Property, Case.Value);
        Answers.Click("OK");
        EXPECT_EQ(Article.Validate(), Case.Property);
    }
}

TEST_F(Articles, CanBeSavedWhereAnImportGaveTwoOfThemOneCode)
{
    Change("UPDATE ARTICLE SET BARCODE2 = '0' || (SELECT BARCODE1 FROM ARTICLE WHERE ID = 2) WHERE ID = :ID",
           {{"ID", Tablets}});
    for (const int ID : {Tablets, 2}) {
        TArticle Article;
        ASSERT_TRUE(Article.Load(ID));
        Article.SetMIN_RESERVE(2);
        EXPECT_EQ(Article.Validate(), "");
    }
}

TEST_F(Articles, KeepTheirReserveWhenItsMeasureGoes)
{
    TArticle Article;
    Article.MakeNew();
    const TArticleMeasures Packs = Article.Measures();
    TArticleMeasures WithBlisters = Packs;
    WithBlisters.push_back(MakeMeasure(900001, 2, 3));
    Article.SetMeasures(WithBlisters);
    Article.SetMIN_RESERVE_MEASURE_ID(900001);
    Article.SetMIN_RESERVE(8);
    Article.SetMAX_RESERVE(21);
    Article.SetMIN_RESERVE_NZOK(5); // in packs
    Article.SetMeasures(Packs);
    EXPECT_EQ(std::tuple(Article.MIN_RESERVE(), Article.MAX_RESERVE(), Article.MIN_RESERVE_NZOK()),
              std::tuple(3, 7, 5));
    EXPECT_EQ(Article.MIN_RESERVE_MEASURE_ID(), Article.PackMeasureID());
}

TEST_F(Articles, HaveAnyNumberOfBarcodes)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(Tablets));
    Article.SetBARCODE2("");
    EXPECT_TRUE(Article.AddBarcode("111"));
    EXPECT_TRUE(Article.AddBarcode("222"));
    Article.Save();
    EXPECT_EQ(Article.BARCODE2(), "111");
    for (const QString& Barcode : {Article.BARCODE1(), QString("111"), QString("222")})
        EXPECT_EQ(FindArticleIDByBarcode(Barcode), Tablets);

    TArticle Other;
    ASSERT_TRUE(Other.Load(2));
    Answers.Click("OK");
    EXPECT_FALSE(Other.AddBarcode("222"));
    DeleteAdditionalBarcode("222", Tablets);
    EXPECT_EQ(FindArticleIDByBarcode("222"), -1);
    EXPECT_TRUE(Other.AddBarcode("222"));
}

TEST_F(Articles, GiveTheBestPromotionOfAMoment)
{
    TArticle Article;
    const QDate Tuesday(2026, 3, 3);
    const auto Terms = [&](QTime Time, int Days = 0) {
        const auto Found = Article.GetPromotionForDate(QDateTime(Tuesday.addDays(Days), Time));
        return Found ? QString("%1/%2").arg(Found->DiscountPercent).arg(Found->SalePrice.ToString()) : "none";
    };
    TArticleRepeatablePromotions& Repeated = Article.RepeatablePromotions;
    Repeated.SetGiveRepeatablePromotion(true);
    Repeated.SetRepeatableDiscount(7);
    Repeated.SetDaylyTimeFilterStartTime(QTime(22, 0));
    Repeated.SetDaylyTimeFilterEndTime(QTime(6, 0));
    EXPECT_EQ(Terms(QTime(23, 0)), "7/0") << "across midnight";
    EXPECT_EQ(Terms(QTime(5, 0)), "7/0");
    EXPECT_EQ(Terms(QTime(12, 0)), "none");

    Repeated.SetRepeatablePromotionsType(rptMixed);
    Repeated.Weekdays[1].SetEnabled(true);
    Repeated.Weekdays[1].SetDiscount(3);
    Repeated.Weekdays[1].SetPromSalePrice(4);
    EXPECT_EQ(Terms(QTime(23, 0)), "7/4") << "across midnight, too";
    Repeated.SetDaylyTimeFilterStartTime(QTime(5, 0));
    EXPECT_EQ(Terms(QTime(12, 0)), "3/4");
    EXPECT_EQ(Terms(QTime(5, 30)), "7/4") << "the hours bring a discount but no price";
    EXPECT_EQ(Terms(QTime(12, 0), 1), "none");

    for (const int Price : {0, 9, 5}) {
        TArticlePromotion& Dated = Article.Promotions.Add();
        Dated.SetDISCOUNT_PERCENT(Price + 1);
        Dated.SetPROMOTION_SALE_PRICE(Price);
        Dated.SetSTART_DATE(Tuesday.startOfDay());
        Dated.SetPERIOD_OF_PROMOTION(1);
    }
    EXPECT_EQ(Terms(QTime(12, 0)), "10/5") << "the largest discount and the lowest price";
    EXPECT_EQ(Terms(QTime(12, 0), 1), "none") << "they hold for one day";
    EXPECT_EQ(Article.Promotions[0].PERIOD_OF_PROMOTION(), 1);
    EXPECT_EQ(Terms(QTime(12, 0), 3), "none");
}

TEST_F(Articles, ChangedAtTwoWorkstationsKeepBothChanges)
{
    TArticle Here, Elsewhere;
    ASSERT_TRUE(Here.Load(1) && Elsewhere.Load(1));
    Elsewhere.SetDEFAULT_DIRECT_SALE_PRICE(Currency(77));
    Elsewhere.Save(false);
    Here.SetDESCRIPTION("ново описание");
    Here.Save(false);
    EXPECT_EQ(There("SELECT DEFAULT_DIRECT_SALE_PRICE || DESCRIPTION FROM ARTICLE WHERE ID = 1"),
              "77.0000ново описание");

    // Rows in other tables that belong to the article were added or deleted while it was open.
    TArticle Open;
    ASSERT_TRUE(Open.Load(There("SELECT MIN(ID) FROM ARTICLE_NZOK").toInt()));
    const TArticleMeasure Atomic = Open.Measures().back();
    const TParams OfIt{{"ID", Open.ID()}};
    Change("UPDATE OR INSERT INTO ARTICLE_REPEAT_PROM (ID, PROMOTION_PARAMS) VALUES (:ID, 'x')", OfIt);
    Change("INSERT INTO BLOCKED_DSALE_MEASURE (ID, ARTICLE_ID, MEASURE_NAME_ID) VALUES (9000, :ID, :NAME)",
           OfIt + TParams{{"NAME", Atomic.MeasureNameID}});
    Change("INSERT INTO SUPPLIER_AUTO_DEL_MEASURE VALUES (9000, :MEASURE, :ID, 3)",
           OfIt + TParams{{"MEASURE", Atomic.ID}});
    Change("DELETE FROM ARTICLE_NZOK WHERE ID = :ID", OfIt);
    Open.SetDESCRIPTION("друго описание");
    Open.Save(false);
    EXPECT_EQ(RowsOf("ARTICLE_REPEAT_PROM WHERE PROMOTION_PARAMS = 'x'") +
                  RowsOf("BLOCKED_DSALE_MEASURE WHERE ID = 9000") +
                  RowsOf("SUPPLIER_AUTO_DEL_MEASURE WHERE ID = 9000"),
              3);
    EXPECT_EQ(RowsOf(QString("ARTICLE_NZOK WHERE ID = %1").arg(Open.ID())), 0);

    Change("INSERT INTO ARTICLE (ID, CYR_NAME) VALUES (9000, 'Изтрита')");
    ASSERT_TRUE(Here.Load(9000));
    Change("DELETE FROM ARTICLE WHERE ID = 9000");
    EXPECT_REFUSAL(Here.Save(false), "Записът междувременно е изтрит от друга");
    EXPECT_EQ(There("SELECT COUNT(*) FROM ARTICLE WHERE ID = 9000"), 0);
}

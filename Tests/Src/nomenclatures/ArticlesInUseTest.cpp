#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/article-windows/ArticleNomDetailForm.h"
#include "Src/nomenclatures/article-windows/ArticleNomForm.h"
#include "Src/nomenclatures/doctors/Doctor.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QTest>

using ArticlesInUse = TOpenPharmacyTest;

TEST_F(ArticlesInUse, TheirEditsKnowTheirColumns)
{
    TArticle Article;
    Article.Load(1);
    TArticleNomDetailForm Form(Article);
    for (const char* Name : {"edName", "edCyrName", "edIALInn"}) {
        auto* Edit = Find<TDVObjectEdit>(Form, Name);
        Edit->insert(QString(5000, u'я'));
        Edit->Binding().Write(Edit->text());
    }
    Article.Save();
    EXPECT_TRUE(There("SELECT NAME FROM ARTICLE WHERE ID = 1").toString().endsWith("яяя"));
}

TEST_F(ArticlesInUse, AScanThatFindsNothingOpensNothing)
{
    TArticleNomForm List;
    List.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&List));
    Answers.Click("OK");
    TypeText(List.focusWidget(), "01038099900004441728123110ЬФ12");
    QTest::keyClick(List.focusWidget(), Qt::Key_Return);
    EXPECT_TRUE(Answers.Seen().last().startsWith("Няма стока с баркод"));
}

TEST_F(ArticlesInUse, TheShelfLabelKnowsAllPromotions)
{
    const QString Listed = "FROM SP_SPR_CENORAZPIS_WITH_PROMO(1, NULL, CURRENT_TIMESTAMP)";
    const TParams Article{{"ID", GetQueryValue("SELECT FIRST 1 AARTICLE_ID " + Listed)}};
    Change("DELETE FROM ARTICLE_PROMOTIONS WHERE ARTICLE_ID = :ID", Article);
    for (const char* Terms : {"30, 0", "0, 10", "5, 12"})
        Change(
            QString(
                R"(INSERT INTO ARTICLE_PROMOTIONS (ID, ARTICLE_ID, START_DATE, END_DATE, DISCOUNT_PERCENT, PROMOTION_SALE_PRICE)
                   VALUES ((SELECT COALESCE(MAX(ID), 0) + 1 FROM ARTICLE_PROMOTIONS), :ID, '2020-01-01', CURRENT_DATE, %1))")
                .arg(Terms),
            Article);
    EXPECT_EQ(GetQueryValue("SELECT SALE_PRICE_PROMO " + Listed + " WHERE AARTICLE_ID = :ID", Article)
                  .value<Currency>(),
              Currency(7));
}

TEST_F(ArticlesInUse, OneOfAFormerPeriodSavesAllButTheFundsData)
{
    const int ID = There("SELECT MIN(ID) FROM ARTICLE_NZOK").toInt();
    const QString Stored =
        QString("FROM ARTICLE A JOIN ARTICLE_NZOK N ON N.ID = A.ID WHERE A.ID = %1").arg(ID);
    const QVariant Price = There("SELECT N.MAX_PRICE " + Stored);
    Change("INSERT INTO NHIF_PERIOD (ID, START_DATE, END_DATE) VALUES (901, '2001-01-01', '2001-01-31')");
    Change(
        "INSERT INTO NHIF_ART_NZOK_HIST (ID, NHIF_PERIOD_ID, NZOK_CODE, MAX_PRICE) SELECT 90001, 901, N.NZOK_CODE, 777 " +
        Stored);
    TArticle Article;
    ASSERT_TRUE(Article.LoadForNHIFDate(ID, {2001, 1, 15}));
    ASSERT_EQ(Article.MAX_PRICE(), 777);
    Article.SetGENERICA("друго");
    Article.Save();
    EXPECT_EQ(There("SELECT A.GENERICA " + Stored), "друго");
    EXPECT_EQ(There("SELECT N.MAX_PRICE " + Stored), Price);
}

TEST_F(ArticlesInUse, TheFundsListOfADaySaysNothingOfThePharmacysOwnSettings)
{
    const int ID = There("SELECT MIN(ID) FROM ARTICLE_NZOK WHERE IS_ACTIVE = 'T'").toInt();
    const TParams Of{{"ID", ID}};
    Change("UPDATE NHIF_ART_NZOK_HIST SET IS_ACTIVE = 'T'");
    TArticle Today;
    const auto IsActive = [&] { return Today.LoadForNHIFDate(ID, N18Date()) && Today.IS_ACTIVE(); };
    Change(
        "UPDATE ARTICLE_NZOK SET DEFAULT_DISCOUNT_NZOK = 7, NZOK_SHELF_ID = 2, MIN_RESERVE_NZOK = 3 WHERE ID = :ID",
        Of);
    EXPECT_TRUE(IsActive());
    EXPECT_EQ(std::tuple(Today.DEFAULT_DISCOUNT_NZOK(), Today.NZOK_SHELF_ID(), Today.MIN_RESERVE_NZOK()),
              std::tuple(7, 2, 3));
    Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'F' WHERE ID = :ID", Of); // changed by hand
    EXPECT_FALSE(IsActive());

    // The medicine is missing from a coming half-month's list, which was taken over already.
    Change(
        "INSERT INTO NHIF_PERIOD (ID, START_DATE, END_DATE) VALUES (901, CURRENT_DATE + 40, CURRENT_DATE + 54)");
    Change("EXECUTE PROCEDURE SP_ADD_NHIF_ARTICLES(901)");
    EXPECT_TRUE(IsActive());
}

TEST_F(ArticlesInUse, TransfersCountAsSoldOnlyWhereThePharmacySaysSo)
{
    const QVariantList Lot = GetQueryValue(R"(
        SELECT FIRST 1 DI.ID, DI.ARTICLEID
        FROM DELIVERY_ITEM DI
        JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        WHERE D.DEL_TYPE_ID = 1 AND DI.QUANTITY_LEFT > 3)")
                                 .toList();
    Change("UPDATE OR INSERT INTO DELIVERY_ORDER_INV_SETTINGS VALUES (901, 10, 'T')");
    ChangeDatabase({lkStock}, [&] {
        ExecSQL(
            "INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_DATE, CUSTOMER_ID) VALUES (901, 10, '2001-01-05', 1)");
        ExecSQL(
            "INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY) VALUES (901, 901, :LOT, -3)",
            {{"LOT", Lot[0]}});
        ExecSQL("UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = QUANTITY_LEFT - 3 WHERE ID = :LOT",
                {{"LOT", Lot[0]}});
    });
    for (const auto& [Counted, Customer, Sold] : {std::tuple(true, 1, 3), {false, 2, 3}, {false, 1, 0}}) {
        General.SetUseAutoTransferQuantitiesInOrders(Counted);
        General.SetAutoTransferCustomerID(Customer);
        General.Save();
        EXPECT_EQ(
            There(QString("SELECT UNITS FROM SP_DEMAND(1, '2001-01-01', '2001-01-31') WHERE ARTICLE_ID = %1")
                      .arg(Lot[1].toInt()))
                .toInt(),
            Sold);
    }
}

TEST_F(ArticlesInUse, OnlyAnotherArticleOfTheSameProductCanStandIn)
{
    const int Stocked = There("SELECT MIN(ID) FROM ARTICLE_NZOK WHERE QUANTITY_LEFT_SALE_NZOK > 0").toInt();
    const int Wanted = GetMaxValue("ID", "ARTICLE_NZOK");
    const auto Map = [](int ID) {
        Change("INSERT INTO NHIF_MAPPING SELECT NZOK_CODE, 'X1' FROM ARTICLE_NZOK WHERE ID = :ID",
               {{"ID", ID}});
    };
    Change("DELETE FROM NHIF_MAPPING");
    Map(Stocked);
    EXPECT_FALSE(HasNZOKStockForMappedCodes(Stocked));
    Map(Wanted);
    EXPECT_TRUE(HasNZOKStockForMappedCodes(Wanted));
}

TEST_F(ArticlesInUse, AMarkedNameIsColoured)
{
    TArticleNomForm List;
    const TGrid& Grid = *Find<TGrid>(List, "dgrArticles");
    TArticleMarkSigns& Mark = General.ArticlesMarkSigns.Add();
    Mark.SetMarkSigns(Grid.Cell(0, 1).Text);
    Mark.SetMarkColor(255);
    EXPECT_FALSE(Grid.Cell(0, 1).Colour.isValid()) << "the pharmacy doesn't want it";
    General.SetMarkSpecialArticles(true);
    EXPECT_EQ(Grid.Cell(0, 1).Colour, QColor(Qt::red));
    EXPECT_FALSE(Grid.Cell(1, 1).Colour.isValid());
}

TEST_F(ArticlesInUse, WhatTheProgramReliesOnStays)
{
    TSupplier Supplier;
    ASSERT_TRUE(Supplier.Load(2));
    EXPECT_REFUSAL(Supplier.Delete(), "Този доставчик е служебен и не може");
    int ID = -1;
    QString Name;
    EXPECT_FALSE(FindDoctorByText(QString(20, '9'), ID, Name));
}

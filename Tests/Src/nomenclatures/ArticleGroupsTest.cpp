#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/groups/ArticleGroup.h"
#include "Src/nomenclatures/groups/GroupNomForm.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Src/reports/Reports.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Pharmacy.h"

#include <QTest>

using ArticleGroups = TPharmacyTest;

TEST_F(ArticleGroups, AreAddedEditedAndDeletedByKeyboard)
{
    TGroupNomForm List;
    List.show();
    Answers.Do([](TForm& Form) {
        EnterText(Find<QWidget>(Form, "edName"), "Витамини");
        EnterText(Find<QWidget>(Form, "edDiscount"), "7,5");
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return, Qt::ControlModifier);
    });
    List.acAdd->Execute();
    const auto Stored = [](const QString& Name) {
        return GetQueryValue("SELECT DEFAULT_DISCOUNT FROM ARTICLE_GROUP WHERE NAME = :NAME",
                             {{"NAME", Name}});
    };
    EXPECT_EQ(Stored("Витамини").toDouble(), 7.5);

    Answers.Do([](TForm& Form) { // the new group is selected
        EnterText(Find<QWidget>(Form, "edName"), "Витамини и О'Хара");
        QTest::keyClick(Form.focusWidget(), Qt::Key_Escape);
    });
    List.acEdit->Execute();
    EXPECT_FALSE(Stored("Витамини").isNull());

    Answers.Do(
        [](TForm& Question) { QTest::keyClick(Question.focusWidget(), Qt::Key_Return); }); // doesn't agree
    List.acDelete->Execute();
    EXPECT_FALSE(Stored("Витамини").isNull());
    Answers.Click("Yes");
    List.acDelete->Execute();
    EXPECT_TRUE(Stored("Витамини").isNull());
}

TEST_F(ArticleGroups, HandANewDiscountToTheirArticles)
{
    const int ID = GetQueryValue("SELECT FIRST 1 GROUP_ID FROM ARTICLE WHERE GROUP_ID > 0").toInt();
    const auto Discounts = [ID] {
        return GetQueryValue(
                   "SELECT MIN(DEFAULT_DISCOUNT), MAX(DEFAULT_DISCOUNT) FROM ARTICLE WHERE GROUP_ID = :ID",
                   {{"ID", ID}})
            .toList();
    };
    Change("UPDATE ARTICLE SET DEFAULT_DISCOUNT = 1 WHERE GROUP_ID = :ID", {{"ID", ID}});
    TArticleGroup Group;
    ASSERT_TRUE(Group.Load(ID));
    Group.SetNAME(QString("а").repeated(130));
    Group.Save();
    EXPECT_EQ(Group.NAME().size(), 100);
    EXPECT_EQ(Discounts()[1].toDouble(), 1) << "the discount didn't change";
    Change("UPDATE ARTICLE_GROUP SET DEFAULT_DISCOUNT = 9 WHERE ID = :ID",
           {{"ID", ID}}); // changed at another workstation
    Group.SetNAME("друго");
    Group.Save();
    EXPECT_EQ(Discounts()[1].toDouble(), 1) << "the old discount must not come back";
    ASSERT_TRUE(Group.Load(ID));
    Group.SetDEFAULT_DISCOUNT(Group.DEFAULT_DISCOUNT() + 3);
    Group.Save();
    EXPECT_EQ(Discounts()[0].toDouble(), Group.DEFAULT_DISCOUNT().ToDouble());
    EXPECT_REFUSAL(Group.Delete(), "Преместете ги в друга група");
}

TEST_F(ArticleGroups, ArePrintedLikeAllListsByTheirReport)
{
    QWidget Main;
    StartReports(&Main);
    const std::pair<TForm* (*)(), const char*> Lists[] = {{NewArticlesForm, "Номенклатура на стоките"},
                                                          {NewSuppliersForm, "Доставчици"},
                                                          {NewProducersForm, "Производители"},
                                                          {NewDoctorsForm, "Лекари"},
                                                          {NewArticleGroupsForm, "Групи стоки"},
                                                          {NewMeasureNamesForm, "Мерни единици"},
                                                          {NewShelvesForm, "Рафтове"}};
    for (const auto& [New, Report] : Lists) {
        const std::unique_ptr<TForm> List(New());
        List->show();
        Answers.Do([Report = Report](TForm& Preview) { EXPECT_EQ(Preview.windowTitle(), Report); });
        List->findChild<TAction*>("acPrint")->Execute();
    }
}

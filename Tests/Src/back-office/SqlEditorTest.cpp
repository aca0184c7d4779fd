#include "Platform/grid/Grid.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Tests/Support/ImpatientUser.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QMenu>
#include <QPlainTextEdit>
#include <QScopedValueRollback>
#include <QTest>

#include <gmock/gmock-matchers.h>

namespace {

struct SqlEditor : TOpenPharmacyTest {
    void Run(const QString& Sql)
    {
        Find<QPlainTextEdit>(*Form, "seSQLCode")->setPlainText(Sql);
        Find<TAction>(*Form, "acRun")->Execute();
    }
    TDataSet& Result() { return *Find<TGrid>(*Form, "dgrResult")->DataSet(); }
    int Writers() // the number of transactions that may write, and so keep old rows
    {
        Pharmacy.Transaction().Commit(); // a transaction sees these as they were when it began
        return There("SELECT COUNT(*) FROM MON$TRANSACTIONS WHERE MON$READ_ONLY = 0").toInt();
    }
    static QString Producer() { return GetQueryValue("SELECT NAME FROM PRODUCER WHERE ID = 1").toString(); }

    const std::unique_ptr<TForm> Form{NewSQLEditorForm([] { return true; })};
};

} // namespace

TEST_F(SqlEditor, ChangesLastOnlyWhenConfirmedAndAllIsLogged)
{
    const QString Before = Producer();
    Run("UPDATE PRODUCER SET NAME = 'Първи' WHERE ID = 1");
    Run("SELECT P.ID, P.NAME, G.ID FROM PRODUCER P, ARTICLE_GROUP G WHERE P.ID = 1 AND G.ID = 2");
    EXPECT_EQ(Result().Value(0, 1), "Първи");
    EXPECT_EQ(Result().Value(0, 2), 2);
    const int WithChange = Writers();
    Run("rollback;");
    Run("SELECT 1 FROM PRODUCER");
    EXPECT_EQ(Writers(), WithChange - 1) << "what only reads holds nothing";
    Answers.Click("OK");
    Run("SELECT NONSENSE");
    EXPECT_FALSE(Find<QPlainTextEdit>(*Form, "reSQLLog")->toPlainText().isEmpty());
    EXPECT_EQ(Writers(), WithChange - 1) << "nor does what fails";
    EXPECT_EQ(Producer(), Before);
    EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM SQL_EDITOR_LOG"), 5);

    Run("UPDATE PRODUCER SET NAME = 'Втори' WHERE ID = 1");
    Answers.Click("Cancel");
    Form->CloseWith(mrCancel);
    EXPECT_EQ(Producer(), Before);
    Answers.Click("Yes");
    Form->CloseWith(mrCancel);
    EXPECT_EQ(Producer(), "Втори");
}

TEST_F(SqlEditor, TakesWholeScripts)
{
    Run("/* запазени данни */\nUPDATE PRODUCER SET NAME = 'А; Б' WHERE ID = 1;\n"
        "UPDATE PRODUCER SET NAME = NAME || '!' WHERE ID = 1;\n");
    Run("EXECUTE BLOCK AS BEGIN UPDATE PRODUCER SET NAME = NAME || '!' WHERE ID = 1; END");
    Run("COMMIT");
    EXPECT_EQ(Producer(), "А; Б!!");
    for (int Round = 0; Round < 3; ++Round)
        Run("UPDATE PRODUCER SET NAME = 'Г' WHERE ID = 1; COMMIT; UPDATE PRODUCER SET NAME = 'А; Б!!' WHERE ID = 1;"
            "COMMIT WORK;");
    Form->CloseWith(mrCancel); // asks nothing, since everything is committed
    EXPECT_EQ(Producer(), "А; Б!!");
    Answers.Click("OK");
    Run("UPDATE PRODUCER SET NAME = 'В' WHERE ID = 1; SELECT NONSENSE");
    Answers.Click("No");
    Form->CloseWith(mrCancel);
    EXPECT_EQ(Answers.Seen().last(), "Има непотвърдени промени. Да бъдат ли потвърдени?");
    EXPECT_EQ(Producer(), "А; Б!!");
}

TEST_F(SqlEditor, ALongStatementCanBeGivenUp)
{
    const int Before = Writers();
    {
        const TImpatientUser User; // who would also stop the next one on a busy machine
        Run("SELECT COUNT(*) FROM SALE_ITEM A, SALE_ITEM B, SALE_ITEM C");
    }
    EXPECT_EQ(Writers(), Before);
    EXPECT_THAT(Find<QPlainTextEdit>(*Form, "reSQLLog")->toPlainText().toStdString(),
                testing::HasSubstr("прекъснато"));
    Run("SELECT COUNT(*) FROM PRODUCER WHERE ID = 1");
    EXPECT_EQ(Result().Value(0, 0), 1) << "the stop hits nothing else";
}

TEST_F(SqlEditor, TellsThatItWasCutOffAndGoesOn)
{
    const QString Before = Producer();
    for (const char* Next : {"COMMIT", "ROLLBACK", "SELECT 1 FROM PRODUCER"}) {
        Run("SELECT CURRENT_CONNECTION FROM RDB$DATABASE");
        const QVariant Connection = Result().Value(0, 0);
        Run("UPDATE PRODUCER SET NAME = 'Първи' WHERE ID = 1");
        Execute(Pharmacy.Transaction(), "DELETE FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID = :ID",
                {{"ID", Connection}});
        Pharmacy.Transaction().Commit();
        Answers.Click("OK");
        Run(Next);
        EXPECT_THAT(Answers.Seen().last().toStdString(), testing::HasSubstr("промени са отменени")) << Next;
    }
    EXPECT_EQ(Producer(), Before);
    Run("SELECT COUNT(*) FROM PRODUCER WHERE ID = 1");
    EXPECT_EQ(Result().Value(0, 0), 1);
    Form->CloseWith(mrCancel);
}

TEST_F(SqlEditor, IsForTheAdministratorAndDeletesNoInvoiceUnderTheOrdinance)
{
    const QScopedValueRollback Ordinance(N18Mode, true);
    for (const bool Mode : {false, true}) {
        N18Mode = Mode;
        EXPECT_THROW(NewSQLEditorForm([] { return false; }), EAbort);
    }
    for (const char* Sql :
         {"TVN_DELETE_SALE_INVOICE1 1234", "select *\nfrom sp_delete_sale_invoice(1234, 1, 1)"}) {
        Answers.Click("OK");
        Run(Sql);
        EXPECT_EQ(Answers.Seen().last(), "Непозволена команда! СУПТО (Наредба Н-18)");
    }
    N18Mode = false;
    Run("TVN_DELETE_SALE_INVOICE2 1234");
    EXPECT_EQ(Result().FieldDefs().at(0).Name, "ARES");
}

TEST_F(SqlEditor, OffersItsTemplatesButInAChainAndCompletesNames)
{
    auto* Edit = Find<QPlainTextEdit>(*Form, "seSQLCode");
    Edit->insertPlainText("SELECT * FROM sql_templ");
    QTest::keyClick(Edit, Qt::Key_Space, Qt::ShiftModifier);
    EXPECT_EQ(Edit->toPlainText(), "SELECT * FROM SQL_TEMPLATES");

    General.WorkingMode.SetUseVirelan(true);
    Answers.Click("OK");
    Find<TAction>(*Form, "acTemplates")->Execute();
    EXPECT_EQ(Answers.Seen().last(), "Тази функция е забранена в режим на работа във верига.");
    Form->show();
    Form->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(Form.get()));
    QTest::keyClick(Edit, Qt::Key_A, Qt::ControlModifier | Qt::AltModifier | Qt::ShiftModifier);
    Find<TAction>(*Form, "acTemplates")->Execute();
    QMenu* Templates = Form->findChild<QMenu*>({}, Qt::FindDirectChildrenOnly);
    ASSERT_TRUE(Templates);
    Templates->actions().first()->trigger();
    Templates->close();
    Find<TAction>(*Form, "acRun")->Execute();
    EXPECT_EQ(Result().FieldDefs().at(1).Name, "CYR_NAME");
}

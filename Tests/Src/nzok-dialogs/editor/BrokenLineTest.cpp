#include "Tests/Src/nzok-dialogs/editor/FundCounter.h"
#include "Tests/Support/WeakLine.h"

// The connection breaks during a scan. Afterwards the medicine is on the prescription's line once, or its
// code is still in the field.
TEST_F(TFundCounterTest, AMedicineScannedOverABreakIsOnItsLineOrInTheField)
{
    if (!TTestServer::IsAvailable())
        GTEST_SKIP() << "no database server";
    TBehindAWeakLine Line(Pharmacy.Path(), Answers);
    Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, NewPatient);
        int Steps = 0;
        const auto GoToArticle = [&] {
            EnterTo(Editor, "edMKB");
            Scan("I10");
            ASSERT_EQ(Focused(Editor), "edArticle");
        };
        GoToArticle();
        Line.BreakAtEachStepOf([] { Scan("CF101"); },
                               [&] {
                                   if (Focused(Editor) == "edArticle")
                                       Press(Qt::Key_Return);
                                   ++Steps;
                                   EXPECT_EQ(Focused(Editor), "edQuantity");
                                   ASSERT_EQ(Editor.Document().Lines().size(), 1);
                                   EXPECT_EQ(Editor.Document().Lines()[0]->Article.ID(), ArticleOf("CF101"));
                                   Answers.Click("Yes");
                                   Press(Qt::Key_F8);
                                   Return(Editor);
                                   GoToArticle();
                               });
        EXPECT_GT(Steps, 5);
        Answers.Click("OK");
        Press(Qt::Key_Escape);
    });
}

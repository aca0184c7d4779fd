#include "Library/dialogs/DVDialog.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/Keys.h"

#include <QComboBox>
#include <QTest>

#include <gtest/gtest.h>

TEST(ParameterDialog, IsConfirmedByEnterAndKeepsWhatWasNotTouched)
{
    struct TLotsDialog : TDVDialog {
        PARAMETER(QDate, Until, "До дата:");
        PARAMETER(int, ShelfID, "Рафт:", 7, TKeyItems());
        PARAMETER(int, Packs, "Опаковки:", 1);
    } Dialog;
    TAnswers Answers;
    Answers.Do([](TForm& Form) {
        EXPECT_TRUE(QTest::qWaitForWindowActive(&Form));
        EXPECT_TRUE(Form.findChild<QComboBox*>("ShelfID"));
        Find<QWidget>(Form, "Until")->setFocus(Qt::TabFocusReason);
        for (int Step = 0; Step < 3; ++Step)
            QTest::keyClick(Form.focusWidget(), Qt::Key_Tab);
        EnterText(Find<QWidget>(Form, "Packs"), "12");
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
    });
    EXPECT_TRUE(Dialog.Execute());
    EXPECT_EQ(Dialog.Packs(), 12);
    EXPECT_EQ(Dialog.ShelfID(), 7);
    EXPECT_FALSE(Dialog.Until().isValid());
}

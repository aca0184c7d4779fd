#include "Src/core/Messages.h"

#include "Platform/forms/Guard.h"
#include "Platform/values/Errors.h"
#include "Tests/Support/Answers.h"

#include <gtest/gtest.h>

TEST(Messages, OnlyYesConfirms)
{
    TAnswers Answers;
    const auto Close = [](TForm& Form) { Form.close(); };
    Answers.Click("Yes");
    EXPECT_TRUE(Confirm("Изтриване на групата?"));
    Answers.Do(Close);
    EXPECT_FALSE(Confirm("Изтриване на групата?"));
    Answers.Do(Close);
    EXPECT_TRUE(ConfirmStaying("Оставане в рецептата?"));
    Answers.Do(Close);
    EXPECT_EQ(ConfirmYesNoCancel("Запис на промените?"), mrCancel);
    Answers.Click("OK");
    EXPECT_TRUE(ConfirmOkCancel("Продължаване?"));
}

TEST(Messages, FailuresAreShownInTheErrorBox)
{
    InstallMessages();
    TAnswers Answers;
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(Form.windowTitle(), "Грешка");
        Form.close();
    });
    EXPECT_FALSE(Guarded([] { throw EError("Няма връзка с базата данни."); }));
    EXPECT_FALSE(Guarded([] { throw EAbort(); }));
    EXPECT_EQ(Answers.Seen(), QStringList("Няма връзка с базата данни."));
}

TEST(Messages, AskForScannedCodes)
{
    TAnswers Answers;
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(Find<QLineEdit>(Form, "edValue")->placeholderText(), "скенер");
        Find<QLineEdit>(Form, "edValue")->setText("5400101054493");
        Find<TAction>(Form, "acConfirm")->Execute();
    });
    ReadScannedCodes = [](QLineEdit& Edit) { Edit.setPlaceholderText("скенер"); };
    QString Code;
    EXPECT_TRUE(InputQueryWithIcon("Търсене по Баркод", "Моля, сканирайте баркода", Code));
    EXPECT_EQ(Code, "5400101054493");
    ReadScannedCodes = {};
}

#include "Platform/reports/ReportPreview.h"
#include "Tests/Src/main-window/MainWindow.h"
#include "Tests/Support/Windows.h"

using MainWindowScans = TMainWindowTest;

TEST_F(MainWindowScans, PressNoButtonOfAMessageAndAreToldAfterIt)
{
    StartAs("Мария Петрова", "maria");
    Answers.Do([](TForm& Question) {
        for (const char* Code : {"3800012345678", "ОК12"}) // the second begins like a button
            TAtTheKeyboard::Scan(Code);
        TAtTheKeyboard::Rest();
        EXPECT_TRUE(Question.isVisible());
        Question.CloseWith(mrCancel);
    });
    EXPECT_FALSE(ConfirmOkCancel("Да се изтрие ли?"));
    Answers.CloseWith(mrOk);
    Answers.CloseWith(mrOk);
    TAtTheKeyboard::Return(*Main);
    TAtTheKeyboard::Rest();
    EXPECT_TRUE(Answers.Seen().last().contains("ОК12"));
}

TEST_F(MainWindowScans, OfTheNextCustomerAreToldAfterThePageOnTheScreen)
{
    StartAs("Мария Петрова", "maria");
    TReportData Nothing;
    TReportPreview Invoice(std::make_unique<TReportPages>(TReportLayout::Read("\"Фактура\"\n"), Nothing));
    Answers.Do([](TForm& Page) {
        Page.setFocus();
        TAtTheKeyboard::Scan("3800012345678");
        TAtTheKeyboard::Rest();
        Page.CloseWith(mrCancel);
    });
    Invoice.ShowModal();
    Answers.CloseWith(mrOk);
    TAtTheKeyboard::Return(*Main);
    TAtTheKeyboard::Rest();
    EXPECT_TRUE(Answers.Seen().last().contains("3800012345678"));
}

TEST(ScanWatch, KeepsEqualDigitsOfAQuickScanner)
{
    for (const int Pause : {2, 30}) { // the second is a key that is held
        TScanWatch Watch;
        TKeyPresses Seen;
        quint64 Time = 1000;
        for (const QChar Char : QString("3809990000246\r")) {
            QKeyEvent Key(QEvent::KeyPress, Char.unicode(), {}, Char, Char == '9');
            Key.setTimestamp(Time += Pause);
            Seen = Watch.See(Key);
        }
        EXPECT_EQ(Seen.size(), Pause == 2 ? 14 : 9);
    }
}

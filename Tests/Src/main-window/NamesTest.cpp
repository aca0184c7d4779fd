#include "Tests/Src/main-window/MainWindow.h"
#include "Tests/Support/Windows.h"

#include <QAbstractButton>

namespace {

const QString FromOutside = "<b>A & B</b> <img src=x>";

// How many texts in the window show the name exactly as it is stored.
int TextsWithName(const QWidget& Window)
{
    int Count = 0;
    for (const QLabel* Label : Window.findChildren<QLabel*>())
        if (Label->text().contains(FromOutside, Qt::CaseInsensitive) && ++Count)
            EXPECT_EQ(Label->textFormat(), Qt::PlainText) << qPrintable(Label->objectName());
    for (const QAbstractButton* Button : Window.findChildren<QAbstractButton*>())
        EXPECT_FALSE(Button->text().contains("A & B")) << qPrintable(Button->objectName());
    return Count;
}

} // namespace

using MainWindowNames = TMainWindowTest;

TEST_F(MainWindowNames, FromOutsideAreNeverReadAsHtml)
{
    for (const char* Column : {"ARTICLE SET CYR_NAME", "ARTICLE SET NAME", "SUPPLIER SET NAME",
                               "CUSTOMER SET NAME", "ARTICLE_GROUP SET NAME", "SHELF SET NAME"})
        Execute(Pharmacy.Transaction(), QString("UPDATE %1 = '%2'").arg(Column, FromOutside));
    Pharmacy.Transaction().Commit();
    StartAs("Мария Петрова", "maria");

    Answers.Do([](TForm& Message) {
        EXPECT_EQ(TextsWithName(Message), 1);
        Message.close();
    });
    ShowInfo(FromOutside + " е заключена.");

    for (const char* List : {"acNomArticles", "acNomSuppliers", "acNomCustomers"}) {
        Main->Actions().Find(List)->Execute();
        TForm& Records = *Main->Children().last();
        Answers.Do([](TForm& Card) {
            TextsWithName(Card);
            Card.CloseWith(mrCancel);
        });
        RunAction(Records, "acEdit");
    }
    EXPECT_TRUE(Main->CloseChildren());
}

#include "Platform/forms/Form.h"
#include "Platform/forms/PopupMenu.h"
#include "Platform/grid/Grid.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QLineEdit>
#include <QMainWindow>
#include <QMdiArea>
#include <QMenuBar>
#include <QPointer>
#include <QPushButton>
#include <QTabWidget>
#include <QTest>
#include <QVBoxLayout>
#include <QWindow>

#include <gtest/gtest.h>

namespace {

class KeysOfAWindow : public testing::Test {
protected:
    KeysOfAWindow()
    {
        Window.show();
        Window.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&Window));
        Edit.setFocus();
    }

    TAction* Offer(QWidget& Holder, const QString& Name, const QString& Key)
    {
        auto* Action = new TAction(
            Name, Name, Key, [this, Name] { Done += Name; }, &Holder);
        Holder.addAction(Action);
        return Action;
    }

    // Sends a key as the system does, when it has triggered no shortcut.
    void Arrive(quint32 ScanCode, QChar Letter, Qt::KeyboardModifiers Held)
    {
        QKeyEvent Key(QEvent::KeyPress, Letter.unicode(), Held, ScanCode, 0, 0);
        QApplication::sendEvent(Window.windowHandle(), &Key);
    }

    QWidget Window;
    QWidget Child{&Window};
    QLineEdit Edit{"аспирин", &Child};
    QStringList Done;
};

} // namespace

TEST_F(KeysOfAWindow, WorkUnderBothLayouts)
{
#ifdef Q_OS_WIN
    constexpr quint32 KeyOfA = 30, KeyOfF = 33;
#else
    constexpr quint32 KeyOfA = 38, KeyOfF = 41;
#endif
    Offer(Window, "Филтър", "Ctrl+F");
    Offer(Window, "Настройки", "Alt+А");
    Arrive(KeyOfF, u'О', Qt::ControlModifier);
    Arrive(KeyOfA, u'A', Qt::AltModifier);
    EXPECT_EQ(Done, QStringList({"Филтър", "Настройки"}));
    Arrive(KeyOfA, u'Ь', Qt::ControlModifier);
    EXPECT_EQ(Edit.selectedText(), "аспирин");
}

TEST(KeysOfADocument, PressItsButtonsBeforeTheyOpenAMenu)
{
    QMainWindow Main;
    QStringList Done;
    QObject::connect(Main.menuBar()->addMenu("Н&ЗОК"), &QMenu::aboutToShow, [&] { Done += "menu"; });
    auto* Area = new QMdiArea;
    Main.setCentralWidget(Area);
    auto* Button = new QPushButton("И&зпрати");
    QObject::connect(Button, &QPushButton::clicked, [&] { Done += "button"; });
    Area->addSubWindow(Button);
    Main.show();
    Main.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Main));
    Button->setFocus();
    const auto Press = [](const QWidget& Window) {
        QTest::sendKeyEvent(QTest::Click, Window.windowHandle(), Qt::Key(u'З'), QString("з"), Qt::AltModifier);
    };
    Press(Main);
    EXPECT_EQ(Done, QStringList{"button"});

    Done.clear();
    const auto Send = [&](QTest::KeyAction Action, Qt::Key Key, const QString& Letter = {}) {
        QTest::sendKeyEvent(Action, Main.windowHandle(), Key, Letter, Qt::AltModifier);
    };
    Send(QTest::Press, Qt::Key_Alt);
    Send(QTest::Press, Qt::Key(u'З'), "з");
    Send(QTest::Release, Qt::Key_Alt); // before the letter
    EXPECT_EQ(Done, QStringList{"button"});
    EXPECT_TRUE(Button->hasFocus()) << "and not the menu bar";

    QDialog Dialog(Button);
    QLineEdit Edit(&Dialog);
    Dialog.setModal(true);
    Dialog.show();
    Dialog.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Dialog));
    Edit.setFocus();
    Press(Dialog);
    EXPECT_EQ(Done, QStringList{"button"}) << "which stands behind the dialog";
}

TEST(KeysOfAMenu, StartNothingWhileACodeIsScanned)
{
#ifdef Q_OS_WIN
    constexpr quint32 KeyOfL = 38;
#else
    constexpr quint32 KeyOfL = 46;
#endif
    QMenu Menu;
    int Started = 0;
    Menu.addAction("&Лаборатория", [&] { ++Started; });
    Menu.popup({});
    const auto Arrive = [&](quint64 At, char Sign, quint32 ScanCode) {
        QKeyEvent Key(QEvent::KeyPress, Sign, {}, ScanCode, 0, 0, QString(Sign));
        Key.setTimestamp(At);
        QApplication::sendEvent(Menu.windowHandle(), &Key);
    };
    Arrive(1000, '0', 0);
    Arrive(1002, 'L', KeyOfL);
    EXPECT_EQ(Started, 0);
    Arrive(2000, 'L', KeyOfL);
    EXPECT_EQ(Started, 1);
    Menu.popup({});
    Arrive(2030, 'L', KeyOfL);
    EXPECT_EQ(Started, 2) << "a quick hand";
}

TEST_F(KeysOfAWindow, GoToTheNearerOfTwoActions)
{
    Offer(Window, "Тек. сума", "F9");
    Offer(Child, "Разреши", "F9");
    QTest::keyClick(&Edit, Qt::Key_F9);
    QTest::keyClick(&Edit, Qt::Key_F9);
    EXPECT_EQ(Done, QStringList({"Разреши", "Разреши"}));
}

TEST_F(KeysOfAWindow, DoNotStartWhatRunsAlready)
{
    int Runs = 0;
    TAction Sale(
        "acSale", "Продажба", "F6",
        [&] {
            if (++Runs == 1)
                QTest::keyClick(&Edit, Qt::Key_F6);
        },
        &Window);
    Window.addAction(&Sale);
    QTest::keyClick(&Edit, Qt::Key_F6);
    EXPECT_EQ(Runs, 1);
    QTest::keyClick(&Edit, Qt::Key_F6);
    EXPECT_EQ(Runs, 2);
}

TEST_F(KeysOfAWindow, ActOnceWhileTheyAreHeld)
{
    Offer(Window, "Плати", "F5");
    const auto Press = [&](bool IsHeld) {
        EXPECT_TRUE(qt_sendShortcutOverrideEvent(&Edit, 0, Qt::Key_F5, Qt::NoModifier, {}, IsHeld));
    };
    Press(false);
    Press(true);
    Press(true);
    EXPECT_EQ(Done, QStringList{"Плати"});
}

TEST_F(KeysOfAWindow, GoToTheListThatIsOpenBeforeIt)
{
    class TDialog : public TForm {
    public:
        TDialog() : TForm("Плащане") { setLayout(new QVBoxLayout); }
        using TForm::MakeAction;
    } Dialog;
    int Printed = 0;
    Dialog.MakeAction("acPrint", "Печат", "F3", [&] { ++Printed; });
    QComboBox Kinds;
    Kinds.addItems({"в брой", "с карта"});
    Dialog.layout()->addWidget(&Kinds);
    Dialog.show();
    Dialog.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Dialog));
    Kinds.setFocus();
    Kinds.showPopup();
    QTest::keyClick(Kinds.view(), Qt::Key_Down);
    QTest::keyClick(Kinds.view(), Qt::Key_F3);
    EXPECT_EQ(Printed, 0);
    QTest::keyClick(Kinds.view(), Qt::Key_Return);
    EXPECT_EQ(Kinds.currentText(), "с карта");
    QTest::keyClick(&Kinds, Qt::Key_F3);
    EXPECT_EQ(Printed, 1);
    Kinds.setParent(nullptr);
}

TEST(CtrlTab, TurnsThePagesOfADialogThatAChildOfTheMainFrameOwns)
{
    QMdiArea Frame;
    auto* Child = new TForm("Списък");
    Frame.addSubWindow(Child);
    Frame.show();
    TForm Dialog("Данни", Child);
    QTabWidget Pages(&Dialog);
    for (const char* Title : {"1", "2", "3"})
        Pages.addTab(new QLineEdit, Title);
    Pages.setTabEnabled(1, false);
    Dialog.show();
    Dialog.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Dialog));
    QTest::keyClick(Dialog.focusWidget(), Qt::Key_Tab, Qt::ControlModifier);
    EXPECT_EQ(Pages.currentIndex(), 2);
    QTest::keyClick(Dialog.focusWidget(), Qt::Key_Backtab, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(Pages.currentIndex(), 0);
}

TEST(WideColumns, LeaveNoSliverOfTheNextAtTheEdge)
{
    TGrid Grid({{"NAME", "Наименование", 20}, {"PRICE", "Цена", 40, "0.00"}});
    const QString Layout = Grid.SaveLayout();
    Grid.resize(Grid.columnWidth(0) + 30, 200);
    Grid.show();
    EXPECT_EQ(Grid.columnWidth(0), Grid.viewport()->width());
    EXPECT_EQ(Grid.SaveLayout(), Layout);
}

TEST(WideColumns, GiveWayAndComeBack)
{
    TGrid Grid({{"NAME", "Наименование", 60}, {"PRICE", "Цена", 20, "0.00"}});
    const int Name = Grid.columnWidth(0), Price = Grid.columnWidth(1);
    const QString Layout = Grid.SaveLayout();
    Grid.resize(Name, 200);
    Grid.show();
    EXPECT_EQ(Grid.columnWidth(0) + Price, Grid.viewport()->width());
    EXPECT_EQ(Grid.SaveLayout(), Layout);
    Grid.resize(Name + 2 * Price, 200);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Grid.columnWidth(0) == Name; }));
}

// What is chosen may wait for a device, and lets others work meanwhile.
TEST_F(KeysOfAWindow, LeaveTheMenuInWhichTheyChoseUntilThatHasEnded)
{
    for (const QString Round : {"first", "second"}) {
        const QPointer Menu = NewPopupMenu(&Window);
        QMenu& Selling = *Menu->addMenu("Продажба");
        Selling.addAction("Свободна продажба", [&] {
            QApplication::processEvents();
            Done += Menu ? Round : "gone";
        });
        Menu->popup({});
        QTest::keyClick(Menu, Qt::Key_Down);
        QTest::keyClick(Menu, Qt::Key_Right);
        QTest::keyClick(&Selling, Qt::Key_Return);
    }
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_EQ(Done, QStringList({"first", "second"}));
    EXPECT_EQ(Window.findChildren<QMenu*>(Qt::FindDirectChildrenOnly).size(), 1) << "not one for each time";
}

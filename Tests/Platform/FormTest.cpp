#include "Platform/forms/Form.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/FocusMoves.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/MainFrame.h"
#include "Platform/forms/PlainTexts.h"
#include "Platform/values/Errors.h"
#include "Tests/Support/Answers.h"

#include <QFileDialog>
#include <QHelpEvent>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QScrollArea>
#include <QShortcutEvent>
#include <QTemporaryDir>
#include <QTest>
#include <QTextDocumentFragment>
#include <QTimer>
#include <QToolButton>
#include <QToolTip>
#include <QVBoxLayout>

#include <gtest/gtest.h>

class TSampleForm : public TForm {
    Q_OBJECT

public:
    CONTROL(QLineEdit, edName);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acFail, "&Грешка", "F5");
    ACTION(acCancel, "&Откажи", "Esc");

    explicit TSampleForm(const QString& Name = "Sample") : TForm("Пример")
    {
        setObjectName(Name);
        Lay({{"Име:", edName}, {acFail}, {acConfirm, acCancel}});
        acConfirm->OnUpdate = [this] { acConfirm->setEnabled(!edName->text().isEmpty()); };
        acFail->Right = 7;
    }

    bool MayClose = true;

protected:
    bool CloseQuery(int& Result) override { return MayClose; }

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
    void acFailExecute() { throw EError("Не стана."); }
};

TEST(Form, NobodyIsToldOfTheFocusThatLeavesWhatIsBeingDestroyed)
{
    QWidget Window;
    auto* Form = new TSampleForm;
    auto* Other = new QLineEdit;
    auto* Both = new QVBoxLayout(&Window);
    Both->addWidget(Form);
    Both->addWidget(Other);
    Window.show();
    Window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Window));
    Other->setFocus();

    int ToldForm = 0, ToldField = 0;
    OnFocusMoved(*Form, [&](QWidget*, QWidget*) { ++ToldForm; });
    OnFocusMoved(*Form->edName, [&](QWidget*, QWidget*) { ++ToldField; });
    Form->edName->setFocus();
    delete Form;
    EXPECT_TRUE(Other->hasFocus());
    EXPECT_EQ(std::pair(ToldForm, ToldField), std::pair(1, 1));
}

namespace {

class TEntry : public QLineEdit, public IPendingEntry {
public:
    bool CommitEntry() override
    {
        if (text() != "грешно")
            Taken = text();
        return Taken == text();
    }

    QString Taken;
};

} // namespace

TEST(Form, ClosedByItsCornerItTakesWhatWasTypedLast)
{
    TSampleForm Form;
    auto* Entry = new TEntry;
    Form.layout()->addWidget(Entry);
    Form.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
    Entry->setFocus();
    Entry->setText("грешно");
    EXPECT_FALSE(Form.close());
    Entry->setText("30");
    EXPECT_TRUE(Form.close());
    EXPECT_EQ(Entry->Taken, "30");
}

TEST(Form, RunsModallyAndMayRefuseToClose)
{
    TAnswers Answers;
    TSampleForm Form;
    Answers.Do([&](TForm&) {
        Form.acConfirm->Execute(); // disabled until there is a name
        EXPECT_TRUE(Form.isVisible());
        Form.edName->setText("а");
        Form.MayClose = false;
        QTest::keyClick(&Form, Qt::Key_Escape);
        EXPECT_TRUE(Form.isVisible());
        Form.MayClose = true;
        QTest::keyClick(Form.edName, Qt::Key_Return, Qt::ControlModifier);
    });
    EXPECT_EQ(Form.ShowModal(), mrOk);
    Answers.Do([](TForm& Shown) { // Enter presses the button with the focus
        const auto Buttons = Shown.findChildren<QPushButton*>();
        Buttons.last()->setFocus();
        QTest::keyClicks(Buttons.last(), "3809990000017\r"); // a scan presses no button
        EXPECT_TRUE(Shown.isVisible());
        QTest::keyClick(Buttons.last(), Qt::Key_Return);
    });
    EXPECT_EQ(Form.ShowModal(), mrCancel);
    Answers.Do([](TForm& Shown) { Shown.close(); });
    EXPECT_EQ(Form.ShowModal(), mrCancel);
}

TEST(Form, StaysOnTheScreenAsLongAsItBlocksTheOthers)
{
    TAnswers Answers;
    Answers.Do([](TForm& Form) {
        Form.setWindowState(Qt::WindowMinimized); // as by a button of the window manager
        EXPECT_TRUE(QTest::qWaitFor([&] { return !Form.isMinimized(); }, 1000));
        Form.CloseWith(mrOk);
    });
    TSampleForm().ShowModal();
}

TEST(Form, ThatFollowsAQuestionGivesTheKeysBackToTheWindowBehind)
{
    TForm Blank("Рецепта");
    QTimer::singleShot(0, &Blank, [&] {
        for (const char* Title : {"Непознат клиент!", "Данни за пациента"}) {
            TForm Next(Title);
            QTimer::singleShot(0, &Next, [&] {
                EXPECT_TRUE(QTest::qWaitForWindowActive(&Next));
                Next.CloseWith(mrOk);
            });
            Next.ShowModal();
        }
        EXPECT_TRUE(QTest::qWaitForWindowActive(&Blank));
        Blank.CloseWith(mrOk);
    });
    Blank.ShowModal();
}

TEST(Form, TabAndEnterFollowItsRows)
{
    struct TInParts : TForm {
        TInParts() : TForm("")
        {
            Lay({{"Първо:", &First, &Lookup}, {Beside({{{&Left}}, {{&Right}}})}, {&Last}});
            addAction(&Confirm);
        }
        TAction Lookup{"acLookup", "Избор", "F1", {}, this};
        TAction Confirm{"acConfirm", "", "Ctrl+Return", {}, this};
        QLineEdit First{this}, Last{this}, Left{this}, Right{this}; // two before their panel
    } Form;
    Form.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
    for (const Qt::Key Key : {Qt::Key_Tab, Qt::Key_Return}) {
        Form.First.setFocus();
        for (const QLineEdit* Next : {&Form.Left, &Form.Right, &Form.Last}) {
            QTest::keyClick(Form.focusWidget(), Key);
            EXPECT_EQ(Form.focusWidget(), Next);
        }
    }
}

TEST(Form, EnterPassesButtonsButForOneThatFillsAList)
{
    struct TPeriod : TForm {
        TPeriod() : TForm("")
        {
            Lay({{"Код:", &Code, &Invent},
                 {"От:", &From},
                 {"До:", &To, &Refresh},
                 {&List},
                 {&Cancel, &Confirm}});
            addAction(&Confirm);
        }
        TAction Invent{"acInvent", "Генерирай", "", {}, this},
            Refresh{"acRefresh", "Опресни", "F11", {}, this};
        TAction Cancel{"acCancel", "Откажи", "", {}, this},
            Confirm{"acConfirm", "Потвърди", "Ctrl+Return", {}, this};
        QLineEdit Code, From, To;
        QListWidget List;
    } Form;
    Form.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
    Form.Code.setFocus();
    for (const QWidget* Next : {static_cast<QWidget*>(&Form.From), static_cast<QWidget*>(&Form.To),
                                static_cast<QWidget*>(ButtonOf(Form.Refresh))}) {
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        EXPECT_EQ(Form.focusWidget(), Next);
    }
    Form.List.hide(); // now To is the last field
    Form.To.setFocus();
    QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
    EXPECT_EQ(Form.focusWidget(), ButtonOf(Form.Confirm));
    Form.removeAction(&Form.Confirm); // as in the window of a list
    ButtonOf(Form.Invent)->setFocus();
    PassButtons(Form);
    EXPECT_EQ(Form.focusWidget(), ButtonOf(Form.Invent));
}

TEST(Form, WhoWasToldSomethingBeginsHisFieldAnewAndKeepsHalfARemarkBehindAWindowOfHisOwn)
{
    for (const auto& [IsMessage, IsTyped, IsReplaced] :
         {std::tuple{true, true, true}, {false, true, false}, {false, false, true}}) {
        TAnswers Answers;
        TSampleForm Form, Other;
        Other.IsMessage = IsMessage;
        TAction Open(
            "acOpen", "", "F7", [&] { Other.ShowModal(); }, &Form);
        Form.show();
        Form.edName->setFocus();
        Form.edName->setText("1328");
        Form.edName->setModified(IsTyped);
        Answers.Do([](TForm& Shown) { Shown.close(); });
        Open.Execute();
        EXPECT_EQ(Form.edName->selectedText(), IsReplaced ? "1328" : "") << IsMessage << IsTyped;
    }
}

TEST(Form, ShowsTextsFromOutsideLetterByLetter)
{
    const QString Name = "<b>A & B</b> <img src=x>";
    TSampleForm Form;
    QLabel Outside(Name, &Form), Own("<b>Общо</b>", &Form);
    Own.setTextFormat(Qt::RichText);
    Outside.setToolTip(Name);
    Form.show();
    EXPECT_GE(Outside.sizeHint().width(), Outside.fontMetrics().horizontalAdvance(Name));
    EXPECT_LT(Own.sizeHint().width(), Own.fontMetrics().horizontalAdvance(Own.text()));
    EXPECT_TRUE(QKeySequence::mnemonic(AsCaption(Name)).isEmpty());

    QHelpEvent Resting(QEvent::ToolTip, {}, {});
    QApplication::sendEvent(&Outside, &Resting);
    EXPECT_EQ(QTextDocumentFragment::fromHtml(QToolTip::text()).toPlainText(), Name);
}

TEST(Form, ToolbarsAreUsedByKeyboard)
{
    int Shown = 0;
    QWidget Window;
    TAction Add("acAdd", "&Добави", "F5", {}, &Window),
        Codes(
            "acCodes", "&EAN кодове", "", [&] { ++Shown; }, &Window);
    QVBoxLayout Rows(&Window);
    Rows.addWidget(Toolbar({&Add, &Codes}));
    Window.show();
    Window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Window));
    QStringList Captions;
    for (const auto* Button : Window.findChildren<QToolButton*>())
        Captions += Button->text();
    EXPECT_TRUE(Captions.contains("Добави F5")) << qPrintable(Captions.join('|'));
    QTest::keyClick(&Window, Qt::Key_E, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Shown == 1; }));
}

TEST(Form, ActionsFollowRightsAndTellTheirFailures)
{
    QStringList Said;
    const auto Before = std::exchange(ShowFailure, [&](const EError& Error) { Said += Error.Message(); });
    TSampleForm Form;
    Form.show();
    TAction::IsAllowed = [](int) { return false; };
    QEventLoop Rest;
    QTimer::singleShot(200, &Rest, &QEventLoop::quit);
    Rest.exec();
    EXPECT_FALSE(Form.acFail->isEnabled());
    TAction::IsAllowed = [](int Right) { return Right == 7; };
    Form.acFail->Execute();
    EXPECT_EQ(Said, QStringList("Не стана."));
    TAction::IsAllowed = [](int) { return true; };
    ShowFailure = Before;

    Form.acFail->setEnabled(false);
    Form.acFail->Renew();
    EXPECT_FALSE(Form.acFail->isEnabled()) << "who has switched it off switches it on again";
}

TEST(Form, ASecondClickFindsNothingLeftToDo)
{
    int Rows = 1;
    TAction Delete("acDelete", "Изтрий", {}, [&] { --Rows; }, nullptr);
    Delete.OnUpdate = [&] { Delete.setEnabled(Rows > 0); };
    QToolButton Button;
    Button.setDefaultAction(&Delete);
    Button.show();
    QTest::mouseClick(&Button, Qt::LeftButton);
    QTest::mouseClick(&Button, Qt::LeftButton);
    EXPECT_EQ(Rows, 0);
}

// A menu may be built anew while the report that was chosen in it is shown.
TEST(Form, AnActionThatGoesWhileItRunsLeavesItsWorkWhatThatHolds)
{
    QStringList Done;
    TAction* Action = nullptr;
    const auto Work = [&, Name = QString("Справка за продажбите")] {
        delete Action;
        Done += Name;
    };
    Action = new TAction("acReport", "Справка", {}, Work, nullptr);
    Action->trigger();
    EXPECT_EQ(Done, QStringList("Справка за продажбите"));
}

TEST(Application, TellsWhatNobodyHasCaught)
{
    QStringList Said;
    const auto Before = std::exchange(ShowFailure, [&](const EError& Error) { Said += Error.Message(); });
    QTimer::singleShot(0, [] { throw EError("От таймера."); });
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Said.isEmpty(); }));
    EXPECT_EQ(Said, QStringList("От таймера."));
    ShowFailure = Before;
}

TEST(Application, AHeldKeyActsOnceAlsoWhereTheToolkitTakesItForPressedAgain)
{
    int Runs = 0;
    QWidget Window;
    TAction Pay(
        "acPay", "", "F5", [&] { ++Runs; }, &Window);
    const auto Send = [&](QEvent::Type Type, quint64 Moment) {
        QKeyEvent Key(Type, Qt::Key_F5, Qt::NoModifier);
        Key.setTimestamp(Moment);
        QApplication::sendEvent(&Window, &Key);
    };
    for (const quint64 Moment : {100, 600, 640, 900}) { // the key press, two repeats of it, and a new press
        Send(QEvent::ShortcutOverride, Moment);
        QShortcutEvent Shortcut(Pay.shortcut(), 0);
        QApplication::sendEvent(&Pay, &Shortcut);
        Send(QEvent::KeyRelease, Moment == 100 ? 600 : Moment == 600 ? 640 : 800);
    }
    EXPECT_EQ(Runs, 2);
}

TEST(Application, ScrollsToAFieldThatHasJustBeenAdded)
{
    QScrollArea Page;
    auto* Fields = new QVBoxLayout(new QWidget);
    Page.setWidget(Fields->parentWidget());
    Page.setWidgetResizable(true);
    Page.resize(200, 100);
    Page.show();
    Page.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Page));
    for (int No = 1; No <= 9; ++No) {
        auto* Field = new QLineEdit;
        Fields->addWidget(Field);
        Field->show();
        Field->setFocus();
        QApplication::processEvents();
        EXPECT_EQ(Field->visibleRegion().boundingRect(), Field->rect()) << No;
    }
}

TEST(FileDialogs, GiveAFileItsEndingWhateverDotsItsNameHas)
{
    const QTemporaryDir Folder;
    for (const auto& [Typed, Saved] : {std::pair("Продажби", "Продажби.pdf"),
                                       {"Продажби 26.12", "Продажби 26.12.pdf"},
                                       {"Отчет (2026 г.)", "Отчет (2026 г.).pdf"},
                                       {"Продажби.PDF", "Продажби.PDF"},
                                       {"Продажби.txt", "Продажби.txt.pdf"}}) {
        QTimer::singleShot(0, [Typed = Typed] {
            auto* Dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
            ASSERT_TRUE(Dialog);
            Find<QLineEdit>(*Dialog, "fileNameEdit")->setText(Typed);
            QTest::keyClick(Dialog, Qt::Key_Return);
        });
        EXPECT_EQ(AskSaveFile("Запис", Folder.filePath("Друг.pdf"), {"Документи (*.pdf)"}),
                  Folder.filePath(Saved));
    }
    ASSERT_TRUE(QDir(Folder.path()).mkdir("Архив"));
    for (const auto& [Typed, Saved] : {std::pair("Продажби", "Продажби.txt"), // as the chosen type has it
                                       {"Архив/Продажби.txt", "Архив/Продажби.txt"}}) {
        QTimer::singleShot(0, [Typed = Typed] {
            auto* Dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
            ASSERT_TRUE(Dialog && QTest::qWaitForWindowActive(Dialog));
            Dialog->selectNameFilter("Текст (*.txt)");
            auto* Name = Find<QLineEdit>(*Dialog, "fileNameEdit");
            Name->setFocus(); // Enter is pressed behind the name
            Name->setText(Typed);
            QTest::keyClick(Name, Qt::Key_Return);
        });
        EXPECT_EQ(AskSaveFile("Експорт", Folder.filePath("Друг.xls"), {"Таблица (*.xls)", "Текст (*.txt)"}),
                  Folder.filePath(Saved));
    }
}

TEST(MainFrame, KeepsOneChildOfAName)
{
    TMainFrame Frame("Рамка");
    Frame.show();
    auto* First = new TSampleForm("First");
    Frame.ShowChild(First);
    Frame.ShowChild(new TSampleForm("Second"));
    EXPECT_TRUE(Frame.BringForward("First"));
    EXPECT_FALSE(Frame.BringForward("Third"));
    EXPECT_EQ(Frame.Children().size(), 2);
    First->MayClose = false;
    EXPECT_FALSE(Frame.close());
    First->MayClose = true;
    First->acCancel->Execute();
    QTest::qWait(10);
    EXPECT_EQ(Frame.Children().size(), 1);
    EXPECT_TRUE(Frame.close());
    QTest::qWait(10);
    EXPECT_TRUE(Frame.Children().isEmpty());
}

TEST(MainFrame, CtrlTabLeadsThroughAllChildren)
{
    TMainFrame Frame("Рамка");
    Frame.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Frame));
    for (const char* Name : {"First", "Second", "Third"})
        Frame.ShowChild(new TSampleForm(Name));
    QStringList Seen;
    for (const bool IsBack : {false, false, false, true}) {
        const Qt::KeyboardModifiers Held =
            IsBack ? Qt::ControlModifier | Qt::ShiftModifier : Qt::ControlModifier;
        QTest::keyClick(Frame.focusWidget(), Qt::Key_Tab, Held);
        for (const TForm* Child : Frame.Children())
            if (Child->isAncestorOf(Frame.focusWidget()))
                Seen << Child->objectName();
    }
    EXPECT_EQ(Seen, QStringList({"First", "Second", "Third", "Second"}));
}

TEST(MainFrame, WhoComesBackToAChildIsInTheFieldThatHeLeft)
{
    TMainFrame Frame("Рамка");
    Frame.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Frame));
    auto* First = new TSampleForm("First");
    Frame.ShowChild(First);
    Frame.ShowChild(new TSampleForm("Second"));
    for (int Times = 0; Times < 2; ++Times) {
        Frame.BringForward("First");
        if (Times == 0)
            First->edName->setFocus();
        EXPECT_TRUE(First->edName->hasFocus());
        Frame.BringForward("Second");
    }
}

#include "FormTest.moc"

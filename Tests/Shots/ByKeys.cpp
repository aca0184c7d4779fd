#include "Tests/Shots/ByKeys.h"

#include "Library/messages/BusyForm.h"
#include "Library/messages/MessageForm.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"
#include "Src/core/Messages.h"
#include "Tests/Shots/Album.h"
#include "Tests/Support/Keys.h"

#include <QApplication>
#include <QComboBox>
#include <QDateTimeEdit>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QShortcutEvent>
#include <QSignalBlocker>
#include <QTabWidget>
#include <QTest>
#include <QToolButton>

namespace {

// Whether the control belongs to a grid, such as the fields that filter its rows.
bool IsInGrid(const QWidget& Control)
{
    for (const QWidget* Part = &Control; Part; Part = Part->parentWidget())
        if (dynamic_cast<const TGrid*>(Part))
            return true;
    return false;
}

bool IsField(const QWidget& Control, const QWidget& Window)
{
    if (!Control.isVisible() || !Control.isEnabled() || Control.window() != Window.window() ||
        !(Control.focusPolicy() & Qt::TabFocus) || IsInGrid(Control))
        return false;
    const auto* Edit = qobject_cast<const QLineEdit*>(&Control);
    return Edit ? !Edit->isReadOnly() && !qobject_cast<QComboBox*>(Edit->parent()) &&
                      !qobject_cast<QAbstractSpinBox*>(Edit->parent())
                : qobject_cast<const QComboBox*>(&Control) || qobject_cast<const QAbstractSpinBox*>(&Control);
}

// The fields of a window in the order of the Tab key.
QList<QWidget*> FieldsOf(QWidget& Window)
{
    QList<QWidget*> Fields;
    for (QWidget* Control = Window.nextInFocusChain(); Control != &Window;
         Control = Control->nextInFocusChain())
        if (Window.isAncestorOf(Control) && IsField(*Control, Window))
            Fields << Control;
    return Fields;
}

TAction* ConfirmingIn(const TForm& Window)
{
    for (QAction* Action : Window.actions())
        if (Action->isVisible() && Action->shortcut() == (Qt::CTRL | Qt::Key_Return))
            return qobject_cast<TAction*>(Action);
    return nullptr;
}

bool Return(TForm& Window)
{
    if (!Window.isVisible())
        Window.show();
    Window.activateWindow();
    return QTest::qWaitFor([&] { return Window.window()->isActiveWindow(); }, 1000);
}

void Press(TForm& Window, QKeyCombination Keys)
{
    QTest::keyClick(Window.focusWidget() ? Window.focusWidget() : &Window, Keys.key(),
                    Keys.keyboardModifiers());
    QCoreApplication::processEvents();
}

QString TextOf(const QWidget& Field)
{
    if (const auto* Edit = qobject_cast<const QLineEdit*>(&Field))
        return Edit->text();
    const auto* Date = qobject_cast<const QAbstractSpinBox*>(&Field);
    return Date ? Date->text() : QString();
}

} // namespace

void TKeysTour::Expect(bool IsRight, const char* Fault, const QWidget* Place, const QString& Details)
{
    const QString Name = FWindow + '.' + (Place ? Place->objectName() : "");
    EXPECT_TRUE(IsRight) << Fault << ": " << qPrintable(Name) << ' ' << qPrintable(Details);
}

void TKeysTour::Follow(TForm& Window)
{
    if (qobject_cast<TOrvelMessageForm*>(&Window) || qobject_cast<TBusyForm*>(&Window) || !Return(Window))
        return;
    const QScopedValueRollback Following(FIsFollowing, true);
    const QScopedValueRollback<decltype(ShowFailure)> Telling(
        ShowFailure, [](const EError& Error) { ShowError(Error.Message()); });
    FWindow = TAlbum::NameOf(Window);
    const QPointer<TForm> Open = &Window;
    for (const auto Step : {&TKeysTour::GoByEnter, &TKeysTour::TypeAnew, &TKeysTour::GiveUp})
        if (Open && Return(*Open))
            (this->*Step)(*Open);
    if (Open && !Open->isVisible())
        Open->show();
}

bool TKeysTour::Leave(TForm& Window)
{
    if (!FIsFollowing)
        return false;
    ++FLeft;
    Window.activateWindow();
    Window.close();
    if (Window.isVisible())
        Window.hide();
    return true;
}

bool TKeysTour::eventFilter(QObject* Target, QEvent* Event)
{
    const auto* Action = Event->type() == QEvent::Shortcut ? qobject_cast<const TAction*>(Target) : nullptr;
    if (!Action)
        return false;
    FPressed = Action;
    return true;
}

// Checks that each key does what its button says. If two buttons have the same key or letter, chance decides.
void TKeysTour::PressAll(TForm& Window)
{
    if (qobject_cast<TOrvelMessageForm*>(&Window) || qobject_cast<TBusyForm*>(&Window) || !Return(Window))
        return;
    static const QStringList WorkOnAScreenOnly{"TChangeSalePricesForm", "TChangeSalePricesEditDlgForm"};
    if (WorkOnAScreenOnly.contains(TAlbum::NameOf(Window)))
        return;
    const QScopedValueRollback Following(FIsFollowing, true);
    FWindow = TAlbum::NameOf(Window);
    Expect(!qobject_cast<QToolButton*>(Window.focusWidget()), "The first key goes to a tool", nullptr);
    if (QWidget* Field = Window.focusWidget())
        Field->setFocus(); // the main window may have given the focus to another child
    RenewActions();
    QMap<std::pair<QObject*, QString>, const TAction*>
        Keys; // the part of the window that is nearer to the focus gets a key
    for (TAction* Action : Window.findChildren<TAction*>()) {
        if (!Action->isVisible() || !Action->isEnabled() || Action->shortcut().isEmpty())
            continue;
        const QString Key = Action->shortcut().toString();
        const TAction*& Same = Keys[{Action->parent(), Key}];
        Expect(!Same, "Two actions with one key", &Window,
               Key + ": " + Action->objectName() + (Same ? ", " + Same->objectName() : ""));
        Same = Action;
        const bool IsForSupport = Key.startsWith("Ctrl+Alt+"); // these actions have no button
        if (Action->parent() != &Window || Key == "Return" || IsForSupport)
            continue;
        qApp->installEventFilter(this);
        FPressed = nullptr;
        for (int Try = 0; Try < 2 && !FPressed; ++Try) {
            if (Try > 0)
                QTest::qWait(2 * ScannerPauseMs); // the key was taken for the end of a scanned code
            Press(Window, Action->shortcut()[0]);
        }
        qApp->removeEventFilter(this);
        Expect(FPressed && FPressed->shortcut() == Action->shortcut(), "A dead key", Window.focusWidget(),
               Key + ' ' + Action->objectName());
    }
    QMap<QString, QString> Letters;
    static const QRegularExpression Mark("&([^& ])");
    for (const QWidget* Control : Window.findChildren<QWidget*>()) {
        const auto* Label = qobject_cast<const QLabel*>(Control);
        const auto* Button = qobject_cast<const QAbstractButton*>(Control);
        if (!Control->isVisible() || !Control->isEnabled() || !(Button || (Label && Label->buddy())))
            continue;
        const QString Text = Button ? Button->text() : Label->text();
        const QString Letter = Mark.match(Text).captured(1).toUpper();
        Expect(Letter.isEmpty() || !Letters.contains(Letter), "Two texts with one letter", &Window,
               Text + ", " + Letters.value(Letter));
        Letters[Letter] = Text;
    }
}

// Where Ctrl+Enter confirms, Enter must lead from field to field, up to a memo, which takes it for itself.
void TKeysTour::GoByEnter(TForm& Window)
{
    static const QStringList TakeGoods{"SaleEditDlgForm", "VetSaleEditDlgForm", "PrescriptionCalcForm"};
    static const QStringList Confirm{"TAutoOrderReportForm"}; // Enter confirms at once here
    static const QStringList HaveChapters{"TAppGeneralOptionsDialogForm", "TAppGeneralOptionsAdvDialogForm"};
    if (!ConfirmingIn(Window) || (TakeGoods + HaveChapters + Confirm).contains(FWindow))
        return;
    std::vector<std::unique_ptr<QSignalBlocker>> Idle;
    for (TAction* Action : Window.findChildren<TAction*>())
        Idle.push_back(std::make_unique<QSignalBlocker>(Action));
    const QList<QWidget*> Fields = FieldsOf(Window);
    if (!Fields.isEmpty())
        Fields.front()->setFocus(Qt::TabFocusReason);
    QList<const QWidget*> Way;
    for (QWidget* At = Window.focusWidget(); At && !Way.contains(At) && Way.size() < 70;
         At = Window.focusWidget()) {
        Way << At;
        if (qobject_cast<QPushButton*>(At))
            break;
        Press(Window, Qt::Key_Return);
        Return(Window);
    }
    if (!Way.isEmpty() && qobject_cast<const QPlainTextEdit*>(Way.last()))
        return;
    for (const QWidget* Field : Fields)
        Expect(Way.contains(Field), "Enter doesn't reach", Field,
               Way.isEmpty() ? QString() : "but ends at " + Way.last()->objectName());
}

// After a refusal the refused text must be selected, whatever field gets the focus.
void TKeysTour::TypeAnew(TForm& Window)
{
    const QPointer<TAction> Confirm = ConfirmingIn(Window);
    if (!Confirm)
        return;
    for (const QPointer<QWidget> Field : FieldsOf(Window))
        for (const char* Wrong : {"", "99999999999"}) {
            if (!Field || !IsField(*Field, Window) || qobject_cast<QComboBox*>(Field))
                break;
            const QString Before = TextOf(*Field);
            Field->setFocus(Qt::TabFocusReason);
            auto* Edit = qobject_cast<QLineEdit*>(Field);
            if (Edit)
                Edit->clear();
            TypeText(Field, Wrong);
            FLeft = 0;
            Press(Window, Confirm->shortcut()[0]);
            const QPointer<QWidget> Next = Return(Window) ? Window.focusWidget() : nullptr;
            if (FLeft > 0 && Next && IsField(*Next, Window) && !qobject_cast<QComboBox*>(Next)) {
                const auto* Date = qobject_cast<QDateTimeEdit*>(Next);
                const bool IsDate = Date && Date->minimumDate() < QDate(2026, 3, 15);
                if (Date && !IsDate)
                    continue; // this field takes only later dates
                const QString Had = TextOf(*Next), Right = IsDate ? "15.03.2026" : "7";
                TypeText(Next, Right);
                Expect(!Next || TextOf(*Next).startsWith(Right), "Typed after a refusal", Next,
                       Had + " became " + (Next ? TextOf(*Next) : ""));
                if (auto* Again = qobject_cast<QLineEdit*>(Next))
                    Again->setText(Had);
            }
            if (Field && Edit)
                Edit->setText(Before);
        }
}

void TKeysTour::GiveUp(TForm& Window)
{
    static const QStringList Cards{"TArticleNomDetailForm", "TCustomerEditDlgForm",
                                   "TCustomersPatientsInvoicesNomDetailForm", "TSuppliersNomDetailForm"};
    if (!Cards.contains(FWindow))
        return;
    int Typed = 0;
    for (QWidget* Field : FieldsOf(Window))
        if (auto* Edit = qobject_cast<QLineEdit*>(Field); Edit && Typed++ < 3) {
            Edit->setFocus(Qt::TabFocusReason);
            EnterText(Edit, "7");
        }
    Return(Window);
    FLeft = 0;
    Press(Window, Qt::Key_Escape);
    Expect(FLeft > 0 || Window.isVisible(), "Esc drops without a word", &Window);
}

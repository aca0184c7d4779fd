#include "Platform/forms/Layout.h"

#include "Platform/forms/Action.h"

#include <QApplication>
#include <QPushButton>
#include <QTimer>
#include <QToolBar>
#include <QToolButton>

namespace {

constexpr char ActionProperty[] = "Action";

// Users learn the F keys from the buttons. An action without a key is reached by Alt and its letter.
QString ToolCaption(const TAction& Action)
{
    const QString Key = Action.shortcut().toString(QKeySequence::NativeText);
    if (Key.isEmpty())
        return Action.text();
    const QString Caption = QString(Action.text()).remove('&');
    return Key.startsWith('F') ? Caption + ' ' + Key : Caption;
}

} // namespace

QWidget* Toolbar(const std::vector<TAction*>& Actions)
{
    auto* Result = new QToolBar;
    Result->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    ExtendToolbar(*Result, Actions);
    return Result;
}

void ExtendToolbar(QToolBar& Toolbar, const std::vector<TAction*>& Actions)
{
    for (TAction* Action : Actions)
        if (Action) {
            Action->setIconText(ToolCaption(*Action));
            QObject::connect(Action, &QAction::changed, &Toolbar,
                             [Action] { Action->setIconText(ToolCaption(*Action)); });
            Toolbar.addAction(Action);
        } else {
            Toolbar.addSeparator();
        }
}

QWidget* ActionButton(TAction* Action)
{
    auto* Button = new QPushButton;
    Button->setAutoDefault(false);
    Button->setProperty(ActionProperty, QVariant::fromValue<QObject*>(Action));
    const auto Follow = [Button, Action] {
        Button->setText(Action->text());
        if (Action->text() == "...")
            Button->setFixedWidth(Button->sizeHint().height() * 4 / 3);
        Button->setIcon(Action->icon());
        Button->setToolTip(Action->shortcut().isEmpty()
                               ? Action->toolTip()
                               : Action->toolTip() + " (" +
                                     Action->shortcut().toString(QKeySequence::NativeText) + ")");
        Button->setEnabled(Action->isEnabled());
        // Shown before it has its place, it would flash up as a window of its own.
        if (!Action->isVisible() || Button->testAttribute(Qt::WA_WState_ExplicitShowHide))
            Button->setVisible(Action->isVisible());
    };
    Follow();
    QObject::connect(Action, &QAction::changed, Button, Follow);
    QObject::connect(Button, &QPushButton::clicked, Action, [Action] { Action->Execute(); });
    return Button;
}

QWidget* SideButton(TAction* Action)
{
    QWidget* Button = ActionButton(Action);
    Button->setFocusPolicy(Qt::NoFocus);
    return Button;
}

TAction* ActionOf(const QWidget& Button)
{
    if (const auto* Tool = qobject_cast<const QToolButton*>(&Button))
        return qobject_cast<TAction*>(Tool->defaultAction());
    return qobject_cast<TAction*>(Button.property(ActionProperty).value<QObject*>());
}

QPushButton* ButtonOf(const TAction& Action)
{
    for (QPushButton* Button : Action.parent()->findChildren<QPushButton*>())
        if (ActionOf(*Button) == &Action)
            return Button;
    return nullptr;
}

// The toolkit sees no double click where the action takes long, so the button rests from its end on.
void IgnoreSecondClick(const TAction& Action)
{
    QPushButton* Button = ButtonOf(Action);
    QObject::connect(Button, &QPushButton::clicked, Button, [Button] {
        Button->setAttribute(Qt::WA_TransparentForMouseEvents);
        QTimer::singleShot(QApplication::doubleClickInterval(), Button,
                           [Button] { Button->setAttribute(Qt::WA_TransparentForMouseEvents, false); });
    });
}

#include "Src/shared-ui/forms/ShortcutsForm.h"

#include "Src/core/users/Session.h"
#include "Src/core/windows/Shortcuts.h"

#include <QApplication>
#include <QMenu>
#include <QPointer>

namespace {

QString Plain(QString Caption)
{
    return Caption.remove('&').remove("...").trimmed();
}

// "Продажби / Нова продажба": the menus that lead to the action, or the window that it belongs to.
QString PathOf(const QAction& Action)
{
    for (const QObject* Holder : Action.associatedObjects())
        if (const auto* Menu = qobject_cast<const QMenu*>(Holder); Menu && !Menu->title().isEmpty())
            return PathOf(*Menu->menuAction()) + " / " + Plain(Action.text());
    const auto* Window = qobject_cast<const TForm*>(Action.parent());
    return (Window ? Window->windowTitle() + " / " : QString()) + Plain(Action.text());
}

// Of the windows that are open, only the one that the user works in offers its actions.
bool IsAtHand(const TAction& Action, const QWidget& Main)
{
    const QWidget* Modal = QApplication::activeModalWidget();
    for (const QObject* Owner = Action.parent(); Owner; Owner = Owner->parent())
        if (const auto* Window = qobject_cast<const TForm*>(Owner))
            return Modal ? Window == Modal : Window->isAncestorOf(Main.focusWidget());
    return true;
}

} // namespace

TShortcutsForm::TShortcutsForm(const QList<TAction*>& Actions, QWidget* Owner)
    : TPickForm("Бърз достъп", "ShortcutsForm",
                {{"IS_FAVOURITE", "Любимо", 8, CheckBox()}, {"NAME", "Действие", 92}, {"KEYS", "Клавиш", 14}},
                Owner),
      FActions(Actions),
      FRows({{"INDEX", TFieldType::Integer},
             {"IS_FAVOURITE", TFieldType::Boolean},
             {"NAME", TFieldType::String},
             {"KEYS", TFieldType::String}})
{
    const QString Kept = "Favourites" + QString::number(GetCurrentUserID());
    FormStore.OnRestoreSettings = [this, Kept](TSettings& R) {
        FFavourites = R.Read(Kept, QString()).split(';', Qt::SkipEmptyParts);
    };
    FormStore.OnStoreSettings = [this, Kept](TSettings& R) { R.Write(Kept, FFavourites.join(';')); };
    PickFrom(FRows, {acFavourite});
    acFavourite->OnUpdate = [this] { acFavourite->setEnabled(!FRows.IsEmpty()); };
    FRows.Open();
    for (int At = 0; At < FActions.size(); ++At)
        FRows.AppendRow({At, FFavourites.contains(FActions[At]->objectName()), PathOf(*FActions[At]),
                         FActions[At]->shortcut().toString(QKeySequence::NativeText)});
    if (dgrRecords->SortedBy().isEmpty())
        FRows.SortBy("IS_FAVOURITE desc;INDEX");
    FRows.First();
}

TAction* TShortcutsForm::Chosen() const
{
    return FActions.value(FRows.Current()["INDEX"].toInt());
}

void TShortcutsForm::acFavouriteExecute()
{
    const QString Name = Chosen()->objectName();
    const bool IsNew = !FFavourites.removeOne(Name);
    if (IsNew)
        FFavourites += Name;
    FRows.Edit();
    FRows["IS_FAVOURITE"] = IsNew;
    FRows.Post();
}

void InstallShortcuts(QWidget& MainWindow)
{
    ExecuteShortcutsForm = [Main = QPointer<QWidget>(&MainWindow)] {
        QList<TAction*> Actions;
        for (TAction* Action : Main ? Main->findChildren<TAction*>() : QList<TAction*>()) {
            Action->Renew();
            if (Action->isEnabled() && Action->isVisible() && !Action->text().isEmpty() && !Action->menu() &&
                Action->shortcut() != GetShortcutsShortCut() && IsAtHand(*Action, *Main))
                Actions += Action;
        }
        // What the program does stands before its many reports.
        std::ranges::stable_partition(Actions,
                                      [&](const TAction* Action) { return Action->parent() == Main; });
        QWidget* Modal = QApplication::activeModalWidget(); // a window owned by the main one would hide this
        TShortcutsForm Form(Actions, Modal ? Modal : Main.data());
        if (Form.ShowModal() != mrOk)
            return false;
        Form.Chosen()->Execute();
        return true;
    };
}

#include "Src/main-window/menu/MainActions.h"

#include "Platform/forms/Action.h"
#include "Platform/values/Errors.h"
#include "Src/core/TextRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/main-window/MainFrm.h"
#include "Src/main-window/menu/MainMenu.h"
#include "Src/reports/catalogue/ReportsMenu.h"
#include "Src/shared-ui/forms/MenuLetters.h"

#include <QHelpEvent>
#include <QMenuBar>
#include <QToolTip>

#include <algorithm>

namespace {

bool IsAllowed(const std::vector<int>& Rights)
{
    if (Rights == std::vector{Always})
        return true;
    return GetCurrentUserID() > 0 && std::all_of(Rights.begin(), Rights.end(), HasRight);
}

} // namespace

TMainActions::TMainActions(TMainForm& Main) : QObject(&Main), FMain(Main)
{
    for (const TMainItem& Item : MainMenu())
        AddItems(*Main.menuBar()->addMenu(Item.Caption), Item.Items);
    for (const TMainItem& Item : OtherItems())
        MakeAction(Item);
    RefreshShown();
}

void TMainActions::AddItems(QMenu& Menu, const std::vector<TMainItem>& Items)
{
    Menu.installEventFilter(this);
    GiveLettersTo(Menu);
    for (const TMainItem& Item : Items)
        if (!Item.Items.empty())
            AddItems(*Menu.addMenu(Item.Caption), Item.Items);
        else if (Item.Name.isEmpty())
            Menu.addSeparator();
        else
            Menu.addAction(MakeAction(Item));
}

TAction* TMainActions::MakeAction(const TMainItem& Item)
{
    const auto Work = [this, &Item] { Item.Work(FMain); };
    auto* Action = new TAction(Item.Name, Item.Caption, Item.Keys, Work, &FMain);
    Action->setMenuRole(QAction::NoRole);
    Action->OnUpdate = [Action, &Item] {
        Action->setEnabled(IsAllowed(Item.Rights) && (!Item.Enabled || Item.Enabled()));
    };
    if (!Item.Work)
        Action->SetMissing("Тази възможност още не е част от програмата.");
    Action->Renew();
    FMain.addAction(Action);
    FActions.emplace_back(Action, &Item);
    return Action;
}

TAction* TMainActions::Find(const QString& Name) const
{
    auto* Action = FMain.findChild<TAction*>(Name, Qt::FindDirectChildrenOnly);
    Check(Action, "No action " + Name);
    return Action;
}

QMenu* TMainActions::FindMenu(const QString& Caption) const
{
    for (QMenu* Menu : FMain.menuBar()->findChildren<QMenu*>())
        if (CleanCaption(Menu->title()) == Caption)
            return Menu;
    return nullptr;
}

QStringList TMainActions::TakeLostWindows()
{
    QStringList Allowed;
    for (const auto& [Action, Item] : FActions)
        if (!Item->Windows.isEmpty() && IsAllowed(Item->Rights))
            Allowed += Item->Windows;
    QStringList Lost = std::exchange(FAllowed, Allowed);
    Lost.removeIf([&](const QString& Window) { return Allowed.contains(Window); });
    return Lost;
}

void TMainActions::RefreshShown()
{
    for (const auto& [Action, Item] : FActions) {
        if (Item->Shown)
            Action->setVisible(Item->Shown());
        if (!Item->Report.isEmpty())
            Action->SetMissing(WhyReportIsMissing(Item->Report));
        if (Item->Renamed)
            Action->setText(Item->Renamed() ? Item->OtherCaption : Item->Caption);
    }
}

// A menu line explains itself only where it has more to say than its caption.
bool TMainActions::eventFilter(QObject* Target, QEvent* Event)
{
    if (Event->type() != QEvent::ToolTip)
        return false;
    const auto& At = static_cast<QHelpEvent&>(*Event);
    const QAction* Action = static_cast<QMenu*>(Target)->actionAt(At.pos());
    QToolTip::showText(At.globalPos(), Action ? Action->statusTip() : QString());
    return true;
}

#include "Src/main-window/menu/MainActions.h"

#include "Platform/forms/Action.h"
#include "Platform/values/Errors.h"
#include "Src/core/TextRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/main-window/MainFrm.h"
#include "Src/main-window/menu/MainMenu.h"
#include "Src/reports/catalogue/ReportsMenu.h"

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

// Each line of an open menu has a letter that chooses it: the first of a word, where another line doesn't
// have that.
void GiveLetters(const QMenu& Menu)
{
    QString Given;
    for (const QAction* Action : Menu.actions())
        if (const qsizetype Mark = Action->text().indexOf('&'); Mark >= 0)
            Given += Action->text()[Mark + 1].toLower();
    for (const bool OnlyFirst : {true, false})
        for (QAction* Action : Menu.actions()) {
            const QString Text = Action->text();
            for (qsizetype At = 0; At < Text.size() && !Action->text().contains('&'); ++At)
                if (const QChar Letter = Text[At].toLower(); Letter.isLetter() && !Given.contains(Letter) &&
                                                             (!OnlyFirst || At == 0 || Text[At - 1] == ' ')) {
                    Given += Letter;
                    Action->setText(QString(Text).insert(At, '&'));
                }
        }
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
    for (const TMainItem& Item : Items)
        if (!Item.Items.empty())
            AddItems(*Menu.addMenu(Item.Caption), Item.Items);
        else if (Item.Name.isEmpty())
            Menu.addSeparator();
        else
            Menu.addAction(MakeAction(Item));
    GiveLetters(Menu);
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

#include "Src/main-window/menu/MainToolbar.h"

#include "Platform/forms/Action.h"
#include "Platform/forms/Guard.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/main-window/menu/MainMenu.h"
#include "Src/maker/Maker.h"
#include "Src/shared-ui/forms/ToolIcons.h"

#include <QToolButton>

TMainToolbar::TMainToolbar(const TMainActions& Actions)
{
    setObjectName("tbToolbar");
    setWindowTitle("Лента с инструменти");
    setMovable(false);
    setContextMenuPolicy(Qt::PreventContextMenu);
    toggleViewAction()->setVisible(false); // a right click on the main menu would offer to hide it
    QFont Small = font();
    Small.setPointSizeF(Small.pointSizeF() - 1);
    setFont(Small);
    const int Side = fontMetrics().height() * 3 / 2;
    setIconSize({Side, Side});
    setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
    QList<QAction*> Daily;
    for (const TToolItem& Item : MainToolbar()) {
        if (!Item.Name) {
            addSeparator();
            continue;
        }
        TAction* Action = Actions.Find(Item.Name);
        Action->setIcon(ToolIcon(Item.Picture));
        Action->setIconVisibleInMenu(false);
        Action->setIconText(Item.Text);
        if (Action->statusTip().isEmpty()) {
            Action->setToolTip(Item.Hint);
            Action->setStatusTip(Item.Hint);
        }
        addAction(Action);
        if (Item.IsNotice)
            Action->setVisible(false);
        Item.IsRare ? FGivingWay.append(Action) : Daily.prepend(Action);
    }
    FGivingWay += Daily;
    // A right click here starts remote support, when support on the telephone has asked for the version.
    QWidget* About = widgetForAction(Actions.Find("acHAbout"));
    About->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(About, &QWidget::customContextMenuRequested, this,
            [] { Guarded([] { RunRemoteSupportTool(); }); });
}

bool TMainToolbar::event(QEvent* Event)
{
    const bool Done = QToolBar::event(Event);
    if (Event->type() == QEvent::Resize || Event->type() == QEvent::LayoutRequest)
        FitTexts();
    return Done;
}

void TMainToolbar::FitTexts()
{
    const std::pair Room(width(), std::ranges::count_if(actions(), &QAction::isVisible));
    if (std::exchange(FFitted, Room) == Room)
        return;
    const auto Show = [this](QAction* Action, Qt::ToolButtonStyle Style) {
        static_cast<QToolButton*>(widgetForAction(Action))->setToolButtonStyle(Style);
    };
    for (QAction* Action : FGivingWay)
        Show(Action, Qt::ToolButtonTextUnderIcon);
    for (QAction* Action : FGivingWay) {
        if (sizeHint().width() <= width())
            return;
        Show(Action, Qt::ToolButtonIconOnly);
    }
}

#include "Src/main-window/menu/MainToolbar.h"

#include "Platform/forms/Action.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/main-window/menu/MainMenu.h"
#include "Src/main-window/menu/ToolIcons.h"

TMainToolbar::TMainToolbar(const TMainActions& Actions)
{
    setObjectName("tbToolbar");
    setWindowTitle("Лента с инструменти");
    setMovable(false);
    setContextMenuPolicy(Qt::PreventContextMenu);
    QFont Small = font();
    Small.setPointSizeF(Small.pointSizeF() - 1);
    setFont(Small);
    const int Side = fontMetrics().height() * 3 / 2;
    setIconSize({Side, Side});
    setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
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
    }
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
    if (toolButtonStyle() == Qt::ToolButtonTextUnderIcon)
        FWidthWithTexts = sizeHint().width();
    const auto Style = FWidthWithTexts <= width() ? Qt::ToolButtonTextUnderIcon : Qt::ToolButtonIconOnly;
    if (Style != toolButtonStyle())
        setToolButtonStyle(Style);
}

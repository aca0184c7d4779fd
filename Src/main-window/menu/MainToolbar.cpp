#include "Src/main-window/menu/MainToolbar.h"

#include "Platform/forms/Action.h"
#include "Platform/forms/Guard.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/main-window/menu/MainMenu.h"
#include "Src/main-window/menu/ToolIcons.h"
#include "Src/maker/Maker.h"

#include <QToolButton>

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
        if (Item.IsRare)
            FRare += Action;
    }
    // Who is asked on the telephone for his version is helped with a right click there.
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

void TMainToolbar::ShowTexts(ETexts Texts)
{
    const auto Style = [this](QAction* Action, Qt::ToolButtonStyle Style) {
        static_cast<QToolButton*>(widgetForAction(Action))->setToolButtonStyle(Style);
    };
    setToolButtonStyle(Texts == ETexts::None ? Qt::ToolButtonIconOnly : Qt::ToolButtonTextUnderIcon);
    for (QAction* Action : FRare)
        Style(Action, Texts == ETexts::All ? Qt::ToolButtonTextUnderIcon : Qt::ToolButtonIconOnly);
}

void TMainToolbar::FitTexts()
{
    const std::pair Room(width(), std::ranges::count_if(actions(), &QAction::isVisible));
    if (std::exchange(FFitted, Room) == Room)
        return;
    for (const ETexts Texts : {ETexts::All, ETexts::Daily, ETexts::None}) {
        ShowTexts(Texts);
        if (sizeHint().width() <= width())
            return;
    }
}

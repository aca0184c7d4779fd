#include "Src/shared-ui/forms/MainMenuMirror.h"

#include "Platform/forms/Action.h"
#include "Platform/forms/Layout.h"
#include "Platform/forms/PopupMenu.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/core/workstation/AppOptions.h"

#include <QMenu>
#include <QPushButton>

// The lines of one of the main menus, but for some.
static void AddMainMenu(QMenu& Menu, const QWidget& Main, const QString& Caption, const QStringList& Except)
{
    for (const QMenu* Original : Main.findChildren<QMenu*>())
        if (Original->title().remove('&') == Caption) {
            QMenu* Copy = Menu.addMenu(Caption);
            for (QAction* Action : Original->actions())
                if (!Except.contains(Action->objectName()))
                    Copy->addAction(Action);
            return;
        }
}

void AddMainActions(QMenu& Menu, std::initializer_list<const char*> Names)
{
    const auto* Main = dynamic_cast<QWidget*>(MainWindow);
    for (const char* Name : Names)
        if (auto* Action = Main ? Main->findChild<TAction*>(Name, Qt::FindDirectChildrenOnly) : nullptr)
            Menu.addAction(Action);
}

void AddFundMenu(QMenu& Menu)
{
    QMenu& Fund = *Menu.addMenu("НЗОК");
    AddMainActions(Fund, {"acNZOKDelivery", "acDeliveryCorrectionNZOK", "acNZOKSale", "acDiscardArticleNZOK",
                          "acDiscardArticleProtokolNZOK", "acLastNZOKUpdateInfo", "acPrescriptionCalc"});
    if (AppOptions->EnableRCDisplay())
        AddMainActions(Fund, {"acPrescriptionPriceCalc"});
}

void AddReportsAndHelp(QMenu& Menu)
{
    const auto* Main = dynamic_cast<QWidget*>(MainWindow);
    if (!Main)
        return;
    AddMainMenu(Menu, *Main, "Справки", {"acReportsEdit", "acReportsRefresh"});
    AddMainMenu(Menu, *Main, "Помощ", {});
    Menu.addSeparator();
    AddMainActions(Menu, {"acShowEMVSSettings"});
}

static QPoint UnderButton(const TAction& Action)
{
    for (const auto* Button : Action.parent()->findChildren<QAbstractButton*>())
        if (Button->isVisible() && ActionOf(*Button) == &Action)
            return Button->mapToGlobal(Button->rect().bottomLeft());
    return QCursor::pos();
}

void PopUpAtButton(QMenu& Menu, const TAction& Action)
{
    Menu.popup(UnderButton(Action));
}

void OfferAtButton(const TAction& Action, const QList<QAction*>& Choices)
{
    QMenu* Menu = NewPopupMenu(static_cast<QWidget*>(Action.parent()));
    Menu->addActions(Choices);
    PopUpAtButton(*Menu, Action);
}

#include "Src/counter/closing/MenuMirror.h"

#include "Platform/forms/Action.h"
#include "Platform/forms/Layout.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/settings/AppOptions.h"

#include <QMenu>
#include <QPushButton>

namespace {

void AddMainActions(QMenu& Menu, const QWidget& Main, std::initializer_list<const char*> Names)
{
    for (const char* Name : Names)
        if (auto* Action = Main.findChild<TAction*>(Name, Qt::FindDirectChildrenOnly))
            Menu.addAction(Action);
}

// The lines of one of the main menus, but for some.
void AddMainMenu(QMenu& Menu, const QWidget& Main, const QString& Caption, const QStringList& Except)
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

} // namespace

void ShowMenuMirror(QWidget& Window, const TAction& Action)
{
    const auto* Main = dynamic_cast<QWidget*>(MainWindow);
    if (!Main)
        return;
    auto* Menu = new QMenu(&Window);
    Menu->setAttribute(Qt::WA_DeleteOnClose);
    AddMainActions(*Menu->addMenu("Продажба"), *Main,
                   {"acFreeDelivery", "acDeliveryCorrection", "acDiscardArticles", "acDiscardArticleSample",
                    "acDiscardArticleProtokol"});
    QMenu& Fund = *Menu->addMenu("НЗОК");
    AddMainActions(Fund, *Main,
                   {"acNZOKDelivery", "acDeliveryCorrectionNZOK", "acNZOKSale", "acDiscardArticleNZOK",
                    "acDiscardArticleProtokolNZOK", "acLastNZOKUpdateInfo", "acPrescriptionCalc"});
    if (AppOptions->EnableRCDisplay())
        AddMainActions(Fund, *Main, {"acPrescriptionPriceCalc"});
    AddMainMenu(*Menu, *Main, "Справки", {"acReportsEdit", "acReportsRefresh"});
    AddMainMenu(*Menu, *Main, "Помощ", {});
    Menu->addSeparator();
    AddMainActions(*Menu, *Main, {"acShowEMVSSettings"});
    PopUpAtButton(*Menu, Action, Window);
}

void PopUpAtButton(QMenu& Menu, const TAction& Action, const QWidget& Window)
{
    QPoint At = QCursor::pos();
    for (const QPushButton* Button : Window.findChildren<QPushButton*>())
        if (ActionOf(*Button) == &Action)
            At = Button->mapToGlobal(Button->rect().bottomLeft());
    Menu.popup(At);
}

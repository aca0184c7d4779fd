#include "Src/orders/internet/OrderPictures.h"

#include "Platform/forms/Form.h"
#include "Src/shared-ui/forms/ToolIcons.h"

#include <QMenu>
#include <QToolBar>
#include <QToolButton>

static const QHash<QString, QString> ToolPictures = {
    {"acAdd", "Add"},
    {"acDelete", "Bin"},
    {"acGetSupplierCode", "Pair"},
    {"acDrugReference", "Book"},
    {"acArticleHistoryReport", "Clock"},
    {"acPrint", "Printer"},
    {"acFilter", "Funnel"},
    {"acColumns", "Columns"},
    {"acAddPeriodInfoColumn", "Calendar"},
    {"acExportImport", "Disk"},
    {"acShowLegend", "Legend"},
    {"acTransferToOrder", "ToList"},
    {"acLoadFromTransferOrderArticlesList", "FromList"},
    {"acDeliveredDenials", "Truck"},
    {"acGenerateOrderFromDenials", "Denied"},
    {"acSplitAutoOrder", "Fork"},
    {"acPromotions", "Percent"},
    {"acTopOffers", "Bulb"},
    {"acTargetActions", "Target"},
    {"acGetPromoText", "Bell"},
    {"acUpdateQuarnelNom", "BoxWithArrow"},
};

void GivePictures(TForm& Window)
{
    const int Side = Window.fontMetrics().height();
    for (QToolBar* Tools : Window.findChildren<QToolBar*>()) {
        Tools->setIconSize({Side, Side});
        for (QAction* Tool : Tools->actions())
            if (const auto Picture = ToolPictures.find(Tool->objectName()); Picture != ToolPictures.end())
                Tool->setIcon(ToolIcon(*Picture));
    }
}

QToolButton* PutBehind(TAction& Tool, const std::vector<TAction*>& Others, QToolBar& Tools)
{
    auto* Button = qobject_cast<QToolButton*>(Tools.widgetForAction(&Tool));
    auto* Menu = new QMenu(Button);
    for (TAction* Other : Others)
        Menu->addAction(Other);
    Button->setMenu(Menu);
    Button->setPopupMode(QToolButton::MenuButtonPopup);
    return Button;
}

#include "Src/counter/closing/MenuMirror.h"

#include "Src/core/windows/MainWindow.h"
#include "Src/settings/AppOptions.h"

#include <QMenu>

void ShowMenuMirror(QWidget& Window, const TAction& Action)
{
    if (!MainWindow)
        return;
    auto* Menu = new QMenu(&Window);
    Menu->setAttribute(Qt::WA_DeleteOnClose);
    AddMainActions(*Menu->addMenu("Продажба"), {"acFreeDelivery", "acDeliveryCorrection", "acDiscardArticles",
                                                "acDiscardArticleSample", "acDiscardArticleProtokol"});
    QMenu& Fund = *Menu->addMenu("НЗОК");
    AddMainActions(Fund, {"acNZOKDelivery", "acDeliveryCorrectionNZOK", "acNZOKSale", "acDiscardArticleNZOK",
                          "acDiscardArticleProtokolNZOK", "acLastNZOKUpdateInfo", "acPrescriptionCalc"});
    if (AppOptions->EnableRCDisplay())
        AddMainActions(Fund, {"acPrescriptionPriceCalc"});
    AddReportsAndHelp(*Menu);
    PopUpAtButton(*Menu, Action, Window);
}

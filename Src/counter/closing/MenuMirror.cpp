#include "Src/counter/closing/MenuMirror.h"

#include "Platform/forms/PopupMenu.h"
#include "Src/core/windows/MainWindow.h"

#include <QMenu>

void ShowMenuMirror(QWidget& Window, const TAction& Action)
{
    if (!MainWindow)
        return;
    auto* Menu = NewPopupMenu(&Window);
    AddMainActions(*Menu->addMenu("Продажба"), {"acFreeDelivery", "acDeliveryCorrection", "acDiscardArticles",
                                                "acDiscardArticleSample", "acDiscardArticleProtokol"});
    AddFundMenu(*Menu);
    AddReportsAndHelp(*Menu);
    AddMainActions(*Menu, {"acN18FDOperations"}); // a receipt may have to wait for yesterday's report
    PopUpAtButton(*Menu, Action);
}

#include "Src/main-window/menu/MenuMirror.h"

#include "Platform/forms/Action.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/settings/AppOptions.h"

#include <QMenu>

void MirrorMainMenu(const TMainActions& Actions, QMenu& Mirror)
{
    QMenu* Selling = Mirror.addMenu("Продажба");
    for (const char* Name : {"acDirectSale", "acDrugSale", "acNZOKSale", "acPrescriptionCalc"})
        Selling->addAction(Actions.Find(Name));
    if (AppOptions->EnableRCDisplay())
        Selling->addAction(Actions.Find("acPrescriptionPriceCalc"));

    for (const char* Caption : {"Справки", "Помощ"})
        if (const QMenu* Original = Actions.FindMenu(Caption)) {
            QMenu* Copy = Mirror.addMenu(Caption);
            Copy->addActions(Original->actions());
            for (const char* Upkeep : {"acReportsEdit", "acReportsRefresh"})
                Copy->removeAction(Actions.Find(Upkeep));
        }
    Mirror.addSeparator();
    Mirror.addAction(Actions.Find("acShowEMVSSettings"));
}

#include "Src/maker/help/SupportCenterForm.h"

#include "Src/maker/help/SupportTools.h"
#include "Src/maker/Maker.h"

#include <QLabel>

TSupportCenterForm::TSupportCenterForm() : TTVNForm("Поддръжка")
{
    auto* Explanation =
        new QLabel("Отдалечена поддръжка: служител на КВАРНЕЛ Фарма вижда този екран и помага веднага.\n"
                   "Онлайн поддръжка: опишете въпроса си, отговорът идва там.");
    Lay({{Explanation},
         {ActionButton(acRemoteSupport)},
         {ActionButton(acOnlineSupportCenter)},
         {ActionButton(acRemoteSupport2)},
         {acClose}});
}

void TSupportCenterForm::acRemoteSupportExecute()
{
    RunRemoteSupportTool();
}

void TSupportCenterForm::acRemoteSupport2Execute()
{
    RunVNCSupportTool();
}

void TSupportCenterForm::acOnlineSupportCenterExecute()
{
    CloseWith(mrOk);
    ShowOnlineSupportCenter();
}

void ShowSupportCenter()
{
    TSupportCenterForm().ShowModal();
}

#include "Src/stock/counting/InvProtocolEditForm.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/lists/DownOnEnter.h"
#include "Src/shared-ui/lists/QueryPickList.h"
#include "Src/stock/counting/ArticleCount.h"

#include <QScopeGuard>
#include <QScreen>
#include <QToolTip>

TInvProtocolEditForm::TInvProtocolEditForm(TArticleCount& Count, const QString& ArticleName, QWidget* Owner)
    : TTVNForm("Редакция на количествата за стока: " + ArticleName, Owner), FCount(Count)
{
    dgrLots->Change("SHELF_ID", QueryPickList("SELECT ID, NAME FROM SHELF ORDER BY NAME"));
    dgrLots->Change("QUANTITY_FOUND_VIS", Coloured(QToolTip::palette().color(QPalette::ToolTipBase)));
    dgrLots->setToolTip("Намереното количество се въвежда в опаковки по следния формат: О/Б/Т\n"
                        "където О са опаковките, Б - блистерите, а Т - таблетките.\n"
                        "Например за стока с три мерки и с 4 блистера и 28 таблетки в опаковка\n"
                        "1/2/5 означава 1 опаковка, 2 блистера и 5 таблетки.");
    ShowObjects(*dgrLots, Count.Lots);
    DownOnEnter(*dgrLots);
    FormStore.Keep({dgrLots});
    Lay({{dgrLots}, {acNextMeasure, acConfirm, acCancel}});
    resize((QSize(71, 20) * fontMetrics().height()).boundedTo(screen()->availableSize()));
}

void TInvProtocolEditForm::DoAfterShow()
{
    dgrLots->setFocus();
    dgrLots->SetCurrentField("QUANTITY_FOUND_VIS");
}

void TInvProtocolEditForm::acNextMeasureExecute()
{
    dgrLots->DataSet()->CheckBrowse();
    FCount.NextMeasure();
    FCount.Lots.Refresh();
}

bool TInvProtocolEditForm::TellWhenOver()
{
    if (FIsOver || !FCount.IsOver())
        return false;
    FIsOver = true;
    ShowError(InventoryIsOver);
    return true;
}

void TInvProtocolEditForm::DatabaseChanged()
{
    if (TellWhenOver())
        CloseWith(mrCancel);
}

bool TInvProtocolEditForm::CloseQuery(int& Result)
{
    if (Result != mrOk)
        return true;
    dgrLots->DataSet()->CheckBrowse();
    if (TellWhenOver()) {
        Result = mrCancel;
        return true;
    }
    const auto ShowStock = qScopeGuard([this] { FCount.Lots.Refresh(); }); // a refusal may renew the lots
    FCount.Save();
    return true;
}

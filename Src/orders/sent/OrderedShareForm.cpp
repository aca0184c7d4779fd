#include "Src/orders/sent/OrderedShareForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/values/LocalDateTime.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/orders/distributor/CatalogueFiles.h"
#include "Src/orders/distributor/DistributorTalk.h"
#include "Src/shared-ui/forms/ActionStates.h"

TAutoOrderReportForm::TAutoOrderReportForm()
    : TTVNForm("Проверка за изпълнение на интернет заявки"),
      FShares({{"PERIOD", TFieldType::String},
               {"TOTAL", TFieldType::Currency},
               {"ORDERED", TFieldType::Currency},
               {"SHARE", TFieldType::Float}})
{
    QDate First, Last;
    GetMonthToDatePeriod(First, Last);
    dtpStart->SetValue(LocalDateTime(First));
    dtpEnd->SetValue(LocalDateTime(Last));
    Lay({{"Начална дата :", dtpStart, "Крайна дата :", dtpEnd}, {dgrShares}, {acCheck, acClose}});
    FShares.Open();
    dgrShares->SetDataSet(&FShares);
    EnableWhen({acCheck}, [] { return !DistributorChannelBusy; });
    resize(fontMetrics().averageCharWidth() * 90, fontMetrics().height() * 18);
    FormStore.RestorePlacement();
}

// Enter asks for the period that is proposed.
bool TAutoOrderReportForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsPlainEnter(Key) || (focusWidget() && ActionOf(*focusWidget())))
        return TTVNForm::KeyPreview(Key);
    acCheck->Execute();
    return true;
}

void TAutoOrderReportForm::acCheckExecute()
{
    const QDate From = dtpStart->Value().date(), To = dtpEnd->Value().date();
    if (To < From)
        throw EError("Крайната дата е по-ранна от началната!");
    TDistributorServer::TTurnover Turnover;
    try {
        RefreshOrderServerSettings();
        Turnover = TDistributorTalk("Свързване със сървъра...").Server.Turnover(From, To);
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        throw EError("Грешка при свързване със сървъра!\r\n" + Error.Message());
    }
    const QVariant Share =
        Turnover.Total.IsZero() ? QVariant() : Turnover.Ordered.ToDouble() * 100 / Turnover.Total.ToDouble();
    FShares.AppendRow(
        {From.toString("dd.MM.yy") + '-' + To.toString("dd.MM.yy"), Turnover.Total, Turnover.Ordered, Share});
}

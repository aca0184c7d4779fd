#include "Src/main-window/Notices.h"

#include "Platform/forms/Action.h"
#include "Src/core/database/DatabaseSchema.h"
#include "Src/core/Services.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ToolIcons.h"

TNotice::TNotice(TAction* Action) : FAction(*Action), FIcon(Action->icon()), FCaption(Action->iconText())
{
    FTimer.setInterval(1000);
    connect(&FTimer, &QTimer::timeout, this, [this] {
        const bool IsFull = FAction.icon().cacheKey() == FIcon.cacheKey();
        FAction.setIcon(IsFull ? QIcon(FIcon.pixmap(64, QIcon::Disabled)) : FIcon);
    });
    connect(Action, &QAction::triggered, this, &TNotice::Rest);
}

void TNotice::Show(const QString& Text)
{
    FAction.setIconText(Text);
    FAction.setVisible(true);
}

void TNotice::ShowCount(int Count)
{
    Show(Count > 0 ? QString("%1 (%2)").arg(FCaption).arg(Count) : FCaption);
}

void TNotice::Offer(bool Wanted)
{
    FAction.setVisible(Wanted && !FAction.IsMissing());
}

void TNotice::SetPicture(const QIcon& Picture)
{
    FIcon = Picture;
    FAction.setIcon(Picture);
}

void TNotice::Blink()
{
    FTimer.start();
}

void TNotice::Rest()
{
    FTimer.stop();
    FAction.setIcon(FIcon);
}

TNotices::TNotices(const TMainActions& Actions, QObject* Owner)
    : QObject(Owner),
      FTransfer(Actions.Find("acCentralTransfer")),
      FVerification(Actions.Find("acEMVSMethodsForm")),
      FDeferred(Actions.Find("acEMVSOfflineBulkOperations")),
      FDeliveries(Actions.Find("acReceivedDeliveryFiles")),
      FNews(Actions.Find("acNews")),
      FOrders{{{TNotice(Actions.Find("acPartnerOrder"))},
               {TNotice(Actions.Find("acPharmacyOrders"))},
               {TNotice(Actions.Find("acCentralStoreOrders"))}}}
{
    for (TOrders& Orders : FOrders)
        connect(&Orders.Notice.Action(), &QAction::triggered, this, [this, &Orders] {
            Orders.Count = 0;
            Show(Orders);
        });
    for (TAction* Action : {&FTransfer.Action(), &FDeliveries.Action()})
        connect(Action, &QAction::triggered, this, [Action] { Action->setVisible(false); });
    connect(&FDeferred.Action(), &QAction::triggered, this, [this] { RefreshVerificationNotice(false); });
    connect(&FNews.Action(), &QAction::triggered, this, [this] { SetNewsInfo(0, false, FNewestNews); });
}

void TNotices::Start()
{
    const TAppAdvancedOptions& Local = *AppOptions->AdvancedOptions();
    const bool Active[] = {true, GeneralOptions->EnableCentralStoreMode(),
                           GeneralOptions->EnableCentralStoreOrderClient()};
    const bool Wanted[] = {Local.EnablePartnerOrdersNotifications(),
                           Local.EnablePharmacyOrdersNotifications(),
                           Local.EnableCSProcessedOrdersNotifications()};
    for (size_t At = 0; At < FOrders.size(); ++At) {
        FOrders[At].IsActive = Active[At] && Wanted[At];
        FOrders[At].Notice.Offer(Active[At]);
    }
    FVerification.Offer(true);
    RefreshVerificationNotice(false);
}

void TNotices::RaiseCentralTransferNotice()
{
    if (!TableExists("CENTRAL_TRANSFER"))
        return;
    FTransfer.Show("Трансфер");
    FTransfer.Blink();
}

void TNotices::Count(TOrders& Orders)
{
    if (!Orders.IsActive)
        return;
    ++Orders.Count;
    Show(Orders);
}

void TNotices::Show(TOrders& Orders)
{
    Orders.Notice.ShowCount(Orders.Count);
}

void TNotices::RefreshVerificationNotice(bool Blink)
{
    const int Count = Services.CountDeferredVerifications ? Services.CountDeferredVerifications() : 0;
    FDeferred.ShowCount(Count);
    FDeferred.Action().setVisible(Count > 0);
    if (Count > 0 && Blink)
        FDeferred.Blink();
    else
        FDeferred.Rest();
}

void TNotices::TellOfReceivedDeliveryFiles()
{
    FDeliveries.Show("Получени данни!");
    FDeliveries.Blink();
}

void TNotices::SetNewsInfo(int Count, bool Important, const QDateTime& Newest)
{
    constexpr int Shown = 100;
    FNewestNews = Newest;
    const QString Many = Count > Shown ? QString::number(Shown) + '+' : QString::number(Count);
    FNews.Show(Count > 0 ? QString("Новини (%1)").arg(Many) : QString("Новини"));
    FNews.SetPicture(ToolIcon(Important ? "RingingBell" : "Bell"));
    FNews.Action().setToolTip(Important ? "Има важни новини" : "Новини");
    if (Count > 0)
        FNews.Blink();
}

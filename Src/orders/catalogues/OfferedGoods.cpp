#include "Src/orders/catalogues/OfferedGoods.h"

#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/orders/catalogues/Promoted.h"
#include "Src/orders/catalogues/RefreshCatalogue.h"
#include "Src/orders/catalogues/TargetAction.h"

#include <QToolBar>

TOfferedGoods::TOfferedGoods(TInternetOrderForm& Window) : FWindow(Window)
{
    const auto Bars = Window.findChildren<QToolBar*>();
    if (Bars.isEmpty())
        return;
    const auto Offer = [&](const QString& Name, const QString& Caption, auto Work) {
        QAction* Action = Bars.last()->addAction(Caption);
        Action->setObjectName(Name);
        connect(Action, &QAction::triggered, this, [=] { Guarded(Work); });
    };
    Bars.last()->addSeparator();
    Offer("acPromotions", "&Акция", [this] { AddPromoted(false); });
    if (Window.Rules().Kind == EOrderKind::Distributor)
        Offer("acTargetActions", "Таргет-акции", [this] { AddTargetAction(); });
    if (!Window.Rules().HasCatalogueService)
        return;
    if (Window.Rules().Kind == EOrderKind::Distributor)
        Offer("acTopOffers", "Топ предложения", [this] { AddPromoted(true); });
    Offer("acUpdateNomenclature", "Номенклатура",
          [this] { OfferCatalogueRefresh(FWindow.Rules().SupplierID); });
}

bool TOfferedGoods::HasTopOffers() const
{
    return QueryHasRows(
        "SELECT FIRST 1 1 FROM QUARNEL_PROMOTION WHERE IS_DAILY_PROMO = 'T' OR IS_TOP_OFFER = 'T'");
}

void TOfferedGoods::AddPromoted(bool AreTopOffers)
{
    if (AreTopOffers && !HasTopOffers())
        return;
    const std::vector<TWanted> Wanted =
        ChoosePromoted({.SupplierID = FWindow.Rules().SupplierID,
                        .Store = FWindow.Params().Store,
                        .What = AreTopOffers ? EPromoted::TopOffers : EPromoted::Promotions,
                        .IsDistributor = FWindow.Rules().Kind == EOrderKind::Distributor},
                       &FWindow);
    if (!Wanted.empty())
        FWindow.TellRefused("Грешки при избора на стоки", FWindow.Add(Wanted, ERepeated::Refuse));
}

void TOfferedGoods::AddTargetAction()
{
    const TDeliveryKind Store = FWindow.Params().Store;
    const int ID = ChooseTargetAction(Store, &FWindow);
    if (ID == 0)
        return;
    const std::vector<TWanted> Wanted = OrderTargetAction(ID, Store, &FWindow);
    if (Wanted.empty())
        return;
    const QStringList Told = FWindow.Add(Wanted, ERepeated::Add);
    for (const TWanted& Each : Wanted)
        if (TOrderLine* Line = FWindow.Lines().FindCode(Each.Code))
            Line->TargetAction = ID; // also when it was there before
    if (!Told.isEmpty())
        FWindow.TellRefused("Забележки", Told);
}

#include "Src/orders/catalogues/OfferedGoods.h"

#include "Platform/forms/Layout.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/orders/catalogues/Promoted.h"
#include "Src/orders/catalogues/RefreshCatalogue.h"
#include "Src/orders/catalogues/TargetAction.h"
#include "Src/orders/internet/OrderPictures.h"
#include "Src/shared-ui/messages/WebViewer.h"

#include <QToolBar>

// Shows a page of the program's maker.
static void ShowNews()
{
    TWebViewer Viewer;
    Viewer.Title = "Проверка за новини...";
    Viewer.Wait = false;
    Viewer.ShowWebContent(GetChainHttpFolderURL() + "/promotext.html");
}

TOfferedGoods::TOfferedGoods(TInternetOrderForm& Window) : FWindow(Window)
{
    const bool IsDistributor = Window.Rules().Kind == EOrderKind::Distributor;
    const bool HasService = Window.Rules().HasCatalogueService;
    std::vector<TAction*> Actions{nullptr};
    const auto Offer = [&](const char* Name, const char* Caption, std::function<void()> Work) {
        TAction* Action = Window.MakeAction(Name, Caption, "", std::move(Work));
        Action->OnUpdate = [&Window, Action] { Action->setEnabled(Window.acAdd->isEnabled()); };
        Actions.push_back(Action);
    };
    Offer("acPromotions", "Ак&ция", [this] { AddPromoted(false); });
    if (IsDistributor && HasService)
        Offer("acTopOffers", "Топ предложения", [this] { AddPromoted(true); });
    if (IsDistributor)
        Offer("acTargetActions", "Таргет-акции", [this] { AddTargetAction(); });
    if (IsDistributor)
        Actions.push_back(Window.MakeAction("acGetPromoText", "Новини", "", ShowNews));
    if (HasService) {
        Offer("acUpdateQuarnelNom", "Номенклатура",
              [this] { OfferCatalogueRefresh(FWindow.Rules().SupplierID); });
        Actions.back()->setToolTip("Актуализиране на номенклатурата на доставчика");
    }

    ExtendToolbar(*Window.findChildren<QToolBar*>().last(), Actions);
    GivePictures(Window);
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
    const QStringList Told = FWindow.Add(Wanted, ERepeated::Stored);
    for (const TWanted& Each : Wanted)
        if (TOrderLine* Line = FWindow.Lines().FindCode(Each.Code))
            Line->TargetAction = ID; // also for a line that was there before
    if (!Told.isEmpty())
        FWindow.TellRefused("Забележки", Told);
}

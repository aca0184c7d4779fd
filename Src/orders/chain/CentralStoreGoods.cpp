#include "Src/orders/chain/CentralStoreGoods.h"

#include "Src/core/Messages.h"
#include "Src/orders/chain/ChainRequest.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/chain/availability/CentralAvailability.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QHash>
#include <QMenu>

namespace {

const char StoreStock[] = "CENTRAL_STORE_PACK_QUANTITY";

std::optional<double> PacksInStore(const TOrderLine& Line)
{
    const QVariant Packs = Line.More.value(StoreStock);
    return Packs.isNull() ? std::nullopt : std::optional(Packs.toDouble());
}

// The packs that the central store can give for a store. Goods for the fund may be sold freely, but not the
// other way round.
double PacksFor(const TCentralStockRow& Row, TDeliveryKind Store)
{
    const auto& [Free, Fund, Consigned] = Row.Stores;
    if (GeneralOptions->UseGeneralQuantityLeftInOrders())
        return Free.Packs + Fund.Packs + Consigned.Packs;
    return Store == dkNZOK ? Fund.Packs : Free.Packs + Fund.Packs;
}

} // namespace

TCentralStoreGoods::TCentralStoreGoods(TOrderForm& Window)
    : TChainAddOn(Window), FOrders(GeneralOptions->EnableCentralStoreOrderClient())
{
    Window.AddColumns({{TObjectColumn<TOrderLine>(StoreStock, PacksInStore),
                        {StoreStock, "Централен склад|Нал. кол.", 8, "0.00"}}},
                      "AUTO_DELIVERY_MEASURE_NAME");
    Window.AddColour({.If = [](const TOrderLine& Line) { return !PacksInStore(Line); },
                      .Fields = {StoreStock},
                      .Background = NotAskedYet});
    Window.AddColour({.If = [](const TOrderLine& Line) { return PacksInStore(Line) == 0; },
                      .Fields = {StoreStock},
                      .Background = NothingThere});
    for (TAction* Action : {acTransferToCentralStoreOrdered, acSendCentralStoreOrder})
        Action->setVisible(FOrders);
    if (!FOrders)
        return;
    const auto Ordered = [](const TOrderLine& Line) {
        return Line.FromStore > 0 ? std::optional(Line.FromStore) : std::nullopt;
    };
    const auto Order = [](TOrderLine& Line, const QVariant& Typed) { // a barcode is no quantity
        Line.FromStore = Typed.toInt() > MaxOrdered ? 0 : qMax(0, Typed.toInt());
    };
    Window.AddColumns({{TObjectColumn<TOrderLine>("CENTRAL_STORE_ORDERED", Ordered, Order),
                        {"CENTRAL_STORE_ORDERED", "Централен склад|Поръчано", 8, "#0.##", Editable(),
                         Coloured(QColor(255, 255, 225))}}},
                      StoreStock);
    Window.acSend->setVisible(true);
}

void TCentralStoreGoods::FillSendMenu(QMenu& Menu)
{
    if (!FOrders)
        return;
    Menu.addSeparator();
    Menu.addAction(acSendCentralStoreOrder);
}

static int CentralStore()
{
    const int PharmID = GeneralOptions->CentralStorePharmID();
    if (PharmID < 1)
        throw EError("Не е указано ID на обект - Централен склад!");
    return PharmID;
}

void TCentralStoreGoods::acCheckCentralStoreQuantitiesExecute()
{
    const int PharmID = CentralStore();
    QList<int> Articles;
    for (const TOrderLine& Line : FWindow.Lines())
        Articles += Line.Article.ID;
    if (Articles.isEmpty())
        return;
    QHash<int, double> Packs;
    {
        TServiceWait Wait("Проверка на наличности...");
        TChainServer Server = GetChainServer();
        Server.OnWaiting = [&] { Wait.Pulse(); };
        for (const TCentralStockRow& Row :
             CheckCentralAvailability(Server, Articles, GeneralOptions->UseOvCentralWSAvailOnlineCheck()))
            if (Row.PharmID == PharmID)
                Packs.insert(Row.ArticleID, PacksFor(Row, FWindow.Params().Store));
    }
    for (TOrderLine& Line : FWindow.Lines())
        Line.More[StoreStock] = Packs.value(Line.Article.ID);
    FWindow.LinesChanged();
}

void MoveToStore(TOrderLine& Line, double PacksInStore)
{
    const int Wanted = Line.Ordered / Line.Article.MeasuresInPack;
    const int Moved = qMin(Wanted, static_cast<int>(PacksInStore) - Line.FromStore);
    if (Moved < 1)
        return;
    Line.FromStore += Moved;
    Line.Ordered -= Moved * Line.Article.MeasuresInPack;
}

void TCentralStoreGoods::acTransferToCentralStoreOrderedExecute()
{
    for (TOrderLine& Line : FWindow.Lines())
        MoveToStore(Line, PacksInStore(Line).value_or(0));
    FWindow.LinesChanged();
}

bool TCentralStoreGoods::Send()
{
    TOrderLines Goods;
    for (const TOrderLine& Line : FWindow.Lines())
        if (FOrders && Line.FromStore > 0) {
            TOrderLine& Sent = Goods.Add();
            Sent.Article = Line.Article;
            Sent.Ordered = Line.FromStore * Line.Article.MeasuresInPack;
        }
    if (Goods.Count() == 0)
        throw EError("Няма указани позиции за заявяване към Централен склад!");
    return RequestFromChain(
        Goods, dkFreeSale, CentralStore(), "Номер на заявка в Централен склад : ", [this] {
            QList<int> Reduced;
            for (TOrderLine& Line : FWindow.Lines())
                if (std::exchange(Line.FromStore, 0) > 0)
                    Reduced += Line.StoredID;
            FWindow.RemoveLines([](const TOrderLine& Line) { return Line.Ordered == 0; }, Reduced);
        });
}

bool TCentralStoreGoods::BeforeSave()
{
    bool IsMoved = false;
    for (const TOrderLine& Line : FWindow.Lines())
        IsMoved |= Line.Ordered == 0 || Line.FromStore > 0;
    if (!IsMoved)
        return true;
    const int Answer =
        ConfirmYesNoCancel("Съществуват позиции, отбелязани за поръчка към Централен склад. \r\n"
                           "Заявката не може да бъде запазена, докато такива позиции са част от нея. \r\n"
                           "Желаете ли да изпратите отбелязаните позиции към Централен склад или \r\n"
                           "количествата да бъдат прехвърлени към поръчано от доставчик? \r\n \r\n"
                           "Да - Изпращане на заявка към Централен склад \r\n"
                           "Не - Възстановяване на количествата за поръчка от доставчик \r\n"
                           "Отказ - Оставане в заявката ");
    if (Answer == mrYes)
        return Send();
    if (Answer == mrNo)
        for (TOrderLine& Line : FWindow.Lines()) {
            Line.Ordered = Line.Wanted();
            Line.FromStore = 0;
        }
    FWindow.LinesChanged();
    return false;
}

#include "Src/orders/internet/ServiceOrder.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/orders/catalogues/RefreshCatalogue.h"
#include "Src/orders/internet/DistributorOrder.h"
#include "Src/orders/services/SentServiceOrders.h"
#include "Src/orders/services/ServiceChannel.h"
#include "Src/shared-ui/choosing/DocumentNo.h"

namespace {

bool IsDistributorService(int SupplierID)
{
    return DialectOf(SupplierID) == EServiceDialect::Distributor;
}

QString ServiceWindow(int SupplierID)
{
    return "WSAutomaticOrderForm" + QString::number(SupplierID);
}

TInternetOrderRules ServiceRules(int SupplierID)
{
    return {
        .Name = ServiceWindow(SupplierID),
        .SupplierID = SupplierID,
        .SupplierName = GetSupplierName(SupplierID),
        .Kind = EOrderKind::Service,
        .HasSteps = false,
        .GivesProforma = false,
        .KnowsStock = true,
        .ChecksDuplicates = false,
    };
}

std::optional<TDocumentNo> SelectServiceOrder(int SupplierID)
{
    return SelectDocumentNo({
        .Caption = "Заявки през Интернет",
        .Key = "WSOrderSelect",
        .Sql = R"(SELECT O.ID, O.DOCUMENT_DATE, O.SUPPLIER_ORDER_ID,
                         IIF(O.DELIVERY_TYPE_ID = 2, 'НЗОК', 'Свободна продажба') STORE_NAME,
                         O.SUPPLIER_DOC_NO, O.SUPPLIER_DOC_DATE, O.NET_AMOUNT
                  FROM WS_ORDER O
                  WHERE O.SUPPLIER_ID = :SUPPLIER
                        AND EXISTS(SELECT 1 FROM WS_ORDER_ITEM I WHERE I.WS_ORDER_ID = O.ID)
                  ORDER BY O.ID DESC)",
        .Params = {{"SUPPLIER", SupplierID}},
        .Columns = {{"ID", "Номер", 10},
                    {"DOCUMENT_DATE", "Дата", 16, "dd.mm.yyyy hh:nn"},
                    {"SUPPLIER_ORDER_ID", "Номер при доставчика", 20},
                    {"STORE_NAME", "Склад", 20},
                    {"SUPPLIER_DOC_NO", "Номер ф-ра", 12},
                    {"SUPPLIER_DOC_DATE", "Дата ф-ра", 11, "dd.mm.yyyy"},
                    {"NET_AMOUNT", "Общо", 10, "0.00"}},
    });
}

} // namespace

std::unique_ptr<TInternetOrderForm> NewServiceOrder(int SupplierID, const TServiceLogin& LogIn)
{
    TInternetOrderRules Rules = IsDistributorService(SupplierID)
                                    ? DistributorRules("WSAutomaticOrderForm", {})
                                    : ServiceRules(SupplierID);
    Rules.HasCatalogueService = true;
    auto Channel = std::make_unique<TServiceChannel>(SupplierID, LogIn);
    const int SiteID = Channel->Settings().SiteID();
    Rules.KeptFile = KeptFileOf(QString("ServiceOrder%1").arg(SupplierID) +
                                (SiteID > 0 ? QString("-%1").arg(SiteID) : QString()));
    Rules.Site =
        GetQueryValue("SELECT NAME FROM WS_ORDER_CHAIN_OBJECT WHERE ID = :ID", {{"ID", SiteID}}).toString();
    Rules.ChooseDelivery = [&Channel = *Channel](TInternetOrder& Order) {
        return ChooseServiceDelivery(Order, Channel);
    };
    Rules.ShowAnswer = [](const TOrderAnswer& Answer, bool) { ShowServiceAnswer(Answer); };
    return std::make_unique<TInternetOrderForm>(Rules, std::move(Channel));
}

void ShowSentOrder(TInternetOrderForm& Form, int ID)
{
    const auto Order =
        OpenQuery("SELECT DELIVERY_TYPE_ID, GEN_TYPE FROM WS_ORDER WHERE ID = :ID", {{"ID", ID}});
    TOrderParams Params;
    Params.Store = (*Order)["DELIVERY_TYPE_ID"].AsInteger() == StoreID(dkNZOK) ? dkNZOK : dkFreeSale;
    Params.Demand =
        static_cast<EDemand>(qBound(int(edByHand), (*Order)["GEN_TYPE"].AsInteger(), int(edRefusals)));
    std::vector<TWanted> Sent;
    std::vector<Currency> Prices;
    for (const TSentLine& Line : ReadServiceOrder(ID)) {
        Sent.push_back({.ArticleID = Line.ArticleID, .Code = Line.Code, .Quantity = Line.Quantity});
        Prices.push_back(Line.Price);
    }
    Form.OpenSent(Params, Sent, Prices);
}

static bool OpenUnconfirmed(TInternetOrderForm& Form)
{
    const int ID = FindUnconfirmed(Form.Rules().SupplierID);
    if (ID < 1 ||
        !Confirm(QString("Заявка номер %1 е изпращана, но не е потвърдена от доставчика. Възможно е той да я "
                         "има.\r\nЖелаете ли да я отворите, за да я изпратите отново под същия номер?")
                     .arg(ID)))
        return false;
    const auto Store =
        GetQueryValue("SELECT DELIVERY_TYPE_ID FROM WS_ORDER WHERE ID = :ID", {{"ID", ID}}).toInt();
    Form.OpenEmpty(Store == StoreID(dkNZOK) ? dkNZOK : dkFreeSale);
    std::vector<TWanted> Sent;
    for (const TSentLine& Line : ReadServiceOrder(ID))
        Sent.push_back({.ArticleID = Line.ArticleID, .Code = Line.Code, .Quantity = Line.Quantity});
    Form.TellRefused("Забележки", Form.Add(Sent, ERepeated::Refuse));
    Form.Order().StoredID = ID;
    Form.Order().UnderWay = QString::number(ID);
    return true;
}

void OpenServiceOrder(int SupplierID)
{
    if (MainWindow->ShowMDIChildByName(ServiceWindow(SupplierID)))
        return;
    RefreshDueCatalogue(SupplierID);
    auto Form = NewServiceOrder(SupplierID);
    if (!Form->OpenKept() && !OpenUnconfirmed(*Form)) {
        const std::optional<TDocumentNo> Chosen = SelectServiceOrder(SupplierID);
        if (!Chosen)
            return;
        if (!Chosen->IsNew)
            ShowSentOrder(*Form, Chosen->No);
        else if (!Form->OpenProposed())
            return;
    }
    MainWindow->ShowMDIChild(Form.release());
}

std::vector<TWanted> OrderFromService(int SupplierID, const std::vector<TWanted>& Wanted, TDeliveryKind Store,
                                      const TServiceLogin& LogIn)
{
    const auto New = [&] { return NewServiceOrder(SupplierID, LogIn); };
    const QString Name = ServiceWindow(SupplierID) + '_' + (Store == dkNZOK ? '2' : '1');
    auto* Open = qobject_cast<TInternetOrderForm*>(MainWindow->FindMDIChildByName(Name));
    if (Open && Open->Rules().Site != New()->Rules().Site)
        throw EError("Съществува започната заявка към доставчик '" + Open->Rules().SupplierName +
                     "' от името на друг обект!\r\n"
                     "За да прехвърлите позициите към нова заявка, първо приключете започнатата!");
    if (Open) {
        MainWindow->ShowMDIChildByName(Name);
    } else {
        Open = ResumeOrBegin(Store, New).release();
        Open->setObjectName(Name);
        MainWindow->ShowMDIChild(Open);
    }
    std::vector<TWanted> NotTaken;
    Open->TellRefused("Грешки при прехвърлянето на стоки от списъка",
                      Open->Add(Wanted, ERepeated::Refuse, &NotTaken));
    return NotTaken;
}

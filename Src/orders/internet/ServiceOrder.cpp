#include "Src/orders/internet/ServiceOrder.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/orders/distributor/KeptOrder.h"
#include "Src/orders/internet/DistributorOrder.h"
#include "Src/orders/services/ServiceChannel.h"
#include "Src/shared-ui/choosing/DocumentNo.h"

namespace {

const char DistributorWindow[] = "WSAutomaticOrderQuarnelForm";

bool IsDistributorService(int SupplierID)
{
    return DialectOf(SupplierID) == EServiceDialect::Distributor;
}

QString ServiceWindow(int SupplierID)
{
    return IsDistributorService(SupplierID) ? DistributorWindow
                                            : "WSAutomaticOrderForm" + QString::number(SupplierID);
}

TInternetOrderRules ServiceRules(int SupplierID)
{
    return {
        .Name = ServiceWindow(SupplierID),
        .SupplierID = SupplierID,
        .SupplierName =
            GetQueryValue("SELECT NAME FROM SUPPLIER WHERE ID = :ID", {{"ID", SupplierID}}).toString(),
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
                         IIF(O.DELIVERY_TYPE_ID = 2, 'НЗОК', 'Свободна продажба') STORE_NAME
                  FROM WS_ORDER O
                  WHERE O.SUPPLIER_ID = :SUPPLIER
                  ORDER BY O.ID DESC)",
        .Params = {{"SUPPLIER", SupplierID}},
        .Columns = {{"ID", "Номер", 10},
                    {"DOCUMENT_DATE", "Дата", 16, "dd.mm.yyyy hh:nn"},
                    {"SUPPLIER_ORDER_ID", "Номер при доставчика", 20},
                    {"STORE_NAME", "Склад", 20}},
    });
}

} // namespace

std::unique_ptr<TInternetOrderForm> NewServiceOrder(int SupplierID)
{
    TInternetOrderRules Rules = IsDistributorService(SupplierID)
                                    ? DistributorRules(DistributorWindow, KeptOrderFile("AutoOrderWS"))
                                    : ServiceRules(SupplierID);
    auto Channel = std::make_unique<TServiceChannel>(SupplierID);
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
    Params.Store = (*Order)["DELIVERY_TYPE_ID"].AsInteger() == FundDeliveryType ? dkNZOK : dkFreeSale;
    Params.Demand =
        static_cast<EDemand>(qBound(int(edByHand), (*Order)["GEN_TYPE"].AsInteger(), int(edRefusals)));
    std::vector<TWanted> Sent;
    std::vector<Currency> Prices;
    ForEachRow(DM->MainTransaction,
               R"(SELECT ARTICLE_ID, SUPPLIER_ARTICLE_ID, QUANTITY, SUPPLIER_PRICE
                  FROM WS_ORDER_ITEM
                  WHERE WS_ORDER_ID = :ID
                  ORDER BY ID)",
               {{"ID", ID}}, [&](const TStatement& Row) {
                   Sent.push_back({.ArticleID = Row.Value("ARTICLE_ID").toInt(),
                                   .Code = Row.Value("SUPPLIER_ARTICLE_ID").toString(),
                                   .Quantity = Row.Value("QUANTITY").toInt()});
                   Prices.push_back(Currency(Row.Value("SUPPLIER_PRICE").toDouble()));
               });
    Form.OpenSent(Params, Sent, Prices);
}

void OpenServiceOrder(int SupplierID)
{
    if (MainWindow->ShowMDIChildByName(ServiceWindow(SupplierID)))
        return;
    auto Form = NewServiceOrder(SupplierID);
    if (Form->OpenKept()) {
        Form->Order().StoredID = Form->Order().UnderWay.toInt(); // sent again, it keeps its number
    } else {
        std::optional<TDocumentNo> Chosen;
        if (!IsDistributorService(SupplierID)) {
            Chosen = SelectServiceOrder(SupplierID);
            if (!Chosen)
                return;
        }
        if (Chosen && !Chosen->IsNew)
            ShowSentOrder(*Form, Chosen->No);
        else if (!Form->OpenProposed())
            return;
    }
    MainWindow->ShowMDIChild(Form.release());
}

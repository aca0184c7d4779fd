#include "Src/chain/orders/PartnerOrderSale.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"

namespace {

struct TOrderSale {
    int ID = -1;
    QMap<int, int> Sold; // by article, in atomic units
};

TOrderSale SaleOfOrder(int OrderID)
{
    TOrderSale Sale;
    const auto Rows = OpenQuery(R"(SELECT P.ID, I.ARTICLE_ID, SUM(I.GIVEN_QUANTITY) SOLD
                                   FROM PARTNER_SALE P
                                   LEFT JOIN SALE_ITEM I ON I.SALE_ID = P.ID
                                   WHERE P.PARTNER_ORDER_ID = :ORDER
                                   GROUP BY P.ID, I.ARTICLE_ID)",
                                {{"ORDER", OrderID}});
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        Sale.ID = Row["ID"].AsInteger();
        Sale.Sold[Row["ARTICLE_ID"].AsInteger()] = Row["SOLD"].AsInteger();
    }
    return Sale;
}

bool AddPatient(const TPartnerCustomer& Patient, int& ID)
{
    TCustomer Added;
    for (const auto& [Property, Text] : {std::pair("Name", Patient.Name),
                                         {"PatientEGN", Patient.Pid},
                                         {"Tel", Patient.Tel},
                                         {"EmailAccount", Patient.Email},
                                         {"ShipmentAddress", Patient.Address}})
        Added.setProperty(Property, Text.left(Added.TextLength(Property)));
    if (!Added.AddWithDialog())
        return false;
    LogGDPREvent(GetCurrentUserID(), Added.ID(), gaCreated);
    ID = Added.ID();
    return true;
}

// False when the user went back to the order.
bool FindPatient(const TPartnerCustomer& Patient, int& ID)
{
    const QString EGN = Patient.Pid.trimmed().left(10);
    const QVariant Known =
        EGN.isEmpty() || EGN == ForeignPatientEGN // many patients share that number
            ? QVariant()
            : GetQueryValue("SELECT FIRST 1 ID FROM PATIENT WHERE EGN = :EGN ORDER BY ID", {{"EGN", EGN}});
    ID = Known.isNull() ? -1 : Known.toInt();
    if (ID >= 0 || (EGN.isEmpty() && Patient.Name.isEmpty()))
        return true;
    return !Confirm((EGN.isEmpty() ? "Пациент " + Patient.Name : "Пациент с ЕГН " + EGN) +
                    " не е открит в списъка с клиенти.\r\nЖелаете ли да го добавите като нов?\r\n\r\n"
                    "ДА - добавяне на нов клиент\r\nНЕ - ще бъде използван клиент по подразбиране") ||
           AddPatient(Patient, ID);
}

QString WithCode(const QString& Name, const QString& Code)
{
    return Code.isEmpty() ? Name : Name + " / " + Code;
}

// Empty while the order can be sold.
QString WhyClosed(const TPartnerOrder& Order, const TOrderSale& Sale)
{
    if (Order.OrderStatus > 0)
        return "Заявката е със статус \"" + Order.OrderStatusName +
               "\". \r\nНе може да бъде прехвърлена към продажба!";
    return Sale.ID < 0 ? QString() : "Заявката вече е продадена. Веригата е уведомена за продажбата.";
}

void ReportEarlierSale(const TPartnerOrder& Order, const TOrderSale& Sale)
{
    QMap<int, int> Ordered; // an order may list an article twice
    for (const TPartnerOrderItem& Item : Order.Items)
        Ordered[Item.ArticleID] +=
            Item.PackQuantity * std::max(1, AtomicFactor(LoadArticleMeasures(Item.ArticleID)));
    const bool IsWhole = std::ranges::all_of(
        Ordered.keys(), [&](int ArticleID) { return Sale.Sold.value(ArticleID) >= Ordered[ArticleID]; });
    ReportPartnerOrder(Order.OrderID, Sale.ID,
                       IsWhole ? EPartnerOrderResult::Whole : EPartnerOrderResult::InPart);
}

} // namespace

std::unique_ptr<TSaleSource> ServePartnerOrder(int OrderID)
{
    const TPartnerOrder Order = GetPartnerOrder(OrderID);
    if (Order.OrderID < 0)
        throw EError(Format("Не е открита заявка с номер %d!", {OrderID}));
    const TOrderSale Sale = SaleOfOrder(OrderID);
    if (Order.OrderStatus < 1 && Sale.ID >= 0)
        ReportEarlierSale(Order, Sale);

    auto Source = std::make_unique<TPartnerOrderSource>();
    Source->OrderID = OrderID;
    const TPartnerCustomer& Patient = Order.PartnerCustomer;
    TChainOrderInfo Info{
        .Name = "PartnerOrderForm",
        .Caption =
            Format("Заявка от партньор - %d / %s", {OrderID, Order.OrderDate.toString("dd.MM.yyyy HH:mm")}),
        .Header = {{"Партньор :", WithCode(Order.PartnerName, Order.PartnerPin)},
                   {"Клиент :", WithCode(Patient.Name, Patient.ID == 0 ? "" : Patient.Pid)},
                   {"Забележка :", Order.Remark}},
        .OrderedTitle = "Предп. кол.",
        .ServeCaption = "Към &продажба",
        .NothingGranted = "Няма избрани позиции, които да бъдат прехвърлени към продажба!",
        .Accept = [&] { return FindPatient(Patient, Source->CustomerID); },
        .Reject =
            [OrderID] {
                if (SaleOfOrder(OrderID).ID >= 0)
                    throw EError("Заявката вече е продадена и не може да бъде отказана.");
                RegisterPartnerOrderSale(-1, OrderID, EPartnerOrderResult::Rejected);
                return true;
            },
        .Served = Sale.Sold,
        .WhyClosed = WhyClosed(Order, Sale),
    };
    for (const TPartnerOrderItem& Item : Order.Items)
        Info.Items.append({Item.ArticleID, Item.PackQuantity, Item.ArticleName, Item.DosageInfo});
    TChainOrderForm Form(Info);
    if (Form.ShowModal() != mrOk)
        return {};
    Source->Granted = Form.Granted();
    return Source;
}

std::unique_ptr<TSaleSource> AskForPartnerOrder()
{
    QString Typed;
    if (!InputQueryDlg("Заявка от партньор", "Въведете номер на заявка :", Typed, mtConfirmation))
        return {};
    bool IsNumber = false;
    const int OrderID = Typed.trimmed().toInt(&IsNumber);
    if (!IsNumber || OrderID < 0)
        throw EError("Въведете валиден номер на заявка!");
    return ServePartnerOrder(OrderID);
}

void RefuseSoldPartnerOrder(int OrderID, int SaleID)
{
    const QVariant Other = GetQueryValue(R"(SELECT S.DOCUMENT_NO
                                            FROM PARTNER_SALE P
                                            INNER JOIN SALE S ON S.ID = P.ID
                                            WHERE P.PARTNER_ORDER_ID = :ORDER AND P.ID <> :SALE)",
                                         {{"ORDER", OrderID}, {"SALE", SaleID}});
    if (!Other.isNull())
        throw EError(
            Format("Заявка %d вече е продадена с продажба %d.\r\nОткажете тази продажба.", {OrderID, Other}));
}

void NamePartnerOrder(const TTakenBack& What)
{
    const QVariant OrderID =
        GetQueryValue("SELECT PARTNER_ORDER_ID FROM PARTNER_SALE WHERE ID = :ID", {{"ID", What.SaleID}});
    if (!OrderID.isNull() && What.CreditNoteID >= 0)
        AfterCommit([=] {
            ShowInfo(Format("Продажбата е по заявка %d на партньор, която веригата води за изпълнена.\r\n"
                            "Уведомете партньора какво е върнато.",
                            {OrderID}));
        });
}

void ReportPartnerOrder(int OrderID, int SaleID, EPartnerOrderResult Result)
{
    try {
        RegisterPartnerOrderSale(SaleID, OrderID, Result);
    } catch (const EChainRefusal&) {
        if (GetPartnerOrder(OrderID).SaleID != SaleID)
            throw;
    }
}

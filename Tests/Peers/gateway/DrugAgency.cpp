#include "Tests/Peers/gateway/DrugAgency.h"

#include "Platform/xml/XMLDocument.h"

#include <cmath>

namespace {

constexpr double Crumb = 1e-6; // a smaller part of a pack is an arithmetic error

QString IalAttribute(const TXMLNode& Node, const QString& Name)
{
    for (const TXMLAttribute& Attribute : Node.Attributes())
        if (Attribute.Name == Name)
            return Attribute.Value;
    return {};
}

double IalPacks(const TXMLNode& Node)
{
    const int Quantity = IalAttribute(Node, "p_quantity").toInt();
    const int Factor = IalAttribute(Node, "atomic_factor").toInt();
    if (Quantity <= 0 || Factor <= 0)
        throw EError("Невалидно количество.");
    return double(Quantity) / Factor;
}

QDate IalDay(const TXMLNode& Node)
{
    return QDate::fromString(IalAttribute(Node, "p_report_date").left(10), Qt::ISODate);
}

// The types of transactions: 1 when goods come in, -1 when they go out.
const QMap<int, int> IalTypes{{1, 1},   {2, -1},  {11, 1},  {12, -1}, {13, 1},  {14, -1}, {15, -1},
                              {16, -1}, {17, -1}, {18, -1}, {19, -1}, {20, -1}, {38, 1}};

struct TIalPartner {
    QString Name, Address, Eik, PermitNo, PostCode;
};
const QList<TIalPartner> IalPartners{
    {"КВАРНЕЛ ФАРМА ЕАД", "София, ул. Складова 5", "999900116", "Р-Т-121", "1528"},
    {"МЕДОРИСТА ДИСТРИБУЦИЯ ООД", "Пловдив, бул. Индустриален 12", "9999001230017", "Р-Т-115", "4006"},
    {"АПТЕЧНА БОРСА ЛАВЕЛИНДА АД", "Варна, Западна зона", "999900130", "Р-Т-103", "9009"}};

} // namespace

TDrugAgency::TDrugAgency() = default;

QList<QByteArray> TDrugAgency::Paths()
{
    return {"/ialBulkTransactionsV3", "/ialStornTransactionV3", "/ialZeroReportV3",   "/ialArticlesListV3",
            "/ialErrorStatusesV3",    "/ialWholesalerListV3",   "/ialRecipientListV3"};
}

void TDrugAgency::Answer(const QByteArray& Path, const QByteArray& Body, TXMLNode& Reply)
{
    if (Path == "/ialErrorStatusesV3") {
        for (const auto& [Status, Description] :
             {std::pair("E01", "Непознат продукт"), {"E02", "Липсва партиден номер"}}) {
            TXMLNode* Node = Reply.AddChild("ial_error_status");
            Node->SetAttribute("status", Status);
            Node->SetAttribute("description", Description);
        }
        return;
    }
    const TXMLDocument Request = TXMLDocument::FromBytes(Body);
    const TXMLNode& Root = *Request.Root();
    using TUser = TSampleSespaUser;
    for (const auto& [Name, Value] : {std::pair("ws_client_id", TUser::ClientID),
                                      {"ws_client_password", TUser::ClientSecret},
                                      {"sespa_user_name", TUser::Name},
                                      {"sespa_password", TUser::Password}})
        if (IalAttribute(Root, Name) != Value)
            throw EError("Невалидни данни за достъп.");

    const QMap<QString, TAnswer> Services{{"/ialBulkTransactionsV3", &TDrugAgency::TakeTransactions},
                                          {"/ialStornTransactionV3", &TDrugAgency::TakeBack},
                                          {"/ialZeroReportV3", &TDrugAgency::TakeEmptyDay},
                                          {"/ialArticlesListV3", &TDrugAgency::ListProducts},
                                          {"/ialWholesalerListV3", &TDrugAgency::ListWholesalers},
                                          {"/ialRecipientListV3", &TDrugAgency::ListRecipients}};
    (this->*Services[Path])(Root, Reply);
    FAnswerIsLost = LosesAnswerAfter >= 0 && LosesAnswerAfter-- == 0;
}

void TDrugAgency::TakeTransactions(const TXMLNode& Request, TXMLNode& Reply)
{
    ++Requests;
    QSet<QDate> Days;
    for (const TXMLNode& Sent : Request.ChildNodes())
        if (IalPacks(Sent) > MostPacks)
            throw EError("Невалидно количество.");
    for (const TXMLNode& Sent : Request.ChildNodes()) {
        Days << IalDay(Sent);
        Register(Sent, *Reply.AddChild("ial_transaction"));
    }
    if (Days.size() != 1)
        throw EError("Пакетът трябва да е за един ден.");
}

void TDrugAgency::Register(const TXMLNode& Sent, TXMLNode& Answer)
{
    const qint64 ActorNo = IalAttribute(Sent, "p_actor_trn_no").toLongLong();
    Answer.SetAttribute("p_actor_trn_no", QString::number(ActorNo));
    const auto Tell = [&](const QString& ID, const QString& Error) {
        Answer.SetAttribute("trn_id", ID);
        Answer.SetAttribute("status", Error.isEmpty() ? "0" : "1");
        Answer.SetAttribute("error_status", Error.isEmpty() ? "null" : Error);
    };
    if (const auto Known = FByActorNo.constFind(ActorNo);
        Known != FByActorNo.constEnd() && std::abs(FTransactions[*Known].Left) > Crumb)
        return Tell(FTransactions[*Known].ID, {});

    const int Type = IalAttribute(Sent, "p_trn_type").toInt();
    if (IalAttribute(Sent, "p_actor_reg_no") != TSampleSespaUser::RegNo || !IalTypes.contains(Type) ||
        !IalDay(Sent).isValid())
        throw EError("Невалидна транзакция.");
    if (IalAttribute(Sent, "p_drug_code").isEmpty())
        return Tell("null", "E01;");
    if (IalAttribute(Sent, "p_batch_no").isEmpty())
        return Tell("null", "E02;");
    const double Packs = IalPacks(Sent) * IalTypes[Type];
    FByActorNo[ActorNo] = FTransactions.size();
    FTransactions << TTransaction{.ID = QString::number(70000001 + FTransactions.size()),
                                  .ActorNo = ActorNo,
                                  .DrugCode = IalAttribute(Sent, "p_drug_code"),
                                  .Day = IalDay(Sent),
                                  .Type = Type,
                                  .BatchNo = IalAttribute(Sent, "p_batch_no"),
                                  .Packs = Packs,
                                  .Left = Packs};
    Tell(FTransactions.back().ID, {});
}

void TDrugAgency::TakeBack(const TXMLNode& Request, TXMLNode&)
{
    ++Requests;
    if (RefusesStornos)
        throw EError("Транзакцията е заключена.");
    const QString ID = IalAttribute(Request, "p_transaction_id");
    for (TTransaction& Known : FTransactions) {
        if (Known.ID != ID)
            continue;
        const double Packs = IalPacks(Request);
        if (Packs > std::abs(Known.Left) + Crumb)
            throw EError("Сторнирането е за повече от останалото количество.");
        Known.Left -= std::copysign(Packs, Known.Left);
        return;
    }
    throw EError("Няма такава транзакция: " + ID);
}

void TDrugAgency::TakeEmptyDay(const TXMLNode& Request, TXMLNode& Reply)
{
    ++Requests;
    const QDate Day = IalDay(Request);
    for (const TTransaction& Known : FTransactions)
        if (Known.Day == Day && std::abs(Known.Left) > Crumb)
            throw EError("За този ден има движение.");
    if (FEmptyDays.contains(Day))
        throw EError("400");
    FEmptyDays << Day;
    Reply.AddChild("zero_report_no", QString::number(500 + FEmptyDays.size()));
}

void TDrugAgency::ListProducts(const TXMLNode&, TXMLNode& Reply)
{
    TXMLNode* List = Reply.AddChild("ial_articles");
    for (const TProduct& Product : Products) {
        TXMLNode* Node = List->AddChild("ial_article");
        Node->SetAttribute("drug_id", Product.Code);
        Node->SetAttribute("nhif_code", Product.FundCode.isEmpty() ? "null" : Product.FundCode);
        Node->SetAttribute("drug_trade_name", Product.Name);
        Node->SetAttribute("bg_drug_trade_name", Product.Name);
        Node->SetAttribute("product_code", Product.ProductCode);
        Node->SetAttribute("is_active", Product.IsActive ? "Y" : "N");
    }
}

namespace {

void ListIalPartners(const TXMLNode& Request, TXMLNode& List, const QString& Element,
                     const QStringList& Names)
{
    for (const TIalPartner& Partner : IalPartners) {
        bool IsFound = true;
        for (const TXMLNode& Filter : Request.ChildNodes()) {
            const QString Field = IalAttribute(Filter, "fieldName"),
                          Value = IalAttribute(Filter, "fieldValue");
            if (Field != "eik" && Field != Names[0])
                throw EError("Непознато поле: " + Field);
            IsFound &= (Field == "eik" ? Partner.Eik : Partner.Name).contains(Value, Qt::CaseInsensitive);
        }
        if (!IsFound)
            continue;
        TXMLNode* Node = List.AddChild(Element);
        const QStringList Values{Partner.Name, Partner.Address, Partner.Eik, Partner.PermitNo,
                                 Partner.PostCode};
        for (int At = 0; At < Names.size(); ++At)
            Node->SetAttribute(Names[At], Values[At]);
    }
}

} // namespace

void TDrugAgency::ListWholesalers(const TXMLNode& Request, TXMLNode& Reply)
{
    ListIalPartners(Request, *Reply.AddChild("ial_wholesalers_list"), "ial_wholesaler",
                    {"wholesaler_name", "warehouse_address", "eik", "permit_no", "postcode"});
}

void TDrugAgency::ListRecipients(const TXMLNode& Request, TXMLNode& Reply)
{
    ListIalPartners(Request, *Reply.AddChild("ial_recipients_list"), "ial_recipient",
                    {"description", "address", "eik", "ial_permit_no", "postcode"});
}

QMap<QString, double> TDrugAgency::Stock() const
{
    QMap<QString, double> Packs;
    for (const TTransaction& Known : FTransactions)
        Packs[Known.DrugCode] += Known.Left;
    Packs.removeIf([](const auto& Each) { return std::abs(Each.value()) < Crumb; });
    return Packs;
}

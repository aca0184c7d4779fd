#include "Src/stock/issues/ProtocolToSale.h"

#include "Platform/forms/Guard.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/verification/packs/PackSales.h"
#include "Src/verification/PackScanning.h"

#include <QScopeGuard>

namespace {

constexpr int ServiceProtocolType = 9;

// Puts the goods of a protocol back into their lots. The protocol is read-only
// at all workstations from then on, so that can't happen twice. Answers the
// row of INV_COR_TRANSFORM, which holds all that it takes to end this.
int PutGoodsBack(const TIzpisvane& Protocol)
{
    if (Protocol.IsReadOnly())
        throw EError("Протоколът вече е прехвърлен в продажба или трансфер.");
    if (Protocol.HasPayments()) // the sale asks for the whole sum again
        throw EError("По протокола има въведени плащания и клиентът би платил два пъти.\n"
                     "Изтрийте ги, преди да го прехвърлите към продажба.");
    if (QueryHasRows("SELECT 1 FROM INV_COR_INVOICE WHERE ID = :ID AND INNER_INVOICE_NO IS NOT NULL",
                     {{"ID", Protocol.ID}}))
        throw EError("Към протокола е издадена фактура и клиентът би платил два пъти.\n"
                     "Изтрийте я, преди да го прехвърлите към продажба.");
    const int TransformID = NextID("INV_COR_TRANSFORM_ID");
    const int ServiceID =
        InsertInvCor({ServiceProtocolType, N18Now(), GetCurrentUserID(), "Трансформиране към продажба"}).ID;
    ExecSQL(R"(INSERT INTO INV_COR_TRANSFORM (ID, INV_COR_ID, SVC_INV_COR_ID, CONNECTION_ID)
               VALUES (:ID, :PROTOCOL, :SERVICE, CURRENT_CONNECTION))",
            {{"ID", TransformID}, {"PROTOCOL", Protocol.ID}, {"SERVICE", ServiceID}});
    const auto Lines =
        OpenQuery("SELECT DELIVERY_ITEM_ID, QUANTITY FROM INV_COR_ITEM WHERE INV_COR_ID = :ID ORDER BY ID",
                  {{"ID", Protocol.ID}});
    for (; !Lines->IsEof(); Lines->Next())
        if (!TakeWithInvCor(ServiceID, Lines->Field("DELIVERY_ITEM_ID").AsInteger(),
                            Lines->Field("QUANTITY").AsInteger()))
            throw EError("Стоките от протокола не могат да бъдат върнати в наличност.");
    ExecSQL(R"(INSERT INTO INV_COR_TRANSFORM_LOT (TRANSFORM_ID, DELIVERY_ITEM_ID)
               SELECT DISTINCT T.ID, I.DELIVERY_ITEM_ID
               FROM INV_COR_TRANSFORM T
               JOIN INV_COR_ITEM I ON I.INV_COR_ID = T.INV_COR_ID
               WHERE T.ID = :ID)",
            {{"ID", TransformID}});
    return TransformID;
}

// The goods of the protocol that were not sold.
struct TUnsold {
    struct TPart {
        int LotID, ArticleID, Quantity;
    };
    QList<TPart> Parts;
    bool IsAnySold = false;
};

TUnsold ReadUnsold(int TransformID, int SaleID)
{
    const auto Lines =
        OpenQuery(R"(SELECT L.ID, L.ARTICLEID, I.QUANTITY, COALESCE((SELECT SUM(S.GIVEN_QUANTITY)
                                                                     FROM SALE_ITEM S
                                                                     WHERE S.SALE_ID = :SALE AND S.DELIVERY_ITEM_ID + 0 = L.ID), 0) SOLD
                     FROM INV_COR_TRANSFORM T
                     JOIN INV_COR_ITEM I ON I.INV_COR_ID = T.SVC_INV_COR_ID
                     JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
                     WHERE T.ID = :ID AND T.CONNECTION_ID IS NOT NULL  -- else it is settled
                     ORDER BY I.ID)",
                  {{"ID", TransformID}, {"SALE", SaleID}});
    TUnsold Unsold;
    for (TDataSet& Line = *Lines; !Line.IsEof(); Line.Next()) {
        const int Sold = Line["SOLD"].AsInteger(), Left = Line["QUANTITY"].AsInteger() - Sold;
        Unsold.IsAnySold = Unsold.IsAnySold || Sold > 0;
        if (Left > 0)
            Unsold.Parts += {Line["ID"].AsInteger(), Line["ARTICLEID"].AsInteger(), Left};
    }
    return Unsold;
}

bool AskWhetherBroughtBack(const TUnsold& Unsold)
{
    QMap<int, int> Quantities; // by article ID
    for (const TUnsold::TPart& Part : Unsold.Parts)
        Quantities[Part.ArticleID] += Part.Quantity;
    QStringList Goods;
    for (const auto& [ArticleID, Quantity] : Quantities.asKeyValueRange()) {
        const TIzpisvaneArticle Article(ArticleID);
        Goods += Article.ArticleName + " – " + Article.QuantityText(Quantity) + " " +
                 Article.PackMeasure().ShortName;
    }
    return ConfirmWithCare(
        "От протокола не са продадени:\r\n" + Goods.join("\r\n") +
        "\r\n\r\nВърнати ли са в аптеката?\r\nС \"Да\" остават в наличност, с \"Не\" – при "
        "клиента, по нов протокол.");
}

// Leaves as many packs of an article in the sale as it has sold. It began with all of the protocol's, and any
// of them may be the ones that the customer keeps unpaid: all have been given out.
void KeepOnlySoldPacks(int SaleID, int ArticleID)
{
    const auto Lines = OpenQuery(
        R"(
        SELECT SUM((I.GIVEN_QUANTITY + CAST(:PACK AS INTEGER) - 1) / CAST(:PACK AS INTEGER)) SOLD,
               MAX((SELECT MAX(P.SALE_ITEM_ID) FROM EMVS_SALE_ITEM_INFO P WHERE P.SALE_ITEM_ID = I.ID)) LINE_ID
        FROM SALE_ITEM I
        JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
        WHERE I.SALE_ID = :SALE AND L.ARTICLEID + 0 = :ARTICLE)",
        {{"SALE", SaleID}, {"ARTICLE", ArticleID}, {"PACK", TIzpisvaneArticle(ArticleID).PackFactor()}});
    if ((*Lines)["LINE_ID"].IsNull())
        return;
    const int LineID = (*Lines)["LINE_ID"].AsInteger(), Sold = (*Lines)["SOLD"].AsInteger();
    TEMVSSaleItemInfo Line;
    Line.LoadFromDB(LineID);
    const QList<TEMVSPackInfo> Packs = Line.Packs();
    if (Packs.size() <= Sold)
        return;
    Line.Clear();
    for (const TEMVSPackInfo& Pack : Packs.first(Sold))
        Line.AddPack(Pack);
    Line.SaveToDB(LineID);
}

// Moves the packs of an article, which are kept on the first of its lines.
void MovePacks(int FromID, int ToID, int SaleID, int ArticleID)
{
    KeepOnlySoldPacks(SaleID, ArticleID);
    const auto FirstLine = [ArticleID](int InvCorID) {
        return GetQueryValue(R"(SELECT MIN(I.ID + 0)
                                FROM INV_COR_ITEM I
                                JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
                                WHERE I.INV_COR_ID = :ID AND L.ARTICLEID + 0 = :ARTICLE)",
                             {{"ID", InvCorID}, {"ARTICLE", ArticleID}})
            .toInt();
    };
    TEMVSInvCorItemInfo Given, Left;
    Given.LoadFromDB(FirstLine(FromID));
    for (const TEMVSPackInfo& Pack : Given.Packs())
        if (FindSaleOfPack(Pack.PackID).ID < 0)
            Left.AddPack({.PackOperationID = Pack.PackOperationID,
                          .CheckedState = Pack.CheckedState,
                          .PackID = Pack.PackID});
    if (Left.ItemsCount() > 0)
        Left.SaveToDB(FirstLine(ToID), IssueType(ikProtocol, false).PackState);
}

// Makes a protocol of the goods that stay unsold with the customer: the first one is closed by its sale.
void IssueAnew(int ProtocolID, int SaleID, const TUnsold& Unsold)
{
    const auto Header = OpenQuery("SELECT DOCUMENT_TYPE_ID, REMARK, CUSTOMER_ID FROM INV_COR WHERE ID = :ID",
                                  {{"ID", ProtocolID}});
    const int NewID = InsertInvCor({.TypeID = (*Header)["DOCUMENT_TYPE_ID"].AsInteger(),
                                    .Date = N18Now(),
                                    .UserID = GetCurrentUserID(),
                                    .Remark = (*Header)["REMARK"].AsString(),
                                    .CustomerID = (*Header)["CUSTOMER_ID"].Value()})
                          .ID;
    const TParams FromTo{{"OLD", ProtocolID}, {"NEW", NewID}};
    ExecSQL(R"(INSERT INTO INV_COR_ADD (ID, REASON_ID, INV_PAYMENT_DATE, INV_PAYMENT_TYPE_ID)
               SELECT :NEW, REASON_ID, INV_PAYMENT_DATE, INV_PAYMENT_TYPE_ID FROM INV_COR_ADD WHERE ID = :OLD)",
            FromTo);
    ExecSQL(R"(INSERT INTO SESPA_INV_COR (ID, SESPA_INV_COR_TYPE_ID, COUNTRY_CODE)
               SELECT :NEW, SESPA_INV_COR_TYPE_ID, COUNTRY_CODE FROM SESPA_INV_COR WHERE ID = :OLD)",
            FromTo);
    ExecSQL("INSERT INTO INV_COR_INVOICE (ID) VALUES (:ID)", {{"ID", NewID}});
    QSet<int> Articles;
    for (const TUnsold::TPart& Part : Unsold.Parts) {
        const int There = std::min(Part.Quantity, GetLotQuantityLeft(Part.LotID));
        if (There > 0 && TakeWithInvCor(NewID, Part.LotID, There))
            Articles += Part.ArticleID;
    }
    for (const int ArticleID : std::as_const(Articles))
        MovePacks(ProtocolID, NewID, SaleID, ArticleID);
}

// Ends the transformation. False when somebody else has done so already. Unsold goods are still with the
// customer, unless he has brought them back.
bool Settle(int TransformID, int SaleID, bool IsBroughtBack = false)
{
    const TParams Of{{"ID", TransformID}};
    const QVariant ServiceID = GetQueryValue(
        "SELECT SVC_INV_COR_ID FROM INV_COR_TRANSFORM WHERE ID = :ID AND CONNECTION_ID IS NOT NULL", Of);
    if (ServiceID.isNull())
        return false;
    const TUnsold Unsold = ReadUnsold(TransformID, SaleID);
    ExecSQL("DELETE FROM INV_COR_TRANSFORM_LOT WHERE TRANSFORM_ID = :ID", Of);
    if (!Unsold.IsAnySold) // without a sale the protocol stays as it was
        SaleID = -1;
    const bool StaysInLots = SaleID >= 0 && !Unsold.Parts.isEmpty();
    if (StaysInLots && !IsBroughtBack)
        IssueAnew(GetQueryValue("SELECT INV_COR_ID FROM INV_COR_TRANSFORM WHERE ID = :ID", Of).toInt(),
                  SaleID, Unsold);
    ExecStoredProc(
        "SP_FIX_SVC_PROT_QNTS_TO_SALE",
        {{"SVC_INV_COR_ID", ServiceID}, {"SALE_ID", SaleID}, {"KEEPS_ALL", StaysInLots ? "T" : "F"}});
    if (SaleID < 0)
        ExecSQL(R"(UPDATE INV_COR_TRANSFORM
                   SET CONNECTION_ID = NULL, INV_COR_ID = NULL, SVC_INV_COR_ID = NULL
                   WHERE ID = :ID)",
                Of);
    else
        ExecSQL("UPDATE INV_COR_TRANSFORM SET CONNECTION_ID = NULL, SALE_ID = :SALE WHERE ID = :ID",
                Of + TParams{{"SALE", SaleID}});
    return true;
}

// Holds the goods for the new connection after a break: they were held for the old one.
void HoldOn(int TransformID)
{
    Guarded([=] {
        ChangeDatabase({}, [=] {
            ExecSQL(R"(UPDATE INV_COR_TRANSFORM
                       SET CONNECTION_ID = CURRENT_CONNECTION
                       WHERE ID = :ID AND CONNECTION_ID IS NOT NULL)",
                    {{"ID", TransformID}});
        });
    });
}

void WarnOfPacksBroughtBack(const TIzpisvane& Protocol)
{
    QList<int> Back;
    for (const TIzpisvaneArticle& Article : Protocol.Articles)
        for (const TEMVSPackInfo& Pack : Article.EMVSInfo.Packs())
            if (Pack.CheckedState == csPassed && FindSaleOfPack(Pack.PackID).ID < 0)
                Back += Pack.PackID;
    WarnOfPacks("Има опаковки, които не са продадени, а са отчетени в БОВЛ като отпуснати.", Back);
}

void Recalculate(const std::function<void()>& Work)
{
    const TProgressMessage Progress("Преизчисляване на данни...");
    ChangeDatabase({lkSales, lkStock, lkIssueDocuments, lkArticles}, Work);
}

} // namespace

void TransformProtocolToSale(const TIzpisvane& Protocol, const std::function<int(int InvCorID)>& Sell)
{
    int TransformID = -1, SaleID = -1;
    bool IsBroughtBack = false;
    ChangeDatabase({lkStock, lkIssueDocuments}, [&] { TransformID = PutGoodsBack(Protocol); });
    const auto Breaks = QObject::connect(&DM->MainDatabase, &TDatabase::Reconnected, DM,
                                         [=] { CallSoon(DM, [=] { HoldOn(TransformID); }); });
    const auto Ends = qScopeGuard([&] { QObject::disconnect(Breaks); });
    try {
        SaleID = Sell(Protocol.ID);
    } catch (...) {
        Recalculate([&] { Settle(TransformID, -1); });
        throw;
    }
    Guarded([&] {
        const TUnsold Unsold = ReadUnsold(TransformID, SaleID);
        IsBroughtBack = Unsold.IsAnySold && !Unsold.Parts.isEmpty() && AskWhetherBroughtBack(Unsold);
    });
    Recalculate([&] {
        // This workstation may have lost its connection for a
        // while and been taken for gone, and has sold after all.
        if (!Settle(TransformID, SaleID, IsBroughtBack) && SaleID >= 0 && !Protocol.IsReadOnly())
            Settle(PutGoodsBack(Protocol), SaleID);
    });
    if (IsBroughtBack)
        Guarded([&] { WarnOfPacksBroughtBack(Protocol); });
}

void AnnounceSaleOfProtocol(int InvCorID, int SaleID)
{
    ChangeDatabase({lkIssueDocuments}, [&] {
        ExecSQL("UPDATE INV_COR_TRANSFORM SET SALE_ID = :SALE WHERE INV_COR_ID = :ID",
                {{"ID", InvCorID}, {"SALE", SaleID}});
    });
}

void SettleInterruptedProtocolSales()
{
    if (!QueryHasRows("SELECT 1 FROM INV_COR_TRANSFORM WHERE CONNECTION_ID IS NOT NULL"))
        return;
    Recalculate([] {
        const auto Left = OpenQuery(R"(
            SELECT T.ID, IIF(EXISTS (SELECT 1 FROM SALE_ITEM WHERE SALE_ID = T.SALE_ID), T.SALE_ID, -1) SALE_ID
            FROM INV_COR_TRANSFORM T
            WHERE T.CONNECTION_ID IS NOT NULL
              AND NOT EXISTS (SELECT 1 FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID = T.CONNECTION_ID))");
        for (; !Left->IsEof(); Left->Next())
            Settle(Left->Field("ID").AsInteger(), Left->Field("SALE_ID").AsInteger());
    });
}

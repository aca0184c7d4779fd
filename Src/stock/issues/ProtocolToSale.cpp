#include "Src/stock/issues/ProtocolToSale.h"

#include "Platform/forms/Guard.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/users/Session.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Src/stock/issues/Izpisvane.h"

#include <QScopeGuard>

namespace {

constexpr int ServiceProtocolType = 9;

// From here on the protocol is read-only at all workstations, so its goods can't come back twice. Answers the
// row of INV_COR_TRANSFORM, which holds all that it takes to end this.
int PutGoodsBack(const TIzpisvane& Protocol)
{
    if (Protocol.IsReadOnly())
        throw EError("Протоколът вече е прехвърлен в продажба или трансфер.");
    if (Protocol.HasPayments()) // the sale asks for the whole sum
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

// False when somebody else has done it already.
bool Settle(int TransformID, int SaleID)
{
    const TParams Of{{"ID", TransformID}};
    const QVariant ServiceID = GetQueryValue(
        "SELECT SVC_INV_COR_ID FROM INV_COR_TRANSFORM WHERE ID = :ID AND CONNECTION_ID IS NOT NULL", Of);
    if (ServiceID.isNull())
        return false;
    ExecStoredProc("SP_FIX_SVC_PROT_QNTS_TO_SALE", {{"SVC_INV_COR_ID", ServiceID}, {"SALE_ID", SaleID}});
    ExecSQL("DELETE FROM INV_COR_TRANSFORM_LOT WHERE TRANSFORM_ID = :ID", Of);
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

// The goods are held for a connection, and after a break the program goes on with another one.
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

void Recalculate(const std::function<void()>& Work)
{
    const TProgressMessage Progress("Преизчисляване на данни...");
    ChangeDatabase({lkSales, lkStock, lkIssueDocuments, lkArticles}, Work);
}

} // namespace

void TransformProtocolToSale(const TIzpisvane& Protocol, const std::function<int(int InvCorID)>& Sell)
{
    int TransformID = -1, SaleID = -1;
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
    Recalculate([&] {
        // A workstation that lost its connection for a while was taken for gone, and has sold after all.
        if (!Settle(TransformID, SaleID) && SaleID >= 0 && !Protocol.IsReadOnly())
            Settle(PutGoodsBack(Protocol), SaleID);
    });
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

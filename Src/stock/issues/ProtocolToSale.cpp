#include "Src/stock/issues/ProtocolToSale.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/users/Session.h"
#include "Src/shared-ui/ProgressMessage.h"
#include "Src/stock/issues/Izpisvane.h"

namespace {

constexpr int ServiceProtocolType = 9;

struct TGoodsPutBack {
    int ServiceProtocolID = -1;
    QList<int> HeldLots; // that were for sale before
};

bool SetNotForSale(int LotID, bool Is)
{
    return ExecSQL(
               "UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = :FLAG WHERE ID = :ID AND COALESCE(IS_NOT_FOR_SALE, 'F') <> :FLAG",
               {{"ID", LotID}, {"FLAG", Is}}) > 0;
}

// From here on the protocol is read-only at all workstations, so its goods can't come back twice.
TGoodsPutBack PutGoodsBack(const TIzpisvane& Protocol)
{
    if (Protocol.IsReadOnly())
        throw EError("Протоколът вече е прехвърлен към продажба.");
    TGoodsPutBack Goods;
    Goods.ServiceProtocolID =
        InsertInvCor({ServiceProtocolType, N18Now(), GetCurrentUserID(), "Трансформиране към продажба"}).ID;
    const auto Lines =
        OpenQuery("SELECT DELIVERY_ITEM_ID, QUANTITY FROM INV_COR_ITEM WHERE INV_COR_ID = :ID ORDER BY ID",
                  {{"ID", Protocol.ID}});
    for (; !Lines->IsEof(); Lines->Next()) {
        const int LotID = Lines->Field("DELIVERY_ITEM_ID").AsInteger();
        if (!TakeWithInvCor(Goods.ServiceProtocolID, LotID, Lines->Field("QUANTITY").AsInteger()))
            throw EError("Стоките от протокола не могат да бъдат върнати в наличност.");
        if (SetNotForSale(LotID, true))
            Goods.HeldLots += LotID;
    }
    ExecSQL(R"(INSERT INTO INV_COR_TRANSFORM (ID, INV_COR_ID, SVC_INV_COR_ID)
               VALUES (NEXT VALUE FOR INV_COR_TRANSFORM_ID, :PROTOCOL, :SERVICE))",
            {{"PROTOCOL", Protocol.ID}, {"SERVICE", Goods.ServiceProtocolID}});
    return Goods;
}

void SettleWithSale(const TGoodsPutBack& Goods, int SaleID)
{
    const TProgressMessage Progress("Преизчисляване на данни...");
    ChangeDatabase({lkStock, lkIssueDocuments, lkArticles}, [&] {
        const TParams Both{{"SVC_INV_COR_ID", Goods.ServiceProtocolID}, {"SALE_ID", SaleID}};
        ExecStoredProc("SP_FIX_SVC_PROT_QNTS_TO_SALE", Both);
        if (SaleID < 0)
            ExecSQL("DELETE FROM INV_COR_TRANSFORM WHERE SVC_INV_COR_ID = :ID",
                    {{"ID", Goods.ServiceProtocolID}});
        else
            ExecSQL("UPDATE INV_COR_TRANSFORM SET SALE_ID = :SALE_ID WHERE SVC_INV_COR_ID = :SVC_INV_COR_ID",
                    Both);
        for (int LotID : Goods.HeldLots)
            SetNotForSale(LotID, false);
    });
}

} // namespace

void TransformProtocolToSale(const TIzpisvane& Protocol, const std::function<int(int InvCorID)>& Sell)
{
    TGoodsPutBack Goods;
    ChangeDatabase({lkStock, lkIssueDocuments}, [&] { Goods = PutGoodsBack(Protocol); });
    int SaleID = -1;
    try {
        SaleID = Sell(Protocol.ID);
    } catch (...) {
        SettleWithSale(Goods, -1);
        throw;
    }
    SettleWithSale(Goods, SaleID);
}

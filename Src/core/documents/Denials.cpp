#include "Src/core/documents/Denials.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"

void LogDenial(int ArticleID, int Kind, const QDateTime& When)
{
    const Currency BuyPrice = GetLastBuyPrice(ArticleID, Kind);
    ChangeDatabase({lkDenials}, [&] {
        ExecSQL(
            R"(INSERT INTO DENIAL (ID, USER_ID, ARTICLE_ID, DENIED_QUANTITY, DENIAL_DATE, BUY_PRICE_STAT, DEL_TYPE_ID)
                   VALUES (GEN_ID(DENIAL_ID, 1), :USER_ID, :ARTICLE_ID, 1, :DENIAL_DATE, :BUY_PRICE, :DEL_TYPE_ID))",
            {{"USER_ID", GetCurrentUserID()},
             {"ARTICLE_ID", ArticleID},
             {"DENIAL_DATE", When},
             {"BUY_PRICE", BuyPrice},
             {"DEL_TYPE_ID", Kind + 1}});
    });
}

bool DenialExists(int ID)
{
    return RecordExistsByKey("DENIAL", "ID", ID);
}

Currency GetLastBuyPrice(int ArticleID, int Kind)
{
    constexpr int Consignment = 3;
    return OpenQuery(R"(SELECT FIRST 1 DI.BUY_PRICE + COALESCE(
                            (SELECT SUM(DELTA_PRICE) FROM INV_COR_ITEM WHERE DELIVERY_ITEM_ID = DI.ID), 0)
                        FROM PARCEL P
                        JOIN DELIVERY_ITEM DI ON DI.PARCEL_ID = P.ID
                        LEFT JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
                        WHERE P.ARTICLE_ID = :ARTICLE_ID AND D.DEL_TYPE_ID IN (:STORE, :OTHER_STORE)
                        ORDER BY D.DEL_DATE DESC, DI.ID DESC)",
                     {{"ARTICLE_ID", ArticleID},
                      {"STORE", Kind + 1},
                      {"OTHER_STORE", Kind == 0 ? Consignment : Kind + 1}})
        ->Field(0)
        .AsCurrency();
}

#include "Src/core/documents/Denials.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"

void LogDenial(int ArticleID, TDeliveryKind Store, const QDateTime& When)
{
    const Currency BuyPrice = GetLastBuyPrice(ArticleID, Store);
    ChangeDatabase({lkDenials}, [&] {
        ExecSQL(
            R"(INSERT INTO DENIAL (ID, USER_ID, ARTICLE_ID, DENIED_QUANTITY, DENIAL_DATE, BUY_PRICE_STAT, DEL_TYPE_ID)
               VALUES (GEN_ID(DENIAL_ID, 1), :USER_ID, :ARTICLE_ID, 1, :DENIAL_DATE, :BUY_PRICE, :DEL_TYPE_ID))",
            {{"USER_ID", GetCurrentUserID()},
             {"ARTICLE_ID", ArticleID},
             {"DENIAL_DATE", When},
             {"BUY_PRICE", BuyPrice},
             {"DEL_TYPE_ID", StoreID(Store)}});
    });
}

Currency GetLastBuyPrice(int ArticleID, TDeliveryKind Store)
{
    return GetQueryValue(
               R"(SELECT DI.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, DI.ID))
                  FROM (SELECT FIRST 1 L.ID, L.BUY_PRICE
                        FROM DELIVERY_ITEM L
                        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                        WHERE L.ARTICLEID = :ARTICLE_ID AND D.DEL_TYPE_ID + 0 IN (:STORE, :OTHER_STORE)
                        ORDER BY D.DEL_DATE DESC, L.ID DESC) DI)",
               {{"ARTICLE_ID", ArticleID},
                {"STORE", StoreID(Store)},
                {"OTHER_STORE", StoreID(Store == dkFreeSale ? dkConsignment : Store)}})
        .value<Currency>();
}

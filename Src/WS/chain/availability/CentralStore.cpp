#include "Src/WS/chain/availability/CentralStore.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/LongWork.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/chain/service/PharmacyOrders.h"

static const TEnvVar<QDateTime> LastUpdate{"LastCentralAvailableArtUpdateDate"};

bool HasCentralAvailability(int ArticleID, TDeliveryKind Store)
{
    return QueryHasRows(
        "SELECT 1 FROM CENTRAL_AVAILABLE_ARTICLE WHERE ARTICLE_ID = :ARTICLE AND DEL_TYPE_ID = :KIND AND QUANTITY_LEFT > 0",
        {{"ARTICLE", ArticleID}, {"KIND", StoreID(Store)}});
}

void RefreshCentralAvailableArticles()
{
    const int Store = GeneralOptions->CentralStorePharmID();
    if (Store == 0)
        throw EError("Не е указано ID на обект - Централен склад!");
    const TChainReply Reply = GetCentralAvailableArticles(Store);
    const auto Articles = Reply.List("available_articles", "available_article");
    ChangeDatabase("Обработка на данните...", {}, [&](const TProgress& Progress) {
        ExecSQL("DELETE FROM CENTRAL_AVAILABLE_ARTICLE");
        TStatement Insert(DM->MainTransaction, R"(
            INSERT INTO CENTRAL_AVAILABLE_ARTICLE (ID, ARTICLE_ID, QUANTITY_LEFT, DEL_TYPE_ID)
            VALUES (:ID, :ARTICLE, :QUANTITY, :KIND))");
        for (size_t At = 0; At < Articles.size(); ++At) {
            Progress(At, Articles.size());
            Insert.Bind("ID", int(At) + 1);
            Insert.Bind("ARTICLE", Articles[At].Integer("id"));
            Insert.Bind("QUANTITY", int(Articles[At].Number("quantity_left")));
            Insert.Bind("KIND", int(Articles[At].Number("del_type_id")));
            Insert.Execute();
        }
        LastUpdate.Write(N18Now());
    });
}

QDateTime CentralAvailabilityDate()
{
    return LastUpdate();
}

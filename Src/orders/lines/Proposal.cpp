#include "Src/orders/lines/Proposal.h"

#include "Platform/data/CompareValues.h"
#include "Platform/db/Database.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/LongWork.h"
#include "Src/core/workstation/AppOptions.h"

#include <cmath>

constexpr char SelectProposed[] = R"(
    SELECT O.*, N.NEEDED, N.DEMANDED QUANTITY_SOLD, L.BUY_PRICE, L.SUPPLIER_NAME
    FROM SP_ORDER_NEED(:DEMAND, :STORE, :FROM_TIME, :TO_TIME) N
    LEFT JOIN ORDERED_ARTICLE O ON O.STORE = :STORE AND O.ARTICLE_ID = N.ARTICLE_ID
    LEFT JOIN SP_GET_LAST_ARTICLE_DEL_ITEM(N.ARTICLE_ID, :STORE, :BEST, :BEST_FROM, :BEST_TO) L ON 1 = 1
    WHERE O.IS_BLOCKED = 'F' AND O.REPLACED_BY IS NULL
      AND (:WITH_INACTIVE = 1 OR O.IS_SALABLE = 'T')
      AND (:WITH_VETERANS = 1 OR COALESCE(O.PRESCRIPTION_TYPE_ID, 0) <> 8)
      AND (CAST(:GROUPS AS VARCHAR(8000)) = ''
           OR POSITION(',' || O.GROUP_ID || ',', CAST(:GROUPS AS VARCHAR(8000))) > 0)
      AND (CAST(:PRODUCERS AS VARCHAR(8000)) = ''
           OR POSITION(',' || O.PRODUCER_ID || ',', CAST(:PRODUCERS AS VARCHAR(8000))) > 0)
      AND (:DELIVERED_ONLY = 0 OR EXISTS (SELECT 1 FROM DELIVERY_ITEM WHERE ARTICLEID = N.ARTICLE_ID))
      AND (:SUPPLIER = 0
           OR EXISTS (SELECT 1
                      FROM DELIVERY_ITEM I
                      JOIN DELIVERY D ON D.ID = I.DELIVERY_ID
                      WHERE I.ARTICLEID = N.ARTICLE_ID AND D.SUPPLIER_ID = :SUPPLIER)))";

static QString Chosen(const QList<int>& IDs)
{
    QString List;
    for (const int ID : IDs)
        List += QString(",%1").arg(ID);
    return List.isEmpty() ? List : List + ',';
}

static TOrderLine ReadProposed(const TStatement& Row, EDemand Demand)
{
    TOrderLine Line;
    Line.Article = ReadArticle(Row);
    const int Needed = Row.Value("NEEDED").toInt();
    const double Packs =
        Demand == edRefusals ? Needed * Line.Article.MeasuresInPack : Line.Article.FromUnits(Needed);
    Line.Ordered = qMax(1, static_cast<int>(std::ceil(Packs)));
    return Line;
}

void Propose(const TOrderParams& Params, TOrderLines& Lines)
{
    if (Params.Demand == edByHand)
        return;
    const bool DeliveredOnly = Params.Demand == edReserves && Params.WithDeliveriesOnly;
    const TParams Inputs =
        ArticleParams(Params) + TParams{{"DEMAND", Params.Demand},
                                        {"DELIVERED_ONLY", DeliveredOnly ? 1 : 0},
                                        {"SUPPLIER", qMax(Params.SupplierID, 0)},
                                        {"WITH_INACTIVE", Params.WithInactive ? 1 : 0},
                                        {"WITH_VETERANS", AppOptions->UseVetArtsOrderAutoGen() ? 1 : 0},
                                        {"GROUPS", Chosen(Params.Groups)},
                                        {"PRODUCERS", Chosen(Params.Producers)}};

    TDatabase Database;
    Database.ConnectLike(DM->MainDatabase);
    TTransaction Reading(Database, TTransaction::EWait::ReadOnly);
    std::vector<std::unique_ptr<TOrderLine>> Proposed;
    DoLongWork(Database, "Генериране на заявката! Моля, изчакайте...", [&] {
        ForEachRow(Reading, SelectProposed, Inputs, [&](const TStatement& Row) {
            Proposed.push_back(std::make_unique<TOrderLine>(ReadProposed(Row, Params.Demand)));
        });
    });
    // Sorted here: the database would write all these long rows to a file for that.
    std::ranges::stable_sort(Proposed, [](const auto& A, const auto& B) {
        return CompareValues(A->Article.Name, B->Article.Name, true) < 0;
    });
    for (std::unique_ptr<TOrderLine>& Line : Proposed)
        Lines.Add(std::move(Line));
}

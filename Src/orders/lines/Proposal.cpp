#include "Src/orders/lines/Proposal.h"

#include "Platform/data/CompareValues.h"
#include "Platform/db/Database.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/LongWork.h"
#include "Src/settings/AppOptions.h"

#include <cmath>

static QString SelectProposed(const TOrderParams& Params)
{
    const QString Inputs =
        Params.Demand == edRefusals
            ? ":STORE, :FROM_TIME, :TO_TIME, 'F', :BEST, :BEST_FROM, :BEST_TO, -1, :SUPPLIER"
            : ":STORE, :FROM_TIME, :TO_TIME, :WITH_DELIVERIES_ONLY, 'F', :BEST, :BEST_FROM, "
              ":BEST_TO, :SUPPLIER";
    return QString(R"(
        SELECT *
        FROM SP_NEW_ORDER_DATA_TYPE%1(%2) N
        WHERE N.IS_BLOCKED = 'F'
          AND (:WITH_INACTIVE = 1 OR N.IS_SALABLE = 'T')
          AND (:WITH_VETERANS = 1 OR COALESCE(N.PRESCRIPTION_TYPE_ID, 0) <> 8)
          AND (CAST(:GROUPS AS VARCHAR(8000)) = ''
               OR POSITION(',' || N.GROUP_ID || ',', CAST(:GROUPS AS VARCHAR(8000))) > 0)
          AND (CAST(:PRODUCERS AS VARCHAR(8000)) = ''
               OR POSITION(',' || N.PRODUCER_ID || ',', CAST(:PRODUCERS AS VARCHAR(8000))) > 0))")
        .arg(Params.Demand)
        .arg(Inputs);
}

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
    const int Needed = Row.Value("QUANTITY_ORDERED").toInt();
    const double Packs =
        Demand == edRefusals ? Needed * Line.Article.MeasuresInPack : Line.Article.FromUnits(Needed);
    Line.Ordered = qMax(1, static_cast<int>(std::ceil(Packs)));
    return Line;
}

void Propose(const TOrderParams& Params, TOrderLines& Lines)
{
    if (Params.Demand == edByHand)
        return;
    TParams Inputs = ArticleParams(Params) +
                     TParams{{"SUPPLIER", Params.SupplierID > 0 ? QVariant(Params.SupplierID) : QVariant()},
                             {"WITH_INACTIVE", Params.WithInactive ? 1 : 0},
                             {"WITH_VETERANS", AppOptions->UseVetArtsOrderAutoGen() ? 1 : 0},
                             {"GROUPS", Chosen(Params.Groups)},
                             {"PRODUCERS", Chosen(Params.Producers)}};
    if (Params.Demand != edRefusals)
        Inputs.append({"WITH_DELIVERIES_ONLY", Params.WithDeliveriesOnly});

    TDatabase Database;
    Database.ConnectLike(DM->MainDatabase);
    TTransaction Reading(Database, TTransaction::EWait::ReadOnly);
    std::vector<std::unique_ptr<TOrderLine>> Proposed;
    DoLongWork(Database, "Генериране на заявката! Моля, изчакайте...", [&] {
        ForEachRow(Reading, SelectProposed(Params), Inputs, [&](const TStatement& Row) {
            Proposed.push_back(std::make_unique<TOrderLine>(ReadProposed(Row, Params.Demand)));
        });
    });
    // By name; the database would write all these long rows to a file to sort them.
    std::ranges::stable_sort(Proposed, [](const auto& A, const auto& B) {
        return CompareValues(A->Article.Name, B->Article.Name, true) < 0;
    });
    for (std::unique_ptr<TOrderLine>& Line : Proposed)
        Lines.Add(std::move(Line));
}

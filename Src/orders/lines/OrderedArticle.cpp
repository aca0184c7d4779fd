#include "Src/orders/lines/OrderedArticle.h"

#include "Library/values/Rounding.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/ListedItems.h"

TParams ArticleParams(const TOrderParams& Of)
{
    const TOrderPeriod Best = Of.BestPrices.value_or(TOrderPeriod());
    return {{"STORE", StoreID(Of.Store)},        {"FROM_TIME", Of.Period.From}, {"TO_TIME", Of.Period.To},
            {"BEST", Of.BestPrices.has_value()}, {"BEST_FROM", Best.From},      {"BEST_TO", Best.To}};
}

TOrderedArticle ReadArticle(const TStatement& Row)
{
    const auto Text = [&](const char* Column) { return Row.Value(Column).toString(); };
    TOrderedArticle Article;
    Article.ID = Row.Value("ARTICLE_ID").toInt();
    Article.Name = Text("CYR_NAME");
    Article.NZOKCode = Text("NZOK_CODE");
    Article.Generica = Text("GENERICA");
    Article.Strength = Text("ACTIVE_QUANTITY");
    Article.Group = Text("ARTICLE_GROUP_NAME");
    Article.Producer = Text("PRODUCER_NAME");
    Article.Shelf = Text("SHELF_NAME");
    Article.Info = Text("ADDITIONAL_INFO");
    if (const QString Measure = Text("AUTO_DELIVERY_MEASURE_NAME"); !Measure.isEmpty())
        Article.Measure = Measure;
    Article.UnitsInPack = Row.Value("ATOMIC_FACTOR").toInt();
    Article.MeasuresInPack = Row.Value("AUTO_DELIVERY_MEASURE_FACTOR").toInt();
    Article.Left = Article.FromUnits(Row.Value("QUANTITY_LEFT").toInt());
    Article.Sold = Article.FromUnits(Row.Value("QUANTITY_SOLD").toInt());
    const auto Reserve = [&](const char* Column) {
        const QVariant Units = Row.Value(Column);
        return Units.isNull() ? std::nullopt : std::optional(Article.FromUnits(Units.toInt()));
    };
    Article.MinReserve = Reserve("QUANTITY_MIN_RESERVE");
    Article.MaxReserve = Reserve("QUANTITY_MAX_RESERVE");
    Article.BuyPrice = RoundCurrencyTo2(rmHalfUp, Row.Value("BUY_PRICE").value<Currency>());
    Article.Supplier = Text("SUPPLIER_NAME");
    Article.ReplacedBy = Text("REPLACED_BY");
    Article.IsBlocked = IsTrue(Text("IS_BLOCKED"));
    Article.IsFreeOfCharge = IsTrue(Text("ARTICLE_NZOK_IS_FREE"));
    return Article;
}

std::vector<TOrderedArticle> ReadArticles(const TOrderParams& Params, const QList<int>& IDs)
{
    QString Select = R"(
        SELECT O.*, {SOLD} QUANTITY_SOLD, L.BUY_PRICE, L.SUPPLIER_NAME
        FROM SP_LISTED(:ITEMS) I
        LEFT JOIN ORDERED_ARTICLE O ON O.STORE = :STORE AND O.ARTICLE_ID = CAST(I.ITEM AS INTEGER)
        {DEMAND}
        LEFT JOIN SP_GET_LAST_ARTICLE_DEL_ITEM(O.ARTICLE_ID, :STORE, :BEST, :BEST_FROM, :BEST_TO) L ON 1 = 1
        WHERE O.ARTICLE_ID IS NOT NULL)";
    const bool WithSales = Params.CountsSales(); // sales that aren't shown aren't added up
    Select.replace("{SOLD}", WithSales ? "D.UNITS" : "0")
        .replace("{DEMAND}",
                 WithSales ? "LEFT JOIN SP_DEMAND(:STORE, :FROM_TIME, :TO_TIME, O.ARTICLE_ID) D ON 1 = 1"
                           : "");
    TParams Inputs = ArticleParams(Params);
    if (!WithSales)
        Inputs.removeIf(
            [](const auto& Each) { return Each.first == "FROM_TIME" || Each.first == "TO_TIME"; });
    std::vector<TOrderedArticle> Articles;
    for (const QString& Items : ListItems(IDs))
        ForEachRow(DM->MainTransaction, Select, Inputs + TParams{{"ITEMS", Items}},
                   [&](const TStatement& Row) { Articles.push_back(ReadArticle(Row)); });
    return Articles;
}

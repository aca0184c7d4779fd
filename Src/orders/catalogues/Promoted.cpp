#include "Src/orders/catalogues/Promoted.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/ListedItems.h"
#include "Src/orders/catalogues/PromotionsForm.h"

namespace {

constexpr size_t ReachableSteps = 4;

// Replace {NZOK_} by nothing for free sale.
QString DistributorGoods(const TPromotedChoice& Choice)
{
    QString Steps, HasStep;
    for (int Step = 1; Step <= 5; ++Step) {
        const QString Table = Step < 5 ? "P" : "F";
        Steps += QString(", %2.{NZOK_}QUANTITY%1 QUANTITY%1, %2.{NZOK_}PERCENT_DISCOUNT%1 DISCOUNT%1, "
                         "%2.{NZOK_}REBATE_DISCOUNT%1 REBATE%1, F.REBATE_ARTICLE_NAME%1 FREE%1")
                     .arg(Step)
                     .arg(Table);
        HasStep += QString("%3%2.{NZOK_}QUANTITY%1 > 0").arg(Step).arg(Table, Step == 1 ? "" : " OR ");
    }
    const bool IsTop = Choice.What == EPromoted::TopOffers;
    QString Sql = "SELECT A.ID CODE, A.NZOK_CODE, A.NAME, A.PRICE, A.NZOK_PRICE" + Steps +
                  (IsTop ? ", Q.IS_DAILY_PROMO, Q.IS_EXCLUSIVE" : "") + R"(
        FROM ARTICLE_ORVEL A
        LEFT JOIN ACTION_ARTICLE_ORVEL P ON P.ID = A.ID
        LEFT JOIN ACTION_ARTICLE_ORVEL2 F ON F.ID = A.ID)";
    if (IsTop)
        Sql += R"(
        JOIN (SELECT ARTICLE_ID, MAX(IS_DAILY_PROMO) IS_DAILY_PROMO, MAX(IS_EXCLUSIVE) IS_EXCLUSIVE
              FROM QUARNEL_PROMOTION
              WHERE IS_TOP_OFFER = 'T' AND (IS_DAILY_PROMO = 'T' OR IS_EXCLUSIVE = 'T')
              GROUP BY ARTICLE_ID) Q ON Q.ARTICLE_ID = CAST(A.ID AS VARCHAR(30)))";
    if (Choice.What == EPromoted::DeliveredRefusals)
        return Sql + " JOIN SP_LISTED(:ITEMS) I ON I.ITEM = CAST(A.ID AS VARCHAR(50))";
    Sql += " WHERE (" + HasStep + ')';
    if (Choice.Store == dkNZOK)
        Sql += " AND A.NZOK_CODE IS NOT NULL";
    return Sql + (IsTop ? " ORDER BY Q.IS_DAILY_PROMO DESC, A.ID" : " ORDER BY A.ID");
}

QString ServiceGoods(const TPromotedChoice& Choice)
{
    QString Sql = R"(SELECT S.SUPPLIER_ARTICLE_ID CODE, S.NZOK_CODE, S.NAME, S.SALE_PRICE_WITH_DISCOUNT PRICE,
                         S.NZOK_SALE_PRICE_WITH_DISCOUNT NZOK_PRICE, S.PROMO_QUANTITY QUANTITY1,
                         S.PROMO_DISCOUNT_PERCENT DISCOUNT1, S.PROMO_RABAT_QUANTITY REBATE1,
                         COALESCE((SELECT FIRST 1 F.NAME
                                   FROM SUPPLIER_ARTICLE F
                                   WHERE F.SUPPLIER_ID = S.SUPPLIER_ID AND F.SUPPLIER_ARTICLE_ID = S.PROMO_RABAT_ARTICLE_ID),
                                  S.PROMO_RABAT_NAME) FREE1,
                         S.IS_IN_TARGET_ACTION, S.SUPPLIER_PRODUCER_NAME PRODUCER_NAME, S.PROMO_DESCRIPTION_{STORE} PROMO_TEXT
                     FROM SUPPLIER_ARTICLE S)";
    if (Choice.What == EPromoted::DeliveredRefusals)
        Sql += " JOIN SP_LISTED(:ITEMS) I ON I.ITEM = S.SUPPLIER_ARTICLE_ID WHERE S.SUPPLIER_ID = :SUPPLIER";
    else
        Sql += " WHERE S.SUPPLIER_ID = :SUPPLIER AND S.PROMO_DESCRIPTION_{STORE} IS NOT NULL";
    if (Choice.What == EPromoted::Promotions && Choice.Store == dkNZOK)
        Sql += " AND S.NZOK_CODE IS NOT NULL";
    return Sql + " ORDER BY S.ID";
}

TPromoted ReadPromotedRow(const TStatement& Row, const TPromotedChoice& Choice)
{
    const auto Price = [&](const char* Column) {
        const QVariant Value = Row.Value(Column);
        return Value.isNull() ? std::nullopt : std::optional(Value.value<Currency>());
    };
    TPromoted Goods;
    Goods.Code = Row.Value("CODE").toString();
    Goods.Name = Row.Value("NAME").toString();
    Goods.NZOKCode = Row.Value("NZOK_CODE").toString();
    Goods.Price = Price("PRICE");
    Goods.FundPrice = Price("NZOK_PRICE");
    for (int Step = 1; Step <= Choice.Steps(); ++Step) {
        const auto Term = [&](const QString& Name) { return Row.Value(Name + QString::number(Step)); };
        Goods.Steps.push_back({Term("QUANTITY").toInt(), Term("DISCOUNT").toDouble(), Term("REBATE").toInt(),
                               Term("FREE").toString().trimmed()});
    }
    if (Choice.What == EPromoted::TopOffers) {
        Goods.IsDaily = IsTrue(Row.Value("IS_DAILY_PROMO").toString());
        Goods.IsExclusive = IsTrue(Row.Value("IS_EXCLUSIVE").toString());
    }
    if (!Choice.IsDistributor) {
        Goods.Producer = Row.Value("PRODUCER_NAME").toString();
        Goods.InTargetAction = IsTrue(Row.Value("IS_IN_TARGET_ACTION").toString());
        Goods.Text = Row.Value("PROMO_TEXT").toString();
    }
    return Goods;
}

} // namespace

void TPromoted::Mark(bool Is)
{
    IsMarked = Is;
    for (size_t At = 0; Is && Ordered == 0 && At < std::min(Steps.size(), ReachableSteps); ++At)
        Ordered = std::max(Steps[At].From, 0);
    if (Is && Ordered == 0)
        Ordered = 1;
}

void TPromoted::Order(int Quantity)
{
    Ordered = std::max(Quantity, 0);
    IsMarked = Ordered > 0;
}

int TPromoted::ReachedStep() const
{
    int Reached = 0;
    for (size_t At = 0; IsMarked && At < std::min(Steps.size(), ReachableSteps); ++At)
        if (Steps[At].From > 0 && Ordered >= Steps[At].From)
            Reached = static_cast<int>(At) + 1;
    return Reached;
}

std::vector<TPromoted> ReadPromoted(const TPromotedChoice& Choice)
{
    const bool IsFund = Choice.Store == dkNZOK;
    QString Sql = Choice.IsDistributor ? DistributorGoods(Choice) : ServiceGoods(Choice);
    Sql.replace("{NZOK_}", IsFund ? "NZOK_" : "").replace("{STORE}", IsFund ? "NZOK" : "FREE");
    std::vector<TPromoted> Goods;
    const bool IsListed = Choice.What == EPromoted::DeliveredRefusals;
    for (const QString& Items : IsListed ? ListItems(Choice.Codes) : QStringList{""}) {
        TParams Params;
        if (IsListed)
            Params.append({"ITEMS", Items});
        if (!Choice.IsDistributor)
            Params.append({"SUPPLIER", Choice.SupplierID});
        ForEachRow(DM->MainTransaction, Sql, Params, [&](const TStatement& Row) {
            Goods.push_back(ReadPromotedRow(Row, Choice));
            if (IsListed)
                Goods.back().Steps.clear();
        });
    }
    return Goods;
}

std::vector<TWanted> ChoosePromoted(const TPromotedChoice& Choice, QWidget* Owner)
{
    TPromotionsForm Form(Choice, ReadPromoted(Choice), Owner);
    Form.ShowModal();
    return Form.Marked();
}

#include "Src/nomenclatures/lookups/ArticleConditions.h"

#include "Src/core/ProgramClock.h"

const char SalableLot[] =
    "DI.QUANTITY_LEFT > 0 AND FN_MAY_BE_SOLD(DI.ID, DI.IS_NOT_FOR_SALE, P.IS_BLOCKED, CURRENT_CONNECTION)";

const char PaidForDisease[] = R"(
    JOIN (SELECT DISTINCT NZOK_CODE FROM SP_GET_NHIF_DRUG_DISEASE(:DAY, '', :MKB)) PAID ON PAID.NZOK_CODE = AN.NZOK_CODE
)";

namespace {

QString JoinNumbers(const QList<int>& Numbers)
{
    QStringList Texts;
    for (int Number : Numbers)
        Texts += QString::number(Number);
    return Texts.join(", ");
}

const char* DrugsCondition(EDrugs Drugs)
{
    switch (Drugs) {
    case EDrugs::All:
        break;
    case EDrugs::Controlled:
        return "A.IS_DRUG = 'T'";
    case EDrugs::GreenForm:
        return "A.DRUG_TYPE_ID = 1";
    case EDrugs::YellowForm:
        return "A.DRUG_TYPE_ID = 2";
    case EDrugs::NotControlled:
        return "COALESCE(A.IS_DRUG, 'F') = 'F'";
    case EDrugs::NoGreenForm:
        return "COALESCE(A.DRUG_TYPE_ID, 0) <> 1";
    case EDrugs::NoYellowForm:
        return "COALESCE(A.DRUG_TYPE_ID, 0) <> 2";
    }
    return nullptr;
}

// What the fund has dropped long ago, thousands of medicines, isn't asked about one by one.
constexpr char StillListed[] = R"(
    AND (AN.IS_ACTIVE = 'T'
         OR EXISTS (SELECT 1 FROM NHIF_ART_NZOK_HIST H WHERE %1 AND H.IS_ACTIVE = 'T')
            AND FN_IS_LISTED(AN.ID, CURRENT_DATE) = 'T'))";

QList<int> LotTypes(const TArticleConditions& Of)
{
    return !Of.DeliveryTypes.isEmpty() ? Of.DeliveryTypes : Of.NZOKOnly ? QList{2} : QList{1, 3};
}

QString LotsOfArticle(const QList<int>& Types)
{
    return QString(R"(FROM DELIVERY_ITEM DI
                      INNER JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
                      INNER JOIN PARCEL P ON P.ID = DI.PARCEL_ID
                      WHERE DI.ARTICLEID = A.ID AND D.DEL_TYPE_ID IN (%1))")
        .arg(JoinNumbers(Types));
}

} // namespace

QString InFundListOf(const QString& Day)
{
    return "H.NHIF_PERIOD_ID = (SELECT PERIOD_ID FROM SP_GET_NHIF_LIST('MEDICINES', " + Day +
           ")) AND H.NZOK_CODE = AN.NZOK_CODE";
}

// An expression for what is left to sell. The stored totals don't tell consignment from the pharmacy's own
// goods: only when one of them is asked for, the lots are added up.
QString TArticleConditions::LeftToSell() const
{
    const QList<int> Types = LotTypes(*this);
    if (Types.contains(1) != Types.contains(3))
        return QString("(SELECT SUM(FN_LOT_PRESENT(DI.ID, CURRENT_CONNECTION)) %1 AND %2)")
            .arg(LotsOfArticle(Types), SalableLot);
    return QString("(SELECT NULLIF(%1 + %2, 0) FROM ARTICLE_STOCK T WHERE T.ID = A.ID)")
        .arg(Types.contains(1) ? "T.FREE_LEFT" : "0", Types.contains(2) ? "T.NZOK_LEFT" : "0");
}

QString TArticleConditions::From(bool WithNZOK) const
{
    const bool IsNZOK = NZOKOnly || !VeteranMarker.isEmpty();
    if (!WithNZOK && !IsNZOK)
        return "FROM ARTICLE A ";
    return QString("FROM ARTICLE A %1 JOIN ARTICLE_NZOK AN ON AN.ID = A.ID%2 ")
        .arg(IsNZOK ? "INNER" : "LEFT",
             ActiveNZOKData ? QString(StillListed).arg(InFundListOf("CURRENT_DATE")) : "");
}

QString TArticleConditions::Where() const
{
    QStringList All;
    if (!IncludeNotSalable)
        All += "A.IS_SALABLE = 'T'";
    if (ForOrders)
        All +=
            "NOT EXISTS (SELECT 1 FROM ARTICLE_INFO B WHERE B.ID = A.ID AND B.BLOCK_ORDERS_AND_DELS = 'T')";
    if (const char* Condition = DrugsCondition(Drugs))
        All += Condition;
    if (!Groups.isEmpty() && !Groups.contains(AllGroups))
        All += "A.GROUP_ID IN (" + JoinNumbers(Groups) + ')';
    if (!VeteranMarker.isEmpty())
        All += R"(
            AN.PRESCRIPTION_TYPE_ID = 8 AND SUBSTRING(AN.NZOK_CODE FROM 2 FOR 1) = :MARKER
                AND FN_IS_LISTED(AN.ID, :TODAY) = 'T')";
    if (Lots == ELots::InStock)
        All += LeftToSell() + " > 0";
    if (Lots == ELots::Delivered)
        All += "EXISTS (SELECT 1 " + LotsOfArticle(LotTypes(*this)) + ')';
    return All.isEmpty() ? "1 = 1" : All.join(" AND ");
}

TParams TArticleConditions::Params() const
{
    return VeteranMarker.isEmpty() ? TParams() : TParams{{"MARKER", VeteranMarker}, {"TODAY", N18Date()}};
}

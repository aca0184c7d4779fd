#include "Src/report-catalogue/fund/ChosenMedicines.h"

#include "Platform/db/Database.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/LongWork.h"

namespace {

struct TFundKind {
    const char* Name;
    const char* Condition; // on a row %1 of the fund's list
};

// EFundKind has the same order.
const TFundKind FundKinds[] = {
    {"Всички", "TRUE"},
    {"Пълен опис", "%1.PRESCRIPTION_TYPE_ID IN (1, 2, 5, 6, 7) AND COALESCE(%1.NZOK_GROUP, 0) IN (0, 1) AND "
                   "%1.IS_FREE IS DISTINCT FROM 'T'"},
    {"Скъпо струващи по протокол - НЗОК",
     "(%1.PRESCRIPTION_TYPE_ID = 4 OR %1.NZOK_GROUP IN (2, 3)) AND %1.IS_FREE IS DISTINCT FROM 'T'"},
    {"Скъпо струващи по протокол - специалист",
     "(%1.PRESCRIPTION_TYPE_ID = 3 OR %1.NZOK_GROUP = 4) AND %1.IS_FREE IS DISTINCT FROM 'T'"},
    {"Животоспасяващи и животоподдържащи", "%1.IS_FREE = 'T'"},
    {"Всички без животоспасяващи и животоподдържащи", "%1.IS_FREE IS DISTINCT FROM 'T'"},
    {"Протокол - 1A", "%1.NZOK_GROUP = 2"},
    {"Протокол - 1B", "%1.NZOK_GROUP = 3"},
    {"Протокол - 1C", "%1.NZOK_GROUP = 4"},
    {"Хронични рецепти", "%1.PRESCRIPTION_TYPE_ID IN (6, 7)"},
    {"Напълно платени", "%1.IS_FULLY_PAID = 'T'"},
};

} // namespace

TKeyItems FundKindItems(std::initializer_list<EFundKind> Offered)
{
    TKeyItems Items{{FundKinds[fkAll].Name, fkAll}};
    for (const EFundKind Kind : Offered)
        Items.push_back({FundKinds[Kind].Name, Kind});
    return Items;
}

TChosenMedicines::TChosenMedicines(const TReportChoices& P) : Condition(Only("AN.ID", P.ArticleIDs))
{
    if (P.StartArticle.ArticleID != P.All) {
        Condition += " AND AN.NZOK_CODE >= :START_CODE";
        Params.append({"START_CODE", P.StartArticle.NZOKCode});
    }
    if (P.EndArticle.ArticleID != P.All) {
        Condition += " AND AN.NZOK_CODE <= :END_CODE";
        Params.append({"END_CODE", P.EndArticle.NZOKCode});
    }
}

void TChosenMedicines::AddKind(int Kind, QDate Day)
{
    if (Kind != fkAll)
        AddTerm(FundKinds[Kind].Condition, Day);
}

void TChosenMedicines::OnlyActive(QDate Day)
{
    AddTerm("%1.IS_ACTIVE = 'T'", Day);
}

void TChosenMedicines::AddTerm(const QString& Term, QDate Day)
{
    Condition += QString(R"( AND COALESCE((SELECT FIRST 1 IIF(%1, 1, 0)
                                           FROM NHIF_ART_NZOK_HIST H
                                           WHERE H.NHIF_PERIOD_ID = :LIST_OF AND H.NZOK_CODE = AN.NZOK_CODE),
                                          IIF(%2, 1, 0)) = 1)")
                     .arg(Term.arg("H"), Term.arg("AN"));
    Params.append({"LIST_OF", GetQueryValue("SELECT PERIOD_ID FROM SP_GET_NHIF_LIST('MEDICINES', :DAY)",
                                            {{"DAY", Day}})});
}

QSet<int> MedicineIDs(TTransaction& Transaction, const TChosenMedicines& Chosen)
{
    QSet<int> IDs;
    ForEachRow(Transaction, "SELECT AN.ID FROM ARTICLE_NZOK AN WHERE AN.NZOK_CODE <> ''" + Chosen.Condition,
               Chosen.Params, [&](const TStatement& Row) { IDs.insert(Row.Value(0).toInt()); });
    return IDs;
}

void ReadAhead(TTransaction& Transaction, const std::function<void()>& Read)
{
    DoLongWork(Transaction.Database(), "Генериране на справка! Моля, изчакайте...", Read);
}

TFundClaim ReadClaim(TTransaction& Transaction, QDate First, QDate Last, TFundClaim::EStorno Storno,
                     TFundClaim::EScope Scope)
{
    std::optional<TFundClaim> Claim;
    ReadAhead(Transaction, [&] { Claim.emplace(Transaction, First, Last, Storno, Scope); });
    return std::move(*Claim);
}

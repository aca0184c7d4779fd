#pragma once

#include "Library/Controls/KeyedItems.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/report-catalogue/parameters/ReportChoices.h"

#include <QSet>

// Kinds of the fund's medicines, by how it pays for them: the input "Тип рецепта:" of several reports.
enum EFundKind {
    fkAll,
    fkPlain,
    fkFundsProtocol,
    fkSpecialistsProtocol,
    fkFree,
    fkNotFree,
    fkGroup1A,
    fkGroup1B,
    fkGroup1C,
    fkChronic,
    fkFullyPaid
};
TKeyItems FundKindItems(std::initializer_list<EFundKind> Offered); // beside "Всички"

// Conditions, each beginning with AND, for a query that knows a medicine as AN, and their values. An end of
// the range that names no article leaves it open.
struct TChosenMedicines {
    explicit TChosenMedicines(const TReportChoices& P);

    // These two go by the fund's list of that day.
    void AddKind(int Kind, QDate Day);
    void OnlyActive(QDate Day);

    QString Condition;
    TParams Params;

private:
    void AddTerm(const QString& Term, QDate Day); // Term is a condition on a row %1 of the list
};

// The IDs of all medicines that fulfil the conditions.
QSet<int> MedicineIDs(TTransaction& Transaction, const TChosenMedicines& Chosen);

// The conditions on sales S of prescriptions that weren't taken back, from FROM until UNTIL.
inline const QString OnFilledPrescriptions = R"(
    WHERE S.SALE_TYPE_ID + 0 = 2 AND S.SALE_DATE >= :FROM AND S.SALE_DATE < :UNTIL
        AND NOT EXISTS (SELECT 1 FROM N18_SALE WHERE ID = S.ID AND IS_STORNED = 'T'))";

// Reads what a report needs before it has rows, while the user sees that it works, and may give up.
void ReadAhead(TTransaction& Transaction, const std::function<void()>& Read);
TFundClaim ReadClaim(TTransaction& Transaction, QDate First, QDate Last,
                     TFundClaim::EStorno Storno = TFundClaim::Claimed,
                     TFundClaim::EScope Scope = TFundClaim::Whole);

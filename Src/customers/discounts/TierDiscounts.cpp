#include "Src/customers/discounts/TierDiscounts.h"

#include "Platform/files/Files.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"

#include <QDir>

namespace {

void BackUpDiscountColumn(const QString& FileName, const QString& Table, const QString& Column)
{
    const QString Path = QDir(AppOptions->BackupFolder())
                             .filePath(FileName + N18Now().toString("_yyyy-MM-dd_HH-mm-ss") + ".txt");
    const auto Rows = OpenQuery(QString("SELECT ID, %2 DISCOUNT FROM %1 ORDER BY ID").arg(Table, Column));
    WriteFile(Path, [&](QIODevice& Script) {
        for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
            WriteAll(Script,
                     QString("UPDATE %1 SET %2 = %3 WHERE ID = %4;\r\n")
                         .arg(Table, Column, Row["DISCOUNT"].IsNull() ? "NULL" : Row["DISCOUNT"].AsString(),
                              Row["ID"].AsString())
                         .toLatin1());
        WriteAll(Script, "COMMIT WORK;\r\n");
    });
}

} // namespace

void TTiers::SetThreshold(int Tier, Currency Value)
{
    Thresholds[Tier] = Value;
    for (int Above = Tier + 1; Above <= tiVIP; ++Above)
        if (!Thresholds[Above].IsZero())
            Thresholds[Above] = qMax(Thresholds[Above], Thresholds[Above - 1] + Step);
    for (int Below = Tier - 1; Below >= tiGood && !Value.IsZero(); --Below)
        Thresholds[Below] = qMax(Currency(), qMin(Thresholds[Below], Thresholds[Below + 1] - Step));
    std::fill(std::ranges::find(Thresholds, Currency()), Thresholds.end(), Currency());
}

std::unique_ptr<TQuery> OpenTierCustomers(const TTierPromotion& Promotion)
{
    TParams Params{{"SINCE", Promotion.StartDate}, {"UNTIL", Promotion.EndDate.addDays(1)}};
    for (const int Tier : {tiGood, tiRegular, tiVIP})
        Params << std::pair<QString, QVariant>(QString("FROM%1").arg(Tier), Promotion.Tiers.Thresholds[Tier])
               << std::pair<QString, QVariant>(QString("OFF%1").arg(Tier), Promotion.Tiers.Discounts[Tier]);
    const QString Source =
        Promotion.IsByTurnover
            ? "SP_SPR_PROM_BY_TURNOVER(:SINCE, :UNTIL, NULL, :FROM0, :OFF0, :FROM1, :OFF1, :FROM2, :OFF2)"
            : "SP_SPR_PROM_BY_VISITS(:SINCE, :UNTIL, :OFF0, :FROM0, :OFF1, :FROM1, :OFF2, :FROM2)";
    return OpenQuery(QString(R"(SELECT T.*, P.TEL, P.EGN
                                FROM %1 T
                                LEFT JOIN PATIENT P ON P.ID = T.ID
                                %2
                                ORDER BY T.NAME)")
                         .arg(Source, Promotion.IsNZOK ? "WHERE P.ID + 0 > 0" : ""),
                     Params);
}

void BackUpCustomerDiscounts()
{
    QDir().mkpath(AppOptions->BackupFolder());
    BackUpDiscountColumn("CustomerData_BackUp", "CUSTOMER", "DISCOUNT");
    BackUpDiscountColumn("PatientData_BackUp", "PATIENT", "DISCOUNT_NZOK");
}

void StoreTierDiscounts(bool IsNZOK, const QMap<int, Currency>& ByCustomer)
{
    ChangeDatabase({}, [&] {
        for (const auto& [ID, Discount] : ByCustomer.asKeyValueRange())
            ExecSQL(IsNZOK ? "UPDATE PATIENT SET DISCOUNT_NZOK = :DISCOUNT WHERE ID = :ID"
                           : "UPDATE CUSTOMER SET DISCOUNT = :DISCOUNT WHERE ID = :ID",
                    {{"DISCOUNT", Discount}, {"ID", ID}});
    });
}

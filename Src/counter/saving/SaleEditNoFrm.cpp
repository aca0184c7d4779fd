#include "Src/counter/saving/SaleEditNoFrm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"

TSaleEditNoFrm::TSaleEditNoFrm(ERenumbered What, QWidget* Owner)
    : TTVNForm("Редактиране номерата на рецептите", Owner),
      FWhat(What),
      FIsYearly(What == ERenumbered::Prescriptions || GeneralOptions->ResetDrugSaleDocNoCounterEveryYear())
{
    edIncrement->setMaxLength(6);
    edIncrement->SetValue(0);
    edIncrement->selectAll();
    seYear->setRange(1980, 2100);
    seYear->setValue(N18Date().year());
    const TLayoutRow Increment = {"Увеличаване на номерата на рецептите с: ", edIncrement};
    if (FIsYearly)
        Lay({Increment, {"Година, за която да се променят номерата:", seYear}, {acOk, acCancel}});
    else
        Lay({Increment, {acOk, acCancel}});
    seYear->setVisible(FIsYearly);
}

void TSaleEditNoFrm::acOkExecute()
{
    if (!CommitPending())
        return;
    seYear->interpretText();
    const int Increment = edIncrement->Value().toInt();
    if (FWhat == ERenumbered::Prescriptions &&
        QueryHasRows("SELECT 1 FROM RZOK_REPORT_STAT WHERE EXTRACT(YEAR FROM PERIOD_END) = :IN_YEAR",
                     {{"IN_YEAR", seYear->value()}}) &&
        !ConfirmWithCare(
            "През тази година вече има отчетени рецепти и НЗОК ги знае със сегашните им номера.\r\n"
            "Желаете ли да промените и тях?"))
        return;
    const bool AreDrugSales = FWhat == ERenumbered::DrugSales;
    const QString Table = AreDrugSales ? "DRUG_SALE" : "PRESCRIPTION";
    const QString No = AreDrugSales ? "SALE_DOC_NO" : "PRESCRIPTION_NO";
    QString Which = No + " > 0"; // prescriptions that were brought back have 0
    TParams Params;
    if (FIsYearly) {
        const QDateTime NewYear = QDate(seYear->value(), 1, 1).startOfDay();
        Which += " AND ID IN (SELECT ID FROM SALE WHERE SALE_DATE >= :START_DATE AND SALE_DATE < :END_DATE)";
        Params += TParams{{"START_DATE", NewYear}, {"END_DATE", NewYear.addYears(1)}};
    }
    ChangeDatabase({lkSales}, [&] {
        const QVariant Lowest =
            GetQueryValue(QString("SELECT MIN(%1) FROM %2 WHERE %3").arg(No, Table, Which), Params);
        if (!Lowest.isNull() && Lowest.toInt() + Increment < 1)
            throw EError(Format("Най-малкият номер е %d. Намалете номерата най-много с %d.",
                                {Lowest, Lowest.toInt() - 1}));
        ExecSQL(QString("UPDATE %2 SET %1 = %1 + :INCREMENT WHERE %3").arg(No, Table, Which),
                Params + TParams{{"INCREMENT", Increment}});
    });
    ShowInfo(Format(AreDrugSales ? "Номерата на рецепти опиати бяха успешно увеличени с %d"
                                 : "Номерата на рецептите бяха успешно увеличени с %d",
                    {Increment}));
    CloseWith(mrOk);
}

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
    // What was taken back has the number 0.
    QString Sql =
        FWhat == ERenumbered::DrugSales
            ? "UPDATE DRUG_SALE SET SALE_DOC_NO = SALE_DOC_NO + :INCREMENT WHERE SALE_DOC_NO <> 0"
            : "UPDATE PRESCRIPTION SET PRESCRIPTION_NO = PRESCRIPTION_NO + :INCREMENT WHERE PRESCRIPTION_NO <> 0";
    TParams Params{{"INCREMENT", Increment}};
    if (FIsYearly) {
        const QDateTime NewYear = QDate(seYear->value(), 1, 1).startOfDay();
        Sql += " AND ID IN (SELECT ID FROM SALE WHERE SALE_DATE >= :START_DATE AND SALE_DATE < :END_DATE)";
        Params += TParams{{"START_DATE", NewYear}, {"END_DATE", NewYear.addYears(1)}};
    }
    ChangeDatabase({lkSales}, [&] { ExecSQL(Sql, Params); });
    ShowInfo(Format(FWhat == ERenumbered::DrugSales ? "Номерата на рецепти опиати бяха успешно увеличени с %d"
                                                    : "Номерата на рецептите бяха успешно увеличени с %d",
                    {Increment}));
    CloseWith(mrOk);
}

#include "Src/nzok-lists/files/ApplyFundList.h"

#include "Platform/forms/FileDialogs.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/LongWork.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/ProgramClock.h"
#include "Src/nzok-lists/files/FixFile.h"
#include "Src/nzok-lists/files/ListWork.h"
#include "Src/nzok-lists/files/UpdateFile.h"
#include "Src/nzok-prescriptions/model/FundNomenclature.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QFileInfo>
#include <QTemporaryDir>

namespace {

constexpr char OldUpdate[] =
    "Избраният файл съдържа стара актуализация която вече е била приложена върху базата данни!",
               Success[] = "Актуализацията приключи успешно!";

// Reads the whole file before anything is written. Raises when a row is faulty.
void CheckWhole(const TListWork& Work)
{
    const TRowFaults Faults = CheckRows(*Work.Reader, Work.Rows);
    for (const TRowFault& Fault : Faults.List)
        if (Fault.HasWrongLength)
            throw EError(Format("Невалиден файлов формат!\r\nНа ред %u от актуализационният файл, броят на "
                                "стойностите е различен от %u.",
                                {Fault.RowNo, Work.Rows.MinEntries}));
    Faults.Refuse();
    if (Faults.Rows == 0 && !Work.MayBeEmpty)
        throw EError("Файлът не съдържа данни!");
}

// Takes over the rows of one work, as a part of the caller's
// unit. Params has the parameters that its statements name.
TRowFaults TakeOver(TListWork& Work, const TParams& Params, const TProgress& Progress)
{
    const auto Execute = [&](const QStringList& Statements) {
        for (const QString& Sql : Statements) {
            TParams Named;
            for (const auto& Param : Params)
                if (Sql.contains(':' + Param.first))
                    Named.append(Param);
            ExecSQL(Sql, Named);
        }
    };
    for (const auto& [Name, Value] : Params)
        for (TRowValue& Constant : Work.Rows.Values)
            if (Name == Constant.To)
                Constant.IfEmpty = Value;
    Execute(Work.Before);
    TRowFaults Faults = TakeRows(*Work.Reader, Work.Rows, Progress);
    if (Work.Finish)
        Work.Finish();
    Execute(Work.After);
    return Faults;
}

void NoteUpdateFile(const QString& FileName, QDate Date, int FixIndex)
{
    ExecSQL(R"(
        INSERT INTO NZOK_UPDATE_FIX (ID, FILE_NAME, UPDATE_DATE, FIX_INDEX, APPLY_DATE)
        VALUES (NEXT VALUE FOR NZOK_UPDATE_FIX_ID, :FILE_NAME, :UPDATE_DATE, :FIX_INDEX, :APPLY_DATE))",
            {{"FILE_NAME", QFileInfo(FileName).fileName().left(255)},
             {"UPDATE_DATE", Date},
             {"FIX_INDEX", FixIndex},
             {"APPLY_DATE", N18Now()}});
}

// Takes a list over, from the check of its file to the commit.
class TListApplication {
public:
    TListApplication(TNZOKUpdateType Type, const QString& FileName) : FType(Type), FFileName(FileName)
    {
        if (IsDated(Type)) {
            FDate = GetNZOKUpdateFileDate(FileName, Type);
            if (!FDate.isValid())
                throw EError(
                    "Грешка при извличане на датата на актуализационния файл!\r\nВероятно името му е било "
                    "променено!");
        }
        const QString Text = DecodeFundList(FileName, Type, FDecoded.path());
        if (KindOf(Type).AppliedDate && !IsDated(Type))
            FDate = DateInFundList(Text);
        CheckIsDue();
        FWorks = WorksFor(Type, Text, FDate);
        for (const TListWork& Work : FWorks)
            CheckWhole(Work);
        CheckEnd();
        if (IsOfAppliedDate() &&
            !ConfirmWithCare(
                "Списък от тази дата вече е приложен. Прилагайте го отново само ако тогава файлът "
                "е бил непълен или сгрешен, или мерките на стока от него са поправени.\r\n\r\nЖелаете ли да го приложите отново?"))
            throw EAbort();
        FReplacesSameDate = IsOfAppliedDate();
    }

    QStringList Run()
    {
        QStringList Remarks;
        int Count = 0;
        ChangeDatabase(KindOf(FType).Words.Title, {}, [&](const TProgress& Progress) {
            const TParams Params = Parameters(); // waits for others who apply a list of these days
            CheckIsDue();
            if (IsOfAppliedDate() && !FReplacesSameDate)
                throw EError(OldUpdate);
            if (IsDated(FType))
                KeepReplaced();
            // The work with the most locks comes last, since tills wait for them.
            for (TListWork& Work : FWorks)
                ChangeDatabase(Work.Locks, [&] {
                    const TRowFaults Faults = TakeOver(Work, Params, Progress);
                    for (const TRowFault& Fault : Faults.List)
                        Remarks += Fault.Text;
                    Count = std::max(Count, Faults.Rows);
                });
            NoteApplied();
        });
        return Remarks +
               QStringList(Format("Актуализацията приключи успешно! Актуализирани са %u записа.", {Count}));
    }

private:
    void CheckIsDue() const
    {
        const QDate Applied = AppliedDateOf(FType);
        if (Applied.isValid() && FDate < Applied)
            throw EError(OldUpdate);
    }

    bool IsOfAppliedDate() const { return FDate.isValid() && FDate == AppliedDateOf(FType); }

    // Refuses a list that was cut off: patients would go without the medicines in the rest of it. The decoder
    // refuses such a file itself.
    void CheckEnd() const
    {
        if (KindOf(FType).DecodedName)
            return;
        const ETextEnd End = FWorks.front().Reader->End;
        if (End == ETextEnd::WithinLine)
            throw EError("Файлът е непълен: последният му ред е прекъснат. Изтеглете го отново.");
        if (End == ETextEnd::BehindLine &&
            !ConfirmWithCare(
                "Във файла липсва последният ред, с който НЗОК отбелязва края на списъка. Вероятно "
                "файлът е непълен. Изтеглете го отново.\r\n\r\n"
                "Желаете ли въпреки това да го приложите?"))
            throw EAbort();
    }

    void KeepReplaced() const
    {
        QDate First, Last;
        GetHalfMonthPeriod(FDate, First, Last);
        for (const TListWork& Work : FWorks)
            for (const EPastList List : Work.Replaces)
                KeepPresentList(List, First);
    }

    TParams Parameters() const
    {
        TParams Params{{"LIST_DATE", FDate},
                       {"MEDICINES_FREED_AFTER", GeneralOptions->NZOKInactiveAfterPrescriptionDate()},
                       {"PAIRS_FREED_AFTER", GeneralOptions->NZOKInactiveDrugDiseaseAfterPrescrDate()}};
        if (IsDated(FType)) {
            QDate First, Last;
            GetHalfMonthPeriod(FDate, First, Last);
            Params.append({"PERIOD", GenerateNHIFPeriod(First, Last)});
        }
        return Params;
    }

    void NoteApplied() const
    {
        const TFundListKind& Kind = KindOf(FType);
        if (IsDated(FType))
            NoteUpdateFile(FFileName, FDate, 0);
        if (Kind.AppliedDate)
            WriteEnvVar(Kind.AppliedDate, FDate.startOfDay());
        if (Kind.Event)
            PostDatabaseEvent(Kind.Event);
        AfterCommit([] { GeneralOptions->ReloadNZOKUpdateDates(); });
    }

    TNZOKUpdateType FType;
    QString FFileName;
    QDate FDate;
    bool FReplacesSameDate = false;
    QTemporaryDir FDecoded;
    std::vector<TListWork> FWorks;
};

QStringList ApplyCorrection(const QString& FileName)
{
    const TFixFile Fix(FileName);
    Fix.CheckOrigin();
    const char* Answer = Success;
    ChangeDatabase({lkArticles}, [&] {
        if (IsNZOKUpdateFixApplied(QFileInfo(FileName).fileName(), Fix.FixIndex, Fix.Date)) {
            Answer = "Добавката вече е приложена.";
            return;
        }
        Fix.Run();
        NoteUpdateFile(FileName, Fix.Date, Fix.FixIndex);
        PostDatabaseEvent(KindOf(ukFix).Event);
    });
    return {Answer};
}

} // namespace

QStringList ApplyFundList(TNZOKUpdateType Type, const QString& FileName)
{
    return Type == ukFix ? ApplyCorrection(FileName) : TListApplication(Type, FileName).Run();
}

void ApplyFundListByHand(TNZOKUpdateType Type)
{
    constexpr int RecentHours = 2;
    const QDateTime LastBackup = GetLastBackupTime();
    if (!LastBackup.isValid() || LastBackup.secsTo(QDateTime::currentDateTime()) >= RecentHours * 3600)
        if (Confirm(OfferBackup))
            BackupDatabase();
    const QString FileName =
        AskOpenFile("Изберете актуализационен файл", {}, {KindOf(Type).Words.Filter, "Всички файлове(*.*)"});
    if (!FileName.isEmpty())
        ShowInfo(ApplyFundList(Type, FileName).join("\r\n"));
}

static void ReplaceTable(TListWork Work)
{
    CheckWhole(Work);
    ChangeDatabase({lkArticles}, [&] { TakeOver(Work, {}, {}).Refuse(); });
}

void ApplySulfanylUreaCodes(const QString& FileName)
{
    ReplaceTable(SulfanylUreaCodes(FileName));
}

void ApplyFundNotes(const QString& FileName)
{
    ReplaceTable(FundNotes(FileName));
}

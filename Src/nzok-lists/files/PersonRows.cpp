#include "Src/nzok-lists/files/PersonRows.h"

#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRegularExpression>

namespace {

constexpr char InvalidFile[] = "Невалиден формат на файла!\r\n"
                               "Моля свържете се с НЗОК и изискайте нов актуализационен файл.";

QDate DateAt(const QString& Line, int From)
{
    return QDate::fromString(Line.mid(From, 10), "dd.MM.yyyy");
}

} // namespace

TPersonRows::TPersonRows(const QString& FileName) : TTextRows(FileName)
{
    while (FText.endsWith('\n') || FText.endsWith('\r'))
        FText.chop(1);
    FLast = FText.count('\n') + 1;
    constexpr int FewestLines = 5;
    if (FLast < FewestLines)
        throw EError(InvalidFile);
    PeriodStart = PeriodEnd = KnownOn = N18Date();
    QStringView First, Period;
    NextLine(First);
    NextLine(Period);
    Restart();
    if (!First.startsWith(u"НАЧАЛО", Qt::CaseInsensitive))
        return;
    ReadPeriod(Period.trimmed().toString());
    FFirst = 4;
    if (End == ETextEnd::Closed)
        --FLast;
}

// Reads a line such as "01.03.2026 г.-31.03.2026 г. 28.03.2026", with blanks or tabs between the dates.
void TPersonRows::ReadPeriod(QString Line)
{
    Line.remove("г.");
    PeriodStart = DateAt(Line, 0);
    PeriodEnd = DateAt(Line, 11);
    KnownOn = DateAt(Line, 22);
    if (PeriodStart.isValid() && PeriodEnd.isValid() && KnownOn.isValid())
        return;
    static const QRegularExpression Blanks("[\t ]+");
    const QStringList Dates = Line.split(Blanks, Qt::SkipEmptyParts);
    PeriodStart = DateAt(Dates.value(0), 0);
    PeriodEnd = DateAt(Dates.value(1), 0);
    KnownOn = DateAt(Dates.value(2), 0);
    if (Dates.size() != 3 || !PeriodStart.isValid() || !PeriodEnd.isValid() || !KnownOn.isValid())
        throw EError(InvalidFile);
}

bool TPersonRows::Next()
{
    QStringView Line;
    while (NextLine(Line))
        if (FNo >= FFirst && FNo <= FLast) {
            FNumber = Line.trimmed().toString();
            return true;
        }
    return false;
}

// Refuses a file for earlier days. One for the days that are known already may have more people in it.
static void CheckPeriod(const TPersonRows& Rows)
{
    const QDate Start = GeneralOptions->NZOKVoidPeriodStart(), End = GeneralOptions->NZOKVoidPeriodEnd();
    if (End.isValid() && Rows.PeriodEnd < End)
        throw EError(
            Format("Стар актуализационен файл!\r\n"
                   "Този файл съдържа актуализация за периода от %s до %s.\r\n"
                   "Последната актуализация приложена на Вашата база данни е за периода от %s до %s.",
                   {Rows.PeriodStart.toString("dd.MM.yyyy"), Rows.PeriodEnd.toString("dd.MM.yyyy"),
                    Start.toString("dd.MM.yyyy"), End.toString("dd.MM.yyyy")}));
}

TListWork VoidPatients(const QString& FileName)
{
    auto Reader = std::make_unique<TPersonRows>(FileName);
    CheckPeriod(*Reader);
    const auto NotePeriod = [Start = Reader->PeriodStart, End = Reader->PeriodEnd,
                             KnownOn = Reader->KnownOn] {
        WriteEnvVar("NZOKVoidPeriodStart", Start);
        WriteEnvVar("NZOKVoidPeriodEnd", End);
        WriteEnvVar("NZOKVoidNOIDate", KnownOn);
        AfterCommit([] { GeneralOptions->Load(); });
    };
    const auto IsNumber = [](TRow& Row) {
        constexpr int Longest = 10;
        const qsizetype Length = Row["EGN"].toString().size();
        return Length > 0 && Length <= Longest;
    };
    TListWork Work{std::move(Reader), {"", "", {{"1", "EGN"}}, IntoTable("VOID_PATIENTS"), IsNumber}};
    Work.Before = {"DELETE FROM VOID_PATIENTS"};
    Work.Finish = NotePeriod;
    return Work;
}

#include "Src/nzok-prescriptions/rules/FundRule.h"

#include "Src/core/CutoverDates.h"

QList<TPrescriptionItem*> TCase::Lines(const TLineTest& Test) const
{
    QList<TPrescriptionItem*> Found = Rp.Items();
    Found.removeIf([&](const TPrescriptionItem* Each) { return !Test(*Each); });
    return Found;
}

QString EachOnALine(const QStringList& Texts)
{
    return Texts.isEmpty() ? QString() : Texts.join(LineBreak) + LineBreak;
}

QString DayText(QDate Day)
{
    return FormatDateTime("dd.mm.yyyy", Day);
}

QStringList CodesOf(const QList<TPrescriptionItem*>& Lines)
{
    QStringList Codes;
    for (const TPrescriptionItem* Line : Lines)
        Codes << Line->Article.NZOK_CODE();
    return Codes;
}

QStringList DiagnosesOf(const QList<TPrescriptionItem*>& Lines)
{
    QStringList Diagnoses;
    for (const TPrescriptionItem* Line : Lines)
        if (!Line->MKB().isEmpty() && !Diagnoses.contains(Line->MKB(), Qt::CaseInsensitive))
            Diagnoses << Line->MKB();
    return Diagnoses;
}

bool SameCode(const QString& A, const QString& B)
{
    return A.compare(B, Qt::CaseInsensitive) == 0;
}

bool IsFromJune2009(const TCase& Case)
{
    return Case.Day >= CutoverDate20090601;
}

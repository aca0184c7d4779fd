#include "Src/nomenclatures/articles/ArticleMeasures.h"

#include "Library/texts/Splitting.h"
#include "Library/texts/Texts.h"
#include "Platform/db/Statement.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"

#include <algorithm>
#include <limits>

TArticleMeasures LoadArticleMeasures(int ArticleID)
{
    TArticleMeasures Result;
    ForEachRow(DM->MainTransaction,
               R"(
        SELECT M.ID, M.MEASURE_NAME_ID, M.FACTOR, M.IS_ATOMIC, MN.NAME, MN.SHORT_NAME
        FROM MEASURE M
        LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
        WHERE M.ARTICLE_ID = :ID
        ORDER BY M.FACTOR, M.ID)",
               {{"ID", ArticleID}}, [&](const TStatement& Row) {
                   Result.push_back({Row.Value("ID").toInt(), Row.Value("MEASURE_NAME_ID").toInt(),
                                     Row.Value("FACTOR").toInt(), IsTrue(Row.Value("IS_ATOMIC").toString()),
                                     Row.Value("NAME").toString(), Row.Value("SHORT_NAME").toString()});
               });
    return Result;
}

TArticleMeasure MakeMeasure(int ID, int MeasureNameID, int Factor)
{
    const QVariantList Names =
        GetQueryValue("SELECT NAME, SHORT_NAME FROM MEASURE_NAME WHERE ID = :ID", {{"ID", MeasureNameID}})
            .toList();
    return {ID, MeasureNameID, Factor, false, Names.value(0).toString(), Names.value(1).toString()};
}

int IndexOfMeasure(const TArticleMeasures& Measures, int ID)
{
    const auto Found = std::ranges::find(Measures, ID, &TArticleMeasure::ID);
    return Found == Measures.end() ? -1 : static_cast<int>(Found - Measures.begin());
}

const TArticleMeasure* FindAtomicMeasure(const TArticleMeasures& Measures)
{
    const auto Found = std::ranges::find(Measures, true, &TArticleMeasure::IsAtomic);
    return Found == Measures.end() ? nullptr : &*Found;
}

int AtomicFactor(const TArticleMeasures& Measures)
{
    const TArticleMeasure* Atomic = FindAtomicMeasure(Measures);
    return Atomic ? Atomic->Factor : 1;
}

void CheckMeasures(const TArticleMeasures& Measures)
{
    if (Measures.empty())
        throw EError("Всяка стока трябва да има най-малко една мярка!\r\nВъведете поне една основна мярка (с "
                     "количество=1) за стоката.");
    QSet<int> Names, Factors;
    for (const TArticleMeasure& Measure : Measures) {
        if (Names.contains(Measure.MeasureNameID))
            throw EError(
                Format("Мярка %s се повтаря повече от веднъж в списъка от допустими мерки!", {Measure.Name}));
        if (Measure.Factor < 1)
            throw EError(Format("Количеството в опаковка на мярка %s е по-малко от 1!", {Measure.Name}));
        if (Factors.contains(Measure.Factor))
            throw EError(Format("Мярка %s е въведена със количество което съвпада с това на друга мярка!",
                                {Measure.Name}));
        Names.insert(Measure.MeasureNameID);
        Factors.insert(Measure.Factor);
    }
    if (!Factors.contains(1))
        throw EError(
            "В списъка от въведени допустими мерки не съществува такава с количество 1. Това е най-голямата "
            "делима мярка за лекарството (напр. Опаковки)");
    QList<int> Ascending = Factors.values();
    std::ranges::sort(Ascending);
    for (qsizetype At = 1; At < Ascending.size(); ++At)
        if (Ascending[At] % Ascending[At - 1] != 0)
            throw EError("Въведените от вас количества за мерните единици не се делят целочислено едно на "
                         "друго! Напр. не "
                         "може да има 2 блистера / 15 табл. в опаковка.");
}

QString QuantityToMeasuresText(qint64 Quantity, int MeasureID, const TArticleMeasures& Measures)
{
    if (Measures.empty())
        return QString::number(Quantity);
    const qint64 UnitsInPack = std::max(Measures.back().Factor, 1);
    qint64 Rest = std::abs(Quantity);
    QStringList Counts;
    for (size_t At = std::max(IndexOfMeasure(Measures, MeasureID), 0); At < Measures.size(); ++At) {
        const qint64 Factor = std::max(Measures[At].Factor, 1);
        const qint64 Count = Rest * Factor / UnitsInPack;
        Counts += QString::number(Count);
        Rest -= Count * UnitsInPack / Factor;
        if (Rest == 0)
            break;
    }
    return (Quantity < 0 ? "-" : "") + Counts.join('/');
}

QString QuantityAsFraction(int Quantity, int PackFactor)
{
    const QString Whole = QString::number(Quantity / PackFactor),
                  Rest = QString("%1/%2").arg(Quantity % PackFactor).arg(PackFactor);
    return Quantity % PackFactor == 0 ? Whole : Quantity < PackFactor ? Rest : Whole + ' ' + Rest;
}

bool ParseMeasuresQuantity(const QString& Text, int& Quantity, int MeasureID,
                           const TArticleMeasures& Measures)
{
    const QString Counts = TrimLeftChar(Text.trimmed(), '-');
    const QStringList Parts = SplitBySeparators(Counts, "/", true);
    if (Parts.isEmpty() || Measures.empty())
        return false;
    const qint64 UnitsInPack = std::max(Measures.back().Factor, 1);
    constexpr qint64 Most = std::numeric_limits<int>::max();
    qint64 Units = 0;
    size_t At = std::max(IndexOfMeasure(Measures, MeasureID), 0);
    for (const QString& Part : Parts) {
        const QString Digits = Part.trimmed();
        bool IsNumber = false;
        const qint64 Count = Digits.toLongLong(&IsNumber);
        if (!IsNumber || !IsDigitsOnly(Digits) || Count > Most)
            return false;
        if (At < Measures.size())
            Units += Count * UnitsInPack / std::max(Measures[At++].Factor, 1);
    }
    if (Units > Most)
        return false;
    Quantity = static_cast<int>(Text.trimmed().startsWith('-') ? -Units : Units);
    return true;
}

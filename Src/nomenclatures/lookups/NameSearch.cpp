#include "Src/nomenclatures/lookups/NameSearch.h"

#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"

namespace {

constexpr int ShortWord = 2; // a word as short as this isn't searched for alone
constexpr int ShownNames = 11;

using TWordReader = QString (*)(const QString& Text);

bool SaysSomething(const QString& Pattern)
{
    return std::any_of(Pattern.begin(), Pattern.end(), [](QChar Char) { return Char != '%'; });
}

// Patterns for the whole text, and before it for the first two words when there are more.
QStringList Patterns(const QString& Text, TWordReader Read)
{
    QStringList Words = Text.simplified().toUpper().split(' ');
    QStringList Result = {Read(Words.join(' '))};
    while (Words.size() > 1 && Read(Words.front()).size() <= ShortWord)
        Words.removeFirst();
    if (Words.size() > 1)
        Result.prepend(Read(Words[0]) + (Words.size() > 2 ? '%' + Read(Words[1]) : QString()));
    Result.removeIf([](const QString& Pattern) { return !SaysSomething(Pattern); });
    return Result;
}

TNameCondition BuildCondition(const QList<TSearchedName>& Names, TWordReader Read)
{
    TNameCondition Result;
    QStringList AnyOf;
    for (const TSearchedName& Name : Names)
        for (const QString& Pattern : Patterns(Name.Text, Read)) {
            const QString Parameter = "NAME_" + QString::number(Result.Params.size() + 1);
            AnyOf += "UPPER(" + Name.Column + ") LIKE CAST(:" + Parameter + " AS VARCHAR(1000))";
            Result.Params.append({Parameter, '%' + Pattern.left(998) + '%'});
        }
    if (!AnyOf.isEmpty())
        Result.Sql = '(' + AnyOf.join(" OR ") + ')';
    return Result;
}

} // namespace

QString EscapeSearchWord(const QString& Text)
{
    return Text.toUpper().replace(' ', '%');
}

QString NormalizeSupplierSearchWord(const QString& Text)
{
    return ReplaceAllPairs(Text, {" ", ".", ",", "ТАБЛ", "ТБЛ", "TABL", "TBL"},
                           {"%", "", "", "", "", "", ""});
}

QString ReplaceAllPairs(QString Text, const QStringList& Old, const QStringList& New,
                        Qt::CaseSensitivity Case)
{
    Check(Old.size() == New.size(), "Each text needs its replacement");
    for (int At = 0; At < Old.size(); ++At)
        Text.replace(Old[At], New[At], Case);
    return Text;
}

TNameCondition BuildNameSearchCondition(const QList<TSearchedName>& Names)
{
    TNameCondition Result = BuildCondition(Names, EscapeSearchWord);
    if (!Result.IsEmpty())
        Result.Sql = '(' + Result.Sql + " AND A.IS_SALABLE = 'T')";
    return Result;
}

TNameCondition BuildSupplierNameSearchCondition(const QList<TSearchedName>& Names)
{
    return BuildCondition(Names, NormalizeSupplierSearchWord);
}

QString FindSimilarArticleNames(const QString& LatinName, const QString& CyrillicName)
{
    const TNameCondition Condition = BuildNameSearchCondition({{"A.NAME", LatinName},
                                                               {"A.NAME", CyrillicName},
                                                               {"A.CYR_NAME", LatinName},
                                                               {"A.CYR_NAME", CyrillicName}});
    if (Condition.IsEmpty())
        return {};
    const auto Articles = OpenQuery(
        "SELECT A.ID, A.CYR_NAME FROM ARTICLE A WHERE " + Condition.Sql + " ORDER BY A.ID", Condition.Params);
    if (Articles->IsEmpty())
        return {};
    QString Result = "Стоки с подобни имена: \r\nКод \t Наименование (Кир.) \r\n";
    for (int Count = 0; !Articles->IsEof(); Articles->Next()) {
        if (Count++ == ShownNames)
            return Result + "и други...\r\n";
        Result += Articles->Field(0).AsString() + " \t " + Articles->Field(1).AsString() + "\r\n";
    }
    return Result;
}

#include "Platform/db/SqlText.h"

#include <QRegularExpression>
#include <QSet>

namespace {

bool IsNameChar(QChar Char)
{
    return Char.isLetterOrNumber() || Char == '_' || Char == '$';
}

// Finds the end of the quoted text or comment that starts here. Answers the same place when none does.
int SkipQuotedOrComment(const QString& Text, int At)
{
    const auto After = [&](const QString& End, int From) {
        const int Found = Text.indexOf(End, From);
        return Found < 0 ? static_cast<int>(Text.size()) : Found + static_cast<int>(End.size());
    };
    const QStringView Rest = QStringView(Text).mid(At);
    if (Rest.startsWith('\'') || Rest.startsWith('"'))
        return After(Text.at(At), At + 1);
    if (Rest.startsWith(u"--"))
        return After("\n", At);
    if (Rest.startsWith(u"/*"))
        return After("*/", At + 2);
    return At;
}

// Inside procedures a colon marks a variable.
bool HasBody(const QString& Text)
{
    static const QRegularExpression Start(R"(^\s*(CREATE|ALTER|RECREATE|EXECUTE\s+BLOCK)\b)",
                                          QRegularExpression::CaseInsensitiveOption);
    return Start.match(Text).hasMatch();
}

} // namespace

TParsedSql::TParsedSql(const QString& Text)
{
    if (HasBody(Text)) {
        Sql = Text;
        return;
    }
    Sql.reserve(Text.size());
    for (int At = 0; At < Text.size();) {
        if (const int End = SkipQuotedOrComment(Text, At); End > At) {
            Sql += QStringView(Text).mid(At, End - At);
            At = End;
        } else if (Text[At] == ':' && At + 1 < Text.size() && IsNameChar(Text[At + 1])) {
            int End = At + 1;
            while (End < Text.size() && IsNameChar(Text[End]))
                ++End;
            Names += Text.mid(At + 1, End - At - 1).toUpper();
            Sql += '?';
            At = End;
        } else {
            Sql += Text[At++];
        }
    }
}

QStringList SplitScript(const QString& Script)
{
    static const QRegularExpression SetTerm(R"(^\s*SET\s+TERM\s+(\S+)\s*$)",
                                            QRegularExpression::CaseInsensitiveOption);
    QStringList Statements;
    QString Terminator = ";";
    QString Statement;
    const auto Finish = [&] {
        if (const auto Match = SetTerm.match(Statement); Match.hasMatch())
            Terminator = Match.captured(1);
        else if (!Statement.trimmed().isEmpty())
            Statements += Statement.trimmed();
        Statement.clear();
    };
    for (int At = 0; At < Script.size();) {
        if (QStringView(Script).mid(At).startsWith(Terminator)) {
            At += Terminator.size();
            Finish();
        } else if (const int End = SkipQuotedOrComment(Script, At); End > At) {
            const QStringView Piece = QStringView(Script).mid(At, End - At);
            if (Piece.startsWith('\'') || Piece.startsWith('"') || !Statement.trimmed().isEmpty())
                Statement += Piece;
            At = End;
        } else {
            Statement += Script[At++];
        }
    }
    Finish();
    return Statements;
}

QString Ordered(const QString& Select, const QString& OrderBy)
{
    static const QRegularExpression Clause(R"(\G\bORDER\s+BY\b)", QRegularExpression::CaseInsensitiveOption);
    int Depth = 0;
    int Found = -1;
    for (int At = 0; At < Select.size();) {
        if (const int End = SkipQuotedOrComment(Select, At); End > At) {
            At = End;
            continue;
        }
        Depth += (Select[At] == '(') - (Select[At] == ')');
        if (Depth == 0 && Clause.match(Select, At).hasMatch())
            Found = At;
        ++At;
    }
    return (Found < 0 ? Select + "\n" : Select.left(Found)) + "ORDER BY " + OrderBy;
}

std::optional<TPlainSelect> ReadPlainSelect(const QString& Select)
{
    static const QSet<QString> Others = {"DISTINCT", "FIRST", "SKIP", "ROWS", "OFFSET", "FETCH",
                                         "UNION",    "GROUP", "WITH", "PLAN", "OVER",   "COUNT",
                                         "SUM",      "MIN",   "MAX",  "AVG",  "LIST"};
    TPlainSelect Result;
    int Depth = 0, Inner = 0; // Inner is the depth of a SELECT within this one
    int Column = -1, From = -1, Where = -1, OrderBy = -1;
    for (int At = 0; At < Select.size();) {
        if (const int End = SkipQuotedOrComment(Select, At); End > At) {
            At = End;
            continue;
        }
        if (!IsNameChar(Select[At])) {
            Depth += (Select[At] == '(') - (Select[At] == ')');
            if (Depth < Inner)
                Inner = 0;
            if (Select[At] == ',' && Depth == 0 && From < 0) {
                Result.Columns += Select.mid(Column, At - Column).trimmed();
                Column = At + 1;
            }
            ++At;
            continue;
        }
        int End = At;
        while (End < Select.size() && IsNameChar(Select[End]))
            ++End;
        const QString Word = Select.mid(At, End - At).toUpper();
        const bool IsName = At > 0 && (Select[At - 1] == '.' || Select[At - 1] == ':');
        if (!Inner && !IsName) {
            if (Others.contains(Word) || (Depth == 0 && Column < 0 && Word != "SELECT"))
                return {};
            if (Word == "SELECT")
                (Depth == 0 ? Column : Inner) = Depth == 0 ? End : Depth;
            else if (Depth == 0 && Word == "FROM" && From < 0)
                From = At;
            else if (Depth == 0 && Word == "WHERE")
                Where = At;
            else if (Depth == 0 && Word == "ORDER")
                OrderBy = At;
        }
        At = End;
    }
    if (From < 0)
        return {};
    const int Tail = OrderBy < 0 ? static_cast<int>(Select.size()) : OrderBy;
    const int Head = Where < 0 ? Tail : Where;
    Result.Columns += Select.mid(Column, From - Column).trimmed();
    Result.Head = Select.left(Head);
    Result.Where = Select.mid(Head, Tail - Head).mid(5);
    Result.OrderBy = Select.mid(Tail);
    return Result;
}

QString TPlainSelect::With(const QString& Condition) const
{
    return Head + "\nWHERE " + (Where.isEmpty() ? QString() : '(' + Where + "\n) AND ") + Condition + '\n' +
           OrderBy;
}

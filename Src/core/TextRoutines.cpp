#include "Src/core/TextRoutines.h"

#include "Library/texts/Texts.h"

#include <QVariant>

#include <algorithm>

int IndexOfText(const QStringList& Texts, const QString& Text, bool CaseSensitive)
{
    const auto Place = std::find_if(Texts.begin(), Texts.end(), [&](const QString& Other) {
        return Other.compare(Text, CaseSensitive ? Qt::CaseSensitive : Qt::CaseInsensitive) == 0;
    });
    return Place == Texts.end() ? -1 : static_cast<int>(Place - Texts.begin());
}

static QString FileNameOf(QString Path)
{
    return Path.replace('\\', '/').section('/', -1);
}

bool FileNameInList(const QString& Path, const QStringList& Paths)
{
    return std::any_of(Paths.begin(), Paths.end(), [Name = FileNameOf(Path)](const QString& Other) {
        return FileNameOf(Other).compare(Name, Qt::CaseInsensitive) == 0;
    });
}

int ClassifyNumericText(const QString& Text)
{
    const auto Fitting =
        std::count_if(Text.begin(), Text.end(), [](QChar Char) { return IsDigit(Char) || Char == '-'; });
    return Text.isEmpty() ? 2 : Fitting == 0 ? 0 : Fitting == Text.size() ? 1 : 2;
}

bool IsNotNet10Address(const QString& Address)
{
    return !Address.startsWith("10.");
}

QString CleanCaption(QString Caption)
{
    Caption = Caption.remove('&').trimmed();
    if (Caption.endsWith(':'))
        Caption.chop(1);
    return Caption;
}

QString ExtractXMLTagText(QStringView Text, const QString& Name, Qt::CaseSensitivity LetterCase)
{
    if (!Text.contains(Name, LetterCase)) // most rows of a file lack most tags
        return {};
    const qsizetype Open = Text.indexOf('<' + Name + '>', 0, LetterCase);
    const qsizetype Close = Text.indexOf("</" + Name + '>', 0, LetterCase);
    const qsizetype From = Open + Name.size() + 2;
    return Open < 0 || Close < From ? QString() : Text.mid(From, Close - From).toString();
}

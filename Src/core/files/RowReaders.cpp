#include "Src/core/files/RowReaders.h"

#include "Library/texts/Splitting.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Format.h"
#include "Platform/values/Utf8.h"
#include "Src/core/TextRoutines.h"

#include <QFileInfo>
#include <QRegularExpression>

static ETextEnd EndOf(const QString& Text)
{
    QStringView Last = QStringView(Text).trimmed();
    Last = Last.sliced(Last.lastIndexOf('\n') + 1);
    while (Last.endsWith('|'))
        Last.chop(1);
    for (const QStringView Closing : {u"EOF", u"КРАЙ"})
        if (Last.compare(Closing, Qt::CaseInsensitive) == 0)
            return ETextEnd::Closed;
    return Text.endsWith('\n') ? ETextEnd::BehindLine : ETextEnd::WithinLine;
}

static QString ReadWin1251(const QString& FileName)
{
    const QByteArray Bytes = ReadFile(FileName);
    if (const auto Text = FromUtf8(Bytes); Text && Text->size() < Bytes.size())
        throw EError(
            Format("Файлът \"%s\" е с кодиране UTF-8. Запишете го с кодиране Windows-1251 и опитайте отново.",
                   {QFileInfo(FileName).fileName()}));
    return FromWin1251(Bytes);
}

TTextRows::TTextRows(const QString& FileName) : TTextRows(FileName, ReadWin1251(FileName)) {}

TTextRows::TTextRows(const QString& FileName, const QString& Text)
    : TRowReader(FileName), End(EndOf(Text)), FText(Text)
{}

void TTextRows::Restart()
{
    FAt = 0;
    FNo = 0;
}

bool TTextRows::NextLine(QStringView& Line)
{
    while (FAt < FText.size()) {
        const qsizetype End = FText.indexOf('\n', FAt), Next = End < 0 ? FText.size() : End;
        Line = QStringView(FText).mid(FAt, Next - FAt);
        FAt = Next + 1;
        ++FNo;
        if (Line.endsWith('\r'))
            Line.chop(1);
        if (!Line.isEmpty())
            return true;
    }
    return false;
}

TTaggedRows::TTaggedRows(const QString& FileName, const QString& RowTag)
    : TTextRows(FileName), FOpening('<' + RowTag + '>'), FClosing("</" + RowTag + '>')
{
    Style.EmptyIsNull = true;
    Style.HasWordFlags = true;
}

// A text that was cut off between two rows looks like a shorter
// whole one: only the end of its root element is missing.
static void CheckRootEnds(const QString& Text)
{
    static const QRegularExpression Opening("<([A-Za-z_][^\\s/>]*)[^>]*>");
    const auto Root = Opening.match(Text);
    if (Root.hasMatch() && !Root.captured().endsWith("/>") && !Text.contains("</" + Root.captured(1)))
        throw EConvertError("Файлът е непълен: липсва краят му.");
}

bool TTaggedRows::Next()
{
    const qsizetype From = FText.indexOf(FOpening, FAt);
    const qsizetype LinesFrom = std::exchange(FAt, FText.size());
    if (From < 0) {
        if (LinesFrom < FText.size()) // only the first time behind the last row
            CheckRootEnds(FText);
        return false;
    }
    FNo =
        std::max(FNo, 1) + static_cast<int>(QStringView(FText).mid(LinesFrom, From - LinesFrom).count('\n'));
    const qsizetype To = FText.indexOf(FClosing, From);
    if (To < 0)
        throw EConvertError("Файлът е непълен: последният запис няма край.");
    FRow = QStringView(FText).mid(From + FOpening.size(), To - From - FOpening.size());
    FAt = From + FOpening.size();
    return true;
}

QString TTaggedRows::Text(const char* From) const
{
    return strcmp(From, WholeRow) ? ExtractXMLTagText(FRow, From) : FRow.toString();
}

bool TTaggedLines::Next()
{
    static const QStringList Frame{"<?xml version=1.0 encoding=win1251>", "<Document>", "</Document>"};
    while (NextLine(FRow))
        if (!TextInArray(Frame, FRow.toString()))
            return true;
    if (!std::exchange(FRow, {}).isNull()) // only the first time behind the last row
        CheckRootEnds(FText);
    return false;
}

TSeparatedLines::TSeparatedLines(const QString& FileName, QChar Separator, int HeadLines)
    : TTextRows(FileName), FSeparator(Separator), FHeadLines(HeadLines)
{}

bool TSeparatedLines::Next()
{
    QStringView Line;
    while (NextLine(Line))
        if (FNo > FHeadLines && Split(Line))
            return true;
    return false;
}

bool TSeparatedLines::Split(QStringView Line)
{
    if (Line.endsWith(FSeparator))
        Line.chop(1);
    FValues = SplitQuotedTextToList(Line.toString(), FSeparator);
    return FValues.value(0) != "EOF";
}

QString TSeparatedLines::Text(const char* From) const
{
    return FValues.value(atoi(From) - FFirst);
}

TTabbedLines::TTabbedLines(const QString& FileName) : TSeparatedLines(FileName, '\t')
{
    FFirst = 0;
    Style.Date = "yyyyMMdd";
    Style.WrongDateIsNone = true;
}

bool TTabbedLines::Split(QStringView Line)
{
    if (Line.compare(u"EOF", Qt::CaseInsensitive) == 0)
        return false;
    if (FHeadLines == 0) {
        FHeadLines = FNo;
        return false;
    }
    FValues = Line.toString().split(FSeparator);
    return true;
}

TXMLRows::TXMLRows(const QString& FileName)
    : TRowReader(FileName), FDocument(TXMLDocument::FromBytes(ReadFile(FileName)))
{
    for (const TXMLNode& Node : FDocument.Root()->ChildNodes())
        if (Node.IsElement())
            FRows.push_back(&Node);
}

void TXMLRows::Restart()
{
    FNo = 0;
}

bool TXMLRows::Next()
{
    return FNo < Total() && ++FNo;
}

QString TXMLRows::Text(const char* From) const
{
    for (const TXMLAttribute& Attribute : FRows[FNo - 1]->Attributes())
        if (Attribute.Name == From)
            return Attribute.Value;
    return {};
}

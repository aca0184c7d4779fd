#include "Platform/tables/XlsWriter.h"

#include "Platform/tables/CompoundFile.h"
#include "Platform/values/Currency.h"

#include <QDateTime>
#include <QtEndian>

namespace {

const int MaxRecord = 8224;
const int FirstMask = 164;
const int FirstStyle = 16;
const int BoldFont = 5; // the fifth font has the number 5: there is none with the number 4
const int MaxText = 32767;

// The usual colours of a book. Those from the 33rd on are there twice, so own ones can take their places.
const int FirstColour = 8, FirstOwnColour = 32;
const QRgb Palette[] = {0x000000, 0xFFFFFF, 0xFF0000, 0x00FF00, 0x0000FF, 0xFFFF00, 0xFF00FF, 0x00FFFF,
                        0x800000, 0x008000, 0x000080, 0x808000, 0x800080, 0x008080, 0xC0C0C0, 0x808080,
                        0x9999FF, 0x993366, 0xFFFFCC, 0xCCFFFF, 0x660066, 0xFF8080, 0x0066CC, 0xCCCCFF,
                        0x000080, 0xFF00FF, 0xFFFF00, 0x00FFFF, 0x800080, 0x800000, 0x008080, 0x0000FF,
                        0x00CCFF, 0xCCFFFF, 0xCCFFCC, 0xFFFF99, 0x99CCFF, 0xFF99CC, 0xCC99FF, 0xFFCC99,
                        0x3366FF, 0x33CCCC, 0x99CC00, 0xFFCC00, 0xFF9900, 0xFF6600, 0x666699, 0x969696,
                        0x003366, 0x339966, 0x003300, 0x333300, 0x993300, 0x993366, 0x333399, 0x333333};

// Little-endian bytes of several values.
template <typename... TValues>
QByteArray Bytes(TValues... Values)
{
    QByteArray Result((sizeof Values + ...), Qt::Uninitialized);
    char* Out = Result.data();
    ((qToLittleEndian(Values, Out), Out += sizeof Values), ...);
    return Result;
}

template <typename... TWords>
QByteArray Words(TWords... Values)
{
    return Bytes(static_cast<quint16>(Values)...);
}

QByteArray Record(int Id, const QByteArray& Data)
{
    return Words(Id, Data.size()) + Data;
}

QByteArray Letters(const QString& Text)
{
    return QByteArray(reinterpret_cast<const char*>(Text.utf16()), Text.size() * 2);
}

// Wide letters behind their count, which takes one or two bytes.
QByteArray ShortText(const QString& Text)
{
    return Bytes(static_cast<quint8>(Text.size()), quint8(1)) + Letters(Text);
}
QByteArray LongText(const QString& Text)
{
    return Words(Text.size()) + Bytes(quint8(1)) + Letters(Text);
}

// Signs that a mask shows as they are must be marked as such.
QString SheetMask(const QString& Mask)
{
    QString Result;
    bool Quoted = false;
    for (const QChar Char : Mask) {
        if (Char == '"')
            Quoted = !Quoted;
        else if (!Quoted && !QString("0#.,;").contains(Char))
            Result += '\\';
        Result += Char;
    }
    return Result;
}

double DayNumber(const QDateTime& Time)
{
    return QDate(1899, 12, 30).daysTo(Time.date()) + Time.time().msecsSinceStartOfDay() / 86400000.0;
}

} // namespace

void TXlsWriter::AddSheet(const QString& Name)
{
    FSheets.emplace_back().Name = Name.left(31);
}

void TXlsWriter::SetWidth(int Column, double Characters)
{
    FSheets.back().Widths += Record(0x7D, Words(Column, Column, Characters * 256, FirstStyle - 1, 0, 0));
}

void TXlsWriter::Merge(int Row, int Column, int Rows, int Columns)
{
    FSheets.back().Merged += Record(0xE5, Words(1, Row, Row + Rows - 1, Column, Column + Columns - 1));
}

void TXlsWriter::SetHeight(int Row, double Points)
{
    FSheets.back().Heights += Record(0x208, Words(Row, 0, 0x100, Points * 20, 0, 0, 0x140, 0xF));
}

void TXlsWriter::Freeze(int Rows, int Columns)
{
    FSheets.back().FrozenRows = Rows;
    FSheets.back().FrozenColumns = Columns;
}

int TXlsWriter::ColourIndex(QRgb Colour)
{
    if (!FColours.contains(Colour))
        FColours += Colour;
    return FirstOwnColour + static_cast<int>(FColours.indexOf(Colour));
}

int TXlsWriter::StyleIndex(const TStyle& Style, const QString& Mask)
{
    int Format = 0;
    if (!Mask.isEmpty()) {
        if (!FMasks.contains(Mask))
            FMasks += Mask;
        Format = FirstMask + static_cast<int>(FMasks.indexOf(Mask));
    }
    const int Side = Style.Alignment & Qt::AlignRight ? 3 : Style.Alignment & Qt::AlignHCenter ? 2 : 0;
    const int Place =
        Side |
        (Style.IsTitle || Style.IsWrapped ? 0x18 : 0x20); // wrapped and in the middle; else at the bottom
    QByteArray Data = Words(Style.Bold ? BoldFont : 0, Format, 1, Place, 0xF800);
    const int Fill = 0x2080 | (Style.Fill ? ColourIndex(Style.Fill) : 22); // else grey
    if (Style.IsTitle)                                                     // thin lines on all sides
        Data += Bytes(quint32(0x20401111), quint32(0x04002040)) + Words(Fill);
    else if (Style.Fill)
        Data += Bytes(quint32(0), quint32(0x04000000)) + Words(Fill);
    else
        Data += Bytes(quint32(0), quint32(0)) + Words(0x20C0);
    const auto Known = FStyleIndexes.constFind(Data);
    if (Known != FStyleIndexes.cend())
        return *Known;
    const int Index = FirstStyle + static_cast<int>(FStyleIndexes.size());
    FStyleIndexes.insert(Data, Index);
    FStyles += Record(0xE0, Data);
    return Index;
}

void TXlsWriter::Write(int Row, int Column, const QVariant& Value, const TStyle& Style)
{
    TSheet& Sheet = FSheets.back();
    Sheet.Rows = qMax(Sheet.Rows, Row + 1);
    Sheet.Columns = qMax(Sheet.Columns, Column + 1);
    const auto Number = [&](double Content, const QString& Mask) {
        Sheet.Cells += Record(0x203, Words(Row, Column, StyleIndex(Style, Mask)) + Bytes(Content));
    };
    switch (Value.typeId()) {
    case QMetaType::Int:
    case QMetaType::LongLong:
    case QMetaType::Double:
        return Number(Value.toDouble(), SheetMask(Style.Mask));
    case QMetaType::QDate:
        return Number(DayNumber(Value.toDate().startOfDay()), "dd\\.mm\\.yyyy");
    case QMetaType::QDateTime:
        return Number(DayNumber(Value.toDateTime()), "dd\\.mm\\.yyyy\\ hh:mm");
    case QMetaType::QTime:
        return Number(Value.toTime().msecsSinceStartOfDay() / 86400000.0, "hh:mm");
    default:
        break;
    }
    if (Value.typeId() == qMetaTypeId<Currency>())
        return Number(Value.value<Currency>().ToDouble(), SheetMask(Style.Mask));
    const QString Text = Value.toString().left(MaxText);
    if (Text.isEmpty()) {
        if (Style.IsTitle)
            Sheet.Cells += Record(0x201, Words(Row, Column, StyleIndex(Style, {})));
        return;
    }
    if (!FTextIndexes.contains(Text)) {
        FTextIndexes.insert(Text, static_cast<int>(FTexts.size()));
        FTexts += Text;
    }
    ++FTextCells;
    Sheet.Cells +=
        Record(0xFD, Words(Row, Column, StyleIndex(Style, {})) + Bytes(quint32(FTextIndexes[Text])));
}

// All different texts, over as many records as they need. A text that goes on in the next record says once
// more there that its letters are wide.
QByteArray TXlsWriter::Texts() const
{
    QByteArray Result;
    QByteArray Data = Bytes(FTextCells, quint32(FTexts.size()));
    int Id = 0xFC;
    const auto Flush = [&] {
        Result += Record(Id, Data);
        Data.clear();
        Id = 0x3C;
    };
    for (const QString& Text : FTexts) {
        if (Data.size() + 5 > MaxRecord)
            Flush();
        Data += Words(Text.size()) + Bytes(quint8(1));
        for (qsizetype At = 0; At < Text.size();) {
            if (Data.size() + 2 > MaxRecord) {
                Flush();
                Data += Bytes(quint8(1));
            }
            const QString Part = Text.mid(At, (MaxRecord - Data.size()) / 2);
            Data += Letters(Part);
            At += Part.size();
        }
    }
    Flush();
    return Result;
}

QByteArray TXlsWriter::Globals(const std::vector<quint32>& Places) const
{
    QByteArray Result = Record(0x809, Words(0x600, 5, 0xDBB, 0x7CC) + Bytes(quint32(0), quint32(6)));
    Result += Record(0x42, Words(1200));
    Result += Record(0x3D, Words(0, 0, 20000, 12000, 0x38, 0, 0, 1, 600));
    for (int Font = 0; Font < 5; ++Font)
        Result += Record(0x31, Words(200, Font == 4 ? 1 : 0, 0x7FFF, Font == 4 ? 700 : 400, 0) +
                                   Bytes(quint8(0), quint8(2), quint8(204), quint8(0)) + ShortText("Arial"));
    for (int Mask = 0; Mask < FMasks.size(); ++Mask)
        Result += Record(0x41E, Words(FirstMask + Mask) + LongText(FMasks[Mask]));
    for (int Style = 0; Style < FirstStyle; ++Style)
        Result += Record(0xE0, Words(0, 0, Style < FirstStyle - 1 ? 0xFFF5 : 1, 0x20, Style ? 0xF400 : 0, 0,
                                     0, 0, 0, 0x20C0));
    Result += FStyles;
    Result += Record(0x293, Words(0x8000, 0xFF00));
    if (!FColours.isEmpty()) {
        QByteArray Colours = Words(std::size(Palette));
        for (int At = 0; At < static_cast<int>(std::size(Palette)); ++At) {
            const QRgb Colour = FColours.value(At + FirstColour - FirstOwnColour, Palette[At]);
            Colours += Bytes(static_cast<quint8>(qRed(Colour)), static_cast<quint8>(qGreen(Colour)),
                             static_cast<quint8>(qBlue(Colour)), quint8(0));
        }
        Result += Record(0x92, Colours);
    }
    for (size_t Sheet = 0; Sheet < FSheets.size(); ++Sheet)
        Result += Record(0x85, Bytes(Places[Sheet], quint16(0)) + ShortText(FSheets[Sheet].Name));
    return Result;
}

QByteArray TXlsWriter::SheetRecords(const TSheet& Sheet, bool IsFirst) const
{
    const bool IsFrozen = Sheet.FrozenRows > 0 || Sheet.FrozenColumns > 0;
    QByteArray Result = Record(0x809, Words(0x600, 0x10, 0xDBB, 0x7CC) + Bytes(quint32(0), quint32(6)));
    Result += Sheet.Widths;
    Result += Record(0x200, Bytes(quint32(0), quint32(Sheet.Rows)) + Words(0, Sheet.Columns, 0));
    Result += Sheet.Heights + Sheet.Cells;
    Result += Record(0x23E, Words(0xB6 | (IsFirst ? 0x600 : 0) | (IsFrozen ? 0x108 : 0), 0, 0) +
                                Bytes(quint32(0x40), quint32(0), quint32(0)));
    if (IsFrozen) // the cells that move are below, to the right, or both
        Result +=
            Record(0x41, Words(Sheet.FrozenColumns, Sheet.FrozenRows, Sheet.FrozenRows, Sheet.FrozenColumns,
                               Sheet.FrozenColumns == 0 ? 2
                               : Sheet.FrozenRows == 0  ? 1
                                                        : 0));
    return Result + Sheet.Merged + Record(0x0A, {});
}

QByteArray TXlsWriter::Finish()
{
    std::vector<quint32> Places(FSheets.size());
    const QByteArray End = Texts() + Record(0x0A, {}); // of the globals
    const qsizetype Start = Globals(Places).size() + End.size();
    QByteArray Sheets;
    for (size_t Sheet = 0; Sheet < FSheets.size(); ++Sheet) {
        Places[Sheet] = static_cast<quint32>(Start + Sheets.size());
        Sheets += SheetRecords(FSheets[Sheet], Sheet == 0);
    }
    return CompoundFile("Workbook", Globals(Places) + End + Sheets);
}

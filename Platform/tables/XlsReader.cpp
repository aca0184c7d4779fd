#include "Platform/files/Files.h"
#include "Platform/tables/SheetCells.h"
#include "Platform/tables/SheetReader.h"

#include <QCoreApplication>
#include <QDataStream>
#include <QFileInfo>
#include <QProcess>
#include <QScopeGuard>

#include <freexl.h>

namespace {

const char XlsReaderWord[] = "--read-xls";

QString XlsCellText(const FreeXL_CellValue& Cell)
{
    switch (Cell.type) {
    case FREEXL_CELL_NULL:
        return {};
    case FREEXL_CELL_INT:
        return QString::number(Cell.value.int_value);
    case FREEXL_CELL_DOUBLE:
        return CellNumberText(Cell.value.double_value);
    default:
        return QString::fromUtf8(Cell.value.text_value);
    }
}

// Windows would hand over the letters of its code page only, so the name travels in others.
QString ToWord(const QString& FileName)
{
    return QString::fromLatin1(FileName.toUtf8().toBase64());
}

std::optional<TSheetRows> ReadXlsHere(const QByteArray& Word)
{
    const QByteArray FileName = QByteArray::fromBase64(Word);
    const void* Book = nullptr;
    const int Opened = freexl_open(FileName.constData(), &Book);
    const auto Close = qScopeGuard([Book] { freexl_close(Book); });
    unsigned RowCount = 0;
    unsigned short Columns = 0;
    if (Opened != FREEXL_OK || freexl_select_active_worksheet(Book, 0) != FREEXL_OK ||
        freexl_worksheet_dimensions(Book, &RowCount, &Columns) != FREEXL_OK)
        return std::nullopt;
    TSheetRows Rows;
    for (unsigned Row = 0; Row < RowCount; ++Row) {
        QStringList Texts;
        for (unsigned short Column = 0; Column < Columns; ++Column) {
            FreeXL_CellValue Cell;
            Texts +=
                freexl_get_cell_value(Book, Row, Column, &Cell) == FREEXL_OK ? XlsCellText(Cell) : QString();
        }
        Rows += Texts;
    }
    TrimSheet(Rows);
    return Rows;
}

} // namespace

std::optional<int> RunAsXlsReader(int Count, char** Words)
{
    if (Count != 3 || qstrcmp(Words[1], XlsReaderWord) != 0)
        return std::nullopt;
    const std::optional<TSheetRows> Rows = ReadXlsHere(Words[2]);
    QFile Output;
    if (!Rows || !Output.open(stdout, QIODevice::WriteOnly))
        return 1;
    QByteArray Bytes;
    QDataStream Stream(&Bytes, QIODevice::WriteOnly);
    Stream << *Rows;
    Output.write(Bytes.toBase64());
    return 0;
}

TSheetRows ReadXls(const QString& FileName)
{
    QFile File(FileName);
    OpenForReading(File); // says why, where it can't
    QProcess Reader;
    Reader.start(QCoreApplication::applicationFilePath(),
                 {XlsReaderWord, ToWord(QFileInfo(FileName).absoluteFilePath())});
    constexpr int Longest = 60'000; // for lists of 65,536 rows on a slow computer
    const bool IsRead = Reader.waitForFinished(Longest) && Reader.exitStatus() == QProcess::NormalExit &&
                        Reader.exitCode() == 0;
    DemandOfWorkbook(IsRead);
    QDataStream Stream(QByteArray::fromBase64(Reader.readAllStandardOutput()));
    TSheetRows Rows;
    Stream >> Rows;
    return Rows;
}

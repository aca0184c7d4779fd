#include "Src/core/files/ExcelExport.h"

#include "Platform/data/DataSet.h"
#include "Platform/files/Files.h"
#include "Platform/tables/XlsWriter.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"

#include <QFileInfo>
#include <QtEndian>

bool ExportQueryToExcel(TDataSet& Rows, const QString& SheetName, const QString& FileName,
                        const QStringList& LeftOut)
{
    if (Rows.RowCount() >= TXlsWriter::MaxRows)
        throw EError(QString("Редовете са повече от %1 и не се побират в таблица на Excel.")
                         .arg(TXlsWriter::MaxRows - 1));
    TXlsWriter Book;
    Book.AddSheet(SheetName.isEmpty() ? QFileInfo(FileName).completeBaseName() : SheetName);
    int Column = 0;
    for (const TFieldDef& Field : Rows.FieldDefs()) {
        if (LeftOut.contains(Field.Name, Qt::CaseInsensitive))
            continue;
        Book.Write(0, Column, Field.Name, {.Bold = true});
        qsizetype Widest = Field.Name.size();
        for (Rows.First(); !Rows.IsEof(); Rows.Next()) {
            const QString Text = Rows.Field(Field.Name).AsString();
            Book.Write(Rows.Row() + 1, Column, Text, {.Mask = "@"});
            Widest = std::max(Widest, Text.size());
        }
        Book.SetWidth(Column++, static_cast<double>(std::min<qsizetype>(Widest + 2, 100)));
    }
    if (Column > 0)
        WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Book.Finish()); });
    return Column > 0;
}

template <typename... TNumbers>
static QByteArray LittleEndianBytes(TNumbers... Numbers)
{
    QByteArray Bytes((sizeof Numbers + ...), 0);
    char* At = Bytes.data();
    ((qToLittleEndian(Numbers, At), At += sizeof Numbers), ...);
    return Bytes;
}

static void WriteXLSRecord(QIODevice& Stream, quint16 Kind, const QByteArray& Data)
{
    if (Data.size() > std::numeric_limits<quint16>::max())
        throw EError("Текстът е твърде дълъг за клетка на Excel.");
    WriteAll(Stream, LittleEndianBytes(Kind, static_cast<quint16>(Data.size())) + Data);
}

constexpr quint16 NoXLSFormat = 0;

void WriteXLSBegin(QIODevice& Stream, quint16 Build)
{
    constexpr quint16 Version = 0, Worksheet = 0x10, Year = 0;
    WriteXLSRecord(Stream, 0x0809, LittleEndianBytes(Version, Worksheet, Build, Year));
}

void WriteXLSNumber(QIODevice& Stream, quint16 Column, quint16 Row, double Value)
{
    WriteXLSRecord(Stream, 0x0203, LittleEndianBytes(Row, Column, NoXLSFormat, Value));
}

void WriteXLSText(QIODevice& Stream, quint16 Column, quint16 Row, const QString& Text)
{
    const QByteArray Bytes = ToWin1251(Text);
    WriteXLSRecord(Stream, 0x0204,
                   LittleEndianBytes(Row, Column, NoXLSFormat, static_cast<quint16>(Bytes.size())) + Bytes);
}

void WriteXLSEnd(QIODevice& Stream)
{
    WriteXLSRecord(Stream, 0x000A, {});
}

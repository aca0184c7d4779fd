#include "Library/exchange/DatasetXML.h"

#include "Library/exchange/XMLText.h"
#include "Platform/data/DataSet.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"

#include <QFileInfo>

#include <limits>

namespace {

constexpr int AllRecords = std::numeric_limits<int>::max();

QString FieldText(const QVariant& Value)
{
    switch (Value.typeId()) {
    case QMetaType::QDate:
        return Value.toDate().toString("dd.MM.yyyy");
    case QMetaType::QTime:
        return Value.toTime().toString("HH:mm");
    case QMetaType::QDateTime:
        return Value.toDateTime().toString("dd.MM.yyyy HH:mm");
    default:
        return Value.toString().replace("\r\n", " ").replace('\r', ' ').replace('\n', ' ');
    }
}

QString DocumentText(TDataSet& DataSet, int MostRecords)
{
    const THeldStill Still(DataSet);
    QString Text = "<?xml version=1.0 encoding=win1251>\r\n<Document>\r\n";
    for (int Written = 0; Written < MostRecords && !DataSet.IsEof(); ++Written, DataSet.Next())
        Text += DatasetRowToXML(DataSet) + "\r\n";
    return Text + "</Document>\r\n";
}

void GoToStart(TDataSet& DataSet)
{
    DataSet.Open();
    DataSet.First();
}

} // namespace

QString DatasetRowToXML(TDataSet& DataSet)
{
    DataSet.Open();
    QString Row = "<ROW>";
    for (int Index = 0; Index < static_cast<int>(DataSet.FieldDefs().size()); ++Index) {
        const TField Field = DataSet.Field(Index);
        const QString Text = FieldText(Field.Value());
        if (!Text.isEmpty())
            Row += " " + XMLElement(Text, Field.Def().Name, false);
    }
    return Row + "</ROW>";
}

void DatasetToXMLStream(TDataSet& DataSet, QIODevice& Stream)
{
    WriteAll(Stream, ToWin1251(DatasetToXMLText(DataSet)));
}

void DatasetToXMLFile(TDataSet& DataSet, const QString& FileName)
{
    WriteFile(FileName, [&](QIODevice& File) { DatasetToXMLStream(DataSet, File); });
}

QString DatasetToXMLText(TDataSet& DataSet)
{
    GoToStart(DataSet);
    return DocumentText(DataSet, AllRecords);
}

void DatasetPartToXMLStream(TDataSet& DataSet, QIODevice& Stream, int MostRecords)
{
    DataSet.Open();
    WriteAll(Stream, ToWin1251(DocumentText(DataSet, MostRecords)));
}

void DatasetToXMLFiles(TDataSet& DataSet, const QString& FileName, int RecordsPerFile, int& Counter)
{
    const int Most = RecordsPerFile < 1 ? AllRecords : RecordsPerFile;
    for (GoToStart(DataSet); !DataSet.IsEof(); ++Counter)
        WriteFile(NumberedFileName(FileName, Counter),
                  [&](QIODevice& File) { DatasetPartToXMLStream(DataSet, File, Most); });
}

QString NumberedFileName(const QString& FileName, int Number)
{
    const QString Suffix = QFileInfo(FileName).suffix();
    const QString Extension = Suffix.isEmpty() ? QString() : "." + Suffix;
    return FileName.chopped(Extension.size()) + QString("(%1)").arg(Number) + Extension;
}

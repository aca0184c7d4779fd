#pragma once

#include <QString>

class QIODevice;
class TDataSet;

// Records as lines of XML-like text in Windows-1251, for partners who read them by searching for tags:
// nothing is escaped, and null and empty fields are left out. A closed data set is opened; the cursor ends
// behind what was written.

QString DatasetRowToXML(TDataSet& DataSet); // the current record

void DatasetToXMLStream(TDataSet& DataSet, QIODevice& Stream);
void DatasetToXMLFile(TDataSet& DataSet, const QString& FileName);
QString DatasetToXMLText(TDataSet& DataSet);

// Writes from the current record on.
void DatasetPartToXMLStream(TDataSet& DataSet, QIODevice& Stream, int MostRecords);

// A file for every so many records, "name(1).xml", "name(2).xml"
// and so on from the counter; below 1, all in one file.
void DatasetToXMLFiles(TDataSet& DataSet, const QString& FileName, int RecordsPerFile, int& Counter);
QString NumberedFileName(const QString& FileName, int Number);

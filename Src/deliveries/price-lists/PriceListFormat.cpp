#include "Src/deliveries/price-lists/PriceListFormat.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"

#include <QRegularExpression>

namespace {

const TRecordTable& PriceListFormats()
{
    static const TRecordTable Table{"SUPPLIER_PRICELIST_FORMATS",
                                    {"ID", "NAME", "CODE", "PRODUCER", "PRICE", "DISCOUNT",
                                     "PRICE_WITH_DISCOUNT", "NZOK_CODE", "NZOK_PRICE", "NZOK_DISCOUNT",
                                     "NZOK_PRICE_WITH_DISCOUNT", "USE_NZOK_PRICE_LINE", "NZOK_PRICE_LINE",
                                     "NZOK_PRICE_LINE_VALUE", "CSV_DELIMITER", "REMOVE_QUOTING_SYMBOLS"}};
    return Table;
}

} // namespace

bool IsCsvFile(const QString& FileName)
{
    return FileName.endsWith(".csv", Qt::CaseInsensitive);
}

TPriceListFormat::TPriceListFormat(int SupplierID) : FID(SupplierID)
{
    if (PriceListFormats().Load(*this, SupplierID))
        SetREMOVE_QUOTING_SYMBOLS(
            GetQueryValue("SELECT REMOVE_QUOTING_SYMBOLS FROM SUPPLIER_PRICELIST_FORMATS WHERE ID = :ID",
                          {{"ID", SupplierID}}) != "F");
    if (CSV_DELIMITER().isEmpty())
        SetCSV_DELIMITER(";");
}

void TPriceListFormat::Save()
{
    ChangeDatabase({}, [this] { PriceListFormats().StoreRow(*this); });
}

// Splits a CSV text into its values. One that holds a delimiter, a line end or a quote stands in quotes. A
// quote that only begins a value is a part of it.
TSheetRows TPriceListFormat::SplitCsv(const QString& Text) const
{
    const QString Delimiter = CSV_DELIMITER().toLower() == "t" ? "\t" : CSV_DELIMITER();
    const QString Quoted = REMOVE_QUOTING_SYMBOLS() ? R"re("((?:[^"]+|"")*+)")re" : "(?!)()";
    const QRegularExpression Value(
        QString(R"((?:%1|([^%2\n]*))(%2|\n|\z))").arg(Quoted, QRegularExpression::escape(Delimiter)));
    TSheetRows Rows;
    QStringList Row;
    for (const QRegularExpressionMatch& Found : Value.globalMatch(Text)) {
        QString Part = Found.captured(2);
        if (Found.hasCaptured(1))
            Part = Found.captured(1).replace("\"\"", "\"");
        else if (REMOVE_QUOTING_SYMBOLS() && Part.size() > 1 && Part.startsWith('\'') && Part.endsWith('\''))
            Part = Part.mid(1, Part.size() - 2);
        Row += Part;
        if (Found.captured(3) == Delimiter)
            continue;
        if (Row != QStringList(QString()))
            Rows += Row;
        Row.clear();
    }
    return Rows;
}

TSheetRows TPriceListFormat::ReadRows(const QString& FileName) const
{
    TSheetRows Rows;
    try {
        if (!IsCsvFile(FileName))
            Rows = FileName.endsWith(".xlsx", Qt::CaseInsensitive) ? ReadXlsx(FileName) : ReadXls(FileName);
        else
            Rows = SplitCsv(FromUtf8OrWin1251(ReadFile(FileName)).remove('\r'));
        if (Rows.isEmpty())
            throw EError("Файлът не съдържа данни!");
    } catch (const EError& Failure) {
        throw EError("Грешка при прочитане на файла: " + Failure.Message());
    }
    const qsizetype Columns = Rows[0].size();
    for (QStringList& Row : Rows) {
        if (Row.isEmpty())
            continue;
        Row.resize(Columns);
        for (QString& Cell : Row)
            Cell = FromWin1251(ToWin1251(Cell.replace('\n', ' ').trimmed().left(300)));
    }
    QStringList& Titles = Rows[0];
    for (int At = 0; At < Columns; ++At)
        if (Titles[At].isEmpty() || Titles.first(At).contains(Titles[At], Qt::CaseInsensitive))
            Titles[At] = "$COLUMN " + QString::number(At);
    return Rows;
}

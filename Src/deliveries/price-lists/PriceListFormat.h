#pragma once

#include "Platform/tables/SheetReader.h"
#include "Platform/values/Published.h"

// The columns of a supplier's price list. Each is named by its title in the file's first row; an empty title
// means that the list has no such column.
class TPriceListFormat : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID) // the supplier's ID
    PUBLISHED(QString, NAME)
    PUBLISHED(QString, CODE)
    PUBLISHED(QString, PRODUCER)
    PUBLISHED(QString, PRICE)
    PUBLISHED(QString, DISCOUNT)
    PUBLISHED(QString, PRICE_WITH_DISCOUNT)
    PUBLISHED(QString, NZOK_CODE)
    PUBLISHED(QString, NZOK_PRICE)
    PUBLISHED(QString, NZOK_DISCOUNT)
    PUBLISHED(QString, NZOK_PRICE_WITH_DISCOUNT)

    // Set when the fund's prices of an article stand in a second
    // row. That row has the value below in the column below.
    PUBLISHED(bool, USE_NZOK_PRICE_LINE)
    PUBLISHED(QString, NZOK_PRICE_LINE)
    PUBLISHED(QString, NZOK_PRICE_LINE_VALUE)

    PUBLISHED(QString, CSV_DELIMITER) // "t" stands for the tab
    PUBLISHED(bool, REMOVE_QUOTING_SYMBOLS, true)

public:
    explicit TPriceListFormat(int SupplierID); // loads the stored format, if there is one
    void Save();

    QStringList RequiredColumns() const
    {
        return {NAME(), CODE(), PRICE(), DISCOUNT(), PRICE_WITH_DISCOUNT()};
    }

    // Reads a .csv, .xls or .xlsx file. The first row has the titles, all different; the other rows are as
    // long as that one.
    TSheetRows ReadRows(const QString& FileName) const;

private:
    TSheetRows SplitCsv(const QString& Text) const;
};

bool IsCsvFile(const QString& FileName);

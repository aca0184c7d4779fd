#pragma once

#include "Platform/tables/SheetReader.h"
#include "Platform/values/Published.h"

// Which column of a supplier's price list holds what. A column goes by its title in the file's first row; an
// empty one is not used.
class TPriceListFormat : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID) // of the supplier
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

    // The fund's prices of an article stand in a second row, which has this value in that column.
    PUBLISHED(bool, USE_NZOK_PRICE_LINE)
    PUBLISHED(QString, NZOK_PRICE_LINE)
    PUBLISHED(QString, NZOK_PRICE_LINE_VALUE)

    PUBLISHED(QString, CSV_DELIMITER) // t for the tab
    PUBLISHED(bool, REMOVE_QUOTING_SYMBOLS, true)

public:
    explicit TPriceListFormat(int SupplierID); // the stored one, if there is one
    void Save();

    QStringList RequiredColumns() const
    {
        return {NAME(), CODE(), PRICE(), DISCOUNT(), PRICE_WITH_DISCOUNT()};
    }

    // A .csv, .xls or .xlsx file: the titles, all different, and then the rows, all as long as those.
    TSheetRows ReadRows(const QString& FileName) const;

private:
    TSheetRows SplitCsv(const QString& Text) const;
};

bool IsCsvFile(const QString& FileName);

#pragma once

#include "Platform/data/MemTable.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/report-catalogue/common/CatalogueReport.h"

// What the invoices of all kinds of sale and their credit notes give to a layout: the two parties, a row for
// each lot part, and the totals. The rows are also called Items, so that one layout serves them all.
class TInvoicePrintout : public TCatalogueReport {
protected:
    // A lot part as it is invoiced: so many of a measure, for an amount with VAT after the line's discount.
    struct TInvoiced {
        const TSaleLine& Line;
        const TLotPart& Part;
        QString MeasureName;
        QVariant Quantity; // as it is printed
        double Count;
        Currency Amount;
        Currency Gross; // the amount before that discount
    };

    // The columns that all kinds of invoice have.
    static TParams RowOf(const TSaleDocument& Sale, const TInvoiced& Sold);
    static QVariant& ValueIn(TParams& Row, const QString& Column);

    // The first row decides what columns the table has.
    TMemTable& AddTable(const QString& Pipeline, const QList<TParams>& Rows);

    // Adds the rows with the totals below them, to which their amounts without VAT add up.
    TMemTable& AddItems(const QString& Pipeline, QList<TParams> Rows, const TSaleDocument& Sale,
                        const TInvoiceTotals& Totals);
    void AddCopies(int BesideOriginal);
    void AddParties(const TSaleDocument& Sale);

private:
    static void RoundNet(QList<TParams>& Rows, const TSaleDocument& Sale, const TInvoiceTotals& Totals);

    std::vector<std::unique_ptr<TMemTable>> FTables;
};

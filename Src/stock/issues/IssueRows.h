#pragma once

#include "Platform/data/MemTable.h"
#include "Src/stock/issues/Izpisvane.h"

// The articles of an issue document as its editor shows them and its printout lists them, a row for each.
class TIssueRows : public TMemTable {
    Q_OBJECT

public:
    explicit TIssueRows(const TIzpisvane& Document);

    const TIzpisvane& Document;
    bool PrintAsInvoice = false; // while the invoice of a protocol is printed

    void Fill();
    void Print(); // the document, and then its invoice
};

#pragma once

#include "Platform/data/MemTable.h"
#include "Src/stock/issues/Izpisvane.h"

// The rows of an issue document, one for each article, as its editor shows them and its printout lists them.
class TIssueRows : public TMemTable {
    Q_OBJECT

public:
    explicit TIssueRows(const TIzpisvane& Document);

    const TIzpisvane& Document;
    bool PrintAsInvoice = false; // set while the invoice of a protocol is printed

    void Fill();
    void Print(); // prints the document, and then its invoice
};

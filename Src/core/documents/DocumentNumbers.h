#pragma once

#include "Platform/db/Routines.h"

// The next number of a kind of document, one above the highest. It is certain only inside the unit of work
// that stores the document, under its lock; what a window shows before is a proposal.
//
//     Order.DocumentNo = NextNumber("WS_ORDER", {{"SUPPLIER_ID", SupplierID}});
//
// The series names the columns within which numbers count. An index over them and DOCUMENT_NO, in falling
// order, makes this quick in a table of any size. Invoices have DrawInvoiceNo.
int NextNumber(const QString& Table, const TParams& Series = {});

// A restored database leaves out so many IDs of documents: those given since its backup are known outside.
inline constexpr int GapAfterRestore = 100'000;

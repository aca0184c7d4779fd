#include "Src/sale/Sale.h"

#include "Src/stock/Stock.h"

void ConnectSale()
{
    IssueHooks = {TransferIssueDocumentToSale, PrintIssuePackingList};
}

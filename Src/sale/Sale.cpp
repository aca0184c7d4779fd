#include "Src/sale/Sale.h"

#include "Src/fiscal/receipts/PendingReceipt.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/stock/Stock.h"

void ConnectSale()
{
    IssueHooks = {TransferIssueDocumentToSale, PrintIssuePackingList};
    TellOfStorno = [](int SaleCorrectionID) {
        TSaleCorrection Storno;
        Storno.LoadByID(SaleCorrectionID);
        Storno.TellOthers();
    };
}

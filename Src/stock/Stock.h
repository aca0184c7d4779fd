#pragma once

#include <QString>

#include <functional>

class TForm;
class TIzpisvane;
struct TPharmacyOrderInvCorInfo;

// What moves goods without a sale, as the rest of the program opens it.

void ConnectStock(); // once, when the program starts

// Issue documents, new or stored: from the number to the printout.
void DiscardArticles();
void DiscardArticlesNZOK();
void DiscardSamples();
void DiscardWithProtocol();
void DiscardWithProtocolNZOK();
void DiscardMissingArticles();
void DiscardMissingArticlesNZOK();

// Goods for the points on a customer's card. True when points were spent; Points are then those left.
bool IssueLoyaltyGoods(int CustomerID, double& Points, bool IsNZOK);
void SettleLoyaltyIssues(); // whose answer got lost: before anybody spends other points

// Chooses the lots for another pharmacy's order, and opens the protocol that the chain makes of them.
void OpenPharmacyOrderIssueDocument(TPharmacyOrderInvCorInfo& Order);

// Windows that move stock; true when they have. ArticleID is then the article that got the first lot.
// Required quantities are atomic units, 0 for none.
bool ExecuteNZOKToFreeSaleTransfer(int& ArticleID, int RequiredQuantity);
bool ExecuteArticlesFreeSaleTransfer(int& ArticleID, const QString& VeteranGroupLetter);
bool ExecuteArticlesNZOKCodesTransfer(int& ArticleID, const QString& MKB);

// From the articles that the fund takes for the same product. An automatic one shows its window only when
// they don't cover the quantity.
bool ExecuteLinkedNZOKArticlesTransfer(const QString& NZOKCode, bool IsSpecialSupplier, int RequiredQuantity,
                                       bool IsAutomatic);

// From one article of the fund to another, both chosen there; and from all whose codes the fund has changed.
bool ExecuteNZOKArticlesTransfer(bool IsSpecialSupplier);
void TransferNZOKArticles();
bool ExecuteNZOKChangedCodes();

void ShowInactiveArticles();
TForm* NewDenialsForm();
TForm* NewDenialsNZOKForm();

// Inventories.
void StartOrShowInventory();
void EndInventory();
void StartQuickInventory();
void CountQuickInventory(); // with the counting program where that is installed
void EndQuickInventory();
TForm* NewOldInventoriesForm();
TForm* NewOldSalePriceProtocolsForm();

TForm* NewArticleAvailabilityForm();

// Consignment.
void ReturnConsignmentGoods();
void ShowConsignmentReports();

// What the editor of issue documents starts above its own floor. An empty one takes its action away.
struct TIssueHooks {
    std::function<int(int InvCorID)> TransferToSale; // the sale's ID, or -1
    std::function<void(const TIzpisvane& Document)> PrintPackingList;
};
extern TIssueHooks IssueHooks;

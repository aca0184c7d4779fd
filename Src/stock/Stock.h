#pragma once

#include <QString>

#include <functional>

class TForm;
class TIzpisvane;
struct TPharmacyOrderInvCorInfo;

// What moves goods without a sale, as the rest of the program opens it.

void ConnectStock(); // called once, when the program starts

// These lead through an issue document, new or stored, from its number to the printout.
void DiscardArticles();
void DiscardArticlesNZOK();
void DiscardSamples();
void DiscardWithProtocol();
void DiscardWithProtocolNZOK();
void DiscardMissingArticles();
void DiscardMissingArticlesNZOK();

// Gives goods for the points on a customer's card. True when
// points were spent; Points are then the remaining ones.
bool IssueLoyaltyGoods(int CustomerID, double& Points, bool IsNZOK);
void SettleLoyaltyIssues(); // settles documents whose answer got lost; call it before other points are spent

// Lets the user choose the lots for another pharmacy's order,
// and opens the protocol that the chain makes of them.
void OpenPharmacyOrderIssueDocument(TPharmacyOrderInvCorInfo& Order);

// Windows that move stock. They answer whether anything was moved, and ArticleID is then the article that got
// the first lot. Required quantities are atomic units, 0 for none.
bool ExecuteNZOKToFreeSaleTransfer(int& ArticleID, int RequiredQuantity);
bool ExecuteArticlesFreeSaleTransfer(int& ArticleID, const QString& VeteranGroupLetter);
bool ExecuteArticlesNZOKCodesTransfer(int& ArticleID, const QString& MKB);

// Moves stock to a prescribed article from those that the fund takes for the same product. When IsAutomatic,
// the window shows only if they don't cover the quantity.
bool ExecuteLinkedNZOKArticlesTransfer(const QString& NZOKCode, bool IsSpecialSupplier, int RequiredQuantity,
                                       bool IsAutomatic);

// The first two move stock from one article of the fund to another, both chosen in the window. The third
// moves all stock whose codes the fund has changed.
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
void CountQuickInventory(); // uses the companion program for counting where that is installed
void EndQuickInventory();
TForm* NewOldInventoriesForm();
TForm* NewOldSalePriceProtocolsForm();

TForm* NewArticleAvailabilityForm();

// Consignment.
void ReturnConsignmentGoods();
void ShowConsignmentReports();

// What the editor of issue documents starts above its own floor. An empty hook takes its action away.
struct TIssueHooks {
    std::function<int(int InvCorID)> TransferToSale; // answers the sale's ID, or -1
    std::function<void(const TIzpisvane& Document)> PrintPackingList;
};
extern TIssueHooks IssueHooks;

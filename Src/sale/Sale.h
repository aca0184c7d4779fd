#pragma once

#include <functional>
#include <memory>

class TForm;
class TIzpisvane;
class TKeysAhead;
class TSale;
class TSaleSource;

// The counter as the rest of the program opens it. Whatever begins a sale checks the fiscal device first.

void ConnectSale(); // called once, when the program starts

TForm* NewSalesForm();
void RefreshOpenSalesLists();
void ShowSaleTotals(); // shows the sums of the customer at the counter

// Outside Ordinance N-18 one sale follows the other, until the user leaves an empty one.
void OpenDirectSaleEditor();
void OpenDirectSaleEditorFor(std::unique_ptr<TSaleSource> Source); // an e-prescription or an order
void OpenVeteranSaleEditor();
void OpenDrugSaleEditor();
void EnterCalledSales(TKeysAhead& Keys); // opens the direct sales that these keys have called for

// For the editor of issue documents. TransferIssueDocumentToSale opens a sale of a protocol's goods and
// answers its ID, or -1.
int TransferIssueDocumentToSale(int InvCorID);
void PrintIssuePackingList(const TIzpisvane& Document);

// How a sale's window ended.
struct TEnteredSale {
    bool IsConfirmed = false;
    int PrescriptionNo = 0; // the number that the sale gave to a doctor's prescription
};

// What the list of sales starts above its own floor. An empty hook takes its action away.
struct TSalesListHooks {
    std::function<void()> NewDrugSale;
    std::function<void(int SaleID)> EditDrugSale;
    std::function<bool(int SaleID)> PrintDrugSaleReceipt;
    std::function<bool(int SaleID)> VoidDrugSale;
    std::function<void()> RenumberDrugSales;

    std::function<TEnteredSale()> NewVeteranSale;
    std::function<void(int SaleID)> EditVeteranSale;
    std::function<void()> ResumeVeteranSale; // goes on from its recovery file

    // The editor and then the finishing dialog of a new wholesale. Source may be null.
    std::function<TEnteredSale(std::unique_ptr<TSaleSource> Source)> NewWholesale;
    std::function<void(int SaleID)> EditWholesale;
    std::function<void(TSale& Sale)> FinishWholesale; // shows the finishing dialog alone

    std::function<void(int SaleID)> RegisterLoyaltySale;
    std::function<std::unique_ptr<TSaleSource>()> SelectPartnerOrder; // null when the user gave up
    std::function<void(int SaleID)> AnnulDispense; // undoes what was dispensed on the e-prescription
};
extern TSalesListHooks SalesListHooks;

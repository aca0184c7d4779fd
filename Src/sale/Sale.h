#pragma once

#include <functional>
#include <memory>

class TForm;
class TIzpisvane;
class TKeysAhead;
class TSale;
class TSaleSource;

// The counter as the rest of the program opens it. Whatever begins a sale checks the fiscal device first.

void ConnectSale(); // once, when the program starts

TForm* NewSalesForm();
void RefreshOpenSalesLists();
void ShowSaleTotals(); // of the customer at the counter

// Outside Ordinance N-18 one sale follows the other, until the user leaves an empty one.
void OpenDirectSaleEditor();
void OpenDirectSaleEditorFor(std::unique_ptr<TSaleSource> Source); // one sale: an e-prescription, an order
void OpenVeteranSaleEditor();
void OpenDrugSaleEditor();
void EnterCalledSales(TKeysAhead& Keys); // the direct ones that these keys have called for

// For the editor of issue documents. The first opens a sale of a protocol's goods and answers its ID, or -1.
int TransferIssueDocumentToSale(int InvCorID);
void PrintIssuePackingList(const TIzpisvane& Document);

// How a sale's window ended.
struct TEnteredSale {
    bool IsConfirmed = false;
    int PrescriptionNo = 0; // that the sale got for a doctor's prescription
};

// What the list of sales starts above its own floor. An empty one takes its action away.
struct TSalesListHooks {
    std::function<void()> NewDrugSale;
    std::function<void(int SaleID)> EditDrugSale;
    std::function<bool(int SaleID)> PrintDrugSaleReceipt;
    std::function<bool(int SaleID)> VoidDrugSale;
    std::function<void()> RenumberDrugSales;

    std::function<TEnteredSale()> NewVeteranSale;
    std::function<void(int SaleID)> EditVeteranSale;
    std::function<void()> ResumeVeteranSale; // from its recovery file

    // With its finishing dialog, as is the next. Source may be null.
    std::function<TEnteredSale(std::unique_ptr<TSaleSource> Source)> NewWholesale;
    std::function<void(int SaleID)> EditWholesale;
    std::function<void(TSale& Sale)> FinishWholesale; // that dialog alone

    std::function<void(int SaleID)> RegisterLoyaltySale;
    std::function<std::unique_ptr<TSaleSource>()> SelectPartnerOrder; // null when the user gave up
    std::function<void(int SaleID)> AnnulDispense;                    // of its e-prescription
};
extern TSalesListHooks SalesListHooks;

#pragma once

#include <QDate>

#include <functional>
#include <memory>

class TForm;
class TSaleSource;

// The windows of the fund's prescriptions as the rest of the program opens them. Whatever begins a sale
// checks the fiscal device first.

void ConnectNZOKDialogs(); // called once, when the program starts

TForm* NewSalesNZOKForm();

void OpenNZOKSaleEditor();
// These answer whether a prescription was stored.
bool OpenNZOKSaleEditorFor(std::unique_ptr<TSaleSource> Source); // for an e-prescription
bool OpenNextChronicPart(int SaleID);                            // SaleID is the sale of the part before

// What the list starts above its own floor. An empty hook takes its action away.
struct TFundListHooks {
    std::function<void()> ShowFreePrescriptionCount;
    // Fetches the half-months for which the fund has announced an update.
    std::function<void()> RenewRequestedPeriods;
    std::function<bool()> DownloadFundDrugList; // fetches Spisak.xls
    std::function<void(QDate First, QDate Last)> ShowLotDataCheck;
};
inline TFundListHooks FundListHooks;

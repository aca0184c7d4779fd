#pragma once

#include <QDate>

#include <functional>
#include <memory>

class TForm;
class TSaleSource;

// The windows of the fund's prescriptions as the rest of the program opens them. Whatever begins a sale
// checks the fiscal device first.

void ConnectNZOKDialogs(); // once, when the program starts

TForm* NewSalesNZOKForm();

void OpenNZOKSaleEditor();
// True when a prescription was stored.
bool OpenNZOKSaleEditorFor(std::unique_ptr<TSaleSource> Source); // an e-prescription
bool OpenNextChronicPart(int SaleID);                            // of the part that was given

// What the list starts above its own floor. An empty one takes its action away.
struct TFundListHooks {
    std::function<void()> ShowFreePrescriptionCount;
    std::function<void()> RenewRequestedPeriods; // the half-months that the fund has announced
    std::function<bool()> DownloadFundDrugList;  // Spisak.xls
    std::function<void(QDate First, QDate Last)> ShowLotDataCheck;
};
inline TFundListHooks FundListHooks;

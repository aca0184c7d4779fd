#pragma once

#include <functional>
#include <memory>

class TSaleDocument;

// Credit notes and storno as the rest of the program opens them.

// From the menu: a new credit note for a retail sale, or a stored one by its number.
void OpenSaleCorrection();

// From a list of sales of any kind: a new storno (-1), or a stored one. True when it was confirmed.
bool OpenStornoOfSale(int SaleID, int CorrectionID = -1);

// Asks, and takes back with a storno a prescription that the fund has heard of. For pharmacies without
// Ordinance N-18, which delete their other prescriptions.
bool TakeBackReportedPrescription(int SaleID);

// For a sale that has brought points: raises where such sales may get no credit note, else tells who takes
// the points off.
void CheckPointsOfSale(int SaleID);

struct TCreditNoteHooks {
    // Loads a prescription of the fund.
    std::function<std::unique_ptr<TSaleDocument>(int SaleID)> LoadPrescription;
    std::function<std::unique_ptr<TSaleDocument>(int SaleID)> LoadDrugSale = {};
};
inline TCreditNoteHooks CreditNoteHooks;

#pragma once

#include <functional>
#include <memory>

class TSaleDocument;

// Credit notes and storno as the rest of the program opens them.

// From the menu: a new credit note for a retail sale, or a stored one by its number.
void OpenSaleCorrection();

// From a list of sales of any kind: a new storno (-1), or a stored one. True when it was confirmed.
bool OpenStornoOfSale(int SaleID, int CorrectionID = -1);

// Where Ordinance N-18 doesn't hold, other prescriptions are deleted; the fund has heard of this one. Asks
// first.
bool TakeBackReportedPrescription(int SaleID);

// Of a sale that has brought points: raises where such may get no credit note, else tells who takes them off.
void CheckPointsOfSale(int SaleID);

struct TCreditNoteHooks {
    std::function<std::unique_ptr<TSaleDocument>(int SaleID)> LoadPrescription; // of the fund
    std::function<std::unique_ptr<TSaleDocument>(int SaleID)> LoadDrugSale = {};
};
inline TCreditNoteHooks CreditNoteHooks;

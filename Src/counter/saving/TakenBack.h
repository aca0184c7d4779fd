#pragma once

#include <functional>
#include <vector>

// A stored sale that is deleted or voided, or of which a credit note brings something back.
struct TTakenBack {
    int SaleID;
    int CreditNoteID = -1; // none where the sale itself goes
};

// Whoever has told others of sales hears of it: the health system, a partner. It is called inside
// the unit of work that takes the sale back, a storno with a receipt once that has come out. What must be
// stored goes with it, what asks the user or a service goes into AfterCommit. Raising keeps the sale. Sales
// that are given up at the counter come here as well, so each looks first whether it has told anything.
inline std::vector<std::function<void(const TTakenBack& What)>> OnTakenBack;

void TellTakenBack(const TTakenBack& What); // a unit of work, or a part of one

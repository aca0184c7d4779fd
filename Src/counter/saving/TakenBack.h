#pragma once

#include <functional>
#include <vector>

// A stored sale that is deleted or voided, or goods of it that a credit note brings back.
struct TTakenBack {
    int SaleID;
    int CreditNoteID = -1; // -1 when the sale itself is taken back
};

// Called for everybody who has told others of sales, such as the health system or a partner. It is called
// inside the unit of work that takes the sale back; for a storno with a receipt, once that has come out. What
// must be stored goes with that unit, what asks the user or a service goes into AfterCommit. Raising keeps
// the sale. Sales that are given up at the counter come here as well, so each listener looks first whether it
// has told anything.
inline std::vector<std::function<void(const TTakenBack& What)>> OnTakenBack;

void TellTakenBack(const TTakenBack& What); // runs as a unit of work, or as a part of one

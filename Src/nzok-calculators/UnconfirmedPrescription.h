#pragma once

#include "Src/nzok-prescriptions/model/Prescription.h"

class TFundCalculation;

// The sale that a calculator makes: a prescription of the patient and the doctor who stand for those not yet
// entered. Its receipt is the calculator's.
class TUnconfirmedPrescription : public TPrescription {
public:
    explicit TUnconfirmedPrescription(TFundCalculation& Calc) : FCalc(Calc) {}

    // Begins anew with the calculator's lines, ready to be saved. False: the user stays to change them.
    bool TakeCalculation();
    void TellCalculation() const; // what was really given, and at which discounts
    void SendPacks();             // of a stored one

    TReceiptSource Receipt() const override;

private:
    void LoadNobody();
    bool AcceptShortages() const;
    void WarnOfLoweredDiscounts() const;

    TFundCalculation& FCalc;
};

// Where lines lack stock that articles of the same fund's code have, offers to move that over.
void OfferLinkedArticlesTransfer(const TFundCalculation& Calc);

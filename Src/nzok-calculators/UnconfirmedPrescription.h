#pragma once

#include "Src/nzok-prescriptions/model/Prescription.h"

class TFundCalculation;

// The sale that a calculator makes: a prescription of the patient and the doctor who stand for unknown ones.
// The receipt is made of the calculator's lines.
class TUnconfirmedPrescription : public TPrescription {
public:
    explicit TUnconfirmedPrescription(TFundCalculation& Calc) : FCalc(Calc) {}

    // Begins anew with the calculator's lines, ready to be saved. When false, the user stays to change them.
    bool TakeCalculation();
    void TellCalculation() const; // tells the calculator the quantities and discounts that were really given
    void SendPacks();             // for a stored prescription

    TReceiptSource Receipt() const override;

private:
    void LoadNobody();
    bool AcceptShortages() const;
    void WarnOfLoweredDiscounts() const;

    TFundCalculation& FCalc;
};

// When lines lack stock, offers to move some over from articles with the same code of the fund.
void OfferLinkedArticlesTransfer(const TFundCalculation& Calc);

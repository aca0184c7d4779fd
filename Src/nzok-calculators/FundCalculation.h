#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/fiscal/documents/N18Document.h"
#include "Src/nzok-calculators/CalculatorLine.h"

class TPrescription;

// What both calculators hold: lines, a discount on their sum and the way of paying. Nothing here writes to
// the database, not even where the lines are tried as a prescription against the lots.
class TFundCalculation {
public:
    explicit TFundCalculation(std::vector<TObjectColumn<TCalculatorLine>> Columns = {});

    TObjectList<TCalculatorLine> Items;
    TDiscountMethod DiscountMethod;
    double Discount = 0; // per cent of what the patient pays for all lines
    TPaymentType PaymentType = ptCash;
    TN18Document N18Document;
    bool ShowsLineDiscounts = true; // on the receipt

    QList<TCalculatorLine*> Lines() const; // those with an article
    TCalculatorLine* FindItemByArticle(int ArticleID) const;
    TCalculatorLine& AddLine();

    Currency PatientTotal() const; // before the discount on the sum
    Currency ReimbursationTotal() const;
    int FreeItemsCount() const;

    // What the patient would pay if the lines were sold now, three to a prescription. Where the pharmacy's
    // least margin lowers the discount on the sum, it is lowered here too.
    Currency GetTotalAfterDiscounts();

    // Three lines at most, spread over the lots as these are. What the lots lack is not given.
    void Prescribe(TPrescription& Prescription, const QList<TCalculatorLine*>& Chosen) const;

    TReceiptSource Receipt() const; // of no stored document
};

#pragma once

#include "Src/counter/blank/LotsForm.h"

// Lets the pharmacist choose the lots of a controlled drug, usually by the stickers on the packs.
class TSaleDrugQntDistributeDlgForm : public TLotsForm {
    Q_OBJECT

public:
    // Begins with what the lots have taken so far. When the pharmacist confirms, they have taken what he
    // chose: Quantity or less.
    static bool Execute(const TArticle& Article, QList<TLot>& Lots, int Quantity);

private:
    TSaleDrugQntDistributeDlgForm(const TArticle& Article, QList<TLot>& Lots, int Quantity);
};

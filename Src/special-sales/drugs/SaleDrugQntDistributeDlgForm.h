#pragma once

#include "Src/counter/blank/LotsForm.h"

// The pharmacist says which lots a controlled drug comes from, usually by the stickers on the packs.
class TSaleDrugQntDistributeDlgForm : public TLotsForm {
    Q_OBJECT

public:
    // Begins with what the lots have taken so far. When he confirms, they have taken what he chose: Quantity,
    // or less.
    static bool Execute(const TArticle& Article, QList<TLot>& Lots, int Quantity);

private:
    TSaleDrugQntDistributeDlgForm(const TArticle& Article, QList<TLot>& Lots, int Quantity);
};

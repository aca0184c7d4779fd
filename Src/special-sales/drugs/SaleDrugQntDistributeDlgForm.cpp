#include "Src/special-sales/drugs/SaleDrugQntDistributeDlgForm.h"

#include "Src/nomenclatures/articles/Article.h"

// Proposes lots: a higher quantity is taken from the oldest ones. A lower one is given back to them in whole
// packs, and the user adds the rest.
TSaleDrugQntDistributeDlgForm::TSaleDrugQntDistributeDlgForm(const TArticle& Article, QList<TLot>& Lots,
                                                             int Quantity)
    : TLotsForm(Article, Lots, nullptr)
{
    const int Pack = std::max(1, Article.AtomicMeasureFactor());
    const int Requested = std::min(Quantity, TotalAvailable(Lots));
    const int More = Requested - TotalTaken(Lots);
    Pour(Lots, More >= 0 ? More : (More - Pack + 1) / Pack * Pack);
    FGrid->AllowStickerChange();
    LayOut();
    Propose(Requested, "доставки");
}

bool TSaleDrugQntDistributeDlgForm::Execute(const TArticle& Article, QList<TLot>& Lots, int Quantity)
{
    return TSaleDrugQntDistributeDlgForm(Article, Lots, Quantity).ShowModal() == mrOk;
}

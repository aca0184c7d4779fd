#include "Src/orders/chain/ChainOrderQuantitiesForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/lists/DownOnEnter.h"

#include <cmath>

namespace {

// What this pharmacy has itself, and may sell from that store.
QString OwnStock(const TOrderLine& Line, TDeliveryKind Store)
{
    const auto Own = OpenQuery(R"(SELECT SUM(QUANTITY_LEFT) UNITS, MIN(EXPIRY_DATE) EXPIRY_DATE
                                  FROM LOT
                                  WHERE ARTICLE_ID = :ARTICLE AND QUANTITY_LEFT > 0 AND COALESCE(IS_BLOCKED, 'F') = 'F'
                                        AND COALESCE(IS_NOT_FOR_SALE, 'F') = 'F'
                                        AND IIF(DEL_TYPE_ID = 2, 2, 1) = :STORE)",
                               {{"ARTICLE", Line.Article.ID}, {"STORE", StoreID(Store)}});
    const QDateTime Expiry = (*Own)["EXPIRY_DATE"].AsDateTime();
    return Format("Нал.: %.2f / Ср. годност: %s",
                  {(*Own)["UNITS"].AsInteger() / double(Line.Article.UnitsInPack),
                   Expiry.isValid() ? Expiry.toString("dd.MM.yyyy") : QString(" - ")});
}

} // namespace

int PacksWanted(const TOrderLine& Line)
{
    return static_cast<int>(std::ceil(double(Line.Ordered) / Line.Article.MeasuresInPack));
}

TChainOrderQuantitiesForm::TChainOrderQuantitiesForm(const TOrderLine& Line, TDeliveryKind Store,
                                                     TSiteStocks& Stocks, QWidget* Owner)
    : TGridForm(Format("Наличности в обекти от веригата /%d/ %s", {PacksWanted(Line), Line.Article.Name}),
                Owner),
      FWanted(PacksWanted(Line)),
      FStocks(Stocks)
{
    ShowObjects(*dgrQuantities, FStocks);
    acAutoDistribute->setToolTip("Разпредели автоматично количествата по обекти");
    lblQuantityLeft->setText(OwnStock(Line, Store));
    lblQuantityLeft->setToolTip("Наличност в текущия обект");
    ServeGrid(dgrQuantities);
    DownOnEnter(*dgrQuantities);
    Lay({{dgrQuantities}, {lblQuantityLeft}, {acAutoDistribute, acOk, acCancel}});
    FitToColumns();
    FormStore.RestorePlacement();
    dgrQuantities->SetCurrentField("QUANTITY_ORDERED_PACKS");
    dgrQuantities->setFocus();
}

void TChainOrderQuantitiesForm::acAutoDistributeExecute()
{
    FStocks.Distribute(FWanted);
    RefreshInPlace(*dgrQuantities->DataSet());
}

void TChainOrderQuantitiesForm::acOkExecute()
{
    dgrQuantities->DataSet()->CheckBrowse();
    CloseWith(mrOk);
}

bool ExecuteChainOrderQuantities(const TOrderLine& Line, TDeliveryKind Store, TChainStock& Chain,
                                 bool IsAutomatic, QWidget* Owner)
{
    TSiteStocks Stocks;
    Chain.Load(Line.Article.ID, Stocks);
    if (IsAutomatic) {
        Stocks.Distribute(PacksWanted(Line));
    } else if (Stocks.Count() == 0) {
        ShowInfo("Не са открити данни за наличности в рамките за веригата за избраната стока!");
        return false;
    } else if (TChainOrderQuantitiesForm(Line, Store, Stocks, Owner).ShowModal() != mrOk) {
        return false;
    }
    Chain.Save(Line.Article.ID, Stocks);
    return true;
}

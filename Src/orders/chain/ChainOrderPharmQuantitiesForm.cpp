#include "Src/orders/chain/ChainOrderPharmQuantitiesForm.h"

#include "Src/shared-ui/forms/ActionStates.h"

#include <QSignalBlocker>

TChainOrderPharmQuantitiesForm::TChainOrderPharmQuantitiesForm(TChainStock& Chain,
                                                               std::function<void(int ArticleID)> Edit,
                                                               std::function<bool(int PharmID)> Send,
                                                               QWidget* Owner)
    : TGridForm("Заявка към обект от веригата", Owner),
      FChain(Chain),
      FEdit(std::move(Edit)),
      FSend(std::move(Send))
{
    ShowPharmacies();
    ServeGrid(dgrQuantities);
    Lay({{"Обект :", cbxPharmacies}, {dgrQuantities}, {acEditOrderedQuantities, acSend, acClose}});
    connect(cbxPharmacies, &QComboBox::currentIndexChanged, this, &TChainOrderPharmQuantitiesForm::ShowGoods);
    EnableWhen({acEditOrderedQuantities, acSend}, [this] { return !FGoods->IsEmpty(); });
    FitToColumns();
    FormStore.RestorePlacement();
    dgrQuantities->setFocus();
}

bool TChainOrderPharmQuantitiesForm::ShowPharmacies()
{
    const int Current = cbxPharmacies->currentData().toInt();
    {
        const QSignalBlocker Quiet(cbxPharmacies);
        cbxPharmacies->clear();
        for (const auto& [Name, ID] : FChain.Ordered())
            cbxPharmacies->addItem(Name, ID);
        cbxPharmacies->setCurrentIndex(qMax(0, cbxPharmacies->findData(Current)));
    }
    ShowGoods();
    return cbxPharmacies->count() > 0;
}

void TChainOrderPharmQuantitiesForm::ShowGoods()
{
    auto Goods = FChain.OpenGoodsOf(cbxPharmacies->currentData().toInt());
    dgrQuantities->SetDataSet(Goods.get());
    FGoods = std::move(Goods);
}

void TChainOrderPharmQuantitiesForm::acEditOrderedQuantitiesExecute()
{
    const int ArticleID = (*FGoods)["ARTICLE_ID"].AsInteger();
    FEdit(ArticleID);
    ShowPharmacies();
    FGoods->Locate("ARTICLE_ID", ArticleID);
}

void TChainOrderPharmQuantitiesForm::acSendExecute()
{
    if (FSend(cbxPharmacies->currentData().toInt()) && !ShowPharmacies())
        CloseWith(mrOk);
}

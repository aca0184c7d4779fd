#include "Src/deliveries/Deliveries.h"

#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/deliveries/receipt/PseudoSaleLotForm.h"

void ReceiveFreeSaleGoods()
{
    ReceiveGoods(dkFreeSale);
}

void ReceiveNZOKGoods()
{
    ReceiveGoods(dkNZOK);
}

void ReceiveConsignmentGoods()
{
    ReceiveGoods(dkConsignment);
}

std::optional<TGeneratedLot> GeneratePseudoSaleLot(const QString& DiseaseCode, QDate PrescriptionDate)
{
    return TGeneratePseudoSaleDeliveryItemForm(DiseaseCode, PrescriptionDate).Execute();
}

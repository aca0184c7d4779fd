#include "Src/sale/editor/BuyerDeliveryFile.h"

#include "Library/values/Rounding.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/stock/issues/DeliveryFileWriter.h"

static TDeliveryFileWriter::TLot DeliveredLot(const TDeliverySale& Part)
{
    const TSaleItem& Line = Part.SaleItem();
    const int Factor = Line.AtomicFactor();
    const double WithVAT = 1 + Part.VAT / 100;
    return {.ArticleID = Line.Article.ID(),
            .ArticleName = Line.Article.CYR_NAME(),
            .Quantity = Part.GivenQuantity(),
            .PackFactor = Factor,
            .AtomicMeasureName = Line.Article.AtomicMeasureName(),
            .ListPrice = std::max(Part.UnitSalePrice(), Currency(0.01)) / WithVAT,
            .Price = RoundCurrencyTo2(rmHalfUp, Part.TotalPrice() * Factor / Part.GivenQuantity()) / WithVAT,
            .ExpiryDate = Part.ExpiryDate,
            .ParcelNo = Part.ParcelNo,
            .CertificateNo = GetQueryValue("SELECT CERTIFICATE_NO FROM DELIVERY_ITEM WHERE ID = :ID",
                                           {{"ID", Part.DeliveryItemID}})
                                 .toString(),
            .SalePrice = Part.UnitSalePrice()};
}

QStringList WriteBuyerDeliveryFile(const TSale& Sale, const QString& FileName)
{
    TDeliveryFileWriter File;
    for (const TSaleItem& Line : Sale.Items) {
        if (!Line.Article.HasAtomicMeasure())
            ShowErrorFmt("Стока с код %d няма атомарна мярка!", {Line.Article.ID()});
        for (const TDeliverySale& Part : Line.DeliverySales)
            File.Add(DeliveredLot(Part));
    }
    return File.Save(FileName);
}

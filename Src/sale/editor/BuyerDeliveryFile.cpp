#include "Src/sale/editor/BuyerDeliveryFile.h"

#include "Library/dialogs/MemoDialog.h"
#include "Library/values/Rounding.h"
#include "Platform/forms/FileDialogs.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/sale/editor/SaleEditorForm.h"
#include "Src/sale/model/SaleArithmetic.h"
#include "Src/stock/issues/DeliveryFileWriter.h"

#include <QDir>

static constexpr char DeliveryFileEnding[] = ".S$$";

static TDeliveryFileWriter::TLot DeliveredLot(const TDeliverySale& Part)
{
    const TSaleItem& Line = Part.SaleItem();
    const int Factor = Line.AtomicFactor();
    const double WithVAT = 1 + Part.VAT / 100;
    const Currency Price = RoundCurrencyTo2(rmHalfUp, Part.TotalPrice() * Factor / Part.GivenQuantity());
    const TSale& Sale = Line.Sale();
    const double SaleDiscount = Sale.IsVeteranSale() ? 0 : Sale.Discount(); // the state pays for veterans
    return {.ArticleID = Line.Article.ID(),
            .ArticleName = Line.Article.CYR_NAME(),
            .Quantity = Part.GivenQuantity(),
            .PackFactor = Factor,
            .AtomicMeasureName = Line.Article.AtomicMeasureName(),
            .ListPrice = std::max(Part.UnitSalePrice(), Currency(0.01)) / WithVAT,
            .Price = Currency(Discounted(Price, SaleDiscount, Sale.DiscountMethod()) / WithVAT),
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

QString GetDeliveryFileName(const TSale& Sale)
{
    if (!Sale.InvoiceNo().isNull())
        return Sale.InvoiceNo().toString() + DeliveryFileEnding;
    return Sale.IsNew() ? QString() : QString::number(Sale.DocumentNo()) + DeliveryFileEnding;
}

void ExportBuyerDeliveryFile(const TSale& Sale)
{
    const QString FileName = AskSaveFile("Експорт", GetDeliveryFileName(Sale),
                                         {"Файл за автоматично завеждане (*.S$$)", "Всички файлове (*.*)"});
    if (FileName.isEmpty())
        return;
    const QStringList Warnings = WriteBuyerDeliveryFile(Sale, FileName);
    if (Warnings.isEmpty())
        ShowInfo("Експортирането на данни приключи успешно!");
    ShowLines("Предупреждения", Warnings);
}

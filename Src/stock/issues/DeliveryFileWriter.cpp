#include "Src/stock/issues/DeliveryFileWriter.h"

#include "Library/values/Rounding.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Format.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/devices/FiscalTexts.h"
#include "Src/stock/issues/Izpisvane.h"

namespace {

QByteArray DeliveryText(const QString& Text, int Length)
{
    QString Cut = Text.left(Length);
    for (QChar& Char : Cut)
        if (Char < ' ') // such a sign would end the field or the record
            Char = ' ';
    return ToWin1251(Cut);
}

QByteArray DeliveryPrice(Currency Price)
{
    return FormatAmount(Price).toLatin1();
}

} // namespace

void TDeliveryFileWriter::Add(const TLot& Lot)
{
    const QByteArrayList Fields = {
        QByteArray::number(Lot.ArticleID) + 'S',
        DeliveryText(Lot.ArticleName, 64),
        QByteArray::number((Lot.Quantity + Lot.PackFactor - 1) / Lot.PackFactor),
        ToMik(u"БР"),
        DeliveryPrice(Lot.ListPrice),
        DeliveryPrice(Lot.Price),
        Lot.ExpiryDate.toString("yyyyMMdd").toLatin1(),
        DeliveryText(Lot.ParcelNo, 12),
        DeliveryText(Lot.CertificateNo, 21),
        DeliveryPrice(Lot.SalePrice),
    };
    FRecords += Fields.join('\t') + "\t\r\n";
    if (Lot.Quantity % Lot.PackFactor != 0)
        FBrokenPacks << Format(
            "Код: %d Наименование: %s Партида: %s Количество: %d %s",
            {Lot.ArticleID, Lot.ArticleName, Lot.ParcelNo, Lot.Quantity, Lot.AtomicMeasureName});
}

QStringList TDeliveryFileWriter::Save(const QString& FileName) const
{
    WriteFile(FileName, [this](QIODevice& File) { WriteAll(File, FRecords); });
    if (FBrokenPacks.isEmpty())
        return {};
    return QStringList(
               "Изписаното количество от дадените по долу стоки не е цяла опаковка!\r\n"
               "То ще бъде закръглено нагоре, до цяло число опаковки!\r\n"
               "След автоматично завеждане, влезте в доставката и поправете количествата на верните!\r\n") +
           FBrokenPacks;
}

QStringList ExportToDeliveryFile(const TIzpisvane& Document, const QString& FileName)
{
    TDeliveryFileWriter File;
    for (const TIzpisvaneArticle& Article : Document.Articles)
        for (const TIzpisvaneArticleItem& Lot : Article.Items) {
            if (Lot.GivenQuantity == 0)
                continue;
            const Currency Price = Lot.BuyPrice / (1 + Article.VAT / 100);
            const bool AsSupplier = AppOptions->UseSupplierUnitPriceInDischargeExports() &&
                                    RoundCurrencyTo2(rmHalfUp, Lot.SupplierUnitPrice) > 0;
            File.Add({.ArticleID = Article.ArticleID,
                      .ArticleName = Article.ArticleName,
                      .Quantity = Lot.GivenQuantity,
                      .PackFactor = Article.PackFactor(),
                      .AtomicMeasureName = Article.AtomicMeasure().Name,
                      .ListPrice = AsSupplier ? Lot.SupplierUnitPrice : Price,
                      .Price = Price,
                      .ExpiryDate = Lot.ExpiryDate,
                      .ParcelNo = Lot.ParcelNo,
                      .CertificateNo = {},
                      .SalePrice = Lot.SalePrice});
        }
    return File.Save(FileName);
}

#include "Src/sale/editor/BuyerDeliveryFile.h"

#include "Library/values/Rounding.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/sale/model/RetailSale.h"

namespace {

QByteArray DeliveryText(const QString& Text, int Length)
{
    QString Cut = Text.left(Length);
    for (QChar& Char : Cut)
        if (Char < ' ') // would end the field or the record
            Char = ' ';
    return ToWin1251(Cut);
}

QByteArray DeliveryPrice(Currency Price)
{
    return QByteArray::number(RoundCurrencyTo2(rmHalfUp, Price).ToDouble(), 'f', 2);
}

QByteArray DeliveryRecord(const TDeliverySale& Part)
{
    const TSaleItem& Line = Part.SaleItem();
    const int Factor = Line.AtomicFactor();
    const double WithVAT = 1 + Part.VAT / 100;
    const QString Certificate = GetQueryValue("SELECT CERTIFICATE_NO FROM DELIVERY_ITEM WHERE ID = :ID",
                                              {{"ID", Part.DeliveryItemID}})
                                    .toString();
    const QByteArrayList Fields = {
        QByteArray::number(Line.Article.ID()) + 'S',
        DeliveryText(Line.Article.CYR_NAME(), 64),
        QByteArray::number((Part.GivenQuantity() + Factor - 1) / Factor),
        ToMik(u"БР"),
        DeliveryPrice(std::max(Part.UnitSalePrice(), Currency(0.01)) / WithVAT),
        DeliveryPrice(RoundCurrencyTo2(rmHalfUp, Part.TotalPrice() * Factor / Part.GivenQuantity()) /
                      WithVAT),
        Part.ExpiryDate.toString("yyyyMMdd").toLatin1(),
        DeliveryText(Part.ParcelNo, 12),
        DeliveryText(Certificate, 21),
        DeliveryPrice(Part.UnitSalePrice()),
    };
    return Fields.join('\t') + "\t\r\n";
}

} // namespace

QStringList WriteBuyerDeliveryFile(const TSale& Sale, const QString& FileName)
{
    QByteArray Records;
    QStringList Warnings;
    for (const TSaleItem& Line : Sale.Items) {
        if (!Line.Article.HasAtomicMeasure())
            ShowErrorFmt("Стока с код %d няма атомарна мярка!", {Line.Article.ID()});
        for (const TDeliverySale& Part : Line.DeliverySales) {
            Records += DeliveryRecord(Part);
            if (Part.GivenQuantity() % Line.AtomicFactor() != 0)
                Warnings << Format("Код: %d Наименование: %s Партида: %s Количество: %d %s",
                                   {Line.Article.ID(), Line.Article.CYR_NAME(), Part.ParcelNo,
                                    Part.GivenQuantity(), Line.Article.AtomicMeasureName()});
        }
    }
    WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Records); });
    if (!Warnings.isEmpty())
        Warnings.prepend("Изписаното количество от дадените по долу стоки не е цяла опаковка!\r\n"
                         "То ще бъде закръглено нагоре, до цяло число опаковки!\r\n"
                         "След автоматично завеждане, влезте в доставката и поправете количествата на "
                         "верните!\r\n");
    return Warnings;
}

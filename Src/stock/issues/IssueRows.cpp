#include "Src/stock/issues/IssueRows.h"

#include "Platform/values/Format.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/reports/NamedReports.h"

#include <QScopedValueRollback>

TIssueRows::TIssueRows(const TIzpisvane& Document)
    : TMemTable({{"ARTICLE_ID", TFieldType::Integer},
                 {"ARTICLE_NAME", TFieldType::String},
                 {"NZOK_CODE", TFieldType::String},
                 {"GIVEN_QUANTITY", TFieldType::Integer},
                 {"GIVEN_QUANTITY_VISUAL", TFieldType::String},
                 {"MEASURE_ID", TFieldType::Integer},
                 {"MEASURE_NAME", TFieldType::String},
                 {"MEASURE_ID_PACK", TFieldType::Integer},
                 {"MEASURE_NAME_PACK", TFieldType::String},
                 {"BUY_PRICE_NO_VAT", TFieldType::Currency},
                 {"VAT", TFieldType::Currency},
                 {"BUY_PRICE", TFieldType::Currency},
                 {"SALE_PRICE", TFieldType::Currency},
                 {"ATOMIC_FACTOR", TFieldType::Integer},
                 {"EMVS_PRODUCT", TFieldType::String},
                 {"EMVS_BARCODES_STATUS", TFieldType::Integer},
                 {"EMVS_BARCODES_INFO", TFieldType::String},
                 {"QUANTITY_AS_FRACTION", TFieldType::String},
                 {"PACK_PRICE_NO_VAT", TFieldType::Currency},
                 {"PARCELS", TFieldType::String}}),
      Document(Document)
{
    Open();
    Fill();
}

static QString ParcelsOf(const TIzpisvaneArticle& Article)
{
    QStringList Parcels;
    for (const TIzpisvaneArticleItem& Lot : Article.Items)
        if (Lot.GivenQuantity != 0)
            Parcels += (Lot.ParcelNo + ' ' + Lot.ExpiryDate.toString("MM.yyyy")).trimmed();
    Parcels.removeAll(QString()); // lots without batch and expiry
    Parcels.removeDuplicates();
    return Parcels.join(", ");
}

void TIssueRows::Fill()
{
    Refill([this] {
        for (const TIzpisvaneArticle& A : Document.Articles) {
            if (A.GivenQuantity() == 0)
                continue;
            const TArticleMeasure Atomic = A.AtomicMeasure(), Pack = A.PackMeasure();
            const bool HasPacks = A.IsEMVSProduct;
            AppendRow(
                {A.ArticleID,
                 A.ArticleName,
                 A.NZOKCode,
                 A.GivenQuantity(),
                 A.QuantityText(A.GivenQuantity()),
                 Atomic.ID,
                 Atomic.Name,
                 Pack.ID,
                 Pack.ShortName,
                 A.TotalBuyPriceNoVAT(),
                 A.TotalBuyPrice() - A.TotalBuyPriceNoVAT(),
                 A.TotalBuyPrice(),
                 A.TotalSalePrice(),
                 Atomic.Factor,
                 HasPacks ? "T" : "F",
                 HasPacks ? int(A.EMVSInfo.GetBarcodesStatus()) : -1,
                 HasPacks ? Format("%d / %d", {A.EMVSInfo.ItemsCount(), A.EMVSPacksNeeded()}) : QString(),
                 QuantityAsFraction(A.GivenQuantity(), A.PackFactor()),
                 A.TotalBuyPriceNoVAT() * A.PackFactor() / A.GivenQuantity(),
                 ParcelsOf(A)});
        }
    });
}

void TIssueRows::Print()
{
    const auto Run = [this](bool AsInvoice) {
        const QScopedValueRollback Pass(PrintAsInvoice, AsInvoice);
        if (AppOptions->UseExtendedDischargePreview())
            RunNamedReport("Единично изписване - по партиди", Qt::ShiftModifier | Qt::ControlModifier,
                           Format("i%dap%s", {Document.ID, AsInvoice ? "T" : "F"}));
        else
            PrintNamedDocument("Единично изписване", *this);
    };
    Run(false);
    if (Document.HasInvoice())
        Run(true);
}

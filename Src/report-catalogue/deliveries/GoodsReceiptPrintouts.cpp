#include "Src/report-catalogue/deliveries/DeliveryReports.h"

#include "Platform/data/DataSet.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/Printouts.h"
#include "Src/fiscal/documents/FiscalWords.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/reports/ReportClasses.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

// What the printouts of a stored delivery share.
class TDeliveryPrintout : public TCatalogueReport {
protected:
    const TDelivery& Delivery() const { return Document<TDelivery>(); }
    TParams OfDelivery() const { return {{"DELIVERY_ID", Delivery().ID()}}; }

    void AddHeader(const QString& Pipeline)
    {
        AddQuery(
            Pipeline,
            R"(SELECT D.*, U.NAME USER_NAME, T.NAME TYPE_NAME, S.NAME SUPPLIER_NAME, S.ADDRESS, S.BULSTAT, S.TEL
               FROM DELIVERY D
               JOIN N_DELIVERY_TYPE T ON T.ID = D.DEL_TYPE_ID
               JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
               LEFT JOIN APP_USER U ON U.ID = D.USER_ID
               WHERE D.ID = :DELIVERY_ID)",
            OfDelivery());
        AddCompany();
        AddValues({{"DataNaPla6tane", Delivery().PAYMENT_DATE()},
                   {"Comment", MaskFiscalWords(Delivery().REMARK())}});
    }
};

class TDostavkaReportData : public TDeliveryPrintout {
    void DataModuleCreate() override
    {
        const TAppAdvancedOptions& Options = *AppOptions->AdvancedOptions();
        const bool WithStock = Options.ShowTotalArticleQuantityLeftInDeliveryPreview();
        AddHeader("DBDostavka");
        AddQuery(
            "DBDostavkaDetail",
            QString(
                R"(SELECT SP.*, AG.NAME GROUP_NAME, A.BARCODE1 ARTICLE_BARCODE1, A.BARCODE2 ARTICLE_BARCODE2,
                          IIF(COALESCE(A.BARCODE1, A.BARCODE2) IS NULL, 'F', 'T') HAS_BARCODE,
                          %1 TOTAL_ARTICLE_QUANTITY
                   FROM SP_SPR_SKLADOVA_RAZPISKA%2 (:DELIVERY_ID) SP
                   %3
                   LEFT JOIN ARTICLE A ON A.ID = SP.ARTICLE_ID
                   LEFT JOIN ARTICLE_GROUP AG ON AG.ID = A.GROUP_ID
                   ORDER BY %4)")
                .arg(
                    WithStock ? "Q.TOTAL_QUANTITY_LEFT" : "0",
                    GeneralOptions->UseFirstSalePricesInDeliveryPreview() ? "1" : "",
                    WithStock
                        ? "LEFT JOIN (SELECT * FROM SP_SPR_SKL_RAZ_QNTS (:DELIVERY_ID)) Q ON Q.ARTICLE_ID = SP.ARTICLE_ID"
                        : "",
                    Options.ShowDeliveryArticleNamesAlphabeticallyOnScreenReport() ? "SP.ARTICLE_CYR_NAME"
                                                                                   : "SP.DELIVERY_ITEM_ID"),
            OfDelivery());
        AddValues({{"TotalBuyPrice", Delivery().TOTAL_BUY_PRICE()},
                   {"TotalBuyPriceVat", Delivery().TOTAL_BUY_PRICE_VAT()},
                   {"UseBoldLinesWhenArticleHasBarcode",
                    FlagText(Options.UseBoldLinesWhenArticleHasbarcodeInSingleDeliveryReport())},
                   {"DisplayBarcodeInsteadOfShelf",
                    FlagText(Options.DisplayBarcodeInsteadOfShelfInSingleDeliveryReport())}});
    }
};

class TSkladovaRazpiskaZaqvkaReportData : public TDeliveryPrintout {
    void DataModuleCreate() override
    {
        AddHeader("DBSkladovaRazpiskaZaqvka");
        AddQuery("DBSkladovaRazpiskaZaqvkaDetail", R"(SELECT SP.*, A.GENERICA, A.ACTIVE_QUANTITY
                                                      FROM SP_SPR_SKLADOVA_RAZPISKA (:DELIVERY_ID) SP
                                                      LEFT JOIN ARTICLE A ON A.ID = SP.ARTICLE_ID)",
                 OfDelivery());
        AddValues({{"PharmacyNo", GeneralOptions->PHARMACY_NO()},
                   {"PharmacyAddress", GeneralOptions->PHARMACY_ADDRESS()},
                   {"PharmacyPhone", GeneralOptions->TEL()}});
    }
};

class TAutoOrderReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const auto& Delivery = Document<TAutoDeliveryPrintout>();
        Report.AddPipeline("DBAutoOrder", Delivery.Lines);
        AddCompany();
        const int Kind = StoreID(Delivery.Kind) - 1; // layouts count from 0
        AddValues({{"Nomer Faktura", Delivery.InvoiceNo}, {"Tip Dostavka", Kind}});
    }
};

class TDeliveryCorrectionInvoiceReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const auto& Correction = Document<TDeliveryCorrectionPrintout>();
        const TParams Of{{"INV_COR_ID", Correction.ID}};
        AddQuery("DBDeliveryCorrectionInvoice", R"(
            SELECT IC.*, U.NAME USER_NAME, T.NAME TYPE_NAME, S.NAME SUPPLIER_NAME, S.ADDRESS, S.BULSTAT,
                   D.DOCUMENT_NO DELIVERY_DOCUMENT_NO, D.DEL_TYPE_ID
            FROM INV_COR IC
            JOIN DELIVERY D ON D.ID = IC.DELIVERY_ID
            JOIN N_DELIVERY_TYPE T ON T.ID = D.DEL_TYPE_ID
            JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
            LEFT JOIN APP_USER U ON U.ID = IC.USER_ID
            WHERE IC.ID = :INV_COR_ID)",
                 Of);
        AddQuery("DBDeliveryCorrectionInvoiceDetail", "SELECT * FROM SP_SPR_KOR_SKLAD_RAZPISKA (:INV_COR_ID)",
                 Of);
        AddCompany();
        AddValues({{"InvoiceNo", Correction.InvoiceNo},
                   {"InvoiceDate", Correction.InvoiceDate},
                   {"Comment", MaskFiscalWords(Correction.Remark)}});
    }
};

} // namespace

void RegisterGoodsReceiptPrintouts()
{
    RegisterReportDataClassNoParams<TDostavkaReportData>("Складова разписка");
    RegisterReportDataClassNoParams<TSkladovaRazpiskaZaqvkaReportData>("Складова разписка - Заявка");
    RegisterReportDataClassNoParams<TAutoOrderReportData>("Автоматична доставка");
    RegisterReportDataClassNoParams<TDeliveryCorrectionInvoiceReportData>("Корекционна складова разписка");
}

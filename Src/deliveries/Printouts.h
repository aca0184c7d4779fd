#pragma once

#include "Src/deliveries/payments/DeliveryPaymentType.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

#include <QDate>
#include <QObject>

class TDataSet;

// What windows hand over when they print a paper of the
// supply side. A goods receipt is printed from its TDelivery.
//
//     TOrderPrintout Order(Lines, SupplierID);
//     PreviewReport("Заявка за доставка", &Order);

// "Заявка за доставка". The lines have ARTICLE_ID, ARTICLE_NAME, NZOK_CODE, GENERICA, ACTIVE_QUANTITY,
// AUTO_DELIVERY_MEASURE_NAME, QUANTITY_ORDERED and QUANTITY_LEFT, and may have BUY_PRICE with
// SUPPLIER_NAME, who delivered them last, or SRC_SUPPLIER_NAME, who is chosen. Goods that aren't among our
// articles go by their SUPPL_ARTICLE_NAME.
struct TOrderPrintout : QObject {
    TOrderPrintout(TDataSet& Lines, int SupplierID) : Lines(Lines), SupplierID(SupplierID) {}

    TDataSet& Lines;
    int SupplierID;
    bool ShowPrice = false;
};

// "Автоматична доставка", before its lines are stored. They have DEL_CODE, ARTICLE_NAME_INV, ARTICLE_NAME,
// PARCEL_NO, EXPIRY_DATE, QUANTITY, SUPPLIER_UNIT_PRICE, SUPPLIER_UNIT_DPRICE_WITH_VAT, SALE_PRICE,
// TOTAL_SUNIT_DPRICE_VAT and TOTAL_SALE_PRICE.
struct TAutoDeliveryPrintout : QObject {
    explicit TAutoDeliveryPrintout(TDataSet& Lines) : Lines(Lines) {}

    TDataSet& Lines;
    QString InvoiceNo;
    TDeliveryKind Kind = dkFreeSale;
};

// "Корекционна складова разписка", once the correction is stored.
struct TDeliveryCorrectionPrintout : QObject {
    int ID = -1;
    QString InvoiceNo;
    QDate InvoiceDate;
    QString Remark;
};

// "Стойностно кредитно известие"
struct TSupplierCreditNotePrintout : QObject {
    QDate DocumentDate;
    QString SupplierName;
    QString InvoiceNo;
    QDate InvoiceDate;
    QString Note;
    Currency Amount; // with VAT
    TDeliveryPaymentType PaymentType = dpCash;
};

#pragma once

#include "Library/freeform/FreeFormObject.h"

#include <QDate>

// The data that the user confirms before an electronic invoice is made from a notice of the fund.
class TEDocumentInvoiceInfo : public TFreeForm<TEDocumentInvoiceInfo> {
    Q_OBJECT
    PUBLISHED(QString, EDocumentInvoiceNo)
    PUBLISHED(QDate, EDocumentDate)
    PUBLISHED(QString, PharmacyContractNo)
    PUBLISHED(QDate, PharmacyContractDate)
    PUBLISHED(QString, NZOKPharmacyNo)
    PUBLISHED(int, MonthlyNotificationID, -1)

public:
    TEDocumentInvoiceInfo();

    TDialogControls GetDialogControls() const override;
    void Validate() override;
};

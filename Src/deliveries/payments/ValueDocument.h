#pragma once

#include "Platform/values/Currency.h"
#include "Platform/values/PublishedKind.h"
#include "Src/deliveries/payments/DeliveryPaymentType.h"

#include <QDate>

class TRecordTable;

// Money that comes back without goods: a supplier's credit note, or a producer's compensation for a period.
class TValueDocument : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(int, DEL_TYPE_ID)
    PUBLISHED(int, DOCUMENT_NO) // counted within the type of stock
    PUBLISHED(QDate, DOCUMENT_DATE)
    PUBLISHED(int, PartyID)
    PUBLISHED(QDate, START_DATE)
    PUBLISHED(QDate, END_DATE)
    PUBLISHED(QString, INVOICE_NO)
    PUBLISHED(QDate, INVOICE_DATE)
    PUBLISHED(QString, NOTE)
    PUBLISHED(Currency, AMOUNT)
    PUBLISHED_KIND(TDeliveryPaymentType, DEL_PAYMENT_TYPE_ID, dpCash)
    PUBLISHED(int, USER_ID)

public:
    enum class EKind { CreditNote, Compensation };

    TValueDocument(EKind Kind, bool IsNZOK);
    void SetDEL_PAYMENT_TYPE_ID(TDeliveryPaymentType Type) { Publish(FDEL_PAYMENT_TYPE_ID, Type); }

    const bool IsCreditNote;
    bool IsNZOK() const { return DEL_TYPE_ID() == 2; }
    bool IsNew() const { return ID() <= 0; }
    QString Caption() const;

    // Asks the user for a number, and loads its document if there is one; false when he gave up.
    bool SelectDocumentNo();
    void Save(); // deletes a document over 0

private:
    const TRecordTable& Table() const;
    int FindStored() const;
};

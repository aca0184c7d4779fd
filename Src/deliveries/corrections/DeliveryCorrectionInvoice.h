#pragma once

#include "Platform/values/Published.h"
#include "Src/deliveries/corrections/CorrectedLot.h"

#include <QDateTime>

// A supplier's invoice that corrects a delivery afterwards. A corrected quantity changes what is left of the
// lot; a corrected price stays in the document, and whoever wants the lot's buy price adds it.
class TDeliveryCorrectionInvoice : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(int, DOCUMENT_TYPE_ID)
    PUBLISHED(int, USER_ID, -1)
    PUBLISHED(int, DELIVERY_ID, -1)
    PUBLISHED(int, DOCUMENT_NO)
    PUBLISHED(QDateTime, DOCUMENT_DATE)
    PUBLISHED(QString, REMARK)
    PUBLISHED(QString, INVOICE_NO)
    PUBLISHED(QDate, INVOICE_DATE)
    PUBLISHED(int, SespaInvCorTypeID) // what the drug agency is told; 0 for nothing

public:
    explicit TDeliveryCorrectionInvoice(TDeliveryKind Kind); // free sale or the fund

    TCorrectedLots Lots;

    TDeliveryKind Kind() const;
    bool IsNew() const { return ID() <= 0; }

    void LoadByDocumentNo(int DocumentNo); // the header; without such a one, a new one has the number
    void LoadLots() { Lots.Load(DELIVERY_ID(), ID()); }
    bool MayCorrectPrices() const; // once for a delivery, unless the settings allow more

    void SaveHeader(); // of a stored one
    bool Save();       // false when it corrects nothing: a new one is not stored, and a stored one is deleted

private:
    void StoreHeader();
    void StoreLine(const TCorrectedLot& Lot) const;
};

// With a delivery, whose lots have taken their lines along.
void DeleteCorrectionsOf(int DeliveryID);

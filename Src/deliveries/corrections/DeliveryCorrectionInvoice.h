#pragma once

#include "Platform/values/Published.h"
#include "Src/deliveries/corrections/CorrectedLot.h"

#include <QDateTime>

// A supplier's invoice that corrects a delivery afterwards. A corrected quantity changes what is left of the
// lot; a corrected price stays in the document, and is added wherever the lot's buy price is needed.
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
    explicit TDeliveryCorrectionInvoice(TDeliveryKind Kind); // Kind: for free sale or for the fund

    TCorrectedLots Lots;

    TDeliveryKind Kind() const;
    bool IsNew() const { return ID() <= 0; }

    // Loads the header, or begins a new correction with this number when there is none.
    void LoadByDocumentNo(int DocumentNo);
    void LoadLots() { Lots.Load(DELIVERY_ID(), ID()); }
    bool MayCorrectPrices() const; // a delivery gets one correction of prices, unless the settings allow more

    void SaveHeader(); // for a stored correction
    // False when nothing is corrected: then a new correction is not stored, and a stored one is deleted.
    bool Save();

private:
    void StoreHeader();
    void StoreLine(const TCorrectedLot& Lot) const;
};

// Deletes the corrections of a delivery that is being deleted. Their lines have gone with its lots.
void DeleteCorrectionsOf(int DeliveryID);

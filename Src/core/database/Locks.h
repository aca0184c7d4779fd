#pragma once

#include "Platform/values/Errors.h"

#include <optional>
#include <set>

class EDatabaseError;
class TTransaction;

// What several workstations must not do at once. The numbers
// are the rows of LOCKS; they are taken in rising order.
enum TLock {
    lkSales = 1,
    lkStock = 2,          // quantities of delivery lots
    lkIssueDocuments = 3, // issue and correction documents
    lkArticles = 4,
    lkSaleCorrections = 5, // and consignment reports
    lkInventories = 6,
    lkDenials = 7,
    lkConsignmentReports = 8,
    lkPriceCorrections = 9,
    lkSettings = 12,
    lkChainGoods = 13, // the distributor's catalogue
    lkPatientProtocols = 14,
    lkBlankItems = 15,
    lkChangeRequests = 16,
    lkPatientBooklets = 17,
    lkMoves = 18,    // documents that move stock
    lkBarcodes = 19, // and the health information system's records
    lkPacks = 20,
    lkLineVerification = 21,
    lkDeliveryVerification = 22,
    lkBulkVerification = 23,
    lkSaleVerification = 24,
    lkIssueVerification = 25,
    lkCorrectionVerification = 26,
    lkBulkVerificationEnd = 27,
    lkFiscalDevices = 28,
    lkFiscalWorkstations = 29,
    lkEmployeePositions = 30,
    lkVoidedSales = 31,
    lkPatches = 32,
    lkOrders = 33, // to suppliers
    lkAgencyReport = 34,
    lkPfizerList = 35,
    lkMerzList = 36
};

// Another workstation held a lock or a row for too long. Nothing was written.
class ELocked : public EError {
public:
    explicit ELocked(qint64 Connection);

    const qint64 Holder; // its connection; 0 when it has let go meanwhile
};

// Queues for the locks and holds them as long as the transaction lasts. Windows repaint meanwhile. When
// another connection has marked one of them as its own, the answer is that connection, and the transaction
// must let go.
std::optional<qint64> QueueForLocks(TTransaction& Transaction, const std::set<TLock>& Locks);

// The connection whose transaction stood in the way; 0 when it has ended.
qint64 RivalConnection(const EDatabaseError& Conflict);

// Asks the user whether to cut off the workstation that holds on, which rolls back its unfinished work.
void OfferToDisconnect(const ELocked& Locked);

// A lock for as long as this lives, through any number of units of work. Raises when somebody holds it.
class TLastingLock {
public:
    explicit TLastingLock(TLock Lock);
    ~TLastingLock();
    Q_DISABLE_COPY_MOVE(TLastingLock)

private:
    TLock FLock;
};

// The workstation that has a lasting lock now; empty when none has.
QString LockHolder(TLock Lock);

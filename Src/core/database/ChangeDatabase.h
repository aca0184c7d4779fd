#pragma once

#include "Platform/values/Errors.h"

#include <functional>
#include <vector>

// What several workstations must not do at once. The numbers are the rows of LOCKS.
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
    lkChainGoods = 13, // and the drug agency's report
    lkPatientProtocols = 14,
    lkBlankItems = 15,
    lkChangeRequests = 16,
    lkPatientBooklets = 17,
    lkMoves = 18,    // documents that move stock; taken last
    lkBarcodes = 19, // and the health information system's records
    lkPacks = 20,
    lkLineVerification = 21, // taken before the lock of the document's kind
    lkDeliveryVerification = 22,
    lkBulkVerification = 23,
    lkSaleVerification = 24,
    lkIssueVerification = 25,
    lkCorrectionVerification = 26,
    lkBulkVerificationEnd = 27,
    lkFiscalDevices = 28,
    lkFiscalWorkstations = 29,
    lkEmployeePositions = 30,
    lkVoidedSales = 31
};

// Another workstation held a lock through all tries. Nothing was written.
class ELocked : public EError {
public:
    using EError::EError;
};

// The one way to write: takes the locks in their order, runs the work and commits once; whatever it raises
// rolls all of it back and travels on. The locks go in reverse order after that. A call inside another one's
// work joins it: its changes are committed, and its locks released, with the outer one's. When it fails and
// the outer one goes on, only its own changes are undone.
//
//     ChangeDatabase({lkSales, lkStock, lkArticles, lkMoves}, [&] { Sale.Store(); });
void ChangeDatabase(const std::vector<TLock>& Locks, const std::function<void()>& Work);

// Between two tries at a lock; thirty are made.
extern int LockPauseMs;

// The workstation that holds the lock now; empty when it is free.
QString LockHolder(TLock Lock);

// Tells all workstations, this one included; inside a unit of work, when its changes are committed.
void PostDatabaseEvent(const QString& Name);

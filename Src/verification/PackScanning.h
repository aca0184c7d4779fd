#pragma once

#include "Src/verification/packs/EMVSInfo.h"

#include <functional>

// What the editors of documents do with packs. None of it belongs inside a unit of work.

// Does the product belong on the line? A message that it sets replaces the usual refusal.
using TProductCheck = std::function<bool(const QString& ProductCode, QString& Message)>;

// The usual check: the code is a barcode of this article. One that no article has may be given to it.
TProductCheck ArticleProductCheck(int ArticleID, bool CanAssignBarcodes);

// The same, but lets the user decide about a code that belongs to another article.
TProductCheck AskingProductCheck(int ArticleID, bool CanAssignBarcodes);

// Is verification switched on for such documents, and are their packs
// asked about as soon as they are scanned? Only deliveries do that: their
// packs are merely asked about, so the document may still be given up.
bool IsEMVSVerifyOn(TPackDocument Document);
bool IsEMVSRealtimeCheckOn(TPackDocument Document);

// Takes one pack for the line, from the code given or else from the scanner; true when the line has it now.
// Online it is verified, supplied, reactivated or decommissioned at once, as the kind of the line asks.
// Otherwise, and when the gateway doesn't answer, it waits for SendEMVSPendingPacks. Issue documents name
// what the pack shall become. A pack that one of the other lines has is refused.
bool ScanEMVSPack(TEMVSItemInfo& Line, const QString& Barcode, bool Online, const TProductCheck& Check = {},
                  TProductState TargetState = psUnknown, const QList<const TEMVSItemInfo*>& OtherLines = {});

// After the document is saved: sends its waiting packs in bulk and shows how it goes. Its lines load their
// packs again afterwards.
void SendEMVSPendingPacks(TPackDocument Document, int DocumentID, TProductState TargetState = psUnknown);

// Warns of packs that the verification system counts as gone, though their document no longer has them.
void WarnOfPacks(const QString& What, const QList<int>& PackIDs);

// Names the line when it holds more packs than go with it, because its quantity was lowered after the scans.
// Only the user knows which of them stay.
QStringList DescribeSurplusPacks(const QString& ArticleName, const TEMVSItemInfo& Line, int Packs);
void WarnOfSurplusPacks(const QStringList& Surplus);

// Shows what the verification system has said of the line's packs.
void ShowEMVSPackResults(const TEMVSItemInfo& Line);

#pragma once

#include "Src/verification/codes/ProductInfo.h"

// Every pack that the pharmacy has scanned, once. The four
// values of its code together tell it from the others.

int FindEMVSPack(const TProductInfo& Product); // -1 when it was never scanned
int RegisterEMVSPack(const TProductInfo& Product, const QString& BarcodeText);
TProductInfo LoadEMVSPackProductInfo(int PackID); // empty when there is none

// A pack is unsettled when a command about it went out, and may have been carried out though no saved
// document tells so: the answer was lost, or the sale was.
void SetUnsettled(int PackID, bool Is);
bool IsUnsettled(int PackID);

// The text as a column can take it, in length and alphabet: scanners and replies may bring anything.
QString Storable(const QString& Text, int Length);

// Are the article's packs verified?
bool IsEMVSProductArticle(int ArticleID);

// The number of this workstation under its present name at the verification system, which every operation
// carries; -1 until it is registered.
int LocalClientID();
void RegisterEMVSClient(const QString& ClientID, const QString& Workstation);

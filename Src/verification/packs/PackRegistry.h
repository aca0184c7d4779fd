#pragma once

#include "Src/verification/codes/ProductInfo.h"

// Every pack that the pharmacy has scanned, once. Its four values together tell it from the others.

int FindEMVSPack(const TProductInfo& Product); // -1 when it was never scanned
int RegisterEMVSPack(const TProductInfo& Product, const QString& BarcodeText);
TProductInfo LoadEMVSPackProductInfo(int PackID); // empty when there is none

// A command about it went out, and may have been carried out though no saved document tells so: its answer
// was lost, or the sale was.
void SetUnsettled(int PackID, bool Is);
bool IsUnsettled(int PackID);

// Scanners and replies may bring anything; a column takes so much, and only its own alphabet.
QString Storable(const QString& Text, int Length);

// Are the article's packs verified?
bool IsEMVSProductArticle(int ArticleID);

// This workstation under its present name at the verification system; every operation carries it. -1 until
// it is registered.
int LocalClientID();
void RegisterEMVSClient(const QString& ClientID, const QString& Workstation);

#pragma once

class TForm;

void ConnectChainOrders(); // once, when the program starts

TForm* NewPartnerOrdersForm(); // of the chain's partners, for their patients

// Orders between the pharmacies of a chain and its central store.
TForm* NewCentralStoreOrdersForm(); // ours to the store
TForm* NewPharmacyOrdersForm();     // theirs to us, where we are the store

void ShowCentralTransfers(); // goods that others have sent here

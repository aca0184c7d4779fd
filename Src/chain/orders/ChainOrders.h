#pragma once

class TForm;

void ConnectChainOrders(); // once, when the program starts

TForm* NewPartnerOrdersForm(); // what the chain's partners order for their patients

// Orders between the pharmacies of a chain and its central store.
TForm* NewCentralStoreOrdersForm(); // what we order from the store
TForm* NewPharmacyOrdersForm();     // what the pharmacies order, where we are the store

void ShowCentralTransfers(); // what other pharmacies have sent here

#pragma once

class TForm;

// Orders between the pharmacies of a chain and its central store.
TForm* NewCentralStoreOrdersForm(); // ours to the store
TForm* NewPharmacyOrdersForm();     // theirs to us, where we are the store

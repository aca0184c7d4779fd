#pragma once

class TForm;

// Whom the pharmacy works with beside its suppliers: makers with
// card programmes, the drug agency, the shared product list.

// The shared product list: what is in it, and the pharmacy's links with it.
TForm* NewUPLProductsForm();
TForm* NewUPLManufacturersForm();
TForm* NewUPLSuppliersForm();
TForm* NewUPLLocalMappingsForm();

// The windows of the card programmes' products.
TForm* NewPfizerProductsForm();
TForm* NewMerzProductsForm();
TForm* NewOlderPfizerProductsForm();

// Each tries whether the server of Pfizer's older programme answers. The report is an empty one.
void TestOlderPfizerUpdate();
void TestOlderPfizerReport();

void ConnectPartners(); // once, when the program starts

// The drug agency.
void ShowAgencyReport(); // for the last days
void ShowInitialAgencyReport();
void ShowAgencySettings();
TForm* NewAgencyNomenclatureForm();
bool EditSespaSaleCorrectionInfo(int& TypeID); // why a credit note is made; false when the user gives up

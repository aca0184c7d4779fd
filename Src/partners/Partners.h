#pragma once

class TForm;

// Whom the pharmacy works with beside its suppliers: makers with card programmes, the drug agency, the shared
// product list.

// The shared product list: what is in it, and the pharmacy's links with it.
TForm* NewUPLProductsForm();
TForm* NewUPLManufacturersForm();
TForm* NewUPLSuppliersForm();
TForm* NewUPLLocalMappingsForm();

// The products of the makers' card programmes.
TForm* NewPfizerProductsForm();
TForm* NewMerzProductsForm();
TForm* NewOlderPfizerProductsForm();

// Does the server of Pfizer's older programme answer? The report is of no time, and empty.
void TestOlderPfizerUpdate();
void TestOlderPfizerReport();

void ConnectPartners(); // once, when the program starts

// The drug agency.
void ShowAgencyReport(); // of the last days
void ShowInitialAgencyReport();
void ShowAgencySettings();
TForm* NewAgencyNomenclatureForm();
bool EditSespaSaleCorrectionInfo(int& TypeID); // why a credit note is made; false when the user gives up

#pragma once

// Whom the pharmacy works with beside its suppliers: makers with card programmes, the drug agency, the shared
// product list.

class TForm;

// The shared product list: what is in it, and the pharmacy's links with it.
TForm* NewUPLProductsForm();
TForm* NewUPLManufacturersForm();
TForm* NewUPLSuppliersForm();
TForm* NewUPLLocalMappingsForm();

void ConnectPartners(); // once, when the program starts

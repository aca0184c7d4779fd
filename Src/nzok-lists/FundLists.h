#pragma once

class QDate;
class TForm;

// The lists that the health fund publishes, with its
// medicines, diseases and prices, and how they are taken over.

void ConnectFundLists(); // called once, when the program starts

// Shows the lists in a folder or on the maker's server. ExecuteNZOKFilesUpdater also fetches what is due
// there, and begins to apply it.
void ShowNZOKFilesUpdater();
void ExecuteNZOKFilesUpdater();

void ShowLastNZOKUpdateInfo();
TForm* NewSulfanylUreaProductsForm();

// Makes sure that reports of that half-month know the names of its medicines. If they don't, the list is
// fetched, or the user shows where it is. False, after telling the user, when they are still missing.
bool EnsureNZOKArticleUpdateForPeriod(QDate Day);

// These take over one list from a file that the user chooses.
void ActualiseDrugs();
void ActualiseDrugDisease();
void ActualizeDrugPrescription();
void ActualizeDrugAge();
void ActualiseDiseases();
void ActualiseSuppliers();
void ActualisePractices();
void ActualiseDelimiDrugs();
void ActualiseVoidPatients();

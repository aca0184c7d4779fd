#pragma once

class QDate;
class TForm;

// What the health fund publishes: its medicines, diseases and prices, and how they are taken over.

void ConnectFundLists(); // once, when the program starts

// The window of the lists that lie in a folder or on the maker's server. The second fetches what is due
// there, and begins to apply it.
void ShowNZOKFilesUpdater();
void ExecuteNZOKFilesUpdater();

void ShowLastNZOKUpdateInfo();
TForm* NewSulfanylUreaProductsForm();

// Do the reports of that half-month know the names of its medicines? If not, its list is fetched, or the user
// shows where it lies. False when it stays so, which he has been told.
bool EnsureNZOKArticleUpdateForPeriod(QDate Day);

// One list from a file that the user chooses.
void ActualiseDrugs();
void ActualiseDrugDisease();
void ActualizeDrugPrescription();
void ActualizeDrugAge();
void ActualiseDiseases();
void ActualiseSuppliers();
void ActualisePractices();
void ActualiseDelimiDrugs();
void ActualiseVoidPatients();

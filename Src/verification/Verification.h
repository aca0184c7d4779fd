#pragma once

class TForm;

// The verification of medicines, for the main window. Editors of documents take PackScanning.h.

// Lets every barcode edit and lookup of the program take
// the codes of packs, and gives the settings their buttons.
void ConnectVerification();

// Registers this workstation under its present name at the verification system, and again when that changes.
// Packs that were not sent because the program was stopped become deferred operations.
void InitTVNConnectEMVSOptions();

TForm* NewEMVSMethodsForm();
void ShowBgMVOOfflineBulkOperationsForm();
void ShowBgMVOTestForm();

// Restricted, only the real-time check can be changed. True when confirmed and saved.
bool ExecuteAppOptionsBgMVODialog(bool Restricted);

int CountDeferredVerifications();

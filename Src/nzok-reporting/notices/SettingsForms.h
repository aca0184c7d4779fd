#pragma once

class TSettingsPages;

// The data of the pharmacy that the fund's documents need, beyond those of the company.

// Edits the pharmacy's manager and the parts of its address. True when the user
// has confirmed: the data are then in the general options, which the caller
// saves. Pages is given when the window belongs to that of all settings.
bool ShowNZOKSpecDataWindow(TSettingsPages* Pages = nullptr);

// Edits the issuer of electronic invoices. Every change is stored at once.
void ShowEDocumentSettingsWindow();

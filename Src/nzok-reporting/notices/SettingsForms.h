#pragma once

class TSettingsPages;

// The pharmacy's data that the fund's documents need beyond those of the company.

// Its manager and its address in parts. True when confirmed: they are then in the general options, and the
// caller saves those. From the window of the settings, they are its entries.
bool ShowNZOKSpecDataWindow(TSettingsPages* Pages = nullptr);

// Who issues the electronic invoices. Every change is stored at once.
void ShowEDocumentSettingsWindow();

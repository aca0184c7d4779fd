#pragma once

// The pharmacy's data that the fund's documents need beyond those of the company.

// Its manager and its address in parts. True when confirmed: they are then in the general options, and the
// caller saves those.
bool ShowNZOKSpecDataWindow();

// Who issues the electronic invoices. Every change is stored at once.
void ShowEDocumentSettingsWindow();

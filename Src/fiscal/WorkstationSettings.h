#pragma once

// The fiscal part of the workstation's settings: hands them to the protocols, now and whenever the user
// changes them, names the known devices to the settings window and checks the one that is entered there. The
// program calls it once, with its settings open.
void InstallFiscalSettings();

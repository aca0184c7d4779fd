#pragma once

// The fiscal part of the workstation's settings: hands them to the protocols, now and whenever the user
// changes them, and names the known devices to the settings window. The program calls it once, with its
// settings open.
void InstallFiscalSettings();

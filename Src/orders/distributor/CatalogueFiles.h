#pragma once

// Fetches the distributor's catalogue from his order server, as files beside the program.
void DownloadCatalogueFiles();

// Asks the server for the pharmacy's code and for the address at which it will be reached from now on. A new
// address gets the pharmacy's password only after the user has agreed to that.
void RefreshOrderServerSettings();

#pragma once

// Fetches the distributor's catalogue from his order server, as files beside the program.
void DownloadCatalogueFiles();

// The server knows the pharmacy's code, and where it will be reached from now on. Another address gets the
// pharmacy's password only after the user has agreed to it.
void RefreshOrderServerSettings();

#pragma once

// Connects the windows for controlled drugs to the list
// of sales, the counter's launchers and the credit notes.
void ConnectDrugSales();

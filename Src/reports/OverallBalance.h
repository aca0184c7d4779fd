#pragma once

// Asks for a period, and shows how the value of the stock moved in it.
void ShowOverallBalanceReport();

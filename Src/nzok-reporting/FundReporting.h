#pragma once

// What the pharmacy tells the health fund: its claim of each half-month, the notices about it and the
// invoices.

void ConnectFundReporting(); // once, when the program starts

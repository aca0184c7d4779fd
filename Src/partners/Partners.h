#pragma once

// Whom the pharmacy works with beside its suppliers: makers with card programmes, the drug agency, the shared
// product list.

void ConnectPartners(); // once, when the program starts

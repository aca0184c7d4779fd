#pragma once

// Gives the list of sales, the counter's launcher and the credit notes their way to controlled drugs.
void ConnectDrugSales();

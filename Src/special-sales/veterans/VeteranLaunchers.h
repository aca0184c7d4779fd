#pragma once

void ConnectVeteranSales(); // the list of sales and the main menu open the veterans' window

#pragma once

void ConnectVeteranSales(); // connects the veterans' window to the list of sales and the main menu

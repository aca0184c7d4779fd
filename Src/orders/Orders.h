#pragma once

// Goods are ordered from suppliers: by file, from the distributor's server and from ordering services.

void ConnectOrders(); // once, when the program starts

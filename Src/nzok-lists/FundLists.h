#pragma once

// What the health fund publishes: its medicines, diseases and prices, and how they are taken over.

void ConnectFundLists(); // once, when the program starts

#pragma once

// A pharmacy that comes from another program brings its goods, people, stock and past sales along.

void ConnectDataImport(); // once, when the program starts

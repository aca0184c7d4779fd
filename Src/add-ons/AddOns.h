#pragma once

// Connects all that joins sales from the side, in the order in which their windows call it. Called once, when
// the program starts.
void ConnectAddOns();

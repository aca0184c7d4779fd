#pragma once

// All that joins sales from the side, in the order in which their windows call it; once, when the program
// starts.
void ConnectAddOns();

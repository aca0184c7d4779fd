#pragma once

// Joins all floors of the house, once, when the program starts.
void ConnectServices();

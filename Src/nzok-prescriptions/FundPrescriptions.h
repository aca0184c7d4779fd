#pragma once

// The fund's prescriptions, apart from the windows in which they are sold.

void ConnectFundPrescriptions(); // called once, when the program starts

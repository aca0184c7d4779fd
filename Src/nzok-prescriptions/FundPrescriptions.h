#pragma once

// The fund's prescriptions, without their windows of sale.

void ConnectFundPrescriptions(); // once, when the program starts

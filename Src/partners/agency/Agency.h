#pragma once

void ConnectAgency(); // once, when the program starts

#pragma once

void ConnectChain(); // once, when the program starts

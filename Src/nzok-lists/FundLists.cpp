#include "Src/nzok-lists/FundLists.h"

void ConnectFundLists() {}

#include "Src/nzok-reporting/FundReporting.h"

void ConnectFundReporting() {}

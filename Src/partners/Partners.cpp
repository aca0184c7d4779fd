#include "Src/partners/Partners.h"

void ConnectPartners() {}

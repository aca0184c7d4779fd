#include "Src/core/MainFrm/Services.h"

TServices Services;

void ConnectServices() {}

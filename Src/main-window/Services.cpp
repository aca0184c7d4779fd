#include "Src/main-window/Services.h"

TServices Services;

void ConnectServices() {}

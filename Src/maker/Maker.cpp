#include "Src/maker/Maker.h"

void ConnectMaker() {}

#include "Src/data-import/DataImport.h"

void ConnectDataImport() {}

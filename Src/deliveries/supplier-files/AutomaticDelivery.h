#pragma once

struct TDeliveryFile;

// One file from reading to the finish dialog. True when its delivery was stored; only then is it renamed.
bool ImportDeliveryFile(const TDeliveryFile& File, int SupplierID);

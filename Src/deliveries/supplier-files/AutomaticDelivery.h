#pragma once

#include <functional>

class TADelivery;
struct TDeliveryFile;

// Receives one file, from reading to the finish dialog. True
// when its delivery was stored; only then is the file renamed.
bool ImportDeliveryFile(const TDeliveryFile& File, int SupplierID);

// Receives a delivery that knows its file. Confirm shows the lines that were read, and stores them.
bool ReceiveDelivery(TADelivery& Delivery, const std::function<bool()>& Confirm);

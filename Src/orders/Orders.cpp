#include "Src/orders/Orders.h"

void ConnectOrders() {}

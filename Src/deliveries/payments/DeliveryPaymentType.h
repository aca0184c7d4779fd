#pragma once

// How a supplier is paid: the rows of N_DEL_PAYMENT_TYPE.
enum class TDeliveryPaymentType { dpCash = 1, dpBank };
using enum TDeliveryPaymentType;

#pragma once

// Tells for what goods were delivered, and so the store in which they
// lie. The numbers are those of N_DELIVERY_TYPE and stand in columns such
// as DEL_TYPE_ID; only these two functions go from one to the other.
enum class TDeliveryKind { dkFreeSale = 1, dkNZOK, dkConsignment };
using enum TDeliveryKind;

constexpr int StoreID(TDeliveryKind Kind)
{
    return static_cast<int>(Kind);
}

TDeliveryKind KindOfStore(int ID); // raises where there is no such store

#pragma once

// Takes a quantity, in the smallest unit, from a lot; one below 0 is given back. False, and nothing changed,
// when the lot is gone or holds less. For a unit of work that holds lkStock and writes the line of the
// movement.
[[nodiscard]] bool TakeQuantity(int DeliveryItemID, int Quantity);

// Articles repeat what is left of their lots, so that lists needn't add it up. This counts the totals anew.
void RecalcDenormalizedQuantities();

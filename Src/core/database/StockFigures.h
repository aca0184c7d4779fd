#pragma once

// Articles repeat what is left of their lots, so that lists needn't add it up. This puts the figures right
// and tells the user to wait meanwhile.
void RecalcDenormalizedQuantities();

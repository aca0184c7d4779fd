#pragma once

// What some numbers in an article's rows mean.

// The form on which a controlled drug is sold: DRUG_TYPE_ID, which is 0 for other goods.
inline constexpr int GreenForm = 1, YellowForm = 2;

// How the fund groups what it pays: PRODUCT_GROUP_ID.
enum TProductGroup { pgMedicines = 1, pgDevices, pgFoods };

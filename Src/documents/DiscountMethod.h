#pragma once

// How a discount d is taken off a price. Columns such as DISCOUNT_METHOD hold these numbers, and any other
// number there means commercial: compare with dmMathematical.
enum class TDiscountMethod {
    dmCommercial = 0,  // price / (1 + d)
    dmMathematical = 1 // price * (1 - d)
};
using enum TDiscountMethod;

#pragma once

// How a discount of d is taken off a price. The numbers stand in columns such as DISCOUNT_METHOD, where any
// other one counts as commercial: compare with dmMathematical.
enum class TDiscountMethod {
    dmCommercial = 0,  // price / (1 + d)
    dmMathematical = 1 // price * (1 - d)
};
using enum TDiscountMethod;

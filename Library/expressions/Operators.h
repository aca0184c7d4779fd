#pragma once

#include <QtGlobal>

// The operators of expressions, in the order of the words that DVParser knows them by.
enum TExprOperator : uchar {
    opNone,
    opAnd,
    opOr,
    opNot,
    opXor,
    opEqual,
    opGreater,
    opLess,
    opGreaterEqual,
    opLessEqual,
    opArrowRight, // => and =< are read but mean nothing
    opArrowLeft,
    opUnequal,
    opPlus,
    opMinus,
    opDivide,
    opTimes,
    opIn,
    opLike,
    opBetween,
};

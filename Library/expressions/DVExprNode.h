#pragma once

#include "Library/expressions/Operators.h"
#include "Library/values/Value.h"

#include <memory>
#include <vector>

// A node of a parsed expression. Names are numbered while parsing, so that nothing is looked up for a row.
struct TDVExprNode {
    enum TKind : uchar { Constant, Null, Name, Operator, Function };

    TKind Kind = Constant;
    int Index = 0;            // of the name, operator or function
    bool IsCondition = false; // the answer can only be true or false
    TValue Value;             // of a constant

    std::vector<std::unique_ptr<TDVExprNode>> Args;

    // A constant to be compared with values of a kind: converted for the first of them, not for every row.
    const TValue& ValueFor(TValue::TKind Other) const
    {
        if (FConvertedFor != Other) {
            FConverted = Value.As(Other);
            FConvertedFor = Other;
        }
        return FConverted;
    }

private:
    mutable TValue FConverted;
    mutable TValue::TKind FConvertedFor = TValue::Unassigned;
};

using TDVExprTree = std::unique_ptr<TDVExprNode>;

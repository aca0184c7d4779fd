#pragma once

#include "Library/expressions/Operators.h"
#include "Library/values/Value.h"

#include <memory>
#include <vector>

// A node of a parsed expression. Names are numbered while parsing, so that nothing is looked up for a row.
struct TDVExprNode {
    enum TKind : uchar { Constant, Name, Operator, Function };

    TKind Kind = Constant;
    int Index = 0;            // of the name, operator or function
    bool IsCondition = false; // the answer can only be true or false
    TValue Value;             // of a constant
    mutable TValue Date;      // the same read as a date, once it stands beside one
    std::vector<std::unique_ptr<TDVExprNode>> Args;
};

using TDVExprTree = std::unique_ptr<TDVExprNode>;

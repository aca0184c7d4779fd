#pragma once

#include "Library/values/Value.h"

#include <vector>

using TExprArguments = std::vector<TValue>;

// The text and number functions of expressions. Characters
// count from 1. Only Latin letters change their case.
struct TExprFunction {
    const char* Word;
    int MinArguments;
    int MaxArguments;
    TValue (*Run)(const TExprArguments& Arguments);
};

const TExprFunction& ExprFunction(int Index);
uchar FindFunction(const QString& Word); // 0 for a word that is no function

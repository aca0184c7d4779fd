#pragma once

#include "Library/expressions/DVExprNode.h"
#include "Library/expressions/DVParser.h"

#include <QScopedValueRollback>
#include <QStringList>

// Makes the tree of an expression. What binds tighter stands first:
//
//     NOT    AND * /    OR XOR + -    = <> < > <= >= IN LIKE BETWEEN
//
// AND binds tighter than a comparison, so combined conditions need brackets: (a = 1) AND (b = 2). Comparisons
// group to the right. Comments are passed over; whatever else is left unread is an error.
class TExprReader {
public:
    TExprReader(const QString& Text, QStringList& Names);
    TDVExprTree Read();

private:
    TDVExprTree ReadComparison();
    TDVExprTree ReadAdditive();
    TDVExprTree ReadMultiplicative();
    TDVExprTree ReadNot();
    TDVExprTree ReadFactor();
    TDVExprTree ReadFunction();
    TDVExprTree ReadBrackets();
    void ReadList(TDVExprNode& Node); // up to the closing bracket
    void ReadBounds(TDVExprNode& Node);

    TExprOperator Operator() const;
    bool Is(const char* Symbol) const;
    TDVExprTree Constant(TValue Value);
    TDVExprTree Name(const QString& Name);
    void Next();
    void Close();
    [[noreturn]] void Unexpected(const QString& Expected) const;
    QScopedValueRollback<int> GoInside(); // one level deeper, until the caller returns
    TDVExprTree Join(TExprOperator Operator, TDVExprTree First, TDVExprTree Second = {});

    TDVParser FParser;
    QStringList& FNames;
    bool FDone = false; // the token has been used and there is no other
    int FDepth = 0, FOperators = 0;
};

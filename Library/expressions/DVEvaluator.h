#pragma once

#include "Library/expressions/DVExprNode.h"
#include "Platform/values/Errors.h"

#include <QStringList>

#include <functional>

class EZeroDivide : public EError {
public:
    EZeroDivide() : EError("Деление на нула.") {}
};

// The value of the last evaluation.
class TResult {
public:
    bool AsBoolean() const; // raises when it is something else
    const TValue& Value() const { return FValue; }

private:
    friend class TDVEvaluator;
    TValue FValue;
};

// Computes a filter expression, parsed once, for one row after another:
//
//     TDVEvaluator Filter;
//     Filter.SetText("(PRICE > 10) AND (NAME LIKE 'А%')");
//     Filter.OnGetParam = [&](const QString& Name, QVariant& Value) { Value = Row[Name]; };
//     if (Filter.Passes()) ...
//
// For long lists OnReadName does the same without names and variants: it gets the place of the name in
// Names(), for which the caller has found the column beforehand. A row that has no value (null) for a name
// that is asked for stops the evaluation with an error, as does a name that nobody gives a value. The second
// side of AND and OR is computed only when the first doesn't decide.
class TDVEvaluator {
public:
    std::function<void(const QString& Name, QVariant& Value)> OnGetParam;
    std::function<void(int Name, TValue& Value)> OnReadName;

    const QString& Text() const { return FText; }
    void SetText(const QString& Text); // raises for an expression that cannot be read, and has none then
    const QStringList& Names() const { return FNames; }

    void Evaluate();
    const TResult& Result() const { return FResult; }

    // Evaluate and Result().AsBoolean() in one, and quicker.
    bool Passes()
    {
        if (FTree && FTree->IsCondition)
            return Test(*FTree);
        Evaluate();
        return FResult.AsBoolean();
    }

    void ClearTree();

private:
    // An operand's value: a constant is answered where it stands, any other value is put into Room.
    const TValue& Operand(const TDVExprNode& Node, TValue& Room) const;
    // Like Operand, for what Value is compared with: a constant comes in the kind of Value.
    const TValue& Beside(const TValue& Value, const TDVExprNode& Node, TValue& Room) const;
    TValue ValueOf(const TDVExprNode& Node) const;
    void ReadName(int Name, TValue& Value) const;
    void AskParam(int Name, TValue& Value) const;
    [[noreturn]] void MissValue(int Name, const TValue& Value) const;
    TValue Calculate(const TDVExprNode& Node) const;
    bool Test(const TDVExprNode& Node) const;
    bool IsComparisonTrue(const TDVExprNode& Node) const;
    bool IsLike(const TDVExprNode& Node) const;
    bool IsListed(const TDVExprNode& Node) const;
    bool IsBetween(const TDVExprNode& Node) const;

    QString FText;
    QStringList FNames;
    TDVExprTree FTree;
    TResult FResult;
};

#include "Library/expressions/DVEvaluator.h"

#include "Library/expressions/ExprReader.h"
#include "Library/expressions/Functions.h"
#include "Library/expressions/Like.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"

namespace {

[[noreturn]] void InvalidType()
{
    throw EError("Invalid Variant Type.");
}

// Counts in days: a date less a date gives their number, a date with a number gives another date.
TValue DateArithmetic(TExprOperator Operator, const TValue& A, const TValue& B)
{
    if (B.Kind() == TValue::Date && Operator == opMinus)
        return static_cast<double>(A.Ordinal() - B.Ordinal()) / TValue::DayLength;
    if (Operator != opPlus && Operator != opMinus)
        InvalidType();
    return A.ToDate().addDays(Operator == opPlus ? B.ToInteger() : -B.ToInteger());
}

// Money stays money, to four decimals; only a division leaves it.
TValue Arithmetic(TExprOperator Operator, const TValue& A, const TValue& B)
{
    if (A.Kind() == TValue::Date)
        return DateArithmetic(Operator, A, B);
    const bool Money = A.Kind() == TValue::Money || B.Kind() == TValue::Money;
    switch (Operator) {
    case opPlus:
        if (A.Kind() == TValue::Text && B.Kind() == TValue::Text)
            return A.ToText() + B.ToText();
        return Money ? TValue(A.ToMoney() + B.ToMoney()) : TValue(A.ToNumber() + B.ToNumber());
    case opMinus:
        return Money ? TValue(A.ToMoney() - B.ToMoney()) : TValue(A.ToNumber() - B.ToNumber());
    case opTimes:
        return Money ? TValue(Currency(A.ToNumber() * B.ToNumber())) : TValue(A.ToNumber() * B.ToNumber());
    default:
        if (B.ToNumber() == 0)
            throw EZeroDivide();
        return A.ToNumber() / B.ToNumber();
    }
}

// Logical on truths, bit by bit on numbers.
TValue Logic(TExprOperator Operator, const TValue& A, const TValue& B)
{
    const qint64 X = A.ToInteger(), Y = B.ToInteger();
    const qint64 Bits = Operator == opAnd ? X & Y : Operator == opOr ? X | Y : X ^ Y;
    return A.Kind() == TValue::Boolean && B.Kind() == TValue::Boolean ? TValue(Bits != 0) : TValue(Bits);
}

template <typename T>
bool Holds(TExprOperator Operator, const T& A, const T& B)
{
    switch (Operator) {
    case opEqual:
        return A == B;
    case opUnequal:
        return !(A == B);
    case opGreater:
        return A > B;
    case opLess:
        return A < B;
    case opGreaterEqual:
        return A >= B;
    default:
        return A <= B;
    }
}

bool Compare(TExprOperator Operator, const TValue& A, const TValue& B)
{
    if (A.Kind() != B.Kind())
        return Holds(Operator, A, B);
    if (A.Kind() == TValue::Text)
        return Holds(Operator, A.Letters(), B.Letters());
    if (A.Kind() == TValue::Number)
        return Holds(Operator, A.Numeric(), B.Numeric());
    return Holds(Operator, A.Ordinal(), B.Ordinal());
}

} // namespace

bool TResult::AsBoolean() const
{
    if (FValue.Kind() != TValue::Boolean)
        InvalidType();
    return FValue.ToBoolean();
}

void TDVEvaluator::ClearTree()
{
    FTree.reset();
    FNames.clear();
}

void TDVEvaluator::SetText(const QString& Text)
{
    if (Text == FText && FTree)
        return;
    ClearTree();
    FText = Text;
    if (Text.trimmed().isEmpty())
        return;
    QStringList Names;
    FTree = TExprReader(Text, Names).Read();
    FNames = Names;
}

void TDVEvaluator::Evaluate()
{
    if (!FTree)
        throw EError("Missing expression or expression tree.");
    FResult.FValue = ValueOf(*FTree);
    FResult.FValue.Own(); // the row may go before the result is looked at
}

// A comparison reads its two sides a hundred thousand times for a long list: these three must stay small.

inline void TDVEvaluator::ReadName(int Name, TValue& Value) const
{
    if (OnReadName)
        OnReadName(Name, Value);
    else
        AskParam(Name, Value);
    if (Value.IsNull())
        MissValue(Name, Value);
}

inline const TValue& TDVEvaluator::Operand(const TDVExprNode& Node, TValue& Room) const
{
    if (Node.Kind == TDVExprNode::Constant)
        return Node.Value;
    if (Node.Kind == TDVExprNode::Name)
        ReadName(Node.Index, Room);
    else
        Room = ValueOf(Node);
    return Room;
}

inline const TValue& TDVEvaluator::Beside(const TValue& Value, const TDVExprNode& Node, TValue& Room) const
{
    return Node.Kind == TDVExprNode::Constant ? Node.ValueFor(Value.Kind()) : Operand(Node, Room);
}

void TDVEvaluator::AskParam(int Name, TValue& Value) const
{
    if (!OnGetParam)
        throw EError("When using variables OnGetParam should beimplemented to give the value for them.");
    QVariant Given = Unassigned();
    OnGetParam(FNames[Name], Given);
    Value = TValue(Given);
}

void TDVEvaluator::MissValue(int Name, const TValue& Value) const
{
    if (Value.Kind() == TValue::Null)
        InvalidType();
    throw EError(Format("No value for variable %s was given.", {FNames[Name]}));
}

TValue TDVEvaluator::ValueOf(const TDVExprNode& Node) const
{
    TValue Result;
    switch (Node.Kind) {
    case TDVExprNode::Constant:
        return Node.Value;
    case TDVExprNode::Null:
        InvalidType();
    case TDVExprNode::Name:
        ReadName(Node.Index, Result);
        return Result;
    case TDVExprNode::Operator:
        return Node.IsCondition ? TValue(Test(Node)) : Calculate(Node);
    case TDVExprNode::Function: {
        TExprArguments Arguments;
        for (const TDVExprTree& Arg : Node.Args)
            Arguments.push_back(ValueOf(*Arg));
        return ExprFunction(Node.Index).Run(Arguments);
    }
    }
    return Result;
}

TValue TDVEvaluator::Calculate(const TDVExprNode& Node) const
{
    const auto Operator = static_cast<TExprOperator>(Node.Index);
    TValue RoomA, RoomB;
    const TValue& A = Operand(*Node.Args[0], RoomA);
    if (Operator == opNot)
        return A.Kind() == TValue::Boolean ? TValue(!A.ToBoolean()) : TValue(~A.ToInteger());
    if (A.Kind() == TValue::Boolean && Operator == (A.ToBoolean() ? opOr : opAnd))
        return A; // whatever the other side is
    const TValue& B = Operand(*Node.Args[1], RoomB);
    const bool IsLogic = Operator == opAnd || Operator == opOr || Operator == opXor;
    return IsLogic ? Logic(Operator, A, B) : Arithmetic(Operator, A, B);
}

bool TDVEvaluator::Test(const TDVExprNode& Node) const
{
    if (Node.Kind == TDVExprNode::Constant)
        return Node.Value.ToBoolean();
    switch (Node.Index) {
    case opAnd:
        return Test(*Node.Args[0]) && Test(*Node.Args[1]);
    case opOr:
        return Test(*Node.Args[0]) || Test(*Node.Args[1]);
    case opXor:
        return Test(*Node.Args[0]) != Test(*Node.Args[1]);
    case opNot:
        return !Test(*Node.Args[0]);
    case opIn:
        return IsListed(Node);
    case opBetween:
        return IsBetween(Node);
    case opLike:
        return IsLike(Node);
    default:
        return IsComparisonTrue(Node);
    }
}

bool TDVEvaluator::IsLike(const TDVExprNode& Node) const
{
    TValue RoomA, RoomB;
    const TValue& Text = Operand(*Node.Args[0], RoomA);
    const TValue& Pattern = Operand(*Node.Args[1], RoomB);
    const bool AreTexts = Text.Kind() == TValue::Text && Pattern.Kind() == TValue::Text;
    return AreTexts ? MatchLike(Text.Letters(), Pattern.Letters())
                    : MatchLike(Text.ToText(), Pattern.ToText());
}

bool TDVEvaluator::IsComparisonTrue(const TDVExprNode& Node) const
{
    const auto Operator = static_cast<TExprOperator>(Node.Index);
    const TDVExprNode &First = *Node.Args[0], &Second = *Node.Args[1];
    TValue RoomA;
    if (First.Kind == TDVExprNode::Name && Second.Kind == TDVExprNode::Constant) { // nearly every filter
        ReadName(First.Index, RoomA);
        return Compare(Operator, RoomA, Second.ValueFor(RoomA.Kind()));
    }
    TValue RoomB;
    const TValue& A = Operand(First, RoomA);
    return Compare(Operator, A, Beside(A, Second, RoomB));
}

bool TDVEvaluator::IsListed(const TDVExprNode& Node) const
{
    TValue RoomSought;
    const TValue& Sought = Operand(*Node.Args[0], RoomSought);
    if (Node.Args.size() == 1)
        InvalidType();
    return std::any_of(Node.Args.begin() + 1, Node.Args.end(), [&](const TDVExprTree& Item) {
        TValue Room;
        return Sought == Beside(Sought, *Item, Room);
    });
}

bool TDVEvaluator::IsBetween(const TDVExprNode& Node) const
{
    TValue Room, RoomLow, RoomHigh;
    const TValue& Value = Operand(*Node.Args[0], Room);
    return Beside(Value, *Node.Args[1], RoomLow) <= Value && Value <= Beside(Value, *Node.Args[2], RoomHigh);
}

#include "Library/expressions/ExprReader.h"

#include "Library/expressions/Functions.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"

namespace {

TDVExprTree MakeNode(TDVExprNode::TKind Kind, int Index, TDVExprTree First = {}, TDVExprTree Second = {})
{
    auto Node = std::make_unique<TDVExprNode>();
    Node->Kind = Kind;
    Node->Index = Index;
    for (TDVExprTree* Arg : {&First, &Second})
        if (*Arg)
            Node->Args.push_back(std::move(*Arg));
    return Node;
}

TDVExprTree MakeOperator(TExprOperator Operator, TDVExprTree First, TDVExprTree Second = {})
{
    TDVExprTree Node = MakeNode(TDVExprNode::Operator, Operator, std::move(First), std::move(Second));
    const bool IsLogic = Operator == opAnd || Operator == opOr || Operator == opXor || Operator == opNot;
    const bool IsArithmetic =
        Operator == opPlus || Operator == opMinus || Operator == opTimes || Operator == opDivide;
    const auto IsTruth = [](const TDVExprTree& Arg) { return Arg->IsCondition; };
    Node->IsCondition = IsLogic ? std::all_of(Node->Args.begin(), Node->Args.end(), IsTruth) : !IsArithmetic;
    return Node;
}

// The tree is read, reckoned and freed by recursion, for which a program's stack has an end.
constexpr int MostBrackets = 100, MostOperators = 2000;

[[noreturn]] void SyntaxError(const QString& Expected, const QString& Found)
{
    throw EError(Format("Syntax error. %s expected but %s found.", {Expected, Found}));
}

} // namespace

TExprReader::TExprReader(const QString& Text, QStringList& Names) : FNames(Names)
{
    FParser.SetText(Text);
    Next();
}

TDVExprTree TExprReader::Read()
{
    TDVExprTree Tree = ReadComparison();
    if (Is(")"))
        throw EError("Missing open bracket.");
    if (!FDone)
        Unexpected("End of expression");
    return Tree;
}

void TExprReader::Next()
{
    do {
        FDone = FParser.AtEnd();
        FParser.NextToken();
    } while (!FDone && FParser.TokenKind() == ttComment);
}

bool TExprReader::Is(const char* Symbol) const
{
    return !FDone && FParser.TokenKind() == ttSymbol && FParser.Token() == QLatin1String(Symbol);
}

void TExprReader::Unexpected(const QString& Expected) const
{
    SyntaxError(Expected, FDone ? "end of expression" : FParser.Token());
}

void TExprReader::Close()
{
    if (FDone)
        throw EError("Missing close bracket.");
    if (!Is(")"))
        Unexpected(")");
    Next();
}

TExprOperator TExprReader::Operator() const
{
    return FDone || FParser.TokenKind() != ttOperator
               ? opNone
               : static_cast<TExprOperator>(TDVParser::OperatorIndex(FParser.Token()));
}

TDVExprTree TExprReader::Join(TExprOperator Operator, TDVExprTree First, TDVExprTree Second)
{
    if (++FOperators > MostOperators)
        throw EError("The expression is too long.");
    return MakeOperator(Operator, std::move(First), std::move(Second));
}

QScopedValueRollback<int> TExprReader::GoInside()
{
    if (FDepth >= MostBrackets)
        throw EError("The expression has too many brackets inside one another.");
    return QScopedValueRollback(FDepth, FDepth + 1);
}

TDVExprTree TExprReader::ReadComparison()
{
    const QScopedValueRollback<int> Inside = GoInside();
    TDVExprTree Left = ReadAdditive();
    while (true) {
        const TExprOperator Found = Operator();
        switch (Found) {
        case opEqual:
        case opUnequal:
        case opGreater:
        case opLess:
        case opGreaterEqual:
        case opLessEqual:
        case opLike:
            Next();
            Left = Join(Found, std::move(Left), ReadComparison());
            break;
        case opIn:
            if (FParser.NextChar() != '(')
                SyntaxError("(", FParser.NextChar());
            Left = Join(Found, std::move(Left));
            Next();
            ReadList(*Left);
            break;
        case opBetween:
            Left = Join(Found, std::move(Left));
            ReadBounds(*Left);
            break;
        default:
            return Left;
        }
    }
}

void TExprReader::ReadBounds(TDVExprNode& Node)
{
    const QChar First = FParser.NextChar();
    if (!QStringView(u"(+-\"'_").contains(First) && !(First.unicode() < 128 && First.isLetterOrNumber()))
        SyntaxError("Symbol or digit", First);
    Next();
    Node.Args.push_back(ReadFactor());
    if (Operator() != opAnd)
        Unexpected("AND");
    Next();
    Node.Args.push_back(ReadFactor());
}

TDVExprTree TExprReader::ReadAdditive()
{
    TDVExprTree Left = ReadMultiplicative();
    for (TExprOperator Found = Operator();
         Found == opOr || Found == opXor || Found == opPlus || Found == opMinus; Found = Operator()) {
        Next();
        Left = Join(Found, std::move(Left), ReadMultiplicative());
    }
    return Left;
}

TDVExprTree TExprReader::ReadMultiplicative()
{
    TDVExprTree Left = ReadNot();
    for (TExprOperator Found = Operator(); Found == opAnd || Found == opTimes || Found == opDivide;
         Found = Operator()) {
        Next();
        Left = Join(Found, std::move(Left), ReadNot());
    }
    return Left;
}

TDVExprTree TExprReader::ReadNot()
{
    if (Operator() != opNot)
        return ReadFactor();
    const QScopedValueRollback<int> Inside = GoInside();
    Next();
    return Join(opNot, ReadNot());
}

TDVExprTree TExprReader::ReadFactor()
{
    if (Is("("))
        return ReadBrackets();
    const QString Token = FParser.Token();
    switch (FDone ? ttNone : FParser.TokenKind()) {
    case ttNumber:
        return Constant(FParser.Number());
    case ttString:
        return Constant(Token);
    case ttIdentifier:
        if (Token.compare("NULL", Qt::CaseInsensitive) == 0)
            return Next(), MakeNode(TDVExprNode::Null, 0);
        if (Token.compare("TRUE", Qt::CaseInsensitive) == 0)
            return Constant(true);
        if (Token.compare("FALSE", Qt::CaseInsensitive) == 0)
            return Constant(false);
        return Name(Token);
    case ttParameter:
        return Name(Token.mid(1));
    case ttFunction:
        return ReadFunction();
    default:
        Unexpected("Value");
    }
}

TDVExprTree TExprReader::Constant(TValue Value)
{
    TDVExprTree Node = MakeNode(TDVExprNode::Constant, 0);
    Node->IsCondition = Value.Kind() == TValue::Boolean;
    Node->Value = std::move(Value);
    Next();
    return Node;
}

TDVExprTree TExprReader::Name(const QString& Name)
{
    if (!FNames.contains(Name))
        FNames += Name;
    Next();
    return MakeNode(TDVExprNode::Name, static_cast<int>(FNames.indexOf(Name)));
}

TDVExprTree TExprReader::ReadBrackets()
{
    Next();
    TDVExprTree Inner = ReadComparison();
    Close();
    return Inner;
}

TDVExprTree TExprReader::ReadFunction()
{
    TDVExprTree Node = MakeNode(TDVExprNode::Function, TDVParser::FunctionIndex(FParser.Token()));
    Next();
    if (!Is("("))
        Unexpected("(");
    ReadList(*Node);
    const TExprFunction& Function = ExprFunction(Node->Index);
    const int Count = static_cast<int>(Node->Args.size());
    if (Count < Function.MinArguments || Count > Function.MaxArguments)
        throw EError(Format("Invalid argument number for function %s.", {Function.Word}));
    return Node;
}

void TExprReader::ReadList(TDVExprNode& Node)
{
    do {
        Next();
        if (!Is(")"))
            Node.Args.push_back(ReadComparison());
    } while (Is(",") || Is(";"));
    Close();
}

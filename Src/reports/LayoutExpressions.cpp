#include "Src/reports/LayoutExpressions.h"

#include "Library/expressions/DVEvaluator.h"
#include "Platform/reports/ReportExpression.h"

namespace {

// A name without a value ends the computation; the whole has none then.
struct TNoValue {};

TReportExpression::TComputation Compile(const QString& Text)
{
    auto Evaluator = std::make_shared<TDVEvaluator>();
    Evaluator->SetText(Text);
    return [Evaluator](const TReportExpression::TReadName& Read) -> QVariant {
        Evaluator->OnGetParam = [&](const QString& Name, QVariant& Value) {
            Value = Read(Name);
            if (Value.isNull())
                throw TNoValue();
        };
        try {
            Evaluator->Evaluate();
            return Evaluator->Result().Value().ToVariant();
        } catch (const TNoValue&) {
            return {};
        }
    };
}

} // namespace

void InstallLayoutExpressions()
{
    TReportExpression::Compile = Compile;
}

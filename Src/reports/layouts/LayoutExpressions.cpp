#include "Src/reports/layouts/LayoutExpressions.h"

#include "Library/expressions/DVEvaluator.h"
#include "Platform/reports/ReportExpression.h"

namespace {

// A name without a value ends the computation; the whole has none then, as after a division by zero.
struct TNoValue {};

TReportExpression::TComputation Compile(const QString& Text)
{
    auto Evaluator = std::make_shared<TDVEvaluator>();
    Evaluator->SetText(Text);
    return [Evaluator, Text](const TReportExpression::TReadName& Read) -> QVariant {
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
        } catch (const EZeroDivide&) {
            return {};
        } catch (const EError& Error) {
            throw EError("„" + Text + "“ не може да се пресметне: " + Error.Message());
        }
    };
}

} // namespace

void InstallLayoutExpressions()
{
    TReportExpression::Compile = Compile;
}

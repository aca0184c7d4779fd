#include "Platform/reports/ReportFlow.h"

namespace {

// The inner parts once for every row of a data set; with "newpage" every row is a document of its own, which
// begins a page and counts its pages from 1.
class TEachPart : public TReportPart {
public:
    explicit TEachPart(TLayoutLine& Line)
        : FPipeline(Line.NeedWord("източникът на данни")),
          FNewPage(Line.Take("newpage")),
          FParts(ReadParts(Line.Inner))
    {}

    void Print(TReportFlow& Flow) const override
    {
        if (TDataSet* Rows = Flow.Scope.Open(FPipeline))
            Flow.Open(std::make_unique<TEachRun>(*this, *Rows, Flow.Scope));
    }

private:
    class TEachRun : public TReportFlow::TRun {
    public:
        TEachRun(const TEachPart& Part, TDataSet& DataSet, TReportScope& Scope)
            : FPart(Part), FRows{Part.FPipeline, &DataSet, -1, 0, -1}, FInside(Scope, FRows)
        {}

        bool Go(TReportFlow& Flow) override
        {
            FRows.DataSet->Fetch(FRows.Row + 2);
            if (FRows.Row + 1 >= FRows.DataSet->KnownRows())
                return false;
            if (++FRows.Row > 0 && FPart.FNewPage)
                Flow.StartDocument();
            Flow.Open(FPart.FParts);
            return true;
        }

    private:
        const TEachPart& FPart;
        TReportScope::TRows FRows;
        TReportScope::TInside FInside;
    };

    QString FPipeline;
    bool FNewPage;
    TReportParts FParts;
};

} // namespace

TReportPartPtr ReadEach(TLayoutLine& Line)
{
    return std::make_unique<TEachPart>(Line);
}

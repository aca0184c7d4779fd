#include "Platform/reports/parts/ListPart.h"

#include "Platform/reports/parts/ListRun.h"

TListPart::TListPart(TLayoutLine& Line) : FPipeline(Line.NeedWord("източникът на данни"))
{
    FFramed = Line.Take("framed");
    for (TLayoutLine& Inner : Line.Inner) {
        if (Inner.Take("group")) {
            TGroup Group;
            const bool IsText = Inner.IsText();
            const QString Key = IsText ? *Inner.TakeText() : Inner.NeedWord("полето на групата");
            Group.Key = IsText ? TReportText(Key) : TReportText::OfField(Key);
            Group.Head = Inner.IsText() ? TReportText(*Inner.TakeText()) : Group.Key;
            Group.StartsPage = Inner.Take("newpage");
            Group.When = Inner.TakeCondition();
            for (TLayoutLine& Total : Inner.Inner) {
                if (!Total.Take("total"))
                    Total.Fail("в групата се очаква само „total“.");
                Group.Total = TReportText(Total.NeedText("текстът на сумите"));
                Total.CheckTaken();
            }
            FGroups.push_back(std::move(Group));
        } else if (Inner.Take("total")) {
            FTotal = TReportText(Inner.NeedText("текстът на сумите"));
        } else if (Inner.Take("rows")) {
            if (Inner.Take("nozeros")) {
                FHidesZeros = true;
                Inner.CheckTaken();
                continue;
            }
            TRowStyle Rows;
            Rows.AreSums = Inner.Take("sums");
            while (Rows.Style.Read(Inner))
                ;
            Rows.When = Inner.TakeCondition();
            FRowStyles.push_back(std::move(Rows));
        } else {
            FColumns.emplace_back(Inner);
        }
        Inner.CheckTaken();
    }
    if (FColumns.empty())
        Line.Fail("списъкът няма колони.");
}

void TListPart::Print(TReportFlow& Flow) const
{
    Flow.Open(std::make_unique<TListRun>(*this, Flow));
}

TReportPartPtr ReadList(TLayoutLine& Line)
{
    return std::make_unique<TListPart>(Line);
}

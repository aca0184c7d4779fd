#include "Platform/reports/parts/ReportPart.h"

namespace {

const struct {
    const char* Word;
    TReportPartPtr (*Read)(TLayoutLine& Line);
} Kinds[] = {
    {"list", ReadList},         {"each", ReadEach},     {"box", ReadBox},
    {"together", ReadTogether}, {"beside", ReadBeside}, {"form", ReadForm},
    {"space", ReadSpace},       {"rule", ReadRule},     {"newpage", ReadNewPage},
};

} // namespace

TReportPartPtr ReadPart(TLayoutLine& Line)
{
    const auto Read = [&]() -> TReportPartPtr {
        for (const auto& Kind : Kinds)
            if (Line.Take(Kind.Word))
                return Kind.Read(Line);
        return ReadCells(Line);
    };
    try {
        TReportPartPtr Part = Read();
        Part->When = Line.TakeCondition();
        Line.CheckTaken();
        return Part;
    } catch (const ELayoutError&) {
        throw;
    } catch (const EError& Error) {
        Line.Fail(Error.Message());
    }
}

TReportParts ReadParts(std::vector<TLayoutLine>& Lines)
{
    TReportParts Parts;
    for (TLayoutLine& Line : Lines)
        Parts.push_back(ReadPart(Line));
    return Parts;
}

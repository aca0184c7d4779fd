#pragma once

#include "Platform/reports/LayoutLine.h"
#include "Platform/reports/PageBlock.h"

class TReportFlow;

// A part of a layout: a line of texts, a list, a frame around other parts. Each kind has a source of its own
// that reads it from its line and prints it; a new kind needs that and its word in ReportPart.cpp.
class TReportPart {
public:
    virtual ~TReportPart() = default;

    // Gives the flow its blocks, or a run that gives them one after the other.
    virtual void Print(TReportFlow& Flow) const = 0;

    TReportCondition When;
};

using TReportPartPtr = std::unique_ptr<TReportPart>;
using TReportParts = std::vector<TReportPartPtr>;

TReportPartPtr ReadPart(TLayoutLine& Line);
TReportParts ReadParts(std::vector<TLayoutLine>& Lines);

// What the line of a part begins with has been taken.
TReportPartPtr ReadCells(TLayoutLine& Line);
TReportPartPtr ReadList(TLayoutLine& Line);
TReportPartPtr ReadEach(TLayoutLine& Line);
TReportPartPtr ReadBox(TLayoutLine& Line);
TReportPartPtr ReadTogether(TLayoutLine& Line);
TReportPartPtr ReadBeside(TLayoutLine& Line);
TReportPartPtr ReadForm(TLayoutLine& Line);
TReportPartPtr ReadSpace(TLayoutLine& Line);
TReportPartPtr ReadRule(TLayoutLine& Line);
TReportPartPtr ReadNewPage(TLayoutLine& Line);

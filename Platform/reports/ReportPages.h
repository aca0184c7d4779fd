#pragma once

#include "Platform/reports/ReportFlow.h"
#include "Platform/reports/ReportLayout.h"

// A report as pages, made as they are asked for: the first one is there before the last row is read.
//
//     TReportPages Pages(TReportLayout::Read(Text), Data);
//     SavePdf(Pages, "Справка.pdf");
class TReportPages {
public:
    TReportPages(std::shared_ptr<const TReportLayout> Layout, const TReportData& Data,
                 bool ForMatrixPrinter = false);

    const TPrintedPage* Page(int Index);               // from 0; nullptr behind the last one
    int Count();                                       // makes all of them
    QString CountText(const TPrintedPage& Page) const; // how many pages its document has; … until it is known
    int Known() const { return static_cast<int>(FPages.size()); }
    bool IsComplete() const { return !FFlow; }
    // False when there was none left to make. After a failure
    // there are no more pages, only that failure again.
    bool MakeNext();

    QString Title; // of the window and the print job

    const TReportLayout& Layout() const { return *FLayout; }
    const TReportFont& Font() const { return FFont; }
    QSizeF PaperSize() const { return FLayout->Paper.fullRect(QPageLayout::Millimeter).size(); }

    // What the layout asks for and the data lacks, among the pages made so far.
    QStringList Missing() const;

private:
    using TBlocks = std::vector<TPageBlockPtr>;

    bool Make();
    bool ReadGroup(); // the next blocks that stay together
    TPageBlock Furniture(const TReportParts& Parts);

    std::shared_ptr<const TReportLayout> FLayout;
    TReportData FData;
    TReportScope FScope{FData};
    TReportFont FFont;
    QRectF FRoom;
    std::unique_ptr<TReportFlow> FFlow; // until all pages are made
    TBlocks FGroup;
    TPageBlockPtr FAhead;
    std::vector<TPrintedPage> FPages;
    std::exception_ptr FFailure;
};

#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/reports/ReportPages.h"

#include <gmock/gmock-matchers.h>

// Prints a layout with rows in memory, and reads what is on the pages.
class PrintedReport : public testing::Test {
protected:
    PrintedReport()
    {
        Lines.Open();
        Data.Pipelines["Lines"] = &Lines;
        Data.OnVariable = [this](const QString& Name, QVariant& Value) {
            Value = Variables.value(Name);
            return Variables.contains(Name);
        };
    }

    std::unique_ptr<TReportPages> Print(const QString& Layout, bool ForMatrixPrinter = false)
    {
        return std::make_unique<TReportPages>(TReportLayout::Read(Layout), Data, ForMatrixPrinter);
    }

    // The texts of a page from top to bottom, with a bar between those of one line.
    static std::string Text(TReportPages& Pages, int Page = 0)
    {
        return Texts(Pages, Page).join('\n').toStdString();
    }
    static QStringList Texts(TReportPages& Pages, int Page = 0)
    {
        std::map<std::pair<int, int>, QString> Lines;
        const TPrintedPage* Printed = Pages.Page(Page);
        for (size_t Block = 0; Printed && Block < Printed->Blocks.size(); ++Block)
            for (const TPageText& Text : Printed->Blocks[Block].Block->Texts) {
                QString& Line = Lines[{static_cast<int>(Block), qRound(Text.Place.top())}];
                Line += (Line.isEmpty() ? "" : "|") + Text.Text;
            }
        QStringList Result;
        for (const auto& [Place, Line] : Lines)
            Result += Line;
        return Result;
    }

    TMemTable Lines{{{"KIND", TFieldType::String, 20},
                     {"NAME", TFieldType::String, 4000},
                     {"QUANTITY", TFieldType::Integer},
                     {"PRICE", TFieldType::Currency}}};
    QVariantMap Variables;
    int Asked = 0;
    TReportData Data;
};

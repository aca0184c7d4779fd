#pragma once

#include "Platform/reports/parts/ReportPart.h"
#include "Platform/reports/ReportText.h"

#include <QPageLayout>

// How a report looks on paper, as a text that a person writes. A list is little more than its columns:
//
//     title "Рафтове"
//     list Shelf
//         NAME        "Рафт" 40
//         DESCRIPTION "Описание"
//
// It gets a page number, the day of printing and the titles on every page. A document places its parts
// itself, says what stands at the top and the bottom of each page, and may set the paper:
//
//     paper A5 landscape margins 8 10
//     font "Times New Roman" 10
//     variable Remark "няма"
//     top
//         "{CompanyData.PHARMACY_NAME}" small
//     bottom
//         "Стр. {page} от {pages}" right
//     box
//         "Клиент:" 25 "{CustomerName}" bold
//
// A file in Database/reports names the reports that it is for in its first line: report "Рафтове".
//
// What a part can say stands at the head of its source. What isn't always printed ends with "when" or
// "unless" and a condition. A line that begins with # is a remark.
class TReportLayout {
public:
    static std::shared_ptr<TReportLayout> Read(const QString& Text); // raises ELayoutError

    QPageLayout Paper;
    QString FontFamily;
    TLetters Letters;
    QString Tray; // of the first page
    struct TTitle {
        TReportText Text;
        TReportCondition When;
    };
    std::vector<TTitle> Titles;       // the first one printed is the window's, too
    QMap<QString, QString> Variables; // what they are when nobody gives them a value

    TReportParts Top, Bottom;
    TReportParts Running; // at the top of every page but the first
    TReportParts Parts;

private:
    void ReadLine(TLayoutLine& Line);
    void ReadPaper(TLayoutLine& Line);
};

#pragma once

#include "Src/reports/ReportData.h"

// The code behind stored reports, found by the name that the reports keep in REPORT.DATACLASS. Each unit
// registers its classes once, before the first report runs:
//
//     RegisterReportDataClass<TShelfLifeReportData, TShelfLifeTempData>("Изтекъл срок на годност");
struct TReportDataClassInfo {
    std::function<std::unique_ptr<TDVReportData>()> DataModuleClass;
    std::function<std::unique_ptr<TDVReportTempData>()>
        TempDataClass; // empty for a report without parameters
};

void RegisterReportDataClassInfo(const QString& Name,
                                 TReportDataClassInfo Info); // raises for a name that is taken

template <typename TData, typename TTempData>
void RegisterReportDataClass(const QString& Name)
{
    RegisterReportDataClassInfo(Name, {std::make_unique<TData>, std::make_unique<TTempData>});
}
template <typename TData>
void RegisterReportDataClassNoParams(const QString& Name)
{
    RegisterReportDataClassInfo(Name, {std::make_unique<TData>, {}});
}

// Letter case doesn't matter. Looking up a name that nobody registered raises.
bool IsReportDataClassRegistered(const QString& Name);
const TReportDataClassInfo& LookupReportDataClass(const QString& Name);
QStringList GetReportDataClassNames(); // sorted

#include "Src/reports/ReportClasses.h"

#include "Platform/values/Format.h"

#include <map>

namespace {

struct TLess {
    bool operator()(const QString& A, const QString& B) const
    {
        return A.compare(B, Qt::CaseInsensitive) < 0;
    }
};

std::map<QString, TReportDataClassInfo, TLess>& Classes()
{
    static std::map<QString, TReportDataClassInfo, TLess> Registered;
    return Registered;
}

} // namespace

void RegisterReportDataClassInfo(const QString& Name, TReportDataClassInfo Info)
{
    Check(Classes().emplace(Name, std::move(Info)).second, "Two report data classes are called " + Name);
}

bool IsReportDataClassRegistered(const QString& Name)
{
    return Classes().contains(Name);
}

const TReportDataClassInfo& LookupReportDataClass(const QString& Name)
{
    const auto Found = Classes().find(Name);
    if (Found == Classes().end())
        throw EError(Format("Несъществуващ източник на данни \"%s\".", {Name}));
    return Found->second;
}

QStringList GetReportDataClassNames()
{
    QStringList Names;
    for (const auto& [Name, Info] : Classes())
        Names += Name;
    return Names;
}

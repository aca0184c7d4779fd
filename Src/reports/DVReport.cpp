#include "Src/reports/DVReport.h"

#include "Library/system/Computer.h"
#include "Library/system/FileVersion.h"

#include <QCoreApplication>

namespace {

using TAppVariable = QVariant (*)(const TDVReport& Report);

template <int Part>
QVariant VersionNumber(const TDVReport&)
{
    return VersionInfo().GetFixedVersion()[Part];
}

const std::vector<std::pair<QString, TAppVariable>>& Known()
{
    static const std::vector<std::pair<QString, TAppVariable>> Variables{
        {"Computer", [](const TDVReport&) { return QVariant(GetComputerNameText()); }},
        {"Windows User", [](const TDVReport&) { return QVariant(GetWindowsUserName()); }},
        {"Application", [](const TDVReport&) { return QVariant(QCoreApplication::applicationName()); }},
        {"Version number 1", VersionNumber<0>},
        {"Version number 2", VersionNumber<1>},
        {"Version number 3", VersionNumber<2>},
        {"Version number 4", VersionNumber<3>},
        {"Version", [](const TDVReport&) { return QVariant(VersionInfo().VersionText2()); }},
        {"Version long", [](const TDVReport&) { return QVariant(VersionInfo().VersionText4()); }},
        {"Database", [](const TDVReport&) { return QVariant("(no database)"); }},
        {"Database User", [](const TDVReport&) { return QVariant("(no database user)"); }},
        {"Report Name", [](const TDVReport& Report) { return QVariant(Report.ReportName); }},
        {"Document Title", [](const TDVReport& Report) { return QVariant(Report.DocumentName); }},
    };
    return Variables;
}

} // namespace

QStringList TDVReport::AppVariables()
{
    QStringList Names;
    for (const auto& [Name, Value] : Known())
        Names += Name;
    return Names;
}

bool TDVReport::Variable(const QString& Name, QVariant& Value) const
{
    for (const TUserVariable& Each : UserVariables)
        if (Each.Name.compare(Name, Qt::CaseInsensitive) == 0)
            return Value = Each.Value ? Each.Value() : QVariant(), true;
    for (const auto& [Each, Answer] : Known())
        if (Each.compare(Name, Qt::CaseInsensitive) == 0)
            return Value = Answer(*this), true;
    return false;
}

std::unique_ptr<TReportPages> TDVReport::MakePages(const QString& Layout, bool ForMatrixPrinter) const
{
    TReportData Data;
    for (const auto& [Name, DataSet] : FPipelines)
        Data.Pipelines[Name] = DataSet;
    Data.OnVariable = [this](const QString& Name, QVariant& Value) { return Variable(Name, Value); };
    auto Pages = std::make_unique<TReportPages>(TReportLayout::Read(Layout), Data, ForMatrixPrinter);
    if (Pages->Title.isEmpty())
        Pages->Title = DocumentName;
    return Pages;
}

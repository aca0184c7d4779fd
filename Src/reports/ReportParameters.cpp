#include "Src/reports/ReportParameters.h"

#include <QDateTime>
#include <QLocale>

namespace {

constexpr char DialogResult[] = "ReportParamDialogModalResult";

} // namespace

QString TReportParameter::GetParamStrData() const
{
    if (ParamData().isNull())
        return "NULL";
    switch (ParamDataType()) {
    case rdtInteger:
        return QString::number(ParamData().toLongLong());
    case rdtFloat:
        return QString::number(ParamData().toDouble(), 'g', QLocale::FloatingPointShortest);
    case rdtDate: {
        const QDateTime Moment = ParamData().toDateTime();
        const QString Date = QLocale().toString(Moment.date(), QLocale::ShortFormat);
        return Moment.time() == QTime(0, 0)
                   ? Date
                   : Date + ' ' + QLocale().toString(Moment.time(), QLocale::ShortFormat);
    }
    default:
        return ParamData().toString();
    }
}

void TReportParameter::Clear()
{
    SetParamName({});
    SetParamDataType(rdtString);
    SetParamData(QString());
}

TReportParameter& TReportParameters::NewParameter()
{
    return *FParameters.emplace_back(std::make_unique<TReportParameter>());
}

TReportParameter& TReportParameters::AddParameter(const QString& Name, TReportParamDataType Type,
                                                  const QVariant& Value)
{
    TReportParameter& Parameter = NewParameter();
    Parameter.SetParamName(Name);
    Parameter.SetParamDataType(Type);
    Parameter.SetParamData(Value);
    return Parameter;
}

TReportParameter* TReportParameters::FindParameter(const QString& Name) const
{
    for (const auto& Parameter : FParameters)
        if (Parameter->ParamName().compare(Name, Qt::CaseInsensitive) == 0)
            return Parameter.get();
    return nullptr;
}

QVariant TReportParameters::GetParameterValue(const QString& Name) const
{
    const TReportParameter* Parameter = FindParameter(Name);
    return Parameter ? Parameter->ParamData() : QVariant();
}

void TReportParameters::SetParameterValue(const QString& Name, TReportParamDataType Type,
                                          const QVariant& Value)
{
    if (TReportParameter* Parameter = FindParameter(Name))
        Parameter->SetParamData(Value);
    else
        AddParameter(Name, Type, Value);
}

void TReportParameters::SetParamDialogResult(bool Confirmed)
{
    SetParameterValue(DialogResult, rdtInteger, Confirmed ? 1 : 0);
}

bool TReportParameters::IsParamDialogConfirmed() const
{
    return GetParameterValue(DialogResult).toInt() == 1;
}

TReportParameters& SharedReportParameters()
{
    static TReportParameters Parameters;
    return Parameters;
}

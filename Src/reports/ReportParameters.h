#pragma once

#include "Platform/values/Published.h"

#include <memory>
#include <vector>

enum TReportParamDataType { rdtString, rdtInteger, rdtFloat, rdtDate };

// One named value for a report.
class TReportParameter : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(QString, ParamName)
    PUBLISHED(int, ParamDataType, rdtString)
    PUBLISHED(QVariant, ParamData, QString())
    Q_PROPERTY(QString ParamStrData READ GetParamStrData STORED false)

public:
    QString GetParamStrData() const; // "NULL" for a null
    void Clear();
};

// Values that windows hand to the reports they start, beside the parameters that a report asks the user for.
// They stay until somebody clears them:
//
//     SharedReportParameters().Clear();
//     SharedReportParameters().AddParameter("IsProforma", rdtString, "T");
//
// Names are compared without regard to case; of two with one name the first counts.
class TReportParameters {
public:
    TReportParameter& NewParameter();
    TReportParameter& AddParameter(const QString& Name, TReportParamDataType Type, const QVariant& Value);
    TReportParameter* FindParameter(const QString& Name) const;
    void Clear() { FParameters.clear(); }
    int Count() const { return static_cast<int>(FParameters.size()); }

    QVariant GetParameterValue(const QString& Name) const; // null when there is none
    void SetParameterValue(const QString& Name, TReportParamDataType Type, const QVariant& Value);

    // How the dialog of a report's parameters tells that it was confirmed, so that it may come again.
    void SetParamDialogResult(bool Confirmed);
    bool IsParamDialogConfirmed() const;

private:
    std::vector<std::unique_ptr<TReportParameter>> FParameters;
};

TReportParameters& SharedReportParameters();

#pragma once

#include <QHash>
#include <QVariant>

// Values that windows hand to the reports they start, beside the parameters that a report asks the user for.
// They stay until somebody clears them:
//
//     SharedReportParameters().Clear();
//     SharedReportParameters().SetParameterValue("IsProforma", "T");
class TReportParameters {
public:
    void Clear() { FValues.clear(); }
    QVariant GetParameterValue(const QString& Name) const { return FValues.value(Name); }
    void SetParameterValue(const QString& Name, const QVariant& Value) { FValues[Name] = Value; }

    bool IsDialogConfirmed = false; // of the running report: the dialog may come again

private:
    QHash<QString, QVariant> FValues;
};

inline TReportParameters& SharedReportParameters()
{
    static TReportParameters Parameters;
    return Parameters;
}

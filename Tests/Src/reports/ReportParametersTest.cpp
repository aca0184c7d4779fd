#include "Src/reports/ReportParameters.h"

#include <QDate>

#include <gtest/gtest.h>

TEST(ReportParameters, OfTwoWithOneNameTheFirstCounts)
{
    TReportParameters Parameters;
    EXPECT_TRUE(Parameters.GetParameterValue("StartDate").isNull());
    EXPECT_FALSE(Parameters.IsParamDialogConfirmed());
    Parameters.AddParameter("StartDate", rdtInteger, 1);
    Parameters.AddParameter("startdate", rdtInteger, 2);
    Parameters.SetParameterValue("STARTDATE", rdtString, 3);
    EXPECT_EQ(Parameters.Count(), 2);
    EXPECT_EQ(Parameters.GetParameterValue("StartDate"), 3);
    EXPECT_EQ(Parameters.FindParameter("startDate")->ParamDataType(), rdtInteger);
    Parameters.SetParamDialogResult(true);
    EXPECT_TRUE(Parameters.IsParamDialogConfirmed());
}

TEST(ReportParameters, TellTheirValuesAsText)
{
    const struct {
        TReportParamDataType Type;
        QVariant Value;
        const char* Text;
    } Cases[] = {
        {rdtString, "T", "T"},  {rdtFloat, 2.5, "2.5"},
        {rdtInteger, 7.0, "7"}, {rdtDate, QDate(2026, 3, 1), "1.03.26 г."},
        {rdtFloat, {}, "NULL"},
    };
    for (const auto& [Type, Value, Text] : Cases)
        EXPECT_EQ(TReportParameters().AddParameter("", Type, Value).GetParamStrData().toStdString(), Text);
}

#include "Platform/values/Currency.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Tests/Support/Pharmacy.h"

namespace {

class NamedSettings : public TPharmacyTest {
protected:
    QVariant Stored(const QString& Name)
    {
        return There("SELECT VAR_VALUE FROM TVN_ENV_VARS WHERE VAR_NAME = '" + Name + "'");
    }
    void Store(const QString& Name, const QString& Text)
    {
        Change(R"(UPDATE OR INSERT INTO TVN_ENV_VARS (ID, VAR_NAME, VAR_VALUE)
                  VALUES (GEN_ID(TVN_ENV_VARS_ID, 1), :NAME, :TEXT) MATCHING (VAR_NAME))",
               {{"NAME", Name}, {"TEXT", Text}});
    }
};

} // namespace

TEST_F(NamedSettings, KeepTheirTextForms)
{
    const QDate Day(2024, 3, 5);
    const std::pair<QVariant, QVariant> Cases[] = {
        {"текст", "текст"},
        {"", ""},
        {-7, "-7"},
        {0.1, "0.1"},
        {1e16, "10000000000000000"},
        {Currency::FromUnits(125000), "12.5"},
        {true, "T"},
        {false, "F"},
        {Day, "05.03.2024"},
        {QDateTime(Day, QTime(0, 0)), "05.03.2024"},
        {QDateTime(Day, QTime(14, 7, 9)), "05.03.2024 14:07:09"},
        {QDateTime(), QVariant()},
        {QTime(8, 5), "08:05:00"},
    };
    for (const auto& [Value, Text] : Cases) {
        const QString Name = QString("S%1").arg(&Value - &Cases[0].first);
        WriteEnvVar(Name, Value);
        EXPECT_EQ(Stored(Name), Text);
        EXPECT_EQ(ReadEnvVar(Name, QVariant(Value.metaType())), Value) << qPrintable(Text.toString());
    }
}

TEST_F(NamedSettings, ReadWhatOthersHaveStored)
{
    Store("UseMinistryPricing", "t");
    EXPECT_FALSE(UseMinistryPricing());
    Store("UseMinistryPricing", "T");
    EXPECT_TRUE(UseMinistryPricing());
    Store("NZOKChecksPeriod", "abc");
    EXPECT_EQ(GetNZOKChecksPeriod(), 0);
    Store("NZOKFinOt4etType", "2");
    EXPECT_EQ(GetNZOKFinReportType(), 1);
    Store("NZOKWholeSalerCodeNotRequiredStartDate", "2.6.2011 15:00:00");
    EXPECT_EQ(GetNZOKWholesalerCodeNotRequiredStartDate(), QDate(2011, 6, 2));
    Store("LastDatabaseArchiveDate", "30.12.1899");
    EXPECT_TRUE(LastDatabaseArchiveDate().isNull());

    Store("Rate", "1,5");
    EXPECT_THROW(ReadEnvVar("Rate", 1.0), EConvertError);
    EXPECT_THROW(ReadEnvVar("Rate", 1), EConvertError);
    EXPECT_THROW(ReadEnvVar("Rate", QDate()), EConvertError);
}

TEST_F(NamedSettings, AMissingOneStoresItsDefaultBesideTheCallersWork)
{
    EXPECT_THROW(ChangeDatabase({},
                                [&] {
                                    ExecSQL("UPDATE COMPANY_DATA SET NAME = 'наполовина'");
                                    EXPECT_EQ(GetDeliveryItemBarcodeMark(), "$");
                                    EXPECT_NE(There("SELECT NAME FROM COMPANY_DATA"), "наполовина");
                                    throw EAbort();
                                }),
                 EAbort);
    EXPECT_NE(There("SELECT NAME FROM COMPANY_DATA"), "наполовина");
    EXPECT_EQ(Stored("Tvn2DelItemBarcodeMark"), "$");

    // Another workstation has added the setting, but hasn't committed. Nobody waits for it, and in the end
    // there is one row.
    Execute(Pharmacy.Transaction(),
            "INSERT INTO TVN_ENV_VARS VALUES (GEN_ID(TVN_ENV_VARS_ID, 1), 'NZOKFinOt4etType', '0')");
    EXPECT_EQ(GetNZOKFinReportType(), 1);
    Pharmacy.Transaction().Commit();
    EXPECT_EQ(GetNZOKFinReportType(), 0);
}

TEST_F(NamedSettings, AreReadAllAtOnce)
{
    Store("NZOKChecksPeriod", "45");
    const TTVN2EnvironmentVariables All;
    Execute(Pharmacy.Transaction(), "UPDATE TVN_ENV_VARS SET VAR_VALUE = '50'");
    Pharmacy.Transaction().Commit();
    EXPECT_EQ(GetNZOKChecksPeriod(), 45);
    EXPECT_TRUE(IsMakeInventoryAutoBackupOn());
    NZOKChecksPeriod.Write("60");
    EXPECT_EQ(Stored("MakeInventoryAutoBackup"), "T");
    EXPECT_EQ(GetNZOKChecksPeriod(), 60);
}

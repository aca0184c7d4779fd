#include "Library/settings/StoredProperties.h"
#include "Platform/files/Files.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Folders.h"
#include "Tests/Src/settings/AnotherValue.h"
#include "Tests/Support/Pharmacy.h"

using PharmacySettings = TPharmacyTest;

// A property's name is the one under which every pharmacy and workstation has stored it: a setting that gets
// another name takes its first value again there, without a word. Let it keep its name, or carry the value
// over. A new one is a new line of the list, and one that is given up loses its line.
TEST_F(PharmacySettings, KeepTheNamesUnderWhichTheyAreStored)
{
    QStringList Names = PropertyValues(TAppGeneralOptions()).keys() + PropertyValues(*AppOptions).keys() +
                        PropertyValues(*AppOptions->AdvancedOptions()).keys();
    Names.sort();
    const QStringList Known = QString::fromUtf8(ReadFile(SourcePath("Tests/Src/settings/stored-names.txt")))
                                  .split('\n', Qt::SkipEmptyParts);
    const auto Lacking = [](QStringList From, const QStringList& In) {
        From.removeIf([&](const QString& Name) { return In.contains(Name); });
        return From.join('\n').toStdString();
    };
    EXPECT_EQ(Lacking(Known, Names), "") << "pharmacies have stored it, and no setting reads it any more";
    EXPECT_EQ(Lacking(Names, Known), "") << "not in stored-names.txt yet";
}

TEST_F(PharmacySettings, SurviveInTheDatabase)
{
    QVariantMap Changed;
    {
        TAppGeneralOptions Options;
        for (const auto& [Name, Value] : PropertyValues(Options).asKeyValueRange()) {
            Changed[Name] = Name == "PHARMACY_NO"                   ? "2303000007" // it names an office
                            : Name == "FreeSalePricingPriorityList" ? "3/1"
                                                                    : AnotherValue(Value);
            Options.setProperty(Name.toLatin1(), Changed[Name]);
        }
        Options.Save();
    }
    const TAppGeneralOptions Options;
    const QVariantMap Stored = PropertyValues(Options);
    for (const auto& [Name, Value] : Changed.asKeyValueRange())
        EXPECT_EQ(Stored[Name], Value) << qPrintable(Name);
    EXPECT_EQ(There("SELECT COUNT(*) FROM TVN_ENV_VARS WHERE VAR_VALUE CONTAINING 'парола-7'"), 0);
    EXPECT_EQ(There("SELECT COUNT(*) FROM COMPANY_DATA WHERE AUTOMATIC_ORDER_PASS CONTAINING 'парола-7'"), 0);
}

TEST_F(PharmacySettings, KeepWhatAnotherWorkstationSavedMeanwhile)
{
    TAppGeneralOptions Options;
    Change("UPDATE COMPANY_DATA SET TEL = '0888', NEXT_INVOICE_NO = 1000000055");
    Change("UPDATE TVN_ENV_VARS SET VAR_VALUE = '14' WHERE VAR_NAME = 'DrugPrescriptionPeriod'");
    Options.SetADDRESS("София");
    Options.SetNZOKPrescriptionPeriod(30);
    Options.Save();
    Options.Load();
    EXPECT_EQ(Options.TEL(), "0888");
    EXPECT_EQ(Options.ADDRESS(), "София");
    EXPECT_EQ(Options.DrugPrescriptionPeriod(), 14);
    EXPECT_EQ(Options.NZOKPrescriptionPeriod(), 30);
    EXPECT_EQ(There("SELECT NEXT_INVOICE_NO FROM COMPANY_DATA"), 1000000055);
}

TEST_F(PharmacySettings, NeedExactlyOnePharmacy)
{
    for (const char* Sql : {"INSERT INTO COMPANY_DATA (NAME) VALUES ('втора')", "DELETE FROM COMPANY_DATA"}) {
        Change(Sql);
        try {
            const TAppGeneralOptions Options;
            ADD_FAILURE() << Sql;
        } catch (const EError& Error) {
            EXPECT_TRUE(Error.Message().contains("COMPANY_DATA")) << qPrintable(Error.Message());
        }
        EXPECT_EQ(GeneralOptions, nullptr);
    }
}

TEST_F(PharmacySettings, ReplaceWhatMakesNoSenseAndSaySoOnce)
{
    {
        const TAppGeneralOptions Options;
    }
    Change("UPDATE TVN_ENV_VARS SET VAR_VALUE = 'пет' WHERE VAR_NAME = 'ClientFilesMaxSize'");
    Answers.Click("OK");
    TAppGeneralOptions Options;
    Options.Load();
    EXPECT_EQ(Options.ClientFilesMaxSize(), 5);
    ASSERT_EQ(Answers.Seen().size(), 1);
    EXPECT_TRUE(Answers.Seen()[0].contains("ClientFilesMaxSize"));
}

TEST_F(PharmacySettings, FollowEachOtherAndTheirDatabase)
{
    Change("UPDATE COMPANY_DATA SET BANK_NAME = 'Нова банка', AUTOMATIC_ORDER_ADDRESS = '10.0.0.1'");
    Change("DELETE FROM CUSTOMER_GROUP");
    TAppGeneralOptions Options;
    EXPECT_EQ(Options.CompanyNZOKBankName(), "Нова банка");
    EXPECT_EQ(There("SELECT NAME FROM CUSTOMER_GROUP WHERE ID = 0"), "Неопр.");
    EXPECT_EQ(There("SELECT COUNT(*) FROM TVN_ENV_VARS WHERE VAR_NAME = 'ListenerPort'"), 0);
    EXPECT_EQ(Options.ListenerPort(), 3052);

    Options.SetTvn2NZOKBonusFixedAmount(2);
    Options.SetFullyPaidArtsBonusAmountBefore(1);
    EXPECT_EQ(Options.GetNHIFBonusAmountForDate(false, QDate(2011, 12, 31)), Currency(1));
    EXPECT_EQ(Options.GetNHIFBonusAmountForDate(true, QDate(2012, 1, 1)), Currency(2));

    // (1.5 people * 60 * 8 h * 11 days - 2 protocols * 3 min) / 6 min
    Change("DELETE FROM PRESCRIPTION");
    Change(R"(INSERT INTO PRESCRIPTION (ID, PROTOCOL_NO, PROTOCOL_TYPE_ID)
              SELECT FIRST 4 ID, MOD(ID, 2), 2
              FROM SALE
              ORDER BY ID)");
    Change(R"(UPDATE SALE SET SALE_TYPE_ID = 2, SALE_DATE = '2026-02-28 23:59'
              WHERE ID IN (SELECT ID FROM PRESCRIPTION))");
    EXPECT_EQ(Options.GetNZOKRecipesLeft(QDateTime(QDate(2026, 2, 16), QTime(0, 0))), 1319);
    EXPECT_EQ(Options.GetNZOKRecipesLeft(QDateTime(QDate(2026, 2, 15), QTime(12, 0))), 1320);
}

TEST_F(PharmacySettings, MarkArticlesByTheFirstSign)
{
    TArticlesMarkSigns Marks;
    for (const auto& [Sign, Color] :
         {std::pair("ЛЕК", "255,0,0"), {"ЛЕКАР", "0, 0, 255"}, {"", "1,2,3"}, {"X", "7,8"}}) {
        TArticleMarkSigns& Mark = Marks.Add();
        Mark.SetMarkSigns(Sign);
        Mark.SetColorText(Color);
    }
    Marks.Save();
    Change("DELETE FROM ARTICLE_MARK_COLOR WHERE MARK_SIGNS = 'ЛЕКАР'");
    Change("INSERT INTO ARTICLE_MARK_COLOR (ID, MARK_SIGNS) VALUES (1000, 'чужд')");
    Marks[1].SetMarkSigns("лекар");
    Marks.Delete(2);
    Marks.Save();
    Marks.Load();
    EXPECT_EQ(Marks.Count(), 4);
    EXPECT_EQ(Marks.FindMarkColor("ЛЕКАРСТВО"), 255);
    EXPECT_EQ(Marks.FindMarkColor("лекарство"), 255 << 16);
    EXPECT_EQ(Marks.FindMarkColor("X"), 0);
    EXPECT_FALSE(Marks.FindMarkColor("вода"));
}

TEST_F(PharmacySettings, LeavingTheChainFreesTheNumbers)
{
    TGeneralOptionsPharmWorkingModeSettings Mode;
    Mode.Load();
    Mode.SetUseVirelan(true);
    Mode.SetWSPassword(TSecret("тайна"));
    Mode.Save();
    Change("INSERT INTO SHELF (ID, NAME) VALUES (5000, 'от веригата')");
    TGeneralOptionsPharmWorkingModeSettings Stored;
    Stored.Load();
    EXPECT_TRUE(Stored.UseVirelan());
    EXPECT_EQ(Stored.WSPassword().Reveal(), "тайна");
    Stored.SetUseVirelan(false);
    Stored.Save();
    EXPECT_EQ(NextID("SHELF_ID"), 5001);
}

#include "Library/settings/DVOptions.h"
#include "Library/settings/DVOptionsDialog.h"
#include "Platform/settings/Secret.h"
#include "Platform/values/Currency.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/SettingsFolder.h"

#include <gtest/gtest.h>

class TSampleAdvanced : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(bool, OpenDrawer, true)
    PUBLISHED(int, Speed, 9600)

public:
    using TPublishedObject::TPublishedObject;
};

class TSampleOptions : public TDVOptions {
    Q_OBJECT

public:
    enum TPrinter { ptNone, ptMatrix, ptInkjet };
    Q_ENUM(TPrinter)
    enum TStyle { fsBold = 1, fsItalic = 2, fsUnderline = 4 };
    Q_DECLARE_FLAGS(TStyles, TStyle)
    Q_FLAG(TStyles)

    PUBLISHED(QString, Folder)
    PUBLISHED(QString, MarkSigns, "[$]")
    PUBLISHED(int, Port, 1)
    PUBLISHED(double, Factor, 1)
    PUBLISHED(Currency, Limit, 5)
    PUBLISHED(QDate, LastBackup)
    PUBLISHED(TPrinter, Printer, ptMatrix)
    PUBLISHED(TStyles, Style, fsBold)
    PUBLISHED(TSecret, Password)
    PUBLISHED_OBJECT(TSampleAdvanced, Advanced)

    using TDVOptions::TDVOptions;

    QString Custom;

protected:
    void ReadCustomSettings(const TSettings& Store) override
    {
        Custom = Store.ReadString("Custom", "Text", "");
    }
    void WriteCustomSettings(TSettings& Store) override { Store.WriteString("Custom", "Text", Custom); }
};

namespace {

const QString Path = "Software\\Dravik\\Test";

class Options : public testing::Test {
protected:
    auto Open(const QString& IniFile = {})
    {
        return OpenOptions<TSampleOptions>(TRegistryRoot::Machine, Path,
                                           IniFile.isEmpty() ? "" : Folder.Path(IniFile));
    }

    static void Change(TSampleOptions& Options)
    {
        Options.SetFolder("D:\\Аптека");
        Options.SetMarkSigns("");
        Options.SetPort(7);
        Options.SetFactor(0.1);
        Options.SetLimit(Currency::FromString("12.3456"));
        Options.SetLastBackup(QDate(2026, 2, 28));
        Options.SetPrinter(TSampleOptions::ptInkjet);
        Options.SetStyle({TSampleOptions::fsBold, TSampleOptions::fsItalic});
        Options.SetPassword(TSecret("тайна"));
        Options.Advanced()->SetOpenDrawer(false);
        Options.Custom = "свое";
    }

    static void ExpectChanged(const TSampleOptions& Options)
    {
        EXPECT_EQ(Options.Folder(), "D:\\Аптека");
        EXPECT_EQ(Options.MarkSigns(), "");
        EXPECT_EQ(Options.Port(), 7);
        EXPECT_EQ(Options.Factor(), 0.1);
        EXPECT_EQ(Options.Limit(), Currency::FromString("12.3456"));
        EXPECT_EQ(Options.LastBackup(), QDate(2026, 2, 28));
        EXPECT_EQ(Options.Printer(), TSampleOptions::ptInkjet);
        EXPECT_EQ(Options.Style().toInt(), TSampleOptions::fsBold | TSampleOptions::fsItalic);
        EXPECT_EQ(Options.Password().Reveal(), "тайна");
        EXPECT_FALSE(Options.Advanced()->OpenDrawer());
        EXPECT_EQ(Options.Custom, "свое");
    }

    TRegIniFile Key()
    {
        TRegIniFile R(TRegistryRoot::Machine);
        EXPECT_TRUE(R.OpenKey(Path + "\\Options", true));
        return R;
    }

    TSettingsFolder Folder;
};

} // namespace

TEST_F(Options, RegistryHoldsWhatDiffersFromTheDefaults)
{
    Change(*Open());
    EXPECT_EQ(Key().Value("", "Port"), 7);
    EXPECT_EQ(Key().Value("", "Factor"), QByteArray::fromHex("9a9999999999b93f"));
    EXPECT_EQ(Key().Value("", "Style"), "[fsBold,fsItalic]");
    EXPECT_EQ(Key().Value("Advanced", "OpenDrawer"), 0);
    EXPECT_FALSE(Key().Has("Advanced", "Speed"));
    EXPECT_FALSE(Folder.Read("machine.ini").contains("тайна"));
    Key().SetValue("", "Forgotten", 1);
    {
        const auto Options = Open();
        ExpectChanged(*Options);
        Options->SetPort(1);
        Options->SetFolder("");
    }
    EXPECT_FALSE(Key().Has("", "Port"));
    EXPECT_FALSE(Key().Has("", "Folder"));
    EXPECT_FALSE(Key().Has("", "Forgotten"));
}

TEST_F(Options, FirstStartWithAFileMovesTheSettingsIn)
{
    Change(*Open());
    ExpectChanged(*Open("new.ini"));
    EXPECT_TRUE(Folder.Read("new.ini").contains("[MainSection]\r\nSameSettingsForAllUsers=1\r\n"));
    Key().SetValue("", "Port", 99);
    {
        const auto Options = Open("new.ini");
        ExpectChanged(*Options);
        Options->SetPort(1); // the default value
    }
    EXPECT_EQ(Open("new.ini")->Port(), 1);
}

TEST_F(Options, UsersMayHaveSettingsOfTheirOwn)
{
    Change(*Open("shared.ini"));
    const QByteArray Shared = Folder.Read("shared.ini").replace("AllUsers=1", "AllUsers=0");
    Folder.Write("shared.ini", Shared);
    {
        const auto Options = Open("shared.ini");
        ExpectChanged(*Options);
        EXPECT_TRUE(Folder.Read("Tavorin/shared.ini").contains("Port=7"));
        Options->SetPort(8);
    }
    EXPECT_EQ(Folder.Read("shared.ini"), Shared);
    EXPECT_EQ(Open("shared.ini")->Port(), 8);

    // A new file that holds only this setting stays as the administrator wrote it.
    Folder.Write("new.ini", "[MainSection]\r\nSameSettingsForAllUsers=0\r\n");
    Open("new.ini");
    EXPECT_FALSE(Open("new.ini")->SameSettingsForAllUsers);
}

TEST_F(Options, TwoProgramsThatSaveLoseNeithersChange)
{
    Open("a.ini");
    const auto Options = Open("a.ini");
    TIniFile Other(Folder.Path("a.ini"));
    Other.WriteInteger("LocalSettings", "Port", 5);
    Other.WriteString("LocalSettings", "Folder", "E:\\");
    Other.WriteInteger("Advanced", "Speed", 115200);
    Other.WriteString("Custom", "Text", "друго");
    Options->SetFactor(2);
    Options->SetFolder("D:\\");
    Options->Save();
    Options->Load();
    EXPECT_EQ(Options->Port(), 5);
    EXPECT_EQ(Options->Advanced()->Speed(), 115200);
    EXPECT_EQ(Options->Custom, "друго");
    EXPECT_EQ(Options->Factor(), 2);
    EXPECT_EQ(Options->Folder(), "D:\\");
}

TEST_F(Options, ValueThatMakesNoSenseIsReportedOnceAndReplaced)
{
    Key().SetValue("", "Port", "седем");
    Key().SetValue("", "Printer", 77);
    Key().SetValue("", "Style", "[fsBold,fsNone]");
    Key().SetValue("", "Folder", "C:\\");
    {
        const auto Options = Open();
        Options->Load();
        EXPECT_EQ(Options->Port(), 1);
        EXPECT_EQ(Options->Printer(), TSampleOptions::ptMatrix);
        EXPECT_EQ(Options->Folder(), "C:\\");
        ASSERT_EQ(Folder.Told.size(), 1);
        EXPECT_TRUE(Folder.Told[0].contains("Port, Printer, Style"));
    }
    EXPECT_FALSE(Key().Has("", "Port"));
}

TEST_F(Options, SectionNamedAfterANumberEndsTheLoad)
{
    Folder.Write("a.ini",
                 "[MainSection]\r\nSameSettingsForAllUsers=1\r\n[Port]\r\nX=1\r\n[Unknown]\r\nX=1\r\n");
    try {
        Open("a.ini");
        ADD_FAILURE();
    } catch (const ESettingsError& Error) {
        EXPECT_EQ(Error.Message(), "Reading of properties of type \"int\" is not supported yet (Property "
                                   "\"(TSampleOptions).Port\")");
    }
    const auto Options = Open();
    EXPECT_THROW(Open(), EAssertion);
}

class TUnfitOptions : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, First)
    PUBLISHED(qint64, Long)
};

TEST_F(Options, ObjectThatCannotBeStoredLeavesTheOldValues)
{
    TDVRegIniFile R(Path, TRegistryRoot::User);
    R.WriteInteger("Unfit", "Old", 1);
    TUnfitOptions Unfit;
    Unfit.SetFirst(5);
    EXPECT_THROW(R.WriteObject("Unfit", Unfit), ESettingsError);
    EXPECT_EQ(R.GetValueNames("Unfit"), QStringList("Old"));
    EXPECT_THROW(TDVRegIniFile("Software\\None", TRegistryRoot::User, true), ESettingsError);
}

TEST_F(Options, DialogChangesTheSettingsOnlyWhenConfirmed)
{
    class TDialog : public TDVOptionsDialog {
        void ApplyForm() override { static_cast<TSampleOptions&>(Options()).SetPort(3); }
    };
    const auto Options = Open();
    Options->DialogClass = [] { return std::make_unique<TDialog>(); };
    TAnswers Answers;
    Answers.Click("acCancel");
    EXPECT_FALSE(Options->Execute());
    EXPECT_EQ(Options->Port(), 1);
    Answers.Click("acConfirm");
    EXPECT_TRUE(Options->Execute());
    EXPECT_EQ(Options->Port(), 3);
}

#include "OptionsTest.moc"

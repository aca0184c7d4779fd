#include "Src/core/workstation/AppOptions.h"
#include "Tests/Src/settings/AnotherValue.h"
#include "Tests/Support/SettingsFolder.h"

#include <QFile>

#include <gtest/gtest.h>

namespace {

class WorkstationSettings : public testing::Test {
protected:
    static std::vector<const TSetting*> All()
    {
        std::vector<const TSetting*> Settings;
        for (const TSettingTable* Table : {static_cast<const TSettingTable*>(AppOptions),
                                           static_cast<const TSettingTable*>(AppOptions->AdvancedOptions())})
            for (const TSetting& Setting : Table->Settings())
                Settings.push_back(&Setting);
        return Settings;
    }

    static void ChangeAll()
    {
        for (const TSetting* Setting : All())
            Setting->Write(AnotherValue(Setting->Read()));
    }

    void ExpectAllChanged(const QVariantMap& Defaults)
    {
        for (const TSetting* Setting : All())
            EXPECT_EQ(Setting->Read(), AnotherValue(Defaults[Setting->Name])) << qPrintable(Setting->Name);
    }

    static QVariantMap Values()
    {
        QVariantMap Values;
        for (const TSetting* Setting : All())
            Values[Setting->Name] = Setting->Read();
        return Values;
    }

    TSettingsFolder Folder;
};

} // namespace

TEST_F(WorkstationSettings, SurviveInTheRegistryAndMoveIntoAFile)
{
    QVariantMap Defaults;
    {
        const auto Options = OpenAppOptions();
        Defaults = Values();
        ChangeAll();
    }
    {
        const auto Options = OpenAppOptions();
        ExpectAllChanged(Defaults);
    }
    {
        const auto Options = OpenAppOptions(Folder.Path("pharmacy.ini"));
        ExpectAllChanged(Defaults);
    }
    {
        const TSettingsFolder EmptyRegistry;
        const auto Options = OpenAppOptions(Folder.Path("pharmacy.ini"));
        ExpectAllChanged(Defaults);
    }
    EXPECT_FALSE(QFile::permissions(Folder.Path("pharmacy.ini")) & (QFile::ReadGroup | QFile::ReadOther));
    EXPECT_TRUE(Folder.Read("pharmacy.ini").contains("[AdvancedOptions]"));
    for (const char* File : {"pharmacy.ini", "machine.ini"})
        EXPECT_FALSE(Folder.Read(File).contains(QString("парола-7").toUtf8())) << File;
}

TEST_F(WorkstationSettings, ComeBackFromTheirCopyWhenTheyAreLost)
{
    OpenAppOptions()->SaveWithBackup(); // as at a first start without changes
    EXPECT_FALSE(OpenAppOptions()->IsRestoreOffered());
    {
        const auto Options = OpenAppOptions();
        Options->SetDatabaseFolder("D:\\Data");
        Options->AdvancedOptions()->SetDoLocalBackupCopy(true);
        Options->SaveWithBackup();
        EXPECT_FALSE(Options->IsRestoreOffered());
    }
    Folder.Write("machine.ini", "");
    Folder.Write("machine.ini.bak", "");
    {
        const auto Options = OpenAppOptions();
        ASSERT_EQ(Options->DatabaseFolder(), "");
        EXPECT_TRUE(Options->IsRestoreOffered());
        Options->RestoreFromBackup();
        EXPECT_EQ(Options->DatabaseFolder(), "D:\\Data");
        EXPECT_TRUE(Options->AdvancedOptions()->DoLocalBackupCopy());
    }
    Folder.Write("machine.ini", "");
    Folder.Write("machine.ini.bak", "");
    const auto Options = OpenAppOptions();
    Options->MarkRestoreChecked();
    EXPECT_FALSE(Options->IsRestoreOffered());
}

TEST_F(WorkstationSettings, TimeOutsOfNothingAreReplaced)
{
    {
        const auto Options = OpenAppOptions();
        Options->SetTCPClientConnTimeOut(0);
        Options->SetTcpMaxConnAttsCount(-1);
        Options->SetSaleNZOKBuyPriceTotalKoef(0);
    }
    const auto Options = OpenAppOptions();
    EXPECT_EQ(Options->TCPClientConnTimeOut(), 10000);
    EXPECT_EQ(Options->TcpMaxConnAttsCount(), 10);
    EXPECT_EQ(Options->SaleNZOKBuyPriceTotalKoef(), 1);
}

TEST_F(WorkstationSettings, TellWhereTheDatabaseIs)
{
    const struct {
        QString Host, Folder;
        bool UseLocal;
        QString Path;
    } Cases[] = {
        {"", "D:\\Data\\", true, "D:\\Data\\TAVORIN.GDB"},
        {"LocalHost ", "D:\\Data", false, "127.0.0.1:D:\\Data\\TAVORIN.GDB"},
        {"server", "/var/tavorin", true, "server:/var/tavorin/TAVORIN.GDB"},
        {"", "", true, "TAVORIN.GDB"},
    };
    for (const auto& Case : Cases)
        EXPECT_EQ(TAppOptions::MakeDatabasePath(Case.Host, Case.Folder, Case.UseLocal), Case.Path);
}

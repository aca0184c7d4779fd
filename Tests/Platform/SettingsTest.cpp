#include "Platform/settings/IniFile.h"
#include "Platform/settings/Registry.h"
#include "Platform/settings/Secret.h"
#include "Platform/values/CodePages.h"
#include "Tests/Support/SettingsFolder.h"

#include <thread>

#include <gtest/gtest.h>

namespace {

class Settings : public testing::Test {
protected:
    TSettingsFolder Folder;
    TIniFile Ini{Folder.Path("a.ini")};
};

} // namespace

TEST_F(Settings, IniFileKeepsWhatPeopleWroteAroundTheValues)
{
    Folder.Write("a.ini", ToWin1251(u"; на касата\r\n[Main]\r\nPort = 5\r\n\r\n[Други]\r\nИме='Аптека'\r\n"));
    EXPECT_EQ(Ini.ReadInteger("main", "PORT", 0), 5);
    EXPECT_EQ(Ini.ReadString("Други", "Име", ""), "Аптека");
    Ini.WriteInteger("Main", "Port", 6);
    Ini.WriteString("Main", "Host", "сървър");
    Ini.Delete("Други", "Име");
    EXPECT_EQ(FromWin1251(Folder.Read("a.ini")),
              "; на касата\r\n[Main]\r\nPort=6\r\nHost=сървър\r\n\r\n[Други]\r\n");
}

TEST_F(Settings, EveryTextSurvivesAnIniFile)
{
    // Windows-1251 lacks the letters of the last but one. The bytes of the last one in Windows-1251 could be
    // read as UTF-8.
    const QStringList Texts = {"",         "  два  ",       "\"в кавички\"", "ред\r\nред",
                               "a=b;c[d]", "C:\\new\\temp", "ελληνικά",      "Я№"};
    for (const QString& Text : Texts) {
        QFile::remove(Folder.Path("a.ini"));
        Ini.WriteString("A", "Text", Text);
        EXPECT_EQ(TIniFile(Folder.Path("a.ini")).ReadString("A", "Text", "?"), Text);
    }
}

TEST_F(Settings, RegistryKeepsKindsAndReadsThemLeniently)
{
    TRegIniFile R(TRegistryRoot::Machine);
    EXPECT_FALSE(R.OpenKeyReadOnly("Software\\Test"));
    ASSERT_TRUE(R.OpenKey("\\Software\\Test", true));
    R.SetValue("", "Number", 12);
    R.SetValue("", "Bytes", QByteArray("\0\xFF", 2));
    R.SetValue("Inner\\Most", "Text", "number:12");
    R.SetValue("", "Word", "дума");
    R.SetValue("", "Digits", "12");

    TRegIniFile Whole(TRegistryRoot::Machine);
    ASSERT_TRUE(Whole.OpenKeyReadOnly("software"));
    EXPECT_EQ(Whole.Sections(), QStringList("Test"));
    EXPECT_EQ(Whole.Value("Test", "Number"), 12);
    EXPECT_EQ(Whole.Value("Test", "Bytes"), QByteArray("\0\xFF", 2));
    EXPECT_EQ(Whole.Value("Test\\Inner\\Most", "Text"), "number:12");
    EXPECT_EQ(Whole.ReadString("Test", "Number", ""), "12");
    EXPECT_EQ(Whole.ReadInteger("Test", "Digits", 0), 12);
    EXPECT_EQ(Whole.ReadInteger("Test", "Word", 7), 7);
    EXPECT_EQ(Whole.ReadFloat("Test", "Bytes", 0.5), 0.5);
    EXPECT_FALSE(TRegIniFile(TRegistryRoot::User).OpenKeyReadOnly("Software\\Test"));
}

#ifndef Q_OS_WIN
TEST_F(Settings, AreKeptForTheUserWhereHeMayNotWriteForAll)
{
    const QByteArray Own = qgetenv("XDG_CONFIG_HOME"), Shared = qgetenv("XDG_CONFIG_DIRS");
    qunsetenv("TAVORIN_SETTINGS");
    qputenv("XDG_CONFIG_HOME", Folder.Path("own").toUtf8());
    qputenv("XDG_CONFIG_DIRS", "/proc/nobody-writes-here");
    TRegIniFile Key(TRegistryRoot::Machine);
    EXPECT_TRUE(Key.OpenKey("Software\\Test", true));
    Key.SetValue("", "Port", 7);
    EXPECT_TRUE(Folder.Read("own/tavorin/machine.ini").contains("Port=number:7"));
    qputenv("XDG_CONFIG_HOME", Own);
    qputenv("XDG_CONFIG_DIRS", Shared);
}
#endif

TEST_F(Settings, DamagedFileLeavesTheLastGoodCopyInForce)
{
    const QString Text = "стойност";
    Ini.WriteString("A", "First", Text);
    Ini.WriteString("A", "Second", Text);
    const QByteArray Good = Folder.Read("a.ini");
    const QByteArray Damages[] = {Good.left(Good.size() - 5), "", QByteArray(Good.size(), '\0')};
    for (const QByteArray& Damage : Damages) {
        Folder.Told.clear();
        Folder.Write("a.ini", Damage);
        TIniFile Again(Folder.Path("a.ini"));
        EXPECT_EQ(Again.ReadString("A", "First", ""), Text);
        EXPECT_EQ(Again.ReadString("A", "Second", ""), Text);
        EXPECT_EQ(Folder.Told.size(), 1);
        Again.WriteString("A", "Second", Text);
        EXPECT_EQ(Folder.Read("a.ini"), Good);
    }
    // When somebody has deleted lines by hand, the file doesn't count as damaged.
    Folder.Write("a.ini", Good.left(Good.indexOf("Second")));
    EXPECT_EQ(TIniFile(Folder.Path("a.ini")).ReadString("A", "Second", "няма"), "няма");
}

TEST_F(Settings, ALockThatACrashLeftEmptyStopsNobody)
{
    Folder.Write("a.ini.lock", "");
    Ini.WriteString("A", "First", "1");
    EXPECT_TRUE(Folder.Read("a.ini").contains("First"));
}

TEST_F(Settings, ProgramsThatWriteAtOnceLoseNothing)
{
    std::vector<std::thread> Programs;
    for (int Program = 0; Program < 4; ++Program)
        Programs.emplace_back([&, Program] {
            TIniFile Own(Folder.Path("a.ini"));
            for (int Value = 0; Value < 3; ++Value)
                Own.WriteInteger("A", QString("%1_%2").arg(Program).arg(Value), Value);
        });
    for (std::thread& Program : Programs)
        Program.join();
    EXPECT_EQ(Ini.GetValueNames("A").size(), 12);
}

TEST_F(Settings, WorkThatFailsStoresNothing)
{
    EXPECT_THROW(Ini.Together([&] {
        Ini.WriteInteger("A", "X", 1);
        EXPECT_EQ(Ini.ReadInteger("A", "X", 0), 1);
        throw EAbort();
    }),
                 EAbort);
    EXPECT_FALSE(Ini.Has("A", "X"));

    EXPECT_REFUSAL(TIniFile("/proc/none/a.ini").WriteInteger("A", "X", 1),
                   "Проверете дали имате право да пишете във");
}

TEST_F(Settings, WhatIsOnlyRememberedStopsNoWorkAndIsToldOnce)
{
    for (int Window = 0; Window < 3; ++Window)
        Remember([] { TIniFile("/proc/none/a.ini").WriteInteger("A", "Width", 1); });
    EXPECT_EQ(Folder.Told.size(), 1);
}

TEST_F(Settings, SecretIsReadableOnThisComputerOnly)
{
    const TSecret Secret("парола");
    const QString Stored = Secret.ToStored();
    TSecret Back;
    EXPECT_TRUE(TSecret::FromStored(Stored, Back));
    EXPECT_EQ(Back, Secret);
    EXPECT_FALSE(Stored.contains("парола"));
    EXPECT_TRUE(QVariant::fromValue(Secret).toString().isEmpty());

    QString Changed = Stored;
    Changed[Changed.size() - 6] = Changed[Changed.size() - 6] == 'A' ? 'B' : 'A';
    EXPECT_FALSE(TSecret::FromStored(Changed, Back));
    EXPECT_TRUE(TSecret::FromStored("в открит вид", Back));
    EXPECT_EQ(Back.Reveal(), "в открит вид");
}

#include "Library/system/Computer.h"
#include "Library/system/FileVersion.h"

#include <QCoreApplication>
#include <QTemporaryFile>
#include <QtEndian>

#include <gtest/gtest.h>

namespace {

// The smallest Windows library with a version: headers and
// one section, which holds the version resource 2.1.5.123.
QByteArray LibraryWithVersion()
{
    QByteArray File(0x400, '\0');
    const auto Put = [&File](int Place, std::initializer_list<quint32> Numbers) {
        for (quint32 Number : Numbers) {
            qToLittleEndian(Number, File.data() + Place);
            Place += 4;
        }
    };
    constexpr int Header = 0x80, Section = Header + 24 + 0xE0, Resources = 0x200;
    constexpr quint32 Address = 0x3000, Folder = 0x80000000;
    File.replace(0, 2, "MZ");
    Put(0x3C, {Header, 0});
    Put(Header, {0x4550, 1 << 16});
    Put(Header + 20, {0xE0, 0x10B});
    Put(Header + 24 + 112, {Address + 0x20, 0x100});
    Put(Section + 8, {0x1000, Address, 0x200, Resources - 0x20});
    Put(Resources + 12, {2 << 16, 3, Folder | 0x300, 16, Folder | 0x28}); // icons, then the version
    Put(Resources + 0x28 + 12, {1 << 16, 1, Folder | 0x48});
    Put(Resources + 0x48 + 12, {1 << 16, 0x402, 0x68});
    Put(Resources + 0x68, {Address + 0x20 + 0x80, 92});
    Put(Resources + 0x80, {52 << 16 | 92});
    Put(Resources + 0x80 + 40, {0xFEEF04BD, 0x10000, 2 << 16 | 1, 5 << 16 | 123});
    return File;
}

} // namespace

TEST(FileVersion, IsReadFromTheResource)
{
    QTemporaryFile File;
    ASSERT_TRUE(File.open());
    File.write(LibraryWithVersion());
    File.flush();
    EXPECT_EQ(GetFileVersionText(File.fileName(), true), "2.1.5.123");
    EXPECT_EQ(GetFileVersionText(File.fileName(), false), "2.1.5");
    for (int Length = 0x200 + 0x80 + 92; Length-- > 0;) {
        File.resize(Length);
        ASSERT_EQ(GetFileVersionText(File.fileName(), true), "0.0.0.0") << Length;
    }
    EXPECT_EQ(GetFileVersionText("/no/such/file", false), "0.0.0");
    EXPECT_THROW(TVersionInfo().GetFixedVersion(), EVersionInfoError);
}

TEST(FileVersion, OfTheProgramIsTheOneItGaveItself)
{
    QCoreApplication::setApplicationVersion("3.4.5.6");
    EXPECT_EQ(VersionInfo().VersionText4(), "3.4.5.6");
    EXPECT_EQ(VersionInfo().VersionText2(), "3.4");
    EXPECT_EQ(GetFileVersionText(QCoreApplication::applicationFilePath(), true), "3.4.5.6");
}

TEST(Computer, IsDescribed)
{
    TOSInfoDescription Info;
    FillOSInfoDescription(Info);
    EXPECT_FALSE(Info.OSName.isEmpty());
    EXPECT_EQ(Info.VersionText.section('.', 0, 0).toInt(), OSVersion().MajorVersion);
    EXPECT_GT(OSVersion().MajorVersion, 0);
    EXPECT_NEAR(TotalPhysicalMemory(1) / 1024.0, TotalPhysicalMemory(2), 1);
    EXPECT_EQ(TotalPhysicalMemoryText(2), QString::number(TotalPhysicalMemory(2)) + " MB");
    EXPECT_FALSE(GetWindowsUserName().isEmpty());
    EXPECT_LE(GetComputerNameText().size(), 15);
}

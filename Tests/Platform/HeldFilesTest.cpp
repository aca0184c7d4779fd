#include "Platform/files/Files.h"
#include "Platform/values/Errors.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#ifdef Q_OS_WIN
#include <qt_windows.h>

#include <thread>

// Reads a new file for a moment, and lets nobody rename or delete it, as virus scanners and cloud folders do.
static std::jthread Scan(const QString& FileName, int Time = 700)
{
    const HANDLE Held = CreateFileW(qUtf16Printable(FileName), GENERIC_READ,
                                    FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr, OPEN_EXISTING, 0, nullptr);
    EXPECT_NE(Held, INVALID_HANDLE_VALUE);
    return std::jthread([=] {
        Sleep(Time);
        CloseHandle(Held);
    });
}

TEST(HeldFiles, TakeTheirPlaceOrGoAsSoonAsTheyAreFree)
{
    const QTemporaryDir Folder;
    const QString Name = Folder.filePath("архив.gbk");
    for (const std::optional<TFileAccess>& Access : {std::optional<TFileAccess>(), {TFileAccess()}}) {
        std::jthread Scanner;
        const auto Write = [&](const QByteArray& Bytes) {
            return [&, Bytes](QIODevice& File) {
                WriteAll(File, Bytes);
                Scanner = Scan(dynamic_cast<QFile&>(File).fileName());
                Check(Bytes != "половин", "Дискът е пълен.");
            };
        };
        WriteFile(Name, Write("цял"), Access);
        EXPECT_EQ(ReadFile(Name), "цял");
        EXPECT_THROW(WriteFile(Name, Write("половин"), Access), EError);
        EXPECT_EQ(ReadFile(Name), "цял");
        EXPECT_EQ(QDir(Folder.path()).entryList(QDir::Files), QStringList{"архив.gbk"});
    }
}

// An export over a list that is open in another program, and a name that can't be written at all: the window
// stands still until the user hears of it.
TEST(HeldFiles, WhatStaysInTheWayIsToldSoon)
{
    const QTemporaryDir Folder;
    const QString Open = Folder.filePath("отворен.xls"), Forbidden = Folder.filePath("папка");
    const auto Write = [](const QString& Name) {
        QElapsedTimer Time;
        Time.start();
        EXPECT_THROW(WriteFile(Name, [](QIODevice& File) { WriteAll(File, "нов"); }), EError);
        return Time.elapsed();
    };
    WriteFile(Open, [](QIODevice& File) { WriteAll(File, "стар"); });
    ASSERT_TRUE(QDir().mkdir(Forbidden));
    const std::jthread Program = Scan(Open, 4000);
    EXPECT_LT(Write(Open), 2500);
    EXPECT_EQ(ReadFile(Open), "стар");
    EXPECT_LT(Write(Forbidden), 500);
    EXPECT_EQ(QDir(Folder.path()).entryList(QDir::Files), QStringList{"отворен.xls"});
}
#endif

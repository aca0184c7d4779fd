#include "Platform/files/Files.h"
#include "Platform/values/Errors.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#ifdef Q_OS_WIN
#include <qt_windows.h>

#include <thread>

// Reads a new file for a moment, and lets nobody rename or delete it, as virus scanners and cloud folders do.
static std::jthread Scan(QIODevice& File)
{
    const HANDLE Held = CreateFileW(qUtf16Printable(dynamic_cast<QFile&>(File).fileName()), GENERIC_READ,
                                    FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr, OPEN_EXISTING, 0, nullptr);
    EXPECT_NE(Held, INVALID_HANDLE_VALUE);
    return std::jthread([Held] {
        Sleep(700);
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
                Scanner = Scan(File);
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
#endif

#include "Platform/files/Files.h"
#include "Src/core/Messages.h"
#include "Src/maker/help/News.h"
#include "Src/maker/Maker.h"
#include "Src/maker/versions/Release.h"

#include <QFile>

namespace {

constexpr int LastNoticedStart = 5;

// Each version has a file of its own, and so counts anew.
QString StartCountFile()
{
    return UserFile(VersionText(RunningVersion()).remove('.') + ".txt");
}

void WriteStartCount(int Starts)
{
    WriteFile(StartCountFile(),
              [Starts](QIODevice& File) { WriteAll(File, QByteArray::number(Starts) + "\r\n"); });
}

} // namespace

bool ShouldShowWhatsNew()
try {
    if (!QFile::exists(StartCountFile()))
        WriteStartCount(0);
    bool IsNumber = false;
    const int Starts = ReadFile(StartCountFile()).split('\n').first().trimmed().toInt(&IsNumber) + 1;
    if (!IsNumber || Starts > LastNoticedStart)
        return false;
    WriteStartCount(Starts);
    return true;
} catch (const EError&) {
    return false;
}

void CloseWhatsNew()
{
    ShowInfo("Можете да намерите информация за новите неща във версията от Меню -> Помощ -> Какво ново.");
    try {
        WriteStartCount(LastNoticedStart);
    } catch (const EError&) { // then the notice comes again
    }
}

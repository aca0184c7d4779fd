#include "Platform/system/LockKeys.h"

#include <QtGlobal>

#ifdef Q_OS_WIN

#include <qt_windows.h>

bool IsLockKeyOn(TLockKey Key)
{
    return GetKeyState(Key == TLockKey::Caps ? VK_CAPITAL : VK_NUMLOCK) & 1;
}

#else

#include <QDir>
#include <QFile>

// The lights of the keyboards say it.
bool IsLockKeyOn(TLockKey Key)
{
    const QDir Lights("/sys/class/leds");
    for (const QString& Light : Lights.entryList({Key == TLockKey::Caps ? "*::capslock" : "*::numlock"})) {
        QFile Brightness(Lights.filePath(Light) + "/brightness");
        if (Brightness.open(QFile::ReadOnly) && Brightness.readAll().trimmed() != "0")
            return true;
    }
    return false;
}

#endif

#include <QtGlobal>
#ifdef Q_OS_WIN

#include "Platform/db/DatabaseError.h"
#include "Platform/db/FirebirdApi.h"

#include <QDir>
#include <QFileInfo>
#include <QSettings>

#include <qt_windows.h>

// Windows has no place for libraries that programs share. The server's client is looked for when it is first
// needed: beside the program, where Firebird is installed, and where the system looks.

namespace {

QString ProgramFolder() // also before there is an application that knows it
{
    wchar_t File[MAX_PATH] = L"";
    GetModuleFileNameW(nullptr, File, MAX_PATH);
    return QFileInfo(QString::fromWCharArray(File)).path();
}

QString InstalledFirebird()
{
    const QSettings Instances(R"(HKEY_LOCAL_MACHINE\SOFTWARE\Firebird Project\Firebird Server\Instances)",
                              QSettings::Registry64Format);
    return Instances.value("DefaultInstance").toString();
}

HMODULE LoadClient()
{
    for (const QString& Folder : {ProgramFolder(), InstalledFirebird()}) {
        const QString File = QDir::toNativeSeparators(QDir(Folder).filePath("fbclient.dll"));
        if (!Folder.isEmpty())
            if (const HMODULE Found =
                    LoadLibraryExW(qUtf16Printable(File), nullptr, LOAD_WITH_ALTERED_SEARCH_PATH))
                return Found;
    }
    return LoadLibraryExW(L"fbclient.dll", nullptr, LOAD_LIBRARY_SEARCH_SYSTEM32);
}

template <typename TFunction>
TFunction* FindInClient(const char* Name)
{
    static HMODULE Client = nullptr; // looked for again while it is missing, as it may be installed
    if (!Client)
        Client = LoadClient();
    const auto Found =
        Client ? reinterpret_cast<TFunction*>(reinterpret_cast<void*>(GetProcAddress(Client, Name)))
               : nullptr;
    if (!Found)
        throw EDatabaseError(
            "На този компютър липсва Firebird 3, с който програмата работи с базата данни. Инсталирайте "
            "го (64-битовия, от firebirdsql.org) и опитайте отново.",
            {}, 0, 0);
    return Found;
}

} // namespace

Firebird::IMaster* Firebird::fb_get_master_interface()
{
    return FindInClient<decltype(Firebird::fb_get_master_interface)>("fb_get_master_interface")();
}

ISC_LONG isc_sqlcode(const ISC_STATUS* Vector)
{
    return FindInClient<decltype(isc_sqlcode)>("isc_sqlcode")(Vector);
}

#endif

#include "Platform/system/Handover.h"

#ifdef Q_OS_WIN

#include <QDirIterator>
#include <QRegularExpression>

#include <qt_windows.h>

#include <aclapi.h>
#include <sddl.h>
#include <wtsapi32.h>

namespace {

QString OfSession(WTS_INFO_CLASS Kind)
{
    wchar_t* Text = nullptr;
    DWORD Size = 0;
    if (!WTSQuerySessionInformationW(WTS_CURRENT_SERVER_HANDLE, WTS_CURRENT_SESSION, Kind, &Text, &Size))
        return {};
    const QString Taken = QString::fromWCharArray(Text);
    WTSFreeMemory(Text);
    return Taken;
}

// The user of this desktop, whoever has confirmed the installer as an administrator.
QString SessionUser()
{
    const QString Domain = OfSession(WTSDomainName), User = OfSession(WTSUserName);
    const QString Account = Domain.isEmpty() ? User : Domain + '\\' + User;
    alignas(DWORD) char Sid[SECURITY_MAX_SID_SIZE];
    wchar_t FoundDomain[256];
    DWORD SidSize = sizeof Sid, DomainSize = 256;
    SID_NAME_USE Kind;
    wchar_t* Text = nullptr;
    if (!LookupAccountNameW(nullptr, qUtf16Printable(Account), Sid, &SidSize, FoundDomain, &DomainSize,
                            &Kind) ||
        !ConvertSidToStringSidW(Sid, &Text))
        return {};
    const QString Taken = QString::fromWCharArray(Text);
    LocalFree(Text);
    return Taken;
}

// Accounts of people, as they stand in the rights of a folder.
QStringList UsersOf(const QString& Folder)
{
    PSECURITY_DESCRIPTOR Descriptor = nullptr;
    wchar_t* Text = nullptr;
    if (GetNamedSecurityInfoW(qUtf16Printable(Folder), SE_FILE_OBJECT, DACL_SECURITY_INFORMATION, nullptr,
                              nullptr, nullptr, nullptr, &Descriptor) != ERROR_SUCCESS)
        return {};
    ConvertSecurityDescriptorToStringSecurityDescriptorW(Descriptor, SDDL_REVISION_1,
                                                         DACL_SECURITY_INFORMATION, &Text, nullptr);
    const QString Rules = QString::fromWCharArray(Text);
    LocalFree(Text);
    LocalFree(Descriptor);
    static const QRegularExpression Person(R"(;(S-1-5-21-[\d-]+|LA)\))");
    QStringList Users;
    for (auto Each = Person.globalMatch(Rules); Each.hasNext();)
        Users += Each.next().captured(1);
    return Users;
}

// The system and the administrators may do everything, the users what the rights say, in the system's words.
class TRules {
public:
    TRules(const char* All, const char* Inherited, const QString& Rights, const QStringList& Users)
    {
        QString Text = "D:P";
        const auto Allow = [&](const QString& What, const QString& Who) {
            Text += QString("(A;%1;%2;;;%3)").arg(Inherited, What, Who);
        };
        Allow(All, "SY");
        Allow(All, "BA");
        for (const QString& User : Users)
            Allow(Rights, User);
        BOOL IsThere, IsDefault;
        if (ConvertStringSecurityDescriptorToSecurityDescriptorW(qUtf16Printable(Text), SDDL_REVISION_1,
                                                                 &FDescriptor, nullptr))
            GetSecurityDescriptorDacl(FDescriptor, &IsThere, &FList, &IsDefault);
    }
    ~TRules() { LocalFree(FDescriptor); }
    Q_DISABLE_COPY(TRules)

    bool GiveFile(const QString& Name) const
    {
        std::wstring Path = QDir::toNativeSeparators(Name).toStdWString();
        return FList && SetNamedSecurityInfoW(Path.data(), SE_FILE_OBJECT, Changed, nullptr, nullptr, FList,
                                              nullptr) == ERROR_SUCCESS;
    }
    bool GiveKey(HKEY Key) const
    {
        return FList && SetSecurityInfo(Key, SE_REGISTRY_KEY, Changed, nullptr, nullptr, FList, nullptr) ==
                            ERROR_SUCCESS;
    }

private:
    static constexpr DWORD Changed = DACL_SECURITY_INFORMATION | PROTECTED_DACL_SECURITY_INFORMATION;

    PSECURITY_DESCRIPTOR FDescriptor = nullptr;
    PACL FList = nullptr;
};

bool HandOverKey(const QString& Path, const QStringList& Users)
{
    HKEY Key = nullptr;
    if (RegCreateKeyExW(HKEY_LOCAL_MACHINE, qUtf16Printable(Path), 0, nullptr, REG_OPTION_NON_VOLATILE,
                        KEY_ALL_ACCESS | KEY_WOW64_32KEY, nullptr, &Key, nullptr) != ERROR_SUCCESS)
        return false;
    const bool IsGiven = TRules("KA", "CI", "KA", Users).GiveKey(Key);
    RegCloseKey(Key);
    return IsGiven;
}

// The program's files are only read, so that nobody makes others run what he likes.
bool HandOverFolder(const QString& Program, const QStringList& Users)
{
    const char *const Change = "0x1301bf", *const Run = "0x1200a9";
    if (!TRules("FA", "OICI", Change, Users).GiveFile(QFileInfo(Program).path()))
        return false;
    const TRules OnlyRun("FA", "", Run, Users);
    bool AllGiven = true;
    for (QDirIterator Files(Program, {"*.exe", "*.dll"}, QDir::Files, QDirIterator::Subdirectories);
         Files.hasNext();)
        AllGiven = OnlyRun.GiveFile(Files.next()) && AllGiven;
    return AllGiven;
}

} // namespace

std::optional<int> RunAsHandover(int Count, char** Words, const QString& RegistryKey)
{
    if (Count != 2 || qstrcmp(Words[1], "--hand-over") != 0)
        return std::nullopt;
    wchar_t Program[32768];
    GetModuleFileNameW(nullptr, Program, 32768);
    const QString Folder = QFileInfo(QString::fromWCharArray(Program)).path();
    QStringList Users = UsersOf(QFileInfo(Folder).path()) + QStringList{SessionUser()};
    Users.removeAll({});
    Users.removeDuplicates();
    return !Users.isEmpty() && HandOverFolder(Folder, Users) && HandOverKey(RegistryKey, Users) ? 0 : 1;
}

#else

std::optional<int> RunAsHandover(int, char**, const QString&)
{
    return std::nullopt;
}

#endif

#include "Platform/files/FileAccess.h"

#include <QFile>

#ifdef Q_OS_WIN

#include <QDir>
#include <QRegularExpression>

#include <qt_windows.h>

#include <sddl.h>

namespace {

// The system gives texts that the caller frees.
QString TakeText(wchar_t* Text)
{
    const QString Taken = QString::fromWCharArray(Text);
    LocalFree(Text);
    return Taken;
}

QString CurrentUser()
{
    HANDLE Token = nullptr;
    OpenProcessToken(GetCurrentProcess(), TOKEN_QUERY, &Token);
    alignas(TOKEN_USER) char User[sizeof(TOKEN_USER) + SECURITY_MAX_SID_SIZE];
    DWORD Size = sizeof User;
    wchar_t* Name = nullptr;
    if (GetTokenInformation(Token, TokenUser, User, Size, &Size))
        ConvertSidToStringSidW(reinterpret_cast<TOKEN_USER*>(User)->User.Sid, &Name);
    CloseHandle(Token);
    return TakeText(Name);
}

// The file needn't be there yet.
QString DiskOf(const QString& FileName)
{
    wchar_t Disk[MAX_PATH] = L"";
    const QString Path = QDir::toNativeSeparators(QFileInfo(FileName).absoluteFilePath());
    GetVolumePathNameW(qUtf16Printable(Path), Disk, MAX_PATH);
    return QString::fromWCharArray(Disk).toUpper();
}

} // namespace

TFileAccess::TFileAccess() : FRules("D:P(A;;FA;;;SY)(A;;FA;;;BA)(A;;FA;;;" + CurrentUser() + ")") {}

TFileAccess TFileAccess::Of(const QString& FileName)
{
    DWORD Size = 0;
    GetFileSecurityW(qUtf16Printable(FileName), DACL_SECURITY_INFORMATION, nullptr, 0, &Size);
    QByteArray Descriptor(Size, '\0');
    wchar_t* Rules = nullptr;
    if (Size > 0 && GetFileSecurityW(qUtf16Printable(FileName), DACL_SECURITY_INFORMATION, Descriptor.data(),
                                     Size, &Size))
        ConvertSecurityDescriptorToStringSecurityDescriptorW(Descriptor.data(), SDDL_REVISION_1,
                                                             DACL_SECURITY_INFORMATION, &Rules, nullptr);
    return Rules ? TFileAccess(TakeText(Rules)) : TFileAccess();
}

// Strangers come as groups: everybody, all users, those who have logged in, those who sit here, and guests.
TFileAccess TFileAccess::WithoutStrangers() const
{
    static const QRegularExpression ForStrangers(
        R"(\([^()]*;(WD|BU|AU|IU|BG|AN|S-1-1-0|S-1-5-11|S-1-5-32-545)\))");
    static const QRegularExpression Flags("^D:[A-Z]*");
    QString Rules = FRules;
    return TFileAccess(Rules.remove(ForStrangers).replace(Flags, "D:P"));
}

std::optional<TFileAccess> TFileAccess::ForFile(const QString& FileName, const QString& Home) const
{
    return DiskOf(FileName) == DiskOf(Home) ? std::optional(*this) : std::nullopt;
}

void TFileAccess::Give(QFileDevice& File) const
{
    PSECURITY_DESCRIPTOR Descriptor = nullptr;
    if (!ConvertStringSecurityDescriptorToSecurityDescriptorW(qUtf16Printable(FRules), SDDL_REVISION_1,
                                                              &Descriptor, nullptr))
        return;
    SetFileSecurityW(qUtf16Printable(File.fileName()), DACL_SECURITY_INFORMATION, Descriptor);
    LocalFree(Descriptor);
}

#else

TFileAccess::TFileAccess() : FRules(QFile::ReadOwner | QFile::WriteOwner) {}

TFileAccess TFileAccess::Of(const QString& FileName)
{
    return QFile::exists(FileName) ? TFileAccess(QFile::permissions(FileName)) : TFileAccess();
}

TFileAccess TFileAccess::WithoutStrangers() const
{
    return TFileAccess((FRules & (QFile::ReadGroup | QFile::WriteGroup)) | TFileAccess().FRules);
}

std::optional<TFileAccess> TFileAccess::ForFile(const QString&, const QString&) const
{
    return *this;
}

void TFileAccess::Give(QFileDevice& File) const
{
    File.setPermissions(FRules);
}

#endif

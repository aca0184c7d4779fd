#include "Library/system/FileVersion.h"

#include "Platform/system/VersionBlock.h"

#include <QCoreApplication>
#include <QStringList>
#include <QtEndian>

namespace {

constexpr int FixedPlace = 40; // behind the lengths and the name of the block
constexpr int FixedSize = 52;

quint16 HalfAt(const QByteArray& Data, int Place)
{
    return qFromLittleEndian<quint16>(Data.constData() + Place);
}

bool HasFixedVersion(const QByteArray& Data)
{
    return Data.size() >= FixedPlace + FixedSize && HalfAt(Data, 2) >= FixedSize &&
           qFromLittleEndian<quint32>(Data.constData() + FixedPlace) == 0xFEEF04BD;
}

} // namespace

void TVersionInfo::LoadFromFile(const QString& FileName)
{
    FData.clear();
    const auto Block = ReadVersionBlock(FileName);
    if (!Block)
        throw EVersionInfoError("No Version info available.");
    if (Block->isEmpty())
        throw EVersionInfoError("Version information cannot be aquired.");
    if (!HasFixedVersion(*Block))
        throw EVersionInfoError("No fixed file info");
    FData = *Block;
}

TVersionNumbers TVersionInfo::GetFixedVersion() const
{
    if (FData.isEmpty())
        throw EVersionInfoError("No fixed file info");
    constexpr int Version = FixedPlace + 8; // two pairs, each with its low half first
    return {HalfAt(FData, Version + 2), HalfAt(FData, Version), HalfAt(FData, Version + 6),
            HalfAt(FData, Version + 4)};
}

QString TVersionInfo::VersionText2() const
{
    return FormatVersionNumbers(GetFixedVersion(), 1);
}
QString TVersionInfo::VersionText4() const
{
    return FormatVersionNumbers(GetFixedVersion(), 3);
}

const TVersionInfo& VersionInfo()
{
    static const TVersionInfo Info = [] {
        TVersionInfo Own;
        Own.LoadFromFile(QCoreApplication::applicationFilePath());
        return Own;
    }();
    return Info;
}

bool TDVFileVersion::LoadFromFile(const QString& FileName)
{
    *this = {};
    TVersionInfo Info;
    try {
        Info.LoadFromFile(FileName);
    } catch (const EVersionInfoError&) {
        return false;
    }
    const TVersionNumbers Version = Info.GetFixedVersion();
    Text = FormatVersionNumbers(Version, 2);
    std::tie(Major, Minor, Release, Build) = std::tuple_cat(Version);
    return true;
}

QString GetFileVersionText(const QString& FileName, bool WithBuild)
{
    TDVFileVersion Version;
    Version.LoadFromFile(FileName);
    return FormatVersionNumbers({Version.Major, Version.Minor, Version.Release, Version.Build},
                                WithBuild ? 3 : 2);
}

QString FormatVersionNumbers(const TVersionNumbers& Version, int Parts)
{
    QStringList Texts;
    for (int Part = 0; Part <= std::clamp(Parts, 0, 3); ++Part)
        Texts += QString::number(Version[Part]);
    return Texts.join('.');
}

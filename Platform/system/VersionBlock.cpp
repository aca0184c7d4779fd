#include "Platform/system/VersionBlock.h"

#include <QCoreApplication>
#include <QFile>
#include <QFileInfo>
#include <QtEndian>
#include <QVersionNumber>

namespace {

// A number at a place in the file; 0 beyond its end, which fits no rule below.
template <typename T>
T NumberAt(QFile& File, qint64 Place)
{
    File.seek(Place);
    const QByteArray Bytes = File.read(sizeof(T));
    return Bytes.size() == sizeof(T) ? qFromLittleEndian<T>(Bytes.constData()) : T();
}

struct TResources {
    qint64 Place = 0;    // in the file
    quint32 Address = 0; // in memory, which the entries refer to
};

std::optional<TResources> FindResources(QFile& File)
{
    constexpr quint32 Signature = 0x4550; // "PE"
    const qint64 Header = NumberAt<quint32>(File, 0x3C);
    if (NumberAt<quint16>(File, 0) != 0x5A4D || NumberAt<quint32>(File, Header) != Signature)
        return {};
    const qint64 Optional = Header + 24;
    const bool Is64Bit = NumberAt<quint16>(File, Optional) == 0x20B;
    const quint32 Address = NumberAt<quint32>(File, Optional + (Is64Bit ? 128 : 112));
    const qint64 Sections = Optional + NumberAt<quint16>(File, Header + 20);
    for (int Index = 0; Address != 0 && Index < NumberAt<quint16>(File, Header + 6); ++Index) {
        const qint64 Section = Sections + 40 * Index;
        const quint32 Start = NumberAt<quint32>(File, Section + 12);
        if (Address >= Start && Address - Start < NumberAt<quint32>(File, Section + 16))
            return TResources{NumberAt<quint32>(File, Section + 20) + qint64(Address - Start), Address};
    }
    return {};
}

// An entry of a resource folder: the one with the number,
// or the first. Answers its place in the resources, or 0.
quint32 FindEntry(QFile& File, qint64 Resources, quint32 Folder, std::optional<quint32> Id = {})
{
    const qint64 Start = Resources + (Folder & 0x7FFFFFFF);
    const int Count = NumberAt<quint16>(File, Start + 12) + NumberAt<quint16>(File, Start + 14);
    for (int Index = 0; Index < Count; ++Index)
        if (!Id || NumberAt<quint32>(File, Start + 16 + 8 * Index) == *Id)
            return NumberAt<quint32>(File, Start + 20 + 8 * Index);
    return 0;
}

std::optional<QByteArray> ReadResource(const QString& FileName)
{
    constexpr quint32 Version = 16;
    QFile File(FileName);
    if (!File.open(QIODevice::ReadOnly))
        return {};
    const auto Resources = FindResources(File);
    const quint32 Type = Resources ? FindEntry(File, Resources->Place, 0, Version) : 0;
    const quint32 Name = Type ? FindEntry(File, Resources->Place, Type) : 0;
    const quint32 Data = Name ? FindEntry(File, Resources->Place, Name) : 0;
    if (Data == 0)
        return {};
    const quint32 Address = NumberAt<quint32>(File, Resources->Place + Data);
    const quint32 Size = NumberAt<quint32>(File, Resources->Place + Data + 4);
    File.seek(Resources->Place + Address - Resources->Address);
    const QByteArray Block = File.read(std::min<quint32>(Size, 1 << 20));
    return Block.size() == Size ? Block : QByteArray();
}

QByteArray MakeBlock(const QVersionNumber& Version)
{
    const quint32 High = quint32(Version.majorVersion()) << 16 | quint16(Version.minorVersion());
    const quint32 Low = quint32(Version.microVersion()) << 16 | quint16(Version.segmentAt(3));
    QByteArray Block(92, '\0');
    uchar* Out = reinterpret_cast<uchar*>(Block.data());
    qToLittleEndian<quint16>(92, Out);
    qToLittleEndian<quint16>(52, Out + 2);
    constexpr char16_t Key[] = u"VS_VERSION_INFO";
    qToLittleEndian<char16_t>(Key, std::size(Key), Out + 6);
    qToLittleEndian<quint32>(0xFEEF04BD, Out + 40);
    qToLittleEndian(High, Out + 48);
    qToLittleEndian(Low, Out + 52);
    return Block;
}

} // namespace

std::optional<QByteArray> ReadVersionBlock(const QString& FileName)
{
    const auto Resource = ReadResource(FileName);
    const QVersionNumber Own = QVersionNumber::fromString(QCoreApplication::applicationVersion());
    if (Resource || Own.isNull() || QFileInfo(FileName) != QFileInfo(QCoreApplication::applicationFilePath()))
        return Resource;
    return MakeBlock(Own);
}

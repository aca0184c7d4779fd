#include "Platform/tables/CompoundFile.h"

#include <QDataStream>
#include <QIODevice>

namespace {

const int SectorSize = 512;
const int SmallestStream = 4096; // smaller ones would need sectors of another kind
const int LinksPerSector = SectorSize / 4;
const int LinksInHeader = 109;

enum : quint32 {
    Free = 0xFFFFFFFF,
    EndOfChain = 0xFFFFFFFE,
    LinkSector = 0xFFFFFFFD,
    ListSector = 0xFFFFFFFC
};

int Sectors(qint64 Count, int PerSector)
{
    return static_cast<int>((Count + PerSector - 1) / PerSector);
}

void WriteEntry(QDataStream& Out, const QString& Name, quint8 Kind, quint32 Child, quint32 Start,
                quint32 Size)
{
    for (int At = 0; At < 32; ++At)
        Out << quint16(At < Name.size() ? Name[At].unicode() : 0);
    Out << quint16(Name.isEmpty() ? 0 : Name.size() * 2 + 2) << Kind << quint8(1) << quint32(Free)
        << quint32(Free) << Child;
    for (int At = 0; At < 9; ++At) // no class, flags or times
        Out << quint32(0);
    Out << Start << Size << quint32(0);
}

} // namespace

// The file consists of header, stream, directory, links from sector to sector, and the list of the link
// sectors that the header has no room for.
QByteArray CompoundFile(const QString& StreamName, QByteArray Stream)
{
    Stream.append(qMax<qint64>(SmallestStream - Stream.size(), 0), '\0');
    const quint32 Size = static_cast<quint32>(Stream.size());
    const int Data = Sectors(Size, SectorSize);
    Stream.append(qint64(Data) * SectorSize - Size, '\0');

    int Links = 0, Lists = 0;
    for (int Before = -1; Before != Links;) {
        Before = Links;
        Links = Sectors(Data + 1 + Links + Lists, LinksPerSector);
        Lists = Sectors(qMax(Links - LinksInHeader, 0), LinksPerSector - 1);
    }
    const quint32 FirstLink = Data + 1, FirstList = FirstLink + Links;

    QByteArray File;
    QDataStream Out(&File, QIODevice::WriteOnly);
    Out.setByteOrder(QDataStream::LittleEndian);
    Out << quint64(0xE11AB1A1E011CFD0) << quint64(0) << quint64(0);
    Out << quint16(0x3E) << quint16(3) << quint16(0xFFFE) << quint16(9) << quint16(6) << quint16(0)
        << quint32(0);
    Out << quint32(0) << quint32(Links) << quint32(Data) << quint32(0) << quint32(SmallestStream);
    Out << quint32(EndOfChain) << quint32(0) << (Lists ? FirstList : quint32(EndOfChain)) << quint32(Lists);
    for (int At = 0; At < LinksInHeader; ++At)
        Out << (At < Links ? FirstLink + At : quint32(Free));

    Out.writeRawData(Stream.constData(), static_cast<int>(Stream.size()));

    WriteEntry(Out, "Root Entry", 5, 1, EndOfChain, 0);
    WriteEntry(Out, StreamName, 2, Free, 0, Size);
    WriteEntry(Out, {}, 0, Free, 0, 0);
    WriteEntry(Out, {}, 0, Free, 0, 0);

    for (int At = 0; At < Links * LinksPerSector; ++At)
        Out << (At < Data - 1                 ? quint32(At + 1)
                : At <= Data                  ? quint32(EndOfChain)
                : At < int(FirstList)         ? quint32(LinkSector)
                : At < int(FirstList) + Lists ? quint32(ListSector)
                                              : quint32(Free));
    for (int List = 0, Link = LinksInHeader; List < Lists; ++List) {
        for (int At = 0; At < LinksPerSector - 1; ++At, ++Link)
            Out << (Link < Links ? FirstLink + Link : quint32(Free));
        Out << (List + 1 < Lists ? FirstList + List + 1 : quint32(EndOfChain));
    }
    return File;
}

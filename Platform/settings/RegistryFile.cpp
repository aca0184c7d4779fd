#include <QtGlobal>

#ifndef Q_OS_WIN

#include "Platform/settings/IniFile.h"
#include "Platform/settings/Registry.h"

#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

namespace {

// Numbers and bytes are told apart from texts by a word in
// front; a text that begins like one gets a word of its own.
const QString NumberMark = "number:", BytesMark = "bytes:", TextMark = "text:";

QVariant FromText(const QString& Text)
{
    if (Text.startsWith(NumberMark))
        return Text.mid(NumberMark.size()).toInt();
    if (Text.startsWith(BytesMark))
        return QByteArray::fromHex(Text.mid(BytesMark.size()).toLatin1());
    return Text.startsWith(TextMark) ? Text.mid(TextMark.size()) : Text;
}

QString ToText(const QVariant& Value)
{
    if (Value.typeId() == QMetaType::Int)
        return NumberMark + Value.toString();
    if (Value.typeId() == QMetaType::QByteArray)
        return BytesMark + Value.toByteArray().toHex();
    const QString Text = Value.toString();
    const bool IsMistaken =
        Text.startsWith(NumberMark) || Text.startsWith(BytesMark) || Text.startsWith(TextMark);
    return IsMistaken ? TextMark + Text : Text;
}

// One file holds a root; every key is a section of it.
class TRegistryFile : public TRegistry {
public:
    explicit TRegistryFile(const QString& FileName) : FFile(FileName) {}

    QStringList Sections(const QString& Inside) const override
    {
        QStringList Keys;
        const QString Start = Inside.isEmpty() ? "" : Inside + '\\';
        for (const QString& Path : FFile.Sections())
            if (const QString Key = Path.mid(Start.size()).section('\\', 0, 0);
                Path.startsWith(Start, Qt::CaseInsensitive) && !Key.isEmpty() &&
                !Keys.contains(Key, Qt::CaseInsensitive))
                Keys += Key;
        return Keys;
    }

    QStringList GetValueNames(const QString& Section) const override { return FFile.GetValueNames(Section); }

    bool CanOpen(const QString& Key, TAccess Access) override
    {
        if (Access != TAccess::Create && !FFile.Sections().contains(Key, Qt::CaseInsensitive) &&
            Sections(Key).isEmpty())
            return false;
        return Access == TAccess::Read || CanWrite();
    }

protected:
    QVariant Find(const QString& Section, const QString& Name) const override
    {
        const QVariant Text = FFile.Value(Section, Name);
        return Text.isValid() ? FromText(Text.toString()) : Text;
    }

    void Apply(const TChanges& Changes) override
    {
        FFile.Together([&] {
            for (const auto& [Place, Value] : Changes)
                FFile.SetValue(Place.Section, Place.Name, Value.isValid() ? ToText(Value) : QVariant());
        });
    }

private:
    bool CanWrite() const
    {
        QFileInfo Place(FFile.FileName());
        while (!Place.exists())
            Place = QFileInfo(Place.path());
        return Place.isWritable();
    }

    TIniFile FFile;
};

// What everybody shares may be an administrator's alone to write. A user who finds nothing there that he may
// read has a file of his own, and keeps it whatever comes there later.
QString FileOf(TRegistryRoot Root)
{
    const QString Name = Root == TRegistryRoot::User ? "/user.ini" : "/machine.ini";
    if (const QString Folder = qEnvironmentVariable("TAVORIN_SETTINGS"); !Folder.isEmpty())
        return Folder + Name;
    const QStringList Folders = QStandardPaths::standardLocations(QStandardPaths::GenericConfigLocation);
    const QString Own = Folders.first() + "/tavorin" + Name, Shared = Folders.last() + "/tavorin";
    if (Root == TRegistryRoot::User)
        return Own;
    const bool MayWrite = QDir().mkpath(Shared) && QFileInfo(Shared).isWritable();
    const bool MayRead = QFileInfo(Shared + Name).isReadable();
    return MayWrite || (MayRead && !QFileInfo::exists(Own)) ? Shared + Name : Own;
}

} // namespace

TRegistry& TRegistry::Of(TRegistryRoot Root)
{
    static std::map<QString, TRegistryFile> Files;
    const QString Path = FileOf(Root);
    return Files.try_emplace(Path, Path).first->second;
}

#endif

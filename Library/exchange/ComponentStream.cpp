#include "Library/exchange/ComponentStream.h"

#include "Library/streams/Numbers.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"
#include "Platform/values/LocalDateTime.h"

#include <QtEndian>

#include <algorithm>

namespace {

constexpr char Signature[] = "TPF0";

// The byte that opens a value.
enum TValueTag : uchar {
    vtEnd = 0,
    vtList = 1,
    vtInt8 = 2,
    vtInt16 = 3,
    vtInt32 = 4,
    vtExtended = 5,
    vtString = 6,     // a length byte
    vtIdentifier = 7, // a length byte
    vtFalse = 8,
    vtTrue = 9,
    vtBinary = 10,
    vtLongString = 12,
    vtCollection = 14,
    vtWideString = 18,
    vtInt64 = 19,
    vtUtf8String = 20,
};

[[noreturn]] void Refuse(const QString& Why)
{
    throw EError("Полученият отговор не може да бъде разчетен: " + Why);
}

} // namespace

class TComponentWriter {
public:
    explicit TComponentWriter(const TComponentProtocol& Protocol) : FProtocol(Protocol) {}

    void WriteShort(const QByteArray& Text)
    {
        Check(Text.size() <= 255, "Name too long: " + Text);
        FBytes += static_cast<char>(Text.size());
        FBytes += Text;
    }

    void WriteProperties(const QString& Class, const QVariantHash& Values)
    {
        const auto& Properties = FProtocol.PropertiesOf(Class);
        for (const QString& Name : Values.keys())
            Check(std::ranges::count(Properties, Name, &TComponentProperty::Name) > 0,
                  Class + " has no " + Name);
        for (const TComponentProperty& Property : Properties)
            WriteProperty(Property, Values.value(Property.Name));
        FBytes += static_cast<char>(vtEnd);
    }

    QByteArray FBytes;

private:
    void WriteProperty(const TComponentProperty& Property, const QVariant& Value)
    {
        const auto Named = [&]() -> TComponentWriter& {
            WriteShort(Property.Name.toLatin1());
            return *this;
        };
        switch (Property.Kind) {
        case TComponentKind::Integer:
            return Named().WriteInteger(Value.toLongLong());
        case TComponentKind::Boolean:
            return Named().Tag(Value.toBool() ? vtTrue : vtFalse);
        case TComponentKind::Number:
        case TComponentKind::Amount:
        case TComponentKind::Moment:
            if (const double Number = ToNumber(Property.Kind, Value); Number != 0 || FProtocol.FWritesEmpty)
                Named().WriteNumber(Number);
            return;
        case TComponentKind::Text:
            if (const QString Text = Value.toString(); !Text.isEmpty() || FProtocol.FWritesEmpty)
                Named().WriteText(Text);
            return;
        case TComponentKind::Identifier:
            Named().Tag(vtIdentifier);
            return WriteShort(Value.toByteArray());
        case TComponentKind::Lines:
            return WriteLines(Property.Name, Value.toStringList());
        case TComponentKind::Bytes:
            return Named().WriteBlock(vtBinary, Value.toByteArray());
        case TComponentKind::Items:
            return Named().WriteItems(Property.Class, Value.toList());
        case TComponentKind::Object:
            break; // its properties stand among the owner's
        }
    }

    void Tag(TValueTag Tag) { FBytes += static_cast<char>(Tag); }

    template <typename T>
    void WriteRaw(T Value)
    {
        const T LittleEndian = qToLittleEndian(Value);
        FBytes.append(reinterpret_cast<const char*>(&LittleEndian), sizeof(T));
    }

    template <typename T>
    bool WriteIfFits(TValueTag WithTag, qint64 Value)
    {
        if (Value != static_cast<T>(Value))
            return false;
        Tag(WithTag);
        WriteRaw(static_cast<T>(Value));
        return true;
    }

    void WriteInteger(qint64 Value)
    {
        WriteIfFits<qint8>(vtInt8, Value) || WriteIfFits<qint16>(vtInt16, Value) ||
            WriteIfFits<qint32>(vtInt32, Value) || WriteIfFits<qint64>(vtInt64, Value);
    }

    static double ToNumber(TComponentKind Kind, const QVariant& Value)
    {
        if (Kind == TComponentKind::Amount)
            return Value.value<Currency>().ToDouble();
        if (Kind == TComponentKind::Number)
            return Value.toDouble();
        const QDateTime Moment = Value.toDateTime();
        return ToDayNumber(Moment.date(), Moment.time());
    }

    void WriteNumber(double Value)
    {
        Tag(vtExtended);
        const TExtended Bytes = ToExtended(Value);
        FBytes.append(reinterpret_cast<const char*>(Bytes.data()), Bytes.size());
    }

    void WriteBlock(TValueTag WithTag, const QByteArray& Bytes)
    {
        Tag(WithTag);
        WriteRaw(static_cast<qint32>(Bytes.size()));
        FBytes += Bytes;
    }

    void WriteAscii(const QByteArray& Text)
    {
        if (Text.size() > 255)
            return WriteBlock(vtLongString, Text);
        Tag(vtString);
        WriteShort(Text);
    }

    // Writes a text as UTF-8 or UTF-16, whichever is shorter.
    void WriteText(const QString& Text)
    {
        const QByteArray Utf8 = Text.toUtf8();
        if (Utf8.size() == Text.size())
            return WriteAscii(Utf8);
        if (Utf8.size() < 2 * Text.size())
            return WriteBlock(vtUtf8String, Utf8);
        Tag(vtWideString);
        WriteRaw(static_cast<qint32>(Text.size()));
        for (const QChar Char : Text)
            WriteRaw(Char.unicode());
    }

    void WriteLines(const QString& Name, const QStringList& Lines)
    {
        if (Lines.isEmpty())
            return;
        WriteShort(Name.toLatin1() + ".Strings");
        Tag(vtList);
        for (const QString& Line : Lines) {
            const QByteArray Utf8 = Line.toUtf8();
            if (Utf8.size() == Line.size())
                WriteAscii(Utf8);
            else
                WriteBlock(vtUtf8String, Utf8);
        }
        Tag(vtEnd);
    }

    void WriteItems(const QString& Class, const QVariantList& Items)
    {
        Tag(vtCollection);
        for (const QVariant& Item : Items) {
            Tag(vtList);
            WriteProperties(Class, Item.toHash());
        }
        Tag(vtEnd);
    }

    const TComponentProtocol& FProtocol;
};

class TComponentReader {
public:
    TComponentReader(const TComponentProtocol& Protocol, const QByteArray& Stream)
        : FProtocol(Protocol), FRest(Stream)
    {}

    QByteArray Take(qsizetype Size)
    {
        if (Size < 0 || Size > FRest.size())
            Refuse("данните свършват преждевременно.");
        const QByteArray Bytes = FRest.first(Size).toByteArray();
        FRest = FRest.sliced(Size);
        return Bytes;
    }

    QByteArray TakeShort() { return Take(TakeRaw<uchar>()); }

    QVariantHash ReadProperties(const QString& Class)
    {
        const auto& Properties = FProtocol.PropertiesOf(Class);
        QVariantHash Values;
        for (;;) {
            const QString Name = QString::fromLatin1(TakeShort());
            if (Name.isEmpty())
                return Values;
            const auto Property = std::ranges::find_if(Properties, [&](const TComponentProperty& Known) {
                return Name == (Known.Kind == TComponentKind::Lines ? Known.Name + ".Strings" : Known.Name);
            });
            if (Property == Properties.end())
                Refuse(QString("непознато поле %1.%2.").arg(Class, Name));
            Values[Property->Name] = ReadValue(*Property);
        }
    }

private:
    template <typename T>
    T TakeRaw()
    {
        return qFromLittleEndian<T>(Take(sizeof(T)).constData());
    }

    TValueTag TakeTag() { return static_cast<TValueTag>(TakeRaw<uchar>()); }

    [[noreturn]] static void WrongKind() { Refuse("стойност от друг вид."); }

    QVariant ReadValue(const TComponentProperty& Property)
    {
        const TValueTag Tag = TakeTag();
        switch (Property.Kind) {
        case TComponentKind::Integer:
            return ReadInteger(Tag);
        case TComponentKind::Boolean:
            if (Tag != vtTrue && Tag != vtFalse)
                WrongKind();
            return Tag == vtTrue;
        case TComponentKind::Number:
            return ReadNumber(Tag);
        case TComponentKind::Amount:
            return ReadAmount(Tag);
        case TComponentKind::Moment:
            return ReadMoment(Tag);
        case TComponentKind::Text:
            return ReadText(Tag);
        case TComponentKind::Identifier:
            if (Tag != vtIdentifier)
                WrongKind();
            return QString::fromLatin1(TakeShort());
        case TComponentKind::Lines:
            return ReadLines(Tag);
        case TComponentKind::Bytes:
            if (Tag != vtBinary)
                WrongKind();
            return Take(TakeRaw<qint32>());
        case TComponentKind::Items:
            return ReadItems(Tag, Property.Class);
        case TComponentKind::Object:
            break;
        }
        WrongKind();
    }

    qint64 ReadInteger(TValueTag Tag)
    {
        switch (Tag) {
        case vtInt8:
            return TakeRaw<qint8>();
        case vtInt16:
            return TakeRaw<qint16>();
        case vtInt32:
            return TakeRaw<qint32>();
        case vtInt64:
            return TakeRaw<qint64>();
        default:
            WrongKind();
        }
    }

    double ReadNumber(TValueTag Tag)
    {
        if (Tag != vtExtended)
            return static_cast<double>(ReadInteger(Tag));
        TExtended Bytes;
        std::ranges::copy(Take(Bytes.size()), Bytes.begin());
        return FromExtended(Bytes);
    }

    QVariant ReadAmount(TValueTag Tag)
    {
        constexpr double Most = 1e14;
        const double Number = ReadNumber(Tag);
        if (!(Number > -Most && Number < Most))
            Refuse("невъзможна сума.");
        return Currency(Number);
    }

    QVariant ReadMoment(TValueTag Tag)
    {
        QDate Date;
        QTime Time;
        if (!FromDayNumber(ReadNumber(Tag), Date, Time))
            Refuse("невъзможна дата.");
        return Date.isValid() ? LocalDateTime(Date, Time) : QDateTime();
    }

    QString ReadText(TValueTag Tag)
    {
        switch (Tag) {
        case vtString:
            return FromWin1251(TakeShort());
        case vtLongString:
            return FromWin1251(Take(TakeRaw<qint32>()));
        case vtUtf8String:
            return QString::fromUtf8(Take(TakeRaw<qint32>()));
        case vtWideString:
            return ReadWideText(TakeRaw<qint32>());
        default:
            WrongKind();
        }
    }

    QString ReadWideText(qint64 Size)
    {
        const QByteArray Bytes = Take(2 * Size);
        QString Text(Bytes.size() / 2, Qt::Uninitialized);
        qFromLittleEndian<char16_t>(Bytes.constData(), Text.size(), Text.data());
        return Text;
    }

    QStringList ReadLines(TValueTag Tag)
    {
        if (Tag != vtList)
            WrongKind();
        QStringList Lines;
        while ((Tag = TakeTag()) != vtEnd)
            Lines += ReadText(Tag);
        return Lines;
    }

    QVariantList ReadItems(TValueTag Tag, const QString& Class)
    {
        if (Tag != vtCollection)
            WrongKind();
        QVariantList Items;
        while ((Tag = TakeTag()) != vtEnd) {
            if (Tag != vtList)
                WrongKind();
            Items += QVariant(ReadProperties(Class));
        }
        return Items;
    }

    const TComponentProtocol& FProtocol;
    QByteArrayView FRest;
};

TComponentProtocol::TComponentProtocol(const std::vector<TComponentClass>& Classes, bool WritesEmpty)
    : FWritesEmpty(WritesEmpty)
{
    const auto Find = [&](const QString& Name) {
        return std::ranges::find(Classes, Name, &TComponentClass::Name);
    };
    const auto Add = [&](std::vector<TComponentProperty>& To, const std::vector<TComponentProperty>& Own) {
        for (const TComponentProperty& Property : Own)
            if (Property.Kind == TComponentKind::Object)
                for (const TComponentProperty& Inner : Find(Property.Class)->Published)
                    To.push_back({Property.Name + '.' + Inner.Name, Inner.Kind, Inner.Class});
            else
                To.push_back(Property);
    };
    for (const TComponentClass& Class : Classes) {
        std::vector<const TComponentClass*> Line; // from the class up to its first ancestor
        for (auto At = Find(Class.Name); At != Classes.end(); At = Find(At->Base))
            Line.push_back(&*At);
        std::ranges::reverse(Line);
        auto& Properties = FClasses[Class.Name];
        for (const TComponentClass* Ancestor : Line)
            Add(Properties, Ancestor->Published);
        for (const TComponentClass* Ancestor : Line)
            Add(Properties, Ancestor->Defined);
    }
}

const std::vector<TComponentProperty>& TComponentProtocol::PropertiesOf(const QString& Class) const
{
    const auto Found = FClasses.constFind(Class);
    if (Found == FClasses.constEnd())
        Refuse("непознат вид " + Class + '.');
    return *Found;
}

QByteArray TComponentProtocol::Write(const TComponent& Component) const
{
    TComponentWriter Writer(*this);
    Writer.FBytes = Signature;
    Writer.WriteShort(Component.Class.toLatin1());
    Writer.WriteShort({}); // the component's own name
    Writer.WriteProperties(Component.Class, Component.Values);
    return Writer.FBytes + static_cast<char>(vtEnd); // no children
}

TComponent TComponentProtocol::Read(const QByteArray& Stream) const
{
    TComponentReader Reader(*this, Stream);
    if (Reader.Take(4) != Signature)
        Refuse("липсва началото му.");
    const QString Class = QString::fromLatin1(Reader.TakeShort());
    Reader.TakeShort();
    return {Class, Reader.ReadProperties(Class)};
}

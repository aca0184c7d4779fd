#include "Platform/settings/Settings.h"

#include "Platform/values/TypedText.h"

#include <QtEndian>

#include <bit>

namespace {

// Whether a value is written as it was read. A default may take another form when it is written: 5 and "5".
bool IsSame(const QVariant& Seen, const QVariant& Written)
{
    if (Seen.typeId() == Written.typeId())
        return Seen == Written;
    return StoredFloat(Seen) && StoredFloat(Seen) == StoredFloat(Written);
}

} // namespace

std::optional<int> StoredInteger(const QVariant& Stored)
{
    bool Ok = Stored.typeId() == QMetaType::Int || Stored.typeId() == QMetaType::QString;
    const int Value = Ok ? Stored.toInt(&Ok) : 0;
    return Ok ? std::optional(Value) : std::nullopt;
}

std::optional<double> StoredFloat(const QVariant& Stored)
{
    if (Stored.typeId() == QMetaType::QByteArray && Stored.toByteArray().size() == sizeof(double))
        return std::bit_cast<double>(qFromLittleEndian<quint64>(Stored.toByteArray().constData()));
    if (Stored.typeId() == QMetaType::QByteArray || !Stored.isValid())
        return std::nullopt;
    bool Ok = false;
    const double Value = TextToFloat(Stored.toString(), &Ok);
    return Ok ? std::optional(Value) : std::nullopt;
}

std::optional<QString> StoredText(const QVariant& Stored)
{
    const bool Ok = Stored.typeId() == QMetaType::Int || Stored.typeId() == QMetaType::QString;
    return Ok ? std::optional(Stored.toString()) : std::nullopt;
}

bool TSettings::TPlace::operator<(const TPlace& Other) const
{
    const int Order = Section.compare(Other.Section, Qt::CaseInsensitive);
    return Order < 0 || (Order == 0 && Name.compare(Other.Name, Qt::CaseInsensitive) < 0);
}

QVariant TSettings::Value(const QString& Section, const QString& Name) const
{
    if (FPending)
        if (const auto Changed = FPending->find({Section, Name}); Changed != FPending->end())
            return Changed->second;
    const QVariant Stored = Find(Section, Name);
    FSeen[{Section, Name}] = Stored;
    return Stored;
}

void TSettings::SetValue(const QString& Section, const QString& Name, const QVariant& Value)
{
    if (FPending)
        (*FPending)[{Section, Name}] = Value;
    else
        Store({{{Section, Name}, Value}});
}

void TSettings::Together(const std::function<void()>& Work)
{
    if (FPending)
        return Work();
    FPending.emplace();
    try {
        Work();
    } catch (...) {
        FPending.reset();
        throw;
    }
    const TChanges Changes = *std::exchange(FPending, std::nullopt);
    Store(Changes);
}

void TSettings::Store(const TChanges& Changes)
{
    TChanges Real;
    for (const auto& [Place, Value] : Changes) {
        const auto Seen = FSeen.find(Place);
        if (!FOnlyChanges || !IsSame(Seen == FSeen.end() ? QVariant() : Seen->second, Value))
            Real[Place] = Value;
    }
    if (Real.empty())
        return;
    Apply(Real);
    for (const auto& [Place, Value] : Real)
        FSeen[Place] = Value;
}

template <typename T>
T TSettings::ReadAs(const QString& Section, const QString& Name, const T& Default,
                    std::optional<T> (*Convert)(const QVariant& Stored)) const
{
    const QVariant Stored = Value(Section, Name);
    if (!Stored.isValid())
        FSeen[{Section, Name}] = Default;
    return Convert(Stored).value_or(Default);
}

int TSettings::ReadInteger(const QString& Section, const QString& Name, int Default) const
{
    return ReadAs(Section, Name, Default, StoredInteger);
}

bool TSettings::ReadBool(const QString& Section, const QString& Name, bool Default) const
{
    return ReadInteger(Section, Name, Default) != 0;
}

double TSettings::ReadFloat(const QString& Section, const QString& Name, double Default) const
{
    return ReadAs(Section, Name, Default, StoredFloat);
}

QString TSettings::ReadString(const QString& Section, const QString& Name, const QString& Default) const
{
    return ReadAs(Section, Name, Default, StoredText);
}

QDate TSettings::Read(const QString& Name, QDate Default) const
{
    const QDate Stored = QDate::fromString(Read(Name, QString()), Qt::ISODate);
    return Stored.isValid() ? Stored : Default;
}

void TSettings::WriteInteger(const QString& Section, const QString& Name, int Value)
{
    WriteString(Section, Name, QString::number(Value));
}

void TSettings::WriteFloat(const QString& Section, const QString& Name, double Value)
{
    WriteString(Section, Name, QString::number(Value, 'g', QLocale::FloatingPointShortest));
}

void TSettings::WriteString(const QString& Section, const QString& Name, const QString& Value)
{
    SetValue(Section, Name, Value);
}

#include <QtGlobal>

#ifdef Q_OS_WIN

#include "Platform/settings/Registry.h"
#include "Platform/values/Errors.h"

#include <windows.h>

namespace {

const wchar_t* Wide(const QString& Text)
{
    return reinterpret_cast<const wchar_t*>(Text.utf16());
}

// An open key, closed at the end. Settings live where the 32-bit companion programs look for them.
class TKey {
public:
    TKey(HKEY Root, const QString& Path, REGSAM Access)
    {
        FError = RegOpenKeyExW(Root, Wide(Path), 0, Access | KEY_WOW64_32KEY, &FHandle);
    }
    static TKey Create(HKEY Root, const QString& Path)
    {
        TKey Key;
        Key.FError = RegCreateKeyExW(Root, Wide(Path), 0, nullptr, REG_OPTION_NON_VOLATILE,
                                     KEY_READ | KEY_WRITE | KEY_WOW64_32KEY, nullptr, &Key.FHandle, nullptr);
        return Key;
    }
    TKey(TKey&& Other) noexcept : FHandle(std::exchange(Other.FHandle, nullptr)), FError(Other.FError) {}
    ~TKey()
    {
        if (FHandle)
            RegCloseKey(FHandle);
    }

    bool IsOpen() const { return FHandle; }
    operator HKEY() const { return FHandle; }
    LSTATUS Error() const { return FError; }

private:
    TKey() = default;

    HKEY FHandle = nullptr;
    LSTATUS FError = ERROR_SUCCESS;
};

QVariant FromStored(DWORD Kind, QByteArray Bytes)
{
    switch (Kind) {
    case REG_DWORD:
        return Bytes.size() == sizeof(int) ? QVariant(*reinterpret_cast<const int*>(Bytes.constData()))
                                           : QVariant();
    case REG_SZ:
    case REG_EXPAND_SZ: {
        QString Text =
            QString::fromUtf16(reinterpret_cast<const char16_t*>(Bytes.constData()), Bytes.size() / 2);
        while (Text.endsWith(QChar(0)))
            Text.chop(1);
        return Text;
    }
    default:
        return Bytes;
    }
}

LSTATUS WriteValue(HKEY Key, const QString& Name, const QVariant& Value)
{
    const auto Set = [&](DWORD Kind, const void* Bytes, qsizetype Size) {
        return RegSetValueExW(Key, Wide(Name), 0, Kind, static_cast<const BYTE*>(Bytes),
                              static_cast<DWORD>(Size));
    };
    if (Value.typeId() == QMetaType::Int) {
        const int Number = Value.toInt();
        return Set(REG_DWORD, &Number, sizeof Number);
    }
    if (Value.typeId() == QMetaType::QByteArray) {
        const QByteArray Bytes = Value.toByteArray();
        return Set(REG_BINARY, Bytes.constData(), Bytes.size());
    }
    const QString Text = Value.toString();
    return Set(REG_SZ, Text.utf16(), (Text.size() + 1) * 2);
}

class TWindowsRegistry : public TRegistry {
public:
    explicit TWindowsRegistry(HKEY Root, const QString& Inside = {}) : FRoot(Root), FInside(Inside) {}

    bool CanOpen(const QString& Key, TAccess Access) override
    {
        if (Access == TAccess::Create)
            return TKey::Create(FRoot, Place(Key)).IsOpen();
        return TKey(FRoot, Place(Key), Access == TAccess::Read ? KEY_READ : KEY_READ | KEY_WRITE).IsOpen();
    }

    QStringList Sections(const QString& Inside) const override
    {
        return List(Inside, [](HKEY Key, DWORD At, wchar_t* Name, DWORD* Length) {
            return RegEnumKeyExW(Key, At, Name, Length, nullptr, nullptr, nullptr, nullptr);
        });
    }

    QStringList GetValueNames(const QString& Section) const override
    {
        return List(Section, [](HKEY Key, DWORD At, wchar_t* Name, DWORD* Length) {
            return RegEnumValueW(Key, At, Name, Length, nullptr, nullptr, nullptr, nullptr);
        });
    }

protected:
    QVariant Find(const QString& Section, const QString& Name) const override
    {
        const TKey Key(FRoot, Place(Section), KEY_READ);
        DWORD Kind = 0;
        DWORD Size = 0;
        if (!Key.IsOpen() ||
            RegQueryValueExW(Key, Wide(Name), nullptr, &Kind, nullptr, &Size) != ERROR_SUCCESS)
            return {};
        // The value may grow between the two calls.
        for (;;) {
            QByteArray Bytes(static_cast<qsizetype>(Size), '\0');
            const LSTATUS Error = RegQueryValueExW(Key, Wide(Name), nullptr, &Kind,
                                                   reinterpret_cast<BYTE*>(Bytes.data()), &Size);
            if (Error == ERROR_MORE_DATA)
                continue;
            Bytes.truncate(static_cast<qsizetype>(Size));
            return Error == ERROR_SUCCESS ? FromStored(Kind, Bytes) : QVariant();
        }
    }

    // What goes is deleted last, after everything new is safely there.
    void Apply(const TChanges& Changes) override
    {
        for (const bool Deleting : {false, true})
            for (const auto& [Place, Value] : Changes)
                if (Value.isValid() != Deleting)
                    Change(Place, Value);
    }

private:
    template <typename TNext>
    QStringList List(const QString& Path, const TNext& Next) const
    {
        QStringList Names;
        const TKey Key(FRoot, Place(Path), KEY_READ);
        std::vector<wchar_t> Name(16384);
        for (DWORD At = 0; Key.IsOpen(); ++At) {
            DWORD Length = static_cast<DWORD>(Name.size());
            if (Next(Key, At, Name.data(), &Length) != ERROR_SUCCESS)
                break;
            Names += QString::fromWCharArray(Name.data(), static_cast<qsizetype>(Length));
        }
        return Names;
    }

    QString Place(const QString& Path) const
    {
        return FInside.isEmpty() || Path.isEmpty() ? FInside + Path : FInside + '\\' + Path;
    }

    void Change(const TPlace& Changed, const QVariant& Value) const
    {
        const QString Section = Place(Changed.Section);
        const TKey Key = Value.isValid() ? TKey::Create(FRoot, Section) : TKey(FRoot, Section, KEY_WRITE);
        LSTATUS Error = Key.Error();
        if (Key.IsOpen())
            Error = Value.isValid() ? WriteValue(Key, Changed.Name, Value)
                                    : RegDeleteValueW(Key, Wide(Changed.Name));
        if (Error != ERROR_SUCCESS && (Value.isValid() || Error != ERROR_FILE_NOT_FOUND))
            throw EError(
                QString(
                    "Настройката „%1“ не е записана в регистъра на Windows (грешка %2). Проверете правата "
                    "на потребителя.")
                    .arg(Changed.Name)
                    .arg(Error));
    }

    const HKEY FRoot;
    const QString FInside;
};

// The part that all users share. Where this one may not change it, his values are kept for him alone, as
// Windows itself does for older programs.
class TMachineRegistry : public TRegistry {
public:
    bool CanOpen(const QString& Key, TAccess Access) override
    {
        return FShared.CanOpen(Key, Access) || FOwn.CanOpen(Key, Access);
    }

    QStringList Sections(const QString& Inside) const override
    {
        return Joined(FShared.Sections(Inside), FOwn.Sections(Inside));
    }

    QStringList GetValueNames(const QString& Section) const override
    {
        return Joined(FShared.GetValueNames(Section), FOwn.GetValueNames(Section));
    }

protected:
    QVariant Find(const QString& Section, const QString& Name) const override
    {
        const QVariant Own =
            FShared.CanOpen(Section, TAccess::Write) ? QVariant() : FOwn.Value(Section, Name);
        return Own.isValid() ? Own : FShared.Value(Section, Name);
    }

    void Apply(const TChanges& Changes) override
    {
        for (const auto& [Place, Value] : Changes) {
            TRegistry& Mine = FShared.CanOpen(Place.Section, TAccess::Create) ? FShared : FOwn;
            Mine.SetValue(Place.Section, Place.Name, Value);
        }
    }

private:
    static QStringList Joined(QStringList Names, const QStringList& Others)
    {
        for (const QString& Name : Others)
            if (!Names.contains(Name, Qt::CaseInsensitive))
                Names += Name;
        return Names;
    }

    mutable TWindowsRegistry FShared{HKEY_LOCAL_MACHINE};
    TWindowsRegistry FOwn{HKEY_CURRENT_USER, R"(Software\Classes\VirtualStore\MACHINE)"};
};

} // namespace

TRegistry& TRegistry::Of(TRegistryRoot Root)
{
    static TMachineRegistry Machine;
    static TWindowsRegistry User(HKEY_CURRENT_USER);
    static std::map<QString, TWindowsRegistry> Others;
    const bool IsMachine = Root == TRegistryRoot::Machine;
    QString Other = qEnvironmentVariable("TAVORIN_SETTINGS");
    if (Other.isEmpty())
        return IsMachine ? static_cast<TRegistry&>(Machine) : User;
    Other =
        R"(Software\Tavorin settings\)" + Other.replace('\\', '/') + (IsMachine ? R"(\Machine)" : R"(\User)");
    return Others.try_emplace(Other, HKEY_CURRENT_USER, Other).first->second;
}

#endif

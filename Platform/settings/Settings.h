#pragma once

#include <QDate>
#include <QStringList>
#include <QVariant>

#include <functional>
#include <map>
#include <optional>

// An open place for settings: sections of named values. A registry key with its subkeys looks like this, and
// so does an INI file. An empty section is the opened key itself, where a window keeps what it remembers:
//
//     R.Write("LastFolder", Folder);
//     Folder = R.Read("LastFolder", QDir::currentPath());
//
// A value that is missing or of another kind reads as the default.
class TSettings {
public:
    virtual ~TSettings() = default;

    // The sections inside a section; INI files have only one level.
    virtual QStringList Sections(const QString& Inside = {}) const = 0;
    virtual QStringList GetValueNames(const QString& Section) const = 0;

    // A number (int), a text or bytes, as it is stored; invalid when there is none.
    QVariant Value(const QString& Section, const QString& Name) const;
    bool Has(const QString& Section, const QString& Name) const { return Value(Section, Name).isValid(); }
    void SetValue(const QString& Section, const QString& Name, const QVariant& Value);
    void Delete(const QString& Section, const QString& Name) { SetValue(Section, Name, {}); }

    int ReadInteger(const QString& Section, const QString& Name, int Default) const;
    bool ReadBool(const QString& Section, const QString& Name, bool Default) const;
    double ReadFloat(const QString& Section, const QString& Name, double Default) const;
    QString ReadString(const QString& Section, const QString& Name, const QString& Default) const;

    // Numbers are stored as text, unless the kind of store says otherwise.
    virtual void WriteInteger(const QString& Section, const QString& Name, int Value);
    virtual void WriteFloat(const QString& Section, const QString& Name, double Value);
    void WriteBool(const QString& Section, const QString& Name, bool Value)
    {
        WriteInteger(Section, Name, Value);
    }
    void WriteString(const QString& Section, const QString& Name, const QString& Value);

    // These read and write values of the opened key itself, by their type.
    int Read(const QString& Name, int Default) const { return ReadInteger({}, Name, Default); }
    bool Read(const QString& Name, bool Default) const { return ReadBool({}, Name, Default); }
    double Read(const QString& Name, double Default) const { return ReadFloat({}, Name, Default); }
    QString Read(const QString& Name, const QString& Default) const { return ReadString({}, Name, Default); }
    QString Read(const QString& Name, const char* Default) const
    {
        return Read(Name, QString::fromUtf8(Default));
    }
    QDate Read(const QString& Name, QDate Default) const;
    void Write(const QString& Name, int Value) { WriteInteger({}, Name, Value); }
    void Write(const QString& Name, bool Value) { WriteBool({}, Name, Value); }
    void Write(const QString& Name, double Value) { WriteFloat({}, Name, Value); }
    void Write(const QString& Name, const QString& Value) { WriteString({}, Name, Value); }
    void Write(const QString& Name, const char* Value) { Write(Name, QString::fromUtf8(Value)); }
    void Write(const QString& Name, QDate Value) { Write(Name, Value.toString(Qt::ISODate)); }

    // What the work writes is stored at its end in one go; nothing is, when it fails.
    void Together(const std::function<void()>& Work);

    // Several programs hold some settings in memory and save them whole. With this, a value that is written
    // as it was last read here is no change, and leaves what another program has stored there meanwhile.
    void WriteOnlyChanges() { FOnlyChanges = true; }

protected:
    struct TPlace {
        QString Section;
        QString Name;
        bool operator<(const TPlace& Other) const;
    };
    using TChanges = std::map<TPlace, QVariant>; // an invalid value deletes

    virtual QVariant Find(const QString& Section, const QString& Name) const = 0;
    virtual void Apply(const TChanges& Changes) = 0;

private:
    void Store(const TChanges& Changes);
    template <typename T>
    T ReadAs(const QString& Section, const QString& Name, const T& Default,
             std::optional<T> (*Convert)(const QVariant& Stored)) const;

    std::optional<TChanges> FPending;
    bool FOnlyChanges = false;
    mutable TChanges FSeen;
};

// What a stored value says; nothing when it is of another kind.
std::optional<int> StoredInteger(const QVariant& Stored);
std::optional<double> StoredFloat(const QVariant& Stored);
std::optional<QString> StoredText(const QVariant& Stored);

#pragma once

#include "Library/Controls/KeyedItems.h"
#include "Platform/values/Published.h"

// How the user enters a setting, where its type alone doesn't say it.
enum class TEntry { ByType, Folder, File, Color, Font, Printer };

// Limits of a number: SETTING(int, N18FDComPort, 1, "Сериен порт", Between(1, 255))
struct Between {
    double Min = 0;
    double Max = 0; // no limits while both are 0
};

// What a setting of whole numbers is chosen from; without numbers of their own the texts count from 0.
struct OneOf {
    OneOf(TKeyItems Items) : Items(std::move(Items)) {}
    OneOf(std::initializer_list<const char*> Texts);
    TKeyItems Items;
};

// As long as the store lacks the setting, it has the value of another one.
struct DefaultFrom {
    const char* Name;
};

// One setting as the windows and the stores see it.
struct TSetting {
    QString Name; // in the store; the property is called the same
    QString Caption;
    QString Page;
    QString Group;
    bool IsExpert = false;
    QString Unit; // behind the entry
    Between Limits;
    TKeyItems Choices;
    TEntry Entry = TEntry::ByType;
    const char* Substitute = nullptr;
    int MaxLength = 0; // of a text; 0: as long as it likes
    std::function<QVariant()> Read;
    std::function<void(const QVariant& Value)> Write;

    void Add(const char* Text) { Unit = Text; }
    void Add(const Between& Range) { Limits = Range; }
    void Add(const OneOf& List) { Choices = List.Items; }
    void Add(TEntry How) { Entry = How; }
    void Add(const DefaultFrom& Other) { Substitute = Other.Name; }
};

// A class of settings, each declared in one place: type, name, first value, caption, and where needed a unit,
// limits, a list to choose from or the kind of entry. The settings windows are made from this table; loading,
// saving and comparing run from the properties. What has no caption is declared as PUBLISHED: the program
// remembers it, and nobody sets it by hand.
//
//     class TAppOptions : public TDVOptions, public TSettingTable {
//         Q_OBJECT
//
//         PAGE("База данни")
//         GROUP("Връзка")
//         SETTING(QString, DatabaseHostName, "", "Сървър")
//         SETTING(int, N18FDComPort, 1, "Сериен порт", Between(1, 255))
//         SETTING(int, NextTicketDelay, 0, "Пауза преди следващия бон", "сек.", Between(0, 60))
//
//     if (AppOptions->N18FDComPort() > 1) ...
class TSettingTable {
public:
    const std::vector<TSetting>& Settings() const { return FSettings; }

protected:
    ~TSettingTable() = default;

    bool OpenPage(const char* Title, bool IsExpert = false);
    bool OpenGroup(const char* Title);

    template <typename... TWords>
    bool Declare(QObject& Owner, const char* Name, const char* Caption, const TWords&... Words)
    {
        TSetting& Setting = NewSetting(Name, Caption);
        Setting.Read = [&Owner, Name] { return Owner.property(Name); };
        Setting.Write = [&Owner, Name](const QVariant& Value) { Owner.setProperty(Name, Value); };
        (Setting.Add(Words), ...);
        return true;
    }

    TSetting& NewSetting(const char* Name, const char* Caption);
    void LimitLength(const QString& Name, int MaxLength);

private:
    std::vector<TSetting> FSettings;
    QString FPage;
    QString FGroup;
    bool FIsExpert = false;
};

#define SETTING(Type, Name, Default, ...)                                                                    \
    PUBLISHED(Type, Name, Default)                                                                           \
private:                                                                                                     \
    const bool Has##Name = Declare(*this, #Name, __VA_ARGS__);                                               \
                                                                                                             \
public:

#define SETTING_JOIN(A, B) A##B
#define SETTING_LINE(Name, Line) SETTING_JOIN(Name, Line)

// What follows stands on this page, under this heading.
#define PAGE(Title)                                                                                          \
private:                                                                                                     \
    const bool SETTING_LINE(PageOfLine, __LINE__) = OpenPage(Title);                                         \
                                                                                                             \
public:
#define EXPERT_PAGE(Title)                                                                                   \
private:                                                                                                     \
    const bool SETTING_LINE(PageOfLine, __LINE__) = OpenPage(Title, true);                                   \
                                                                                                             \
public:
#define GROUP(Title)                                                                                         \
private:                                                                                                     \
    const bool SETTING_LINE(GroupOfLine, __LINE__) = OpenGroup(Title);                                       \
                                                                                                             \
public:

#pragma once

#include <QObject>
#include <QVariant>

// The base of every object whose properties are read and written by name: by bound controls, settings stores,
// streams and record tables.
//
//     class TMeasureName : public TPublishedObject {
//         Q_OBJECT
//         PUBLISHED(int, ID, -1)
//         PUBLISHED(QString, NAME)
//     };
//
//     Measure.SetNAME("таблетка");
//     if (Measure.IsModified()) ...
class TPublishedObject : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

    bool IsModified() const { return FModified; }
    void SetModified(bool Modified) { FModified = Modified; }

protected:
    template <typename T>
    void Publish(T& Field, const T& Value)
    {
        if (Field == Value)
            return;
        Field = Value;
        FModified = true;
    }

private:
    bool FModified = false;
};

// A field with its reader and a setter that marks the object
// as modified; what follows the name is its first value.
#define PUBLISHED(Type, Name, ...)                                                                           \
    PUBLISHED_WITH_RULE(Type, Name, __VA_ARGS__)                                                             \
    void Set##Name(const Type& Value)                                                                        \
    {                                                                                                        \
        Publish(F##Name, Value);                                                                             \
    }

// Use this for a setter with a rule of its own, and write
// it out in the class: void SetNAME(const QString& Value).
#define PUBLISHED_WITH_RULE(Type, Name, ...)                                                                 \
private:                                                                                                     \
    Type F##Name{__VA_ARGS__};                                                                               \
                                                                                                             \
public:                                                                                                      \
    Q_PROPERTY(Type Name READ Name WRITE Set##Name)                                                          \
    const Type& Name() const                                                                                 \
    {                                                                                                        \
        return F##Name;                                                                                      \
    }

#pragma once

#include <QHash>
#include <QStringList>
#include <QVariant>

#include <vector>

// Messages of partners whose programs exchange whole components: a class by its name, with its properties by
// theirs. A protocol is a table of such classes, with the properties that each one adds to its base.
//
//     const TComponentProtocol Protocol{{
//         {"TPing", "", {{"Text", TComponentKind::Text}}},
//     }};
//     const QByteArray Bytes = Protocol.Write({"TPing", {{"Text", "abc"}}});
//     const QString Text = Protocol.Read(Bytes)["Text"].toString();

enum class TComponentKind {
    Integer, // up to 64 bits
    Boolean,
    Number,     // a double
    Amount,     // a Currency
    Moment,     // a QDateTime; a QDate will do
    Text,       // a QString
    Identifier, // the name of a value of an enumeration
    Lines,      // a QStringList
    Bytes,      // a QByteArray
    Object,     // its properties stand among the owner's, as "Customer.Password"
    Items,      // a QVariantList with a QVariantHash for each item
};

struct TComponentProperty {
    QString Name;
    TComponentKind Kind = TComponentKind::Text;
    QString Class = {}; // of the object or of the items
};

struct TComponentClass {
    QString Name;
    QString Base;
    std::vector<TComponentProperty> Published = {}; // those of the base come first
    std::vector<TComponentProperty> Defined = {};   // these follow the published ones of all classes
};

// What isn't set counts as empty or 0.
struct TComponent {
    QString Class;
    QVariantHash Values;

    QVariant operator[](const QString& Name) const { return Values.value(Name); }
};

class TComponentProtocol {
public:
    // By custom, empty texts and numbers with a point that are 0 are left out of the stream.
    explicit TComponentProtocol(const std::vector<TComponentClass>& Classes, bool WritesEmpty = false);

    QByteArray Write(const TComponent& Component) const;

    // Raises for a damaged stream, and for one that names a class or a property that the protocol lacks.
    TComponent Read(const QByteArray& Stream) const;

private:
    friend class TComponentWriter;
    friend class TComponentReader;

    const std::vector<TComponentProperty>& PropertiesOf(const QString& Class) const;

    QHash<QString, std::vector<TComponentProperty>> FClasses; // all properties, in the order of the stream
    const bool FWritesEmpty;
};

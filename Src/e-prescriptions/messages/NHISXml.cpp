#include "Src/e-prescriptions/messages/NHISXml.h"

#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLValues.h"
#include "Platform/values/CodePages.h"
#include "Src/core/ProgramClock.h"

#include <QCoreApplication>
#include <QUuid>

namespace {

constexpr double LargestQuantity = 100000;

} // namespace

QString TNHISNode::Name() const
{
    return FNode ? FNode->Name().section(':', -1) : QString();
}

TNHISNode TNHISNode::Child(const QString& Path) const
{
    TNHISNode Found = *this;
    for (const QString& Name : Path.split('.'))
        Found = Found.Children(Name).value(0);
    return Found;
}

QList<TNHISNode> TNHISNode::Children(const QString& Name) const
{
    QList<TNHISNode> Found;
    if (FNode)
        for (const TXMLNode& Child : FNode->ChildNodes())
            if (Child.IsElement() && (Name.isEmpty() || TNHISNode(&Child).Name() == Name))
                Found += &Child;
    return Found;
}

QString TNHISNode::GetValue(const QString& Path) const
{
    return XMLGetAttributeText("value", Child(Path).FNode).trimmed();
}

QDate TNHISNode::GetDateValue(const QString& Path) const
{
    return QDate::fromString(GetValue(Path).left(10), Qt::ISODate);
}

bool TNHISNode::GetFlag(const QString& Path) const
{
    return WSXMLStrToBool(GetValue(Path).toUpper());
}

double TNHISNode::GetQuantity(const QString& Path) const
{
    const double Number = NumberIn(GetValue(Path)).value_or(0);
    return Number > 0 && Number <= LargestQuantity ? Number : 0;
}

QString TNHISNode::GetPersonName() const
{
    return Joined({"name.given", "name.middle", "name.family"});
}

QString TNHISNode::GetAddressText() const
{
    return Joined({"address.country", "address.city", "address.line", "address.postalCode"});
}

QString TNHISNode::Joined(const QStringList& Paths) const
{
    QStringList Parts;
    for (const QString& Path : Paths)
        Parts += GetValue(Path);
    return Parts.join(' ').simplified();
}

TNHISXml::TNHISXml(const QString& MessageType, const QString& SenderID) : FDocument("nhis:message")
{
    FDocument.Indented = true;
    FDocument.Root()->SetAttribute("xmlns:nhis", "https://www.his.bg");
    AddNHISElement(*FDocument.Root(), "header",
                   {{"sender", "2"}, // a pharmacist
                    {"senderId", SenderID},
                    {"senderISName", ("Tavorin " + QCoreApplication::applicationVersion()).trimmed()},
                    {"recipient", "4"},
                    {"recipientId", "NHIS"},
                    {"messageId", QUuid::createUuid().toString(QUuid::WithoutBraces)},
                    {"messageType", MessageType},
                    {"createdOn", N18Now().toUTC().toString(Qt::ISODate)}});
    AddNHISElement(*FDocument.Root(), "contents");
}

QString TNHISXml::MessageType() const
{
    return TNHISNode(FDocument.Root()).GetValue("header.messageType");
}

QString TNHISXml::GetErrorsText() const
{
    QStringList Reasons;
    for (const TNHISNode& Error : GetContents().Children("error"))
        Reasons += Error.GetValue("reason");
    Reasons.removeAll(QString());
    return Reasons.isEmpty() ? "НЗИС отказва, без да посочи причина." : Reasons.join("\r\n");
}

QString TNHISXml::ToText() const
{
    return StorableXml(FDocument.ToText());
}

TXMLNode& AddNHISElement(TXMLNode& Parent, const QString& Name, const TNHISValues& Values)
{
    TXMLNode& Element = *Parent.AddChild("nhis:" + Name);
    AddNHISValues(Element, Values);
    return Element;
}

void AddNHISValues(TXMLNode& Parent, const TNHISValues& Values)
{
    for (const auto& [Name, Value] : Values)
        if (!Value.isEmpty())
            Parent.AddChild("nhis:" + Name)->SetAttribute("value", Value);
}

QString StorableXml(const QString& Xml)
{
    if (FitsWin1251(Xml))
        return Xml;
    QString Storable;
    for (const char32_t Code : Xml.toUcs4()) {
        const QString Letter = QString::fromUcs4(&Code, 1);
        Storable += FitsWin1251(Letter) ? Letter : QString("&#%1;").arg(uint(Code));
    }
    return Storable;
}

QString TrimTruncate(const QString& Text, int Length)
{
    return FromWin1251(ToWin1251(Text.trimmed())).left(Length);
}

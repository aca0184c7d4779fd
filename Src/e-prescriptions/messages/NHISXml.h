#pragma once

#include "Platform/xml/XMLDocument.h"

#include <QDate>
#include <QList>

// An element of a message of the national health information system, or no element at all, which has neither
// children nor values. Names are matched without their prefixes, paths are names with dots between them, and
// a value is the attribute "value" of an empty element.
class TNHISNode {
public:
    TNHISNode(const TXMLNode* Node = nullptr) : FNode(Node) {}

    explicit operator bool() const { return FNode; }
    QString Name() const;
    TNHISNode Child(const QString& Path) const;
    QList<TNHISNode> Children(const QString& Name = {}) const; // all, without a name

    QString GetValue(const QString& Path) const;
    QDate GetDateValue(const QString& Path) const; // null when it can't be read
    bool GetFlag(const QString& Path) const;
    double GetQuantity(const QString& Path) const; // 0 where there is none; raises for what is no number
    QString GetPersonName() const;
    QString GetAddressText() const;

private:
    QString Joined(const QStringList& Paths) const;

    const TXMLNode* FNode;
};

// One message, read or being written.
//
//     TNHISXml Search("P003", PharmacistUIN);
//     AddNHISValues(Search.Contents(), {{"nrnPrescription", NRN}});
class TNHISXml {
public:
    TNHISXml(const QString& MessageType, const QString& SenderID);
    explicit TNHISXml(TXMLDocument Document) : FDocument(std::move(Document)) {}
    static TNHISXml LoadFromString(const QString& Text) { return TNHISXml(TXMLDocument::FromText(Text)); }

    QString MessageType() const;
    bool IsRefusal() const { return MessageType().endsWith("099"); }
    QString GetErrorsText() const; // a line for each

    TNHISNode GetContents() const { return TNHISNode(FDocument.Root()).Child("contents"); }
    TXMLNode& Contents() { return FDocument.Root()->ChildNodes().back(); } // while it is being written

    QString ToText() const;

private:
    TXMLDocument FDocument;
};

using TNHISValues = QList<std::pair<QString, QString>>;

TXMLNode& AddNHISElement(TXMLNode& Parent, const QString& Name, const TNHISValues& Values = {});
void AddNHISValues(TXMLNode& Parent, const TNHISValues& Values); // leaves out the empty ones

// XML that the database can keep: what Windows-1251 lacks stands in it by its number.
QString StorableXml(const QString& Xml);
// A text from outside for a column of that length: trimmed, cut, and without the accents that it can't hold.
QString TrimTruncate(const QString& Text, int Length);

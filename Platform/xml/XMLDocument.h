#pragma once

#include "Platform/values/Errors.h"
#include "Platform/xml/XMLNode.h"

#include <QByteArray>

#include <memory>

// The text is no well-formed XML; the message tells where.
class EXMLError : public EError {
public:
    using EError::EError;
};

// A whole XML document: read from bytes or built from a root element, and saved as bytes again.
//
//     TXMLDocument Order("order");
//     Order.Root()->SetAttribute("id", "7");
//     Client.Post(Address, Order.ToBytes(), "application/xml");
class TXMLDocument {
public:
    TXMLDocument() = default; // nothing in it, no root
    explicit TXMLDocument(const QString& RootName);

    // Bytes are read in the encoding that they declare (UTF-8 when they don't), a text as it is.
    static TXMLDocument FromBytes(const QByteArray& Bytes);
    static TXMLDocument FromText(const QString& Text);

    // Turns such bytes into a text, for answers that need not be a document.
    static QString Decode(const QByteArray& Bytes);

    TXMLNode* Root() { return FRoot.get(); }
    const TXMLNode* Root() const { return FRoot.get(); }

    bool Indented = false; // one element a line when saved

    QString ToText() const; // begins with the declaration: version 1.0, utf-8
    QByteArray ToBytes() const { return ToText().toUtf8(); }

private:
    std::unique_ptr<TXMLNode> FRoot;
};

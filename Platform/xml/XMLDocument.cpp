#include "Platform/xml/XMLDocument.h"

#include "Platform/values/CodePages.h"
#include "Platform/xml/XMLWriter.h"

#include <QRegularExpression>
#include <QXmlStreamReader>

namespace {

// Deeper trees come only from someone who wants to exhaust the stack.
constexpr int MaxDepth = 500;

// Qt knows the Windows code pages on some systems only.
bool IsDeclaredWin1251(const QByteArray& Bytes)
{
    static const QRegularExpression Declared("^<\\?xml[^>]*encoding\\s*=\\s*[\"'](windows-|cp)1251[\"']",
                                             QRegularExpression::CaseInsensitiveOption);
    return Declared.match(QString::fromLatin1(Bytes.left(200))).hasMatch();
}

std::unique_ptr<TXMLNode> NewElement(const QString& Name)
{
    return std::make_unique<TXMLNode>(TXMLNode::EKind::Element, Name);
}

std::unique_ptr<TXMLNode> ReadTree(QXmlStreamReader& Reader)
{
    std::unique_ptr<TXMLNode> Root;
    std::vector<TXMLNode*> Open;
    const auto Begin = [&] {
        const QString Name = Reader.qualifiedName().toString();
        if (Open.empty())
            Open.push_back((Root = NewElement(Name)).get());
        else
            Open.push_back(Open.back()->AddChild(Name));
        for (const QXmlStreamAttribute& Attribute : Reader.attributes())
            Open.back()->SetAttribute(Attribute.qualifiedName().toString(), Attribute.value().toString());
        if (Open.size() > MaxDepth)
            Reader.raiseError("Too many nested elements");
    };
    Reader.setNamespaceProcessing(false);
    while (!Reader.atEnd()) {
        const QXmlStreamReader::TokenType Token = Reader.readNext();
        if (Token == QXmlStreamReader::StartElement)
            Begin();
        else if (Token == QXmlStreamReader::EndElement)
            Open.pop_back();
        else if (Token == QXmlStreamReader::DTD && !Reader.entityDeclarations().isEmpty())
            Reader.raiseError("Документът дефинира свои означения (entities)."); // a few can fill the memory
        else if (Open.empty())
            continue;
        else if (Token == QXmlStreamReader::Comment)
            Open.back()->AddComment(Reader.text().toString());
        else if (Token == QXmlStreamReader::Characters && (!Reader.isWhitespace() || Reader.isCDATA()))
            Open.back()->AddText(Reader.text().toString());
    }
    if (Reader.hasError())
        throw EXMLError(QString("Невалиден XML-документ (ред %1, колона %2): %3")
                            .arg(Reader.lineNumber())
                            .arg(Reader.columnNumber())
                            .arg(Reader.errorString()));
    return Root;
}

} // namespace

TXMLDocument::TXMLDocument(const QString& RootName) : FRoot(NewElement(RootName)) {}

TXMLDocument TXMLDocument::FromBytes(const QByteArray& Bytes)
{
    if (IsDeclaredWin1251(Bytes))
        return FromText(Decode(Bytes));
    TXMLDocument Result;
    QXmlStreamReader Reader(Bytes);
    Result.FRoot = ReadTree(Reader);
    return Result;
}

TXMLDocument TXMLDocument::FromText(const QString& Text)
{
    TXMLDocument Result;
    QXmlStreamReader Reader(Text);
    Result.FRoot = ReadTree(Reader);
    return Result;
}

QString TXMLDocument::Decode(const QByteArray& Bytes)
{
    return IsDeclaredWin1251(Bytes) ? FromWin1251(Bytes) : QString::fromUtf8(Bytes);
}

QString TXMLDocument::ToText() const
{
    QString Result = "<?xml version=\"1.0\" encoding=\"utf-8\"?>";
    if (Indented)
        Result += "\r\n";
    if (FRoot)
        WriteXML(*FRoot, Result, Indented);
    return Result;
}

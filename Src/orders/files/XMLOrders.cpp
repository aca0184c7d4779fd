#include "Src/orders/files/OrderFile.h"

#include "Library/exchange/XMLText.h"
#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/orders/lines/OrderLine.h"

#include <QFileInfo>
#include <QRegularExpression>

namespace {

std::optional<TDeliveryKind> StoreOfName(const QString& FileName)
{
    if (FileName.endsWith(".xml", Qt::CaseInsensitive))
        return {};
    return FileName.endsWith('n', Qt::CaseInsensitive) ? dkNZOK : dkFreeSale;
}

const TXMLNode* Child(const TXMLNode& Node, const QString& Name)
{
    for (const TXMLNode& Each : Node.ChildNodes())
        if (Each.Name().compare(Name, Qt::CaseInsensitive) == 0)
            return &Each;
    return nullptr;
}

QString Attribute(const TXMLNode& Node, const QString& Name)
{
    for (const TXMLAttribute& Each : Node.Attributes())
        if (Each.Name.compare(Name, Qt::CaseInsensitive) == 0)
            return Each.Value.trimmed();
    return {};
}

// Reads whole packs. 0 for a text that is no quantity.
int Quantity(QString Text)
{
    bool IsNumber = false;
    const double Value = Text.trimmed().replace(',', '.').toDouble(&IsNumber);
    return IsNumber && Value > 0 && Value <= MaxOrdered ? static_cast<int>(std::ceil(Value)) : 0;
}

// Takes a line over, or tells where the file has one that can't be ordered.
void Take(TOrderFile& Order, int Position, const TWanted& Line, const QString& Ordered)
{
    const QString Place = QString("Ред %1: ").arg(Position);
    if (Line.Code.isEmpty() && Line.NZOKCode.isEmpty() && Line.ArticleID < 1)
        Order.Unreadable += Place + "стока без код.";
    else if (Line.Quantity < 1)
        Order.Unreadable += Place + "грешно количество \"" + Ordered.left(50) + "\" за стока " +
                            (Line.Code + Line.NZOKCode).left(50) + '!';
    else
        Order.Lines.push_back(Line);
}

TXMLDocument ReadOrderXML(const QString& FileName)
{
    try {
        return TXMLDocument::FromBytes(ReadFile(FileName));
    } catch (const EXMLError& Error) {
        throw EError("Невалиден файл за импортиране на заявка!\r\n" + Error.Message());
    }
}

TOrderFile ReadPacket(const TXMLNode& Root, const QString& FileName)
{
    static const QRegularExpression Digits("^\\d+$");
    TOrderFile Order;
    Order.Store = StoreOfName(FileName);
    const TXMLNode* Rows = Child(Root, "ROWDATA");
    if (!Rows)
        throw EError("Невалиден файл за импортиране на заявка!\r\nЛипсват редове.");
    int Position = 0;
    const int Most = static_cast<int>(Rows->ChildNodes().size());
    for (const TXMLNode& Row : Rows->ChildNodes()) {
        if (!Row.IsElement())
            continue;
        const QString Code = Attribute(Row, "ArticleID"), Ordered = Attribute(Row, "QuantityOrdered");
        TWanted Line{.Quantity = Quantity(Ordered)};
        (Digits.match(Code).hasMatch() || Code.isEmpty() ? Line.Code : Line.NZOKCode) =
            Code == "0" ? QString() : Code;
        if (const QString Index = Attribute(Row, "OrderIndex"); !Index.isEmpty())
            Line.Order = qBound(0, Index.toInt(), Most - 1);
        Take(Order, ++Position, Line, Ordered);
    }
    return Order;
}

TOrderFile ReadService(const TXMLNode& Root)
{
    TOrderFile Order;
    Order.Store =
        Attribute(Root, "OrderType").compare("Free", Qt::CaseInsensitive) == 0 ? dkFreeSale : dkNZOK;
    if (const TXMLNode* Supplier = Child(Root, "Supplier")) {
        Order.SupplierID = Attribute(*Supplier, "ID").toInt();
        Order.SupplierName = Attribute(*Supplier, "Name");
    }
    if (const TXMLNode* Site = Child(Root, "Object"))
        Order.Site = Attribute(*Site, "Name");
    const TXMLNode* Items = Child(Root, "Items");
    if (!Items)
        throw EError("Грешен формат на файл!\r\nЛипсва елемент Items");
    int Position = 0;
    for (const TXMLNode& Item : Items->ChildNodes())
        if (Item.IsElement()) {
            const QString Ordered = Attribute(Item, "Quantity");
            Take(Order, ++Position,
                 {.ArticleID = Attribute(Item, "ArticleID").toInt(),
                  .Code = Attribute(Item, "SupplierArticleID"),
                  .Quantity = Quantity(Ordered)},
                 Ordered);
        }
    return Order;
}

// Reads the document as text: a name with an "&" stands in it as it is, which makes it no valid XML.
TOrderFile ReadDocument(const QString& Text)
{
    TOrderFile Order;
    const QString Fund = GetXMLTagText(Text, "OrderNZOK").trimmed();
    Order.Store = Fund.isEmpty() || Fund == "0" ? dkFreeSale : dkNZOK;
    Order.Site = GetXMLTagText(Text, "Remarks").trimmed();
    Order.SupplierID = GetXMLTagText(GetXMLTagText(Text, "DeliveryPoint"), "ILN").trimmed().toInt();
    int Position = 0;
    // Lines without an item are named, too.
    QStringList Lines = GetXMLTagTextList(Text, "Order-Lines", "Line");
    if (Lines.isEmpty())
        Lines = GetXMLTagTextList(Text, "Order-Lines", "Line-Item");
    for (const QString& Line : std::as_const(Lines)) {
        const QString Ordered = GetXMLTagText(Line, "OrderedQuantity");
        QString Code = GetXMLTagText(Line, "SupplierItemCode").trimmed();
        if (Code.isEmpty())
            Code = GetXMLTagText(Line, "EAN").trimmed();
        Take(Order, ++Position, {.Code = Code, .Quantity = Quantity(Ordered)}, Ordered);
    }
    return Order;
}

} // namespace

void WriteDataPacket(const QString& FileName, const TOrderFile& Order, bool WithOrders)
{
    QStringList Lines{R"(<?xml version="1.0" standalone="yes"?>)",
                      R"(<DATAPACKET Version="2.0">)",
                      "<METADATA>",
                      "<FIELDS>",
                      R"(<FIELD attrname="ArticleID" fieldtype="i4"/>)",
                      R"(<FIELD attrname="QuantityOrdered" fieldtype="i4"/>)"};
    if (WithOrders)
        Lines += R"(<FIELD attrname="OrderIndex" fieldtype="i4"/>)";
    Lines += {"</FIELDS>", "</METADATA>", "<ROWDATA>"};
    for (const TWanted& Line : Order.Lines)
        Lines += QString(R"(<ROW ArticleID="%1" QuantityOrdered="%2")")
                     .arg(XMLEscape(Line.Code), QString::number(Line.Quantity)) +
                 (WithOrders ? QString(R"( OrderIndex="%1" />)").arg(qMax(0, Line.Order)) : "/>");
    Lines += {"</ROWDATA>", "</DATAPACKET>", ""};
    WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Lines.join("\r\n").toLatin1()); });
}

void WriteServiceOrder(const QString& FileName, const TOrderFile& Order)
{
    TXMLDocument Document("Order");
    Document.Indented = true;
    Document.Root()->SetAttribute("OrderType", Order.Store == dkNZOK ? "NZOK" : "Free");
    TXMLNode* Supplier = Document.Root()->AddChild("Supplier");
    Supplier->SetAttribute("ID", QString::number(Order.SupplierID));
    Supplier->SetAttribute("Name", Order.SupplierName);
    TXMLNode* Items = Document.Root()->AddChild("Items");
    for (const TWanted& Line : Order.Lines) {
        TXMLNode* Item = Items->AddChild("Item");
        Item->SetAttribute("ArticleID", Line.ArticleID > 0 ? QString::number(Line.ArticleID) : QString());
        Item->SetAttribute("SupplierArticleID", Line.Code);
        Item->SetAttribute("Quantity", QString::number(Line.Quantity));
    }
    WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Document.ToBytes()); });
}

TOrderFile ReadDataPacket(const QString& FileName)
{
    const TXMLDocument Document = ReadOrderXML(FileName);
    return ReadPacket(*Document.Root(), FileName);
}

TOrderFile ReadServiceOrder(const QString& FileName)
{
    const TXMLDocument Document = ReadOrderXML(FileName);
    if (Document.Root()->Name().compare("Order", Qt::CaseInsensitive) != 0)
        throw EError("Грешен формат на файл!\r\nЛипсва елемент Order");
    return ReadService(*Document.Root());
}

TOrderFile ReadDocumentOrder(const QString& FileName)
{
    const QString Text = TXMLDocument::Decode(ReadFile(FileName));
    if (PosNoCase(u"<Order-Lines", Text) == 0 || PosNoCase(u"</Order-Lines>", Text) == 0)
        throw EError("Невалиден файл за импортиране на заявка!\r\nЛипсва елемент Order-Lines");
    return ReadDocument(Text);
}

TOrderFile ReadAnyOrder(const QString& FileName)
{
    const QString Text = TXMLDocument::Decode(ReadFile(FileName));
    if (PosNoCase(u"<Order-Lines", Text) > 0)
        return ReadDocumentOrder(FileName);
    return PosNoCase(u"<DATAPACKET", Text) > 0 ? ReadDataPacket(FileName) : ReadServiceOrder(FileName);
}

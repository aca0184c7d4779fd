#include "Platform/tables/SheetReader.h"

#include "Platform/files/Files.h"
#include "Platform/tables/SheetCells.h"

#include <QHash>
#include <QXmlStreamReader>

#include <zip.h>

namespace {

// A workbook of the new format is an archive of XML parts.
class TWorkbookArchive {
public:
    explicit TWorkbookArchive(const QString& FileName) : FBytes(ReadFile(FileName))
    {
        zip_source_t* Source = zip_source_buffer_create(FBytes.constData(), FBytes.size(), 0, nullptr);
        FArchive.reset(Source ? zip_open_from_source(Source, ZIP_RDONLY, nullptr) : nullptr);
        if (!FArchive)
            zip_source_free(Source);
        DemandOfWorkbook(FArchive != nullptr);
    }

    // Tells of each element as it begins, until the answer is false. A part that isn't there has none.
    void Read(const QString& Name, const std::function<bool(QXmlStreamReader& Element)>& OnElement) const
    {
        const QByteArray Bytes = Part(Name);
        QXmlStreamReader Xml(Bytes);
        while (!Bytes.isEmpty() && !Xml.atEnd())
            if (Xml.readNext() == QXmlStreamReader::StartElement && !OnElement(Xml))
                break;
        DemandOfWorkbook(!Xml.hasError());
    }

private:
    QByteArray Part(const QString& Name) const
    {
        constexpr qsizetype Largest =
            64 << 20; // a small archive can unpack to any size, and takes ten times that
        const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> File(
            zip_fopen(FArchive.get(), Name.toUtf8().constData(), ZIP_FL_NOCASE), zip_fclose);
        QByteArray Bytes;
        char Block[1 << 16];
        while (const zip_int64_t Size = File ? zip_fread(File.get(), Block, sizeof Block) : 0) {
            DemandOfWorkbook(Size > 0 && Bytes.size() < Largest);
            Bytes.append(Block, Size);
        }
        return Bytes;
    }

    const QByteArray FBytes;
    std::unique_ptr<zip_t, void (*)(zip_t*)> FArchive{nullptr, zip_discard};
};

QString FirstSheetPart(const TWorkbookArchive& Book)
{
    QString Relation, Target;
    Book.Read("xl/workbook.xml", [&](QXmlStreamReader& Element) {
        if (Element.name() == u"sheet")
            for (const QXmlStreamAttribute& Attribute : Element.attributes())
                if (Attribute.name() == u"id")
                    Relation = Attribute.value().toString();
        return Relation.isEmpty();
    });
    Book.Read("xl/_rels/workbook.xml.rels", [&](QXmlStreamReader& Element) {
        if (Element.attributes().value("Id") == Relation)
            Target = Element.attributes().value("Target").toString();
        return Target.isEmpty();
    });
    DemandOfWorkbook(!Target.isEmpty());
    return Target.startsWith('/') ? Target.mid(1) : "xl/" + Target;
}

// The text of a cell or a shared text, whose runs may have formats of their own. Formulas are left out.
QString ReadCellContent(QXmlStreamReader& Xml)
{
    QString Text;
    while (Xml.readNextStartElement())
        if (Xml.name() == u"t" || Xml.name() == u"v")
            Text += Xml.readElementText();
        else if (Xml.name() == u"r" || Xml.name() == u"is")
            Text += ReadCellContent(Xml);
        else
            Xml.skipCurrentElement();
    return Text;
}

// "AB12" is in column 28; 0 without letters.
int ColumnOfReference(QStringView Reference)
{
    int Column = 0;
    for (const QChar Letter : Reference.left(3))
        if (Letter >= u'A' && Letter <= u'Z')
            Column = Column * 26 + Letter.unicode() - u'A' + 1;
    return Column;
}

// How many digits a number gets in each of the workbook's styles: 0 but where its format is made of zeros.
QList<qsizetype> DigitsOfStyles(const TWorkbookArchive& Book)
{
    QHash<QString, qsizetype> Digits; // by the number of the format
    QList<qsizetype> Styles;
    bool AreOfCells = false;
    Book.Read("xl/styles.xml", [&](QXmlStreamReader& Element) {
        const QXmlStreamAttributes Attributes = Element.attributes();
        const QString Format = Attributes.value("numFmtId").toString();
        if (const QStringView Code = Attributes.value("formatCode"); Element.name() == u"numFmt")
            Digits[Format] = Code.count(u'0') == Code.size() ? Code.size() : 0;
        else if (Element.name() == u"cellXfs" || Element.name() == u"cellStyles")
            AreOfCells = Element.name() == u"cellXfs";
        else if (Element.name() == u"xf" && AreOfCells)
            Styles += Digits.value(Format);
        return true;
    });
    return Styles;
}

constexpr qsizetype WidestSheet = 500; // columns
constexpr int LongestSheet = 1 << 20;  // rows

} // namespace

TSheetRows ReadXlsx(const QString& FileName)
{
    const TWorkbookArchive Book(FileName);
    QStringList Shared;
    Book.Read("xl/sharedStrings.xml", [&](QXmlStreamReader& Element) {
        if (Element.name() == u"si")
            Shared += ReadCellContent(Element);
        return true;
    });
    const QList<qsizetype> Digits = DigitsOfStyles(Book);
    TSheetRows Rows;
    Book.Read(FirstSheetPart(Book), [&](QXmlStreamReader& Element) {
        const QXmlStreamAttributes Attributes = Element.attributes();
        if (Element.name() == u"row") {
            const int Skipped = std::min(Attributes.value("r").toInt(), LongestSheet) - 1;
            Rows.resize(std::max<qsizetype>(Rows.size(), Skipped) + 1);
        } else if (Element.name() == u"c" && !Rows.isEmpty()) {
            const QStringView Type = Attributes.value("t");
            QString Text = ReadCellContent(Element);
            if (Type == u"s")
                Text = Shared.value(Text.toInt());
            else if ((Type.isEmpty() || Type == u"n") && !Text.isEmpty())
                Text = CellNumberText(Text.toDouble(), Digits.value(Attributes.value("s").toInt()));
            QStringList& Row = Rows.last();
            const qsizetype Column =
                qMax<qsizetype>(Row.size(), ColumnOfReference(Attributes.value("r")) - 1);
            // A cell far out, behind the titles or among them, would make each row that wide.
            if (Column >= (Rows.size() > 1 ? Rows.first().size() : WidestSheet))
                return true;
            Row.resize(Column);
            Row += Text;
        }
        return true;
    });
    TrimSheet(Rows);
    return Rows;
}

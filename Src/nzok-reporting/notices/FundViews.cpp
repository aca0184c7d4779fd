#include "Src/nzok-reporting/notices/FundViews.h"

#include "Library/exchange/XMLNodes.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QFontDatabase>
#include <QPainter>
#include <QPlainTextEdit>
#include <QRegularExpression>
#include <QSyntaxHighlighter>
#include <QTextBlock>

namespace {

using TTexts = QStringList;
using TCaptions = QList<std::pair<const char*, const char*>>; // captions, each with its element

QString TextOrDash(const QString& Text)
{
    return Text.isEmpty() ? "-" : Text;
}

// A page in HTML. Values are added as texts, so nothing in them can become a tag.
struct TFundPage {
    TFundPage() : Document("html")
    {
        Document.Indented = true;
        TXMLNode* Head = Document.Root()->AddChild("head");
        TXMLNode* Kind = Head->AddChild("meta");
        Kind->SetAttribute("http-equiv", "Content-Type");
        Kind->SetAttribute("charset", "utf-8");
        Head->AddChild("meta")->SetAttribute("charset", "utf-8");
        Body = Document.Root()->AddChild("body");
    }
    TXMLDocument Document;
    TXMLNode* Body;
};

TXMLNode* AddListTable(TXMLNode& To, const TTexts& Captions)
{
    TXMLNode* Table = To.AddChild("table");
    Table->SetAttribute("border", "1");
    TXMLNode* Header = Table->AddChild("tr");
    Header->SetAttribute("bgcolor", "#7b9cbd");
    for (const QString& Caption : Captions)
        Header->AddChild("th", Caption)->SetAttribute("style", "color:white;");
    return Table;
}

void AddListRow(TXMLNode& Table, const TXMLNode& From, const TTexts& Names)
{
    TXMLNode* Row = Table.AddChild("tr");
    for (const QString& Name : Names)
        Row->AddChild("td", TextOrDash(XMLGetChildText(Name, &From)));
}

// Adds the activities of a notice or an invoice.
void AddActivities(TXMLNode& To, const TXMLNode& Document, const QString& Element)
{
    TXMLNode* Table =
        AddListTable(To, {"Код на дейност", "Наименование на дейността", "Предназначение на дейността",
                          "Код на пакет", "Количество", "Единична цена", "Обща сума за дейността"});
    for (const TXMLNode& Detail : Document.ChildNodes())
        if (Detail.Name().compare(Element, Qt::CaseInsensitive) == 0)
            AddListRow(*Table, Detail,
                       {"activity_code", "activity_name", "activity_purpose", "package_code", "quantity",
                        "unit_price", "value_price"});
}

TXMLNode* AddBlock(TXMLNode& To, const QString& Title, int Border)
{
    if (!Title.isEmpty())
        To.AddChild("h3", Title);
    TXMLNode* Table = To.AddChild("table");
    Table->SetAttribute("style", QString("border:%1px solid").arg(Border));
    return Table;
}

void AddBlockLine(TXMLNode& Block, const QString& Caption, const QString& Value)
{
    TXMLNode* Row = Block.AddChild("tr");
    Row->AddChild("td")->AddChild("b", Caption);
    Row->AddChild("td")->SetAttribute("style", "width: 10px");
    Row->AddChild("td", Value)->SetAttribute("style", "vertical-align: top");
}

void AddParty(TXMLNode& Row, const QString& Title, const TXMLNode* Party, const TCaptions& Lines)
{
    TXMLNode* Block = AddBlock(*Row.AddChild("td")->AddChild("center"), Title, 0);
    for (const auto& [Caption, Name] : Lines)
        AddBlockLine(*Block, Caption, XMLGetChildText(Name, Party));
}

void AddParties(TXMLNode& To, const TXMLNode& Invoice)
{
    TXMLNode* Table = To.AddChild("table");
    Table->SetAttribute("border", "0");
    TXMLNode* Row = Table->AddChild("tr");
    Row->SetAttribute("style", "vertical-align: top");
    AddParty(*Row, "ПОЛУЧАТЕЛ", XMLFindChildNode("Invoice_Recipient", &Invoice),
             {{"Код РЗОК", "recipient_code"},
              {"Име РЗОК", "recipient_name"},
              {"Адрес РЗОК", "recipient_address"},
              {"Булстат/ЕИК", "recipient_bulstat"}});
    Row->AddChild("td")->SetAttribute(
        "style", "width: 50px; vertical-align: middle; color: rgb(230, 230, 230); text-align: center; ");
    AddParty(*Row, "ИЗДАТЕЛ", XMLFindChildNode("Invoice_Issuer", &Invoice),
             {{"Име", "company_name"},
              {"Адрес за кореспонденция", "address_by_contract"},
              {"Адрес - дейност", "address_by_activity"},
              {"Булстат/ЕИК", "issuer_bulstat"},
              {"ИН по ДДС", "issuer_bulstat_no_vat"},
              {"Договор No.", "contract_no"},
              {"Договор дата", "contract_date"},
              {"НЗОК No.", "rhi_nhif_no"},
              {"Юридическа форма", "legal_form"}});
}

class TXMLHighlighter : public QSyntaxHighlighter {
public:
    using QSyntaxHighlighter::QSyntaxHighlighter;

    void highlightBlock(const QString& Text) override
    {
        static const std::pair<QRegularExpression, QColor> Rules[] = {
            {QRegularExpression("</?[^\\s>]+|/?>"), QColor(0, 80, 160)},
            {QRegularExpression("\\s[\\w:]+(?==)"), QColor(160, 60, 0)},
            {QRegularExpression("\"[^\"]*\""), QColor(20, 110, 40)},
        };
        for (const auto& [Pattern, Colour] : Rules)
            for (auto Found = Pattern.globalMatch(Text); Found.hasNext();) {
                const auto Part = Found.next();
                setFormat(int(Part.capturedStart()), int(Part.capturedLength()), Colour);
            }
    }
};

// A text field with line numbers, by which messages tell the place of a mistake.
class TXMLEdit : public QPlainTextEdit {
public:
    TXMLEdit()
    {
        setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
        setLineWrapMode(NoWrap);
        setViewportMargins(NumbersWidth(), 0, 0, 0);
        connect(this, &QPlainTextEdit::updateRequest, this, [this] { update(); });
    }

protected:
    bool event(QEvent* Event) override
    {
        const bool Done = QPlainTextEdit::event(Event);
        if (Event->type() != QEvent::Paint)
            return Done;
        QPainter Painter(this);
        Painter.setPen(palette().color(QPalette::PlaceholderText));
        for (QTextBlock Line = firstVisibleBlock(); Line.isValid(); Line = Line.next()) {
            const QRectF Place = blockBoundingGeometry(Line).translated(contentOffset());
            if (Place.top() > viewport()->height())
                break;
            Painter.drawText(QRectF(0, Place.top() + viewport()->y(), NumbersWidth() - 4, Place.height()),
                             Qt::AlignRight, QString::number(Line.blockNumber() + 1));
        }
        return Done;
    }

private:
    int NumbersWidth() const { return fontMetrics().horizontalAdvance("000000"); }

    TXMLHighlighter FColours{document()};
};

// A window that edits an XML file.
class TXMLEditForm : public TTVNForm {
public:
    TXMLEditForm(const QString& Caption, const QString& Text) : TTVNForm(Caption)
    {
        setObjectName("XMLEditForm");
        seXMLData->setPlainText(Text);
        Lay({{seXMLData}, {acConfirm, acCancel}});
        setWindowState(Qt::WindowMaximized);
    }
    QString Text() const { return seXMLData->toPlainText(); }

private:
    CONTROL(TXMLEdit, seXMLData);
    ACTION(acConfirm, "По&твърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

    void acConfirmExecute()
    {
        TXMLDocument::FromText(Text()); // raises with the place of a mistake, and the user stays here
        CloseWith(mrOk);
    }
    void acCancelExecute() { CloseWith(mrCancel); }
};

} // namespace

QString MonthNotificationToHTML(const TXMLDocument& Notice)
{
    TFundPage Page;
    Page.Body->AddChild("h2", "Месечно известие");
    TXMLNode* Table = AddListTable(*Page.Body, {"Номер на месечното известие", "РЦЗ", "Период от",
                                                "Период до", "Фин. тип", "Ред от бюджетен параграф",
                                                "Към фактура", "Към фактура-Дата", "Сума на фин.известие"});
    AddListRow(*Table, *Notice.Root(),
               {"monthly_notification_num", "practice_code", "date_from", "date_to", "inv_type", "nhif_type",
                "from_inv_num", "from_inv_date", "inv_summ"});
    Page.Body->AddChild("h2", "Месечно известие - Детайли");
    AddActivities(*Page.Body, *Notice.Root(), "Monthly_Notification_Details");
    return Page.Document.ToText();
}

QString EInvoiceToHTML(const TXMLDocument& Invoice, const QString& Title)
{
    const TXMLNode& Root = *Invoice.Root();
    TFundPage Page;
    TXMLNode& Centre = *Page.Body->AddChild("center");
    AddParties(Centre, Root);
    Centre.AddChild("h2", Title);

    TXMLNode* Head = AddBlock(Centre, {}, 1);
    for (const auto& [Caption, Name] :
         TCaptions{{"№ на финансов документ", "fin_document_no"},
                   {"Дата на финансов документ", "fin_document_date"},
                   {"Вид финансов документ", "fin_document_type_code"},
                   {"№ на месечно известие/известие за стари периоди", "fin_document_month_no"},
                   {"Код на вид потребител", "health_insurance_fund_type_code"},
                   {"Код на вид дейност", "activity_type_code"},
                   {"Дейност от дата", "date_from"},
                   {"Дейност до дата", "date_to"}})
        AddBlockLine(*Head, Caption, TextOrDash(XMLGetChildText(Name, &Root)));
    if (const TXMLNode* Corrected = XMLFindChildNode("Main_Fin_Doc", &Root)) {
        AddBlockLine(*Head, "Към док. №", XMLGetChildText("document_no", Corrected));
        AddBlockLine(*Head, "Към док. дата", XMLGetChildText("document_date", Corrected));
    }
    Centre.AddChild("br");
    AddActivities(Centre, Root, "Business_operation");
    Centre.AddChild("br");

    const TXMLNode* Sums = XMLFindChildNode("Aggregated_amounts", &Root);
    TXMLNode* Foot = AddBlock(Centre, {}, 1);
    AddBlockLine(*Foot, "Обща сума в лв.", XMLGetChildText("total_amount", Sums));
    AddBlockLine(*Foot, "Ставка ДДС (%)", "0");
    AddBlockLine(*Foot, "Стойност на ДДС в лв.", "0.00");
    AddBlockLine(*Foot, "Сума за плащане в лв.", XMLGetChildText("payment_amount", Sums));
    AddBlockLine(*Foot, "Вид плащане", "Банков път");
    AddBlockLine(*Foot, "Дата на данъчно събитие", XMLGetChildText("tax_event_date", Sums));
    return Page.Document.ToText();
}

bool EditXMLText(const QString& Caption, QString& Text)
{
    TXMLEditForm Form(Caption, Text);
    if (Form.ShowModal() != mrOk)
        return false;
    Text = Form.Text();
    return true;
}

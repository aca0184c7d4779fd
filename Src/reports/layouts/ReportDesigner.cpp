#include "Src/reports/layouts/ReportDesigner.h"

#include "Platform/reports/LayoutLine.h"
#include "Src/core/Messages.h"
#include "Src/reports/layouts/LayoutHighlighter.h"

#include <QFontDatabase>
#include <QSplitter>
#include <QTextBlock>

namespace {

// What a new report begins with: a list of the first columns that there are.
QString FirstLayout(const TDVReport& Report)
{
    QString Text = "title \"" + QString(Report.DocumentName).replace('"', "\"\"") + "\"\n";
    if (Report.Pipelines().empty())
        return Text;
    const auto& [Name, DataSet] = Report.Pipelines().front();
    if (!DataSet->IsOpen())
        DataSet->Open();
    Text += "\nlist " + Name + '\n';
    for (size_t At = 0; At < qMin<size_t>(DataSet->FieldDefs().size(), 6); ++At)
        Text += "    " + DataSet->FieldDefs()[At].Name + " \"" + DataSet->FieldDefs()[At].Name + "\"\n";
    return Text;
}

} // namespace

TReportDesigner::TReportDesigner(const TDVReport& Report, const QString& Layout, QWidget* Owner)
    : TTVNForm("Дизайн на справка", Owner), FReport(Report)
{
    edLayout->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    edLayout->setLineWrapMode(QPlainTextEdit::NoWrap);
    edLayout->setTabChangesFocus(false);
    new TLayoutHighlighter(edLayout->document());
    lblState->setWordWrap(true);
    lblState->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    twNames->setHeaderHidden(true);
    FillNames();
    connect(twNames, &QTreeWidget::itemDoubleClicked, this, [this](QTreeWidgetItem* Item) {
        if (Item->parent())
            edLayout->insertPlainText(Item->text(0));
        edLayout->setFocus();
    });

    auto* Text = new QSplitter(Qt::Vertical);
    Text->addWidget(edLayout);
    Text->addWidget(twNames);
    Text->setStretchFactor(0, 3);
    Text->setStretchFactor(1, 1);
    auto* Whole = new QSplitter;
    Whole->addWidget(Text);
    Whole->addWidget(pvPages);
    Whole->setSizes({470, 530});
    Whole->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Lay({{Whole}, {lblState}, {acSave, acClose}});
    resize(1000, 700);

    FRest.setSingleShot(true);
    FRest.setInterval(400);
    connect(&FRest, &QTimer::timeout, this, &TReportDesigner::ShowPages);
    connect(edLayout, &QPlainTextEdit::textChanged, this, [this] { FRest.start(); });
    connect(pvPages, &TPageView::Changed, this, [this] {
        if (FIsFaulty) // what is wrong stays to be read
            return;
        if (FReport.Pipelines().empty() && FReport.UserVariables.empty())
            lblState->setText("Данните се виждат, когато бланката се печата от прозореца на документа.");
        else if (pvPages->Pages()->IsComplete() && !pvPages->Pages()->Missing().isEmpty())
            lblState->setText("Данните нямат: " + pvPages->Pages()->Missing().join(", "));
    });
    acSave->OnUpdate = [this] { acSave->setEnabled(edLayout->document()->isModified()); };
    edLayout->setPlainText(Layout.isEmpty() ? FirstLayout(Report) : Layout);
    edLayout->document()->setModified(Layout.isEmpty());
    ShowPages();
    edLayout->setFocus();
}

void TReportDesigner::FillNames()
{
    const auto Add = [this](const QString& Title, const QStringList& Names) {
        auto* Group = new QTreeWidgetItem(twNames, {Title});
        for (const QString& Name : Names)
            new QTreeWidgetItem(Group, {Name});
        return Group;
    };
    for (const auto& [Name, DataSet] : FReport.Pipelines()) {
        if (!DataSet->IsOpen())
            DataSet->Open();
        QStringList Fields;
        for (const TFieldDef& Field : DataSet->FieldDefs())
            Fields += Field.Name;
        Add("Данни " + Name, Fields)->setExpanded(true);
    }
    QStringList Variables;
    for (const auto& Variable : FReport.UserVariables)
        Variables += Variable.Name;
    Add("Стойности на справката", Variables);
    Add("Общи стойности", TDVReport::AppVariables() + QStringList{"page", "pages", "row", "now"});
}

void TReportDesigner::MarkLine(int Line)
{
    QList<QTextEdit::ExtraSelection> Marks;
    if (Line > 0) {
        QTextEdit::ExtraSelection Mark;
        Mark.format.setBackground(QColor(255, 214, 214));
        Mark.format.setProperty(QTextFormat::FullWidthSelection, true);
        Mark.cursor = QTextCursor(edLayout->document()->findBlockByNumber(Line - 1));
        Marks += Mark;
    }
    edLayout->setExtraSelections(Marks);
}

void TReportDesigner::ShowPages()
{
    FRest.stop();
    FIsFaulty = true;
    try {
        auto Pages = FReport.MakePages(edLayout->toPlainText());
        FIsFaulty = false;
        MarkLine(0);
        lblState->clear();
        pvPages->Show(std::move(Pages));
    } catch (const ELayoutError& Error) {
        MarkLine(Error.Line);
        lblState->setText(Error.Message());
    } catch (const EError& Error) {
        lblState->setText(Error.Message());
    }
}

void TReportDesigner::acSaveExecute()
{
    const QString Text = edLayout->toPlainText();
    ShowPages();
    TReportLayout::Read(Text); // a damaged layout isn't saved
    if (OnSave)
        OnSave(Text);
    edLayout->document()->setModified(false);
}

bool TReportDesigner::CloseQuery(int&)
{
    if (!edLayout->document()->isModified())
        return true;
    const int Answer = ConfirmYesNoCancel("Бланката е променена. Да се запишат ли промените?");
    if (Answer == mrYes)
        acSaveExecute();
    return Answer != mrCancel;
}

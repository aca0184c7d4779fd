#include "Platform/reports/ReportPreview.h"

#include <QScreen>
#include <QToolBar>

TReportPreview::TReportPreview(std::unique_ptr<TReportPages> Pages, QWidget* Owner)
    : TForm(Pages->Title.isEmpty() ? "Преглед" : Pages->Title, Owner)
{
    cbZoom->addItem("По ширината", TPageView::Width);
    cbZoom->addItem("Цяла страница", TPageView::WholePage);
    for (const int Percent : {50, 75, 100, 125, 150, 200})
        cbZoom->addItem(QString("%1 %").arg(Percent), TPageView::Fixed);
    connect(cbZoom, &QComboBox::activated, this, &TReportPreview::UseZoom);
    edSearch->setPlaceholderText("Търсене");
    edSearch->setMaximumWidth(220);
    edSearch->setClearButtonEnabled(true);
    connect(edSearch, &QLineEdit::returnPressed, acSearchNext, &TAction::Execute);
    lblPage->setMinimumWidth(fontMetrics().horizontalAdvance("  Стр. 0000 от 0000  "));
    lblPage->setAlignment(Qt::AlignCenter);
    acPrior->setIconText("◀");
    acNext->setIconText("▶");
    acPrior->OnUpdate = [this] { acPrior->setEnabled(pvPages->Page() > 0); };
    acNext->OnUpdate = [this] { acNext->setEnabled(pvPages->Page() + 1 < pvPages->Pages()->Known()); };

    FTools = new QToolBar;
    FTools->addAction(acPrint);
    FTools->addSeparator();
    FTools->addAction(acPrior);
    FTools->addWidget(lblPage);
    FTools->addAction(acNext);
    FTools->addSeparator();
    FTools->addWidget(cbZoom);
    FTools->addSeparator();
    FTools->addWidget(edSearch);
    FTools->addSeparator();
    Lay({{FTools}, {pvPages}, {acClose}});
    connect(pvPages, &TPageView::Changed, this, &TReportPreview::TellPage);
    pvPages->Show(std::move(Pages));
    pvPages->setFocus();
    resize(QSize(1000, 700).boundedTo(screen()->availableSize() - QSize(8, 40)));
}

void TReportPreview::AddButton(TAction* Action)
{
    FTools->addAction(Action);
}

void TReportPreview::acPrintExecute()
{
    PrintReport(*pvPages->Pages(), PrinterName, AsksPrinter, this);
}

void TReportPreview::acSearchExecute()
{
    edSearch->setFocus();
    edSearch->selectAll();
}

void TReportPreview::acSearchNextExecute()
{
    if (edSearch->text().isEmpty())
        return acSearchExecute();
    const bool Found = pvPages->Find(edSearch->text());
    edSearch->setStyleSheet(Found ? "" : "QLineEdit { color: #b00020 }");
}

void TReportPreview::UseZoom()
{
    const auto Fit = static_cast<TPageView::EFit>(cbZoom->currentData().toInt());
    pvPages->SetZoom(Fit, cbZoom->currentText().section(' ', 0, 0).toInt());
}

void TReportPreview::TellPage()
{
    const TReportPages* Pages = pvPages->Pages();
    lblPage->setText(QString("Стр. %1 от %2%3")
                         .arg(qMin(pvPages->Page() + 1, Pages->Known()))
                         .arg(Pages->Known())
                         .arg(Pages->IsComplete() ? "" : "…"));
    acPrior->Renew();
    acNext->Renew();
}

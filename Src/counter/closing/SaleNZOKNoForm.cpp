#include "Src/counter/closing/SaleNZOKNoForm.h"

#include "Src/core/workstation/AppOptions.h"

#include <QVBoxLayout>

TSaleNZOKNoForm::TSaleNZOKNoForm(QWidget* Owner)
    : TPlacardForm("Номер на рецептата", QColor(166, 202, 240), Qt::black, Owner)
{
    setWindowFlag(Qt::WindowStaysOnTopHint);
    FormStore.Enabled = false;
    Enlarge(*lblTitle, 2);
    Enlarge(*lblNumber, 8);
    Enlarge(*lblLines, 1.5);
    auto* Lines = new QVBoxLayout(this);
    const int Margin = 2 * fontMetrics().height();
    Lines->setContentsMargins(Margin, Margin, Margin, Margin);
    for (QLabel* Label : {lblTitle, lblNumber, lblLines})
        Lines->addWidget(Label, 0, Qt::AlignCenter);
    connect(&tmrAutoClose, &QTimer::timeout, this, [this] { CloseWith(mrOk); });
}

void TSaleNZOKNoForm::ShowNumber(int Number)
{
    ShowForAWhile("Номер на рецептата", QString::number(Number), {});
}

void TSaleNZOKNoForm::ShowLines(const QString& Title, const QStringList& Lines)
{
    ShowForAWhile(Title, {}, Lines.join('\n'));
}

void TSaleNZOKNoForm::ShowForAWhile(const QString& Title, const QString& Number, const QString& Lines)
{
    lblTitle->setText(Title);
    lblNumber->setText(Number);
    lblLines->setText(Lines);
    lblNumber->setHidden(Number.isEmpty());
    lblLines->setHidden(Lines.isEmpty());
    if (const int Seconds = AppOptions->PrescriptionNoAutoCloseDelay(); Seconds > 0)
        tmrAutoClose.start(Seconds * 1000);
    ShowModal();
    tmrAutoClose.stop();
}

bool TSaleNZOKNoForm::KeyPreview(QKeyEvent&)
{
    CloseWith(mrOk);
    return true;
}

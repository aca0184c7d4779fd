#include "Src/counter/closing/SaleNZOKNoForm.h"

#include "Src/settings/AppOptions.h"

#include <QVBoxLayout>

TSaleNZOKNoForm::TSaleNZOKNoForm(QWidget* Owner)
    : TPlacardForm("Номер на рецептата", QColor(166, 202, 240), Qt::black, Owner)
{
    setWindowFlag(Qt::WindowStaysOnTopHint);
    FormStore.Enabled = false;
    auto* Caption = new QLabel(windowTitle());
    Enlarge(*Caption, 2);
    Enlarge(*lblNumber, 8);
    auto* Lines = new QVBoxLayout(this);
    const int Margin = 2 * fontMetrics().height();
    Lines->setContentsMargins(Margin, Margin, Margin, Margin);
    Lines->addWidget(Caption, 0, Qt::AlignCenter);
    Lines->addWidget(lblNumber, 0, Qt::AlignCenter);
    connect(&tmrAutoClose, &QTimer::timeout, this, [this] { CloseWith(mrOk); });
}

void TSaleNZOKNoForm::ShowNumber(int Number)
{
    lblNumber->setNum(Number);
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

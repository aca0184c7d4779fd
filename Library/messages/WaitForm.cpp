#include "Library/messages/WaitForm.h"

#include <QVBoxLayout>

TDVExecWaitForm::TDVExecWaitForm(const QString& Message) : TBusyForm("Executing...")
{
    FMessage->Label()->setAlignment(Qt::AlignCenter);
    FMessage->setMinimumWidth(fontMetrics().averageCharWidth() * 50);
    FMessage->SetText(Message);

    auto* Frame = new QFrame;
    Frame->setFrameStyle(QFrame::Panel | QFrame::Raised);
    auto* Rows = new QVBoxLayout(Frame);
    const int Margin = fontMetrics().height();
    Rows->setContentsMargins(Margin, Margin, Margin, Margin);
    Rows->addWidget(FMessage, 1);
    Rows->addWidget(pbProgress);
    Rows->addWidget(ActionButton(acCancel), 0, Qt::AlignRight);
    auto* Whole = new QVBoxLayout(this);
    Whole->setContentsMargins({});
    Whole->addWidget(Frame);
    SetShowProgress(false);
    SetAllowCancel(false);
}

TDVExecWaitForm::~TDVExecWaitForm()
{
    if (isVisible())
        Hide();
}

void TDVExecWaitForm::SetAllowCancel(bool Allow)
{
    acCancel->setVisible(Allow);
    if (Allow && !focusWidget()) // without the focus its key would reach nobody
        setFocus();
    Refresh();
}

void TDVExecWaitForm::SetShowProgress(bool Show)
{
    pbProgress->setVisible(Show);
    Refresh();
}

void TDVExecWaitForm::SetProgress(qint64 Done, qint64 Total)
{
    const int Percent = Total > 0 ? static_cast<int>(std::clamp<qint64>(Done * 100 / Total, 0, 100)) : 0;
    if (Percent == pbProgress->value() && FRefreshed.isValid() && FRefreshed.elapsed() < 50)
        return;
    pbProgress->setValue(Percent);
    SetShowProgress(true);
    FRefreshed.start();
}

void TDVExecWaitForm::acCancelExecute()
{
    FCancelled = true;
    if (OnCancel)
        OnCancel();
}

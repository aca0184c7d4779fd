#include "Library/messages/InputForm.h"

#include "Platform/forms/EnterKey.h"

#include <QApplication>
#include <QClipboard>
#include <QHBoxLayout>

TInputForm::TInputForm(const QString& Caption, const QString& Prompt, TMsgDlgType Icon, const QString& Value,
                       QChar CopyMarker)
    : TForm(Caption),
      FPrompt(new TMessageText(CopyMarker.isNull() ? Prompt : QString(Prompt).remove(CopyMarker)))
{
    if (!CopyMarker.isNull() && Prompt.count(CopyMarker) > 1)
        FCopied = Prompt.section(CopyMarker, 1, 1);
    const int Letter = fontMetrics().averageCharWidth();
    FPrompt->SetMaxWidth(Letter * 60);
    edValue->setMaxLength(255);
    edValue->setText(Value);
    edValue->setMinimumWidth(Letter * 50);
    edValue->selectAll();
    edValue->EnterAsTab = false;

    auto* Content = new QWidget;
    auto* Line = new QHBoxLayout(Content);
    Line->setContentsMargins({});
    Line->setSpacing(Letter * 2);
    Line->addWidget(MessageIcon(Icon), 0, Qt::AlignTop);
    Line->addWidget(Panel({{FPrompt}, {edValue}}), 1);
    Lay({{Content}, {acConfirm, acCancel}});
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    edValue->setFocus();
}

bool TInputForm::Ask(QString& Value, bool Masked)
{
    if (Masked)
        edValue->setEchoMode(QLineEdit::Password);
    if (ShowModal() != mrOk)
        return false;
    Value = edValue->text();
    return true;
}

// Not in KeyPreview, which would be before those who look whether this Enter ends a scanned code.
void TInputForm::keyPressEvent(QKeyEvent* Event)
{
    if (!IsEnter(*Event) || !edValue->hasFocus())
        return TForm::keyPressEvent(Event);
    acConfirm->Execute();
}

bool TInputForm::eventFilter(QObject* Target, QEvent* Event)
{
    if (Event->type() == QEvent::MouseButtonDblClick && Target == FPrompt->Label() && !FCopied.isEmpty())
        QApplication::clipboard()->setText(FCopied);
    return TForm::eventFilter(Target, Event);
}

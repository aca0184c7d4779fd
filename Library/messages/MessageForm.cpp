#include "Library/messages/MessageForm.h"

#include <QApplication>
#include <QClipboard>
#include <QKeyEvent>
#include <QVBoxLayout>

TOrvelMessageForm::TOrvelMessageForm(const QString& Caption, const QString& Text, TMsgDlgType Type)
    : TForm(Caption),
      Message(new TMessageText(Text)),
      FRows(new QVBoxLayout(this)),
      FButtonRow(new QHBoxLayout)
{
    IsMessage = true;
    setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint |
                   Qt::WindowCloseButtonHint);
    auto* Content = new QHBoxLayout;
    Content->setSpacing(fontMetrics().averageCharWidth() * 2);
    Content->addWidget(MessageIcon(Type), 0, Qt::AlignTop);
    Content->addWidget(Message, 1, Qt::AlignVCenter);
    FRows->addLayout(Content);
    FRows->addLayout(FButtonRow);
    FRows->setSpacing(fontMetrics().height());
    FRows->setSizeConstraint(QLayout::SetFixedSize);
    FButtonRow->addStretch();
    FButtonRow->addStretch();
}

QPushButton* TOrvelMessageForm::AddButton(const QString& Name, const QString& Caption, int Result)
{
    auto* Button = new QPushButton(Caption);
    Button->setObjectName(Name);
    FButtonRow->insertWidget(FButtonRow->count() - 1, Button);
    FButtons += Button;
    if (Result != mrNone)
        connect(Button, &QPushButton::clicked, this, [this, Result] { CloseWith(Result); });
    return Button;
}

QCheckBox* TOrvelMessageForm::AddCheck(const QString& Caption, bool Checked)
{
    auto* Check = new QCheckBox(Caption);
    Check->setObjectName("Check");
    Check->setChecked(Checked);
    FRows->addWidget(Check);
    return Check;
}

void TOrvelMessageForm::showEvent(QShowEvent* Event)
{
    int Widest = fontMetrics().averageCharWidth() * 14;
    for (const QPushButton* Button : FButtons)
        Widest = std::max(Widest, Button->sizeHint().width());
    for (QPushButton* Button : FButtons)
        Button->setFixedWidth(Widest);
    if (!FButtons.isEmpty())
        (FirstFocus.isEmpty() ? FButtons.first() : findChild<QPushButton*>(FirstFocus))->setFocus();
    TForm::showEvent(Event);
}

bool TOrvelMessageForm::KeyPreview(QKeyEvent& Key)
{
    if (Key.matches(QKeySequence::Copy)) {
        QApplication::clipboard()->setText(Message->Text());
        return true;
    }
    if (Key.modifiers() & ~Qt::ShiftModifier || Key.text().trimmed().isEmpty())
        return false;
    const QString Letter = Key.text().toUpper();
    for (QPushButton* Button : FButtons)
        if (Button->text().mid(Button->text().indexOf('&') + 1, 1).toUpper() == Letter) {
            Button->click();
            return true;
        }
    return false;
}

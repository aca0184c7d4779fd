#include "Src/main-window/WhatsNewNotice.h"

#include "Src/shared-ui/forms/ToolIcons.h"

#include <QHBoxLayout>

TWhatsNewNotice::TWhatsNewNotice(QWidget* Owner) : QFrame(Owner)
{
    setFrameShape(QFrame::StyledPanel);
    setAutoFillBackground(true);
    auto* Row = new QHBoxLayout(this);
    const auto Add = [&](const char* Name, const QString& Text, const QString& Hint) {
        auto* Button = new QToolButton;
        Button->setObjectName(Name);
        Button->setText(Text);
        Button->setToolTip(Hint);
        Button->setAutoRaise(true);
        Button->setFocusPolicy(Qt::NoFocus);
        Row->addWidget(Button);
        return Button;
    };
    QToolButton* Open = Add("imWhatsNew", "Какво ново във версията", "Меню -> Помощ -> Какво ново");
    Open->setIcon(ToolIcon("Bulb"));
    Open->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    connect(Open, &QToolButton::clicked, this, &TWhatsNewNotice::Opened);
    connect(Add("imWhatsNewCloseButton", "✕", "Не показвай повече"), &QToolButton::clicked, this,
            &TWhatsNewNotice::Closed);
    move(fontMetrics().height(), fontMetrics().height());
    adjustSize();
}

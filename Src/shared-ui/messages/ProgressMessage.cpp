#include "Src/shared-ui/messages/ProgressMessage.h"

#include "Src/shared-ui/messages/MessagePicture.h"

#include <QPainter>
#include <QVBoxLayout>

TProgressMessage::TProgressMessage(const QString& Message, int Picture, const QString& Detail)
    : TBusyForm(Message), FDetail(new QLabel), FPicture(Picture)
{
    const int Margin = fontMetrics().height() * 2;
    FMessage->setFont(LargeFont(*this));
    FMessage->Label()->setAlignment(Qt::AlignCenter);
    FMessage->setMinimumWidth(fontMetrics().averageCharWidth() * 60);
    FMessage->SetText(Message);
    FDetail->setObjectName("Detail");
    FDetail->setAlignment(Qt::AlignCenter);
    FDetail->setText(Detail);
    auto* Rows = new QVBoxLayout(this);
    Rows->setContentsMargins(Margin, Margin, Margin, Margin);
    Rows->addWidget(FMessage);
    Rows->addWidget(FDetail);
    Show();
}

void TProgressMessage::SetDetail(const QString& Detail)
{
    FDetail->setText(Detail);
    Refresh();
}

void TProgressMessage::paintEvent(QPaintEvent*)
{
    PaintMessagePicture(*this, FPicture);
    QPainter(this).drawRect(rect().adjusted(0, 0, -1, -1));
}

#include "Src/shared-ui/messages/MessagePicture.h"

#include <QLinearGradient>
#include <QPainter>

void PaintMessagePicture(QWidget& Window, int Picture)
{
    static const QColor Tints[] = {"#9cc3e6", "#a5d6b4", "#f0d59a", "#e8b0b0", "#c4b5e0", "#b8c4cc"};
    if (Picture < 1 || Picture > static_cast<int>(std::size(Tints)))
        return;
    QPainter Painter(&Window);
    Painter.setRenderHint(QPainter::Antialiasing);
    const QRectF All = Window.rect();
    QLinearGradient Light(All.topLeft(), All.bottomRight());
    Light.setColorAt(0, Qt::white);
    Light.setColorAt(1, Tints[Picture - 1]);
    Painter.fillRect(All, Light);
    // Circles that enter from the far corner, one more for each picture.
    Painter.setPen(Qt::NoPen);
    Painter.setBrush(QColor(255, 255, 255, 50));
    for (int Ring = 1; Ring <= Picture + 1; ++Ring)
        Painter.drawEllipse(All.bottomRight(), All.height() * Ring / 4, All.height() * Ring / 4);
}

QFont LargeFont(const QWidget& Window)
{
    QFont Result = Window.font();
    Result.setPointSizeF(Result.pointSizeF() * 1.5);
    return Result;
}

void ColorButton(QPushButton& Button, const TMessageColors& Colors)
{
    Button.setStyleSheet(QString("QPushButton { color: %1; background: %2; border: 1px solid %1;"
                                 " border-radius: 3px; padding: 0.4em 1.5em; font-weight: bold }"
                                 "QPushButton:focus { border-width: 2px; outline: none }"
                                 "QPushButton:pressed { background: %3 }")
                             .arg(Colors.Text.name(), Colors.Face.name(), Colors.Face.darker(115).name()));
}

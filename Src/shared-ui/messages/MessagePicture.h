#pragma once

#include <QPushButton>

// The large messages are seen from the other side of the counter: a background picture, 1 to 6 or 0 for none,
// large letters, coloured buttons.
void PaintMessagePicture(QWidget& Window, int Picture);
QFont LargeFont(const QWidget& Window);

struct TMessageColors {
    QColor Text;
    QColor Face;
};
void ColorButton(QPushButton& Button, const TMessageColors& Colors);

#pragma once

#include "Platform/values/Currency.h"
#include "Src/shared-ui/forms/TVNForm.h"

class QLabel;

// A window without a frame that is read from a step away. It can be dragged by any of its places.
class TPlacardForm : public TTVNForm {
    Q_OBJECT

protected:
    TPlacardForm(const QString& Caption, const QColor& Background, const QColor& Text, QWidget* Owner);

    void mousePressEvent(QMouseEvent* Event) override;
    void mouseMoveEvent(QMouseEvent* Event) override;

private:
    QPoint FGrip;
};

// Makes the letters bold, and so many times the size of the program's.
void Enlarge(QWidget& Control, double Times);
void FillRow(QLabel& Label); // the label takes the room that is left, and never asks for more
void SetTextColour(QWidget& Control, const QColor& Colour);

QString MoneyText(Currency Amount); // shows the currency's sign, too

#include "Src/counter/closing/Placard.h"

#include "Platform/values/Format.h"

#include <QApplication>
#include <QLabel>
#include <QMouseEvent>

TPlacardForm::TPlacardForm(const QString& Caption, const QColor& Background, const QColor& Text,
                           QWidget* Owner)
    : TTVNForm(Caption, Owner)
{
    setWindowFlag(Qt::FramelessWindowHint);
    setFocusPolicy(Qt::StrongFocus);
    setFocus(); // its keys need it, and the toolkit may give it to nobody where there is no field
    FormStore.StoredProps = sfpLeft | sfpTop;
    QPalette Colours = palette();
    Colours.setColor(QPalette::Window, Background);
    Colours.setColor(QPalette::WindowText, Text);
    Colours.setColor(QPalette::Link, Text);
    setPalette(Colours);
}

void TPlacardForm::mousePressEvent(QMouseEvent* Event)
{
    FGrip = Event->globalPosition().toPoint() - pos();
}

void TPlacardForm::mouseMoveEvent(QMouseEvent* Event)
{
    if (Event->buttons() & Qt::LeftButton)
        move(Event->globalPosition().toPoint() - FGrip);
}

void Enlarge(QWidget& Control, double Times)
{
    QFont Font = QApplication::font();
    Font.setPointSizeF(Font.pointSizeF() * Times);
    Font.setBold(true);
    Control.setFont(Font);
}

void FillRow(QLabel& Label)
{
    Label.setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    Label.setMinimumWidth(1);
}

void SetTextColour(QWidget& Control, const QColor& Colour)
{
    QPalette Colours = Control.palette();
    for (const QPalette::ColorRole Role : {QPalette::WindowText, QPalette::Text})
        for (const QPalette::ColorGroup Group : {QPalette::Active, QPalette::Inactive})
            Colours.setColor(Group, Role, Colour);
    Control.setPalette(Colours);
}

QString MoneyText(Currency Amount)
{
    return Format("%.2m", {Amount});
}

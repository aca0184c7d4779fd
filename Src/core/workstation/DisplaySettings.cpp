#include "Src/core/workstation/DisplaySettings.h"

#include <QApplication>
#include <QDialog>
#include <QWhatsThis>
#include <QWidget>

void ApplyDisplaySettings(double Scale, double GridFontSize)
{
    static const QFont System = QApplication::font();
    QFont Font = System;
    Font.setPointSizeF(System.pointSizeF() * Scale);
    QApplication::setFont(Font);
    if (GridFontSize > 0)
        Font.setPointSizeF(GridFontSize);
    QApplication::setFont(Font, "TGrid");
}

void ShowHelpBalloon(QWidget& Control, const QString& Text)
{
    QWhatsThis::showText(Control.mapToGlobal(Control.rect().bottomLeft()), Text, &Control);
    if (auto* Window = qobject_cast<QDialog*>(Control.window())) // a closing dialog takes the balloon along
        QObject::connect(Window, &QDialog::finished, Window, &QWhatsThis::hideText, Qt::SingleShotConnection);
}

#include "Src/core/workstation/Colors.h"

#include <QGuiApplication>
#include <QPalette>

QColor ToQColor(int Color)
{
    if (Color == clInfoBk)
        return QGuiApplication::palette().color(QPalette::ToolTipBase);
    if (Color < 0)
        return QGuiApplication::palette().color(QPalette::WindowText);
    return {Color & 0xFF, Color >> 8 & 0xFF, Color >> 16 & 0xFF};
}

int FromQColor(const QColor& Color)
{
    return Color.red() | Color.green() << 8 | Color.blue() << 16;
}

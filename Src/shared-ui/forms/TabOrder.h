#pragma once

#include <QLayout>
#include <QWidget>

// The fields in the order in which they stand, whichever part of the window was made first.
inline QWidgetList TabStopsAsLaidOut(const QLayout& Layout)
{
    QWidgetList Stops;
    for (int At = 0; At < Layout.count(); ++At) {
        QLayoutItem* Item = Layout.itemAt(At);
        QWidget* Widget = Item->widget();
        if (Widget && Widget->focusPolicy() & Qt::TabFocus)
            Stops << Widget;
        else if (const QLayout* Inner = Widget ? Widget->layout() : Item->layout())
            Stops << TabStopsAsLaidOut(*Inner);
    }
    return Stops;
}

inline void SetTabOrder(const QWidgetList& Stops)
{
    for (qsizetype At = 1; At < Stops.size(); ++At)
        QWidget::setTabOrder(Stops[At - 1], Stops[At]);
}

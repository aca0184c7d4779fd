#pragma once

#include <QColor>
#include <QLabel>

struct TLegendEntry {
    QList<QColor> Colours; // of the rows or cells
    QString Text;
    QColor Ink = {}; // where the colour is that of the letters
};

// What the colours of a grid say, in one line below it.
QLabel* Legend(const std::vector<TLegendEntry>& Entries);

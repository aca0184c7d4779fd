#pragma once

#include "Src/nomenclatures/lookups/StrayScans.h"

#include <QObject>

// The next pack is no quantity, price or date of the last one. While this lives, a code that is scanned into
// such a cell of any grid is refused, unless its window makes use of it (TStrayScans::TakeInCells).
class TScansInCells : public QObject {
public:
    TScansInCells();

private:
    bool eventFilter(QObject* Target, QEvent* Event) override;

    TStrayScans FStray;
};

#pragma once

#include "Src/nomenclatures/lookups/StrayScans.h"

#include <QObject>

constexpr char TakesCodes[] = "TakesCodes"; // a property of the fields where codes belong

// The next pack is no quantity, price or date of the last one, nor the number of an invoice. While this
// lives, its code is refused in the cells and fields of all windows that make no use of it
// (TStrayScans::Take, TGridForm::OpenScanned).
class TMisplacedScans : public QObject {
public:
    TMisplacedScans();

private:
    bool eventFilter(QObject* Target, QEvent* Event) override;

    TStrayScans FStray;
};

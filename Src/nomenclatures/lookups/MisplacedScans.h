#pragma once

#include "Src/nomenclatures/lookups/StrayScans.h"

#include <QObject>

constexpr char TakesCodes[] = "TakesCodes"; // the name of a property that marks fields for codes

// Refuses scanned codes in cells and fields of all windows that make no use of them (TStrayScans::Take,
// TGridForm::OpenScanned), as long as this object lives. The next pack's code is no quantity, price or date
// of the last one, nor the number of an invoice.
class TMisplacedScans : public QObject {
public:
    TMisplacedScans();

private:
    bool eventFilter(QObject* Target, QEvent* Event) override;

    TStrayScans FStray;
};

#pragma once

#include "Platform/grid/GridCell.h"
#include "Src/orders/lines/OrderLine.h"

// Why a cell is coloured. The rules of a window are applied in their order, and a later background covers an
// earlier one. The legend lists the rules with a caption.
struct TOrderColour {
    std::function<bool(const TOrderLine& Line)> If;
    QStringList Fields = {}; // empty for the whole row
    QColor Background = {};
    QColor Colour = {};
    bool IsBold = false;
    QString Caption = {};
};

void ColourOrderCell(TGridCell& Cell, const TOrderLine& Line, const std::vector<TOrderColour>& Colours);

inline const QColor NothingThere(255, 170, 170), NotAskedYet(255, 255, 215), IsReached(210, 255, 210);

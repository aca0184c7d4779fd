#pragma once

#include <QColor>

class QLabel;
struct TDeliveryLine;
struct TGridCell;

inline const QColor AlarmingCell(255, 170, 170);
inline const QColor FullyPaidText(204, 0, 0);

// Colours a cell by what the user should know of the line. A later rule covers an earlier one.
void ColourDeliveryCell(TGridCell& Cell, const TDeliveryLine& Line, bool IsNZOKDelivery);
QLabel* DeliveryLegend(bool IsNZOKDelivery); // explains the colours that the settings leave on

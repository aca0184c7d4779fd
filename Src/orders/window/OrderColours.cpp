#include "Src/orders/window/OrderColours.h"

void ColourOrderCell(TGridCell& Cell, const TOrderLine& Line, const std::vector<TOrderColour>& Colours)
{
    for (const TOrderColour& Rule : Colours) {
        if ((!Rule.Fields.isEmpty() && !Rule.Fields.contains(Cell.Column.Field)) || !Rule.If(Line))
            continue;
        if (Rule.Background.isValid())
            Cell.Background = Rule.Background;
        if (Rule.Colour.isValid())
            Cell.Colour = Rule.Colour;
        if (Rule.IsBold)
            Cell.Font.setBold(true);
    }
}

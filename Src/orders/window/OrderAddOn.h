#pragma once

#include "Platform/grid/GridCell.h"
#include "Src/orders/lines/OrderLine.h"

#include <functional>

class QMenu;
class TOrderWindow;

// What joins an order's window from the side, with columns, actions and colours of its own. It is made with
// each window, adds its things there, and is told of changed lines. The maker of an add-on for one kind of
// window answers null for the others.
class TOrderAddOn {
public:
    virtual ~TOrderAddOn() = default;

    virtual void Opened() {}                                          // the lines are loaded
    virtual void BeforeAdd(const TOrderLine& Line) {}                 // the line may go on to the next order
    virtual void LineChanged(TOrderLine& Line) {}                     // the line was changed or added
    virtual void LinesAdded(const std::vector<TOrderLine*>& Lines) {} // all lines that were added at once
    virtual void LineDeleted(const TOrderLine& Line) {}
    virtual bool MayBeZero(const TOrderLine& Line) const { return false; } // all is ordered elsewhere
    virtual void ColourCell(TGridCell& Cell, const TOrderLine& Line) {} // called after the window's own rules
    virtual bool OpenCell(const QString& Column) { return false; }      // by Enter or a double click
    // For add-ons in which Enter does less than a double click.
    virtual bool DoubleClick(const QString& Column) { return OpenCell(Column); }
    virtual bool BeforeSave() { return true; } // when false, the window stays
    // Called each time that the menu opens; an add-on that sends also shows acSend.
    virtual void FillSendMenu(QMenu& Menu) {}
};

using TOrderAddOnMaker = std::function<std::unique_ptr<TOrderAddOn>(TOrderWindow& Window)>;
inline std::vector<TOrderAddOnMaker> OrderAddOns; // add-ons are called in this order

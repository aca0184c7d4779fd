#pragma once

#include "Platform/grid/GridCell.h"
#include "Src/orders/lines/OrderLine.h"

#include <functional>

class QMenu;
class TOrderWindow;

// What joins an order's window from the side: columns, actions and colours of its own, and a word where lines
// change. It is made with each window, and puts its things there; an add-on for one kind of window answers
// nothing for the others.
class TOrderAddOn {
public:
    virtual ~TOrderAddOn() = default;

    virtual void Opened() {}                                          // the lines are there
    virtual void BeforeAdd(const TOrderLine& Line) {}                 // may go on to the next order
    virtual void LineChanged(TOrderLine& Line) {}                     // also when it was added
    virtual void LinesAdded(const std::vector<TOrderLine*>& Lines) {} // all that came at once
    virtual void LineDeleted(const TOrderLine& Line) {}
    virtual bool MayBeZero(const TOrderLine& Line) const { return false; } // all of it comes from elsewhere
    virtual void ColourCell(TGridCell& Cell, const TOrderLine& Line) {}    // after the window's own rules
    virtual bool OpenCell(const QString& Column) { return false; } // by Enter or a double click; true: it did
    virtual bool DoubleClick(const QString& Column) { return OpenCell(Column); } // where Enter does less
    virtual bool BeforeSave() { return true; }                                   // false: the window stays
    virtual void FillSendMenu(QMenu& Menu) {} // each time that it opens; who sends shows acSend, too
};

using TOrderAddOnMaker = std::function<std::unique_ptr<TOrderAddOn>(TOrderWindow& Window)>;
inline std::vector<TOrderAddOnMaker> OrderAddOns; // their order counts

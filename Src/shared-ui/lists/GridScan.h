#pragma once

#include "Src/shared-ui/forms/ScanWatch.h"

#include <QString>

#include <functional>

class TGrid;

// Tells the codes that a scanner types into a grid from its search by typing:
//
//     if (const QString Code = FScan.See(Key); !Code.isEmpty())
//         ShowArticle(Code);
class TGridScan {
public:
    explicit TGridScan(TGrid& Grid) : FGrid(Grid) {}

    QString See(const QKeyEvent& Key); // all keys of the window; the code when this is its Enter

    // Whether that Enter came from a scanner: a hand ends its search so, too, and means the current row.
    bool IsQuick() const { return FIsQuick; }

    inline static std::function<int()> ShortestCode = [] { return 7; }; // the general settings fill it

private:
    void Note(const QKeyEvent& Key);

    TGrid& FGrid;
    TScanWatch FSpeed;
    bool FIsQuick = false;
    QString FTyped;        // the code that was typed last, if it is one
    QString FScanned;      // the same keys as a scanner means them
    qsizetype FByHand = 0; // so much of it was there before the scanner began
    quint64 FLastKeyAt = 0;
};

#pragma once

#include <QString>

#include <functional>

class QKeyEvent;
class TGrid;

// Tells the codes that a scanner types into a grid from its search by typing:
//
//     if (const QString Code = FScan.See(Key); !Code.isEmpty())
//         ShowArticle(Code);
class TGridScan {
public:
    explicit TGridScan(TGrid& Grid) : FGrid(Grid) {}

    QString See(const QKeyEvent& Key); // all keys of the window; the code when this is its Enter

    inline static std::function<int()> ShortestCode = [] { return 7; }; // the general settings fill it

private:
    void Note(const QKeyEvent& Key);

    TGrid& FGrid;
    QString FTyped;   // the code that was typed last, if it is one
    QString FScanned; // the same keys as a scanner means them
};

#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"

// An article whose code the fund has dropped, and the one with the code that took its place.
struct TChangedCode {
    struct TSide {
        int ID = -1; // -1: none
        QString NZOKCode = {}, Name = {};
    };

    TSide Old, New = {};
    bool MeasuresIdentical = false; // as many of the smallest units in a pack

    bool MayMove() const { return New.ID > 0 && MeasuresIdentical; }
};

// The pairs whose stock shall move from the old article to the new one.
class TChangedCodes : public TObjectList<TChangedCode> {
public:
    TChangedCodes();

    // Goes by the fund's newest list: a dropped code and an active one whose articles are called alike. Pairs
    // that are there already are renewed. Progress is asked for each code.
    void FindPairs(bool InStockOnly, bool AllStores,
                   const std::function<void(int Done, int Total)>& Progress);

    TChangedCode* Find(const QString& OldCode) const;
    TChangedCode& AddOld(int ArticleID); // raises when it is there
    static void Link(TChangedCode& Pair, int NewArticleID);
    static void CompareMeasures(TChangedCode& Pair);

    // Each lot by itself: it stops at the first that fails, and those before it are moved.
    void Transfer(bool AllStores, const std::function<void(int Done, int Total)>& Progress) const;
};

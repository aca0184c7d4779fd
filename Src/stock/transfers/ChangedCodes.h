#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"

// An article whose code the fund has dropped, and the article with the code that took its place.
struct TChangedCode {
    struct TSide {
        int ID = -1; // -1 when there is none
        QString NZOKCode = {}, Name = {};
    };

    TSide Old, New = {};
    bool MeasuresIdentical = false; // a pack of both has the same number of smallest units

    bool MayMove() const { return New.ID > 0 && MeasuresIdentical; }
};

// Pairs of articles. The stock of the old one shall move to the new one.
class TChangedCodes : public TObjectList<TChangedCode> {
public:
    TChangedCodes();

    // Finds pairs in the fund's newest list: a dropped code and an active one whose articles have the same
    // name. Pairs that are there already are renewed. Progress is called for each code.
    void FindPairs(bool InStockOnly, bool AllStores,
                   const std::function<void(int Done, int Total)>& Progress);

    TChangedCode* Find(const QString& OldCode) const;
    TChangedCode& AddOld(int ArticleID); // raises when the article is there already
    static void Link(TChangedCode& Pair, int NewArticleID);
    static void CompareMeasures(TChangedCode& Pair);

    // Moves lot by lot. It stops at the first one that fails; those before it are moved.
    void Transfer(bool AllStores, const std::function<void(int Done, int Total)>& Progress) const;
};

#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"

#include <QSet>

struct TArticleSubstitude {
    int ArticleID = -1;
    QString CyrName = {};
};

// What can be offered in place of an article, ordered by name.
class TArticleSubstitudes : public TObjectList<TArticleSubstitude> {
public:
    TArticleSubstitudes();

    void Load(int ArticleID);
    void Save(int ArticleID); // inside a change of the database
    void Saved() { FStored = ArticleIDs(); }
    bool IsModified() const { return ArticleIDs() != FStored; }

    int IndexOfArticle(int ArticleID) const; // -1 when it isn't there
    void AddArticle(int ArticleID);          // does nothing when the article is there already
    void Remove(int ArticleID);

private:
    QSet<int> ArticleIDs() const;

    QSet<int> FStored;
};

#include "Src/nomenclatures/articles/ArticleSubstitudes.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/lookups/MasterData.h"

TArticleSubstitudes::TArticleSubstitudes()
    : TObjectList({{"ArticleID", [](const TArticleSubstitude& S) { return S.ArticleID; }},
                   {"CyrName", [](const TArticleSubstitude& S) { return S.CyrName; }, 200}})
{}

void TArticleSubstitudes::Load(int ArticleID)
{
    Clear();
    const auto Rows = OpenQuery(
        R"(
        SELECT SA.SUBSTITUDE_ARTICLE_ID, A.CYR_NAME
        FROM SUBSTITUDE_ARTICLE SA
        INNER JOIN ARTICLE A ON A.ID = SA.SUBSTITUDE_ARTICLE_ID
        WHERE SA.ARTICLE_ID = :ID
        ORDER BY A.CYR_NAME)",
        {{"ID", ArticleID}});
    for (; !Rows->IsEof(); Rows->Next())
        Add() = {Rows->Field(0).AsInteger(), Rows->Field(1).AsString()};
    FStored = ArticleIDs();
}

void TArticleSubstitudes::Save(int ArticleID)
{
    const QSet<int> Now = ArticleIDs();
    for (const int Removed : FStored - Now)
        ExecSQL("DELETE FROM SUBSTITUDE_ARTICLE WHERE ARTICLE_ID = :ID AND SUBSTITUDE_ARTICLE_ID = :REMOVED",
                {{"ID", ArticleID}, {"REMOVED", Removed}});
    for (const int Added : Now - FStored)
        ExecSQL(R"(
            INSERT INTO SUBSTITUDE_ARTICLE (ID, ARTICLE_ID, SUBSTITUDE_ARTICLE_ID)
            VALUES (GEN_ID(SUBSTITUDE_ARTICLE_ID, 1), :ID, :ADDED))",
                {{"ID", ArticleID}, {"ADDED", Added}});
}

int TArticleSubstitudes::IndexOfArticle(int ArticleID) const
{
    for (int At = 0; At < Count(); ++At)
        if ((*this)[At].ArticleID == ArticleID)
            return At;
    return -1;
}

void TArticleSubstitudes::AddArticle(int ArticleID)
{
    if (IndexOfArticle(ArticleID) < 0)
        Add() = {ArticleID, GetArticleCyrName(ArticleID)};
}

void TArticleSubstitudes::Remove(int ArticleID)
{
    if (const int At = IndexOfArticle(ArticleID); At >= 0)
        Take(At);
}

QSet<int> TArticleSubstitudes::ArticleIDs() const
{
    QSet<int> Result;
    for (const TArticleSubstitude& Substitude : *this)
        Result.insert(Substitude.ArticleID);
    return Result;
}

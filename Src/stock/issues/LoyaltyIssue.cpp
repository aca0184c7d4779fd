#include "Src/stock/issues/LoyaltyIssue.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/Users.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/WS/chain/service/Loyalty.h"

bool IsWholeNumber(double Value)
{
    return std::abs(Value - std::round(Value)) < 1e-6;
}

QString LoyaltyNumberText(double Value)
{
    return IsWholeNumber(Value) ? QString::number(qRound64(Value)) : Format("%.2f", {Value});
}

void TLoyaltyIssue::AddBonusArticle(int ArticleID)
{
    const auto Terms = OpenQuery(
        "SELECT PACK_QUANTITY, BONUS_POINTS FROM LOYALTY_BONUS_ARTICLE WHERE ID = :ID AND PACK_QUANTITY > 0",
        {{"ID", ArticleID}});
    if (Terms->IsEmpty())
        throw EError("Тази стока не се дава срещу точки по програма \"Лоялност\".");
    BonusArticles[ArticleID] = {Terms->Field(0).AsCurrency().ToDouble(),
                                Terms->Field(1).AsCurrency().ToDouble()};
}

double TIzpisvane::LoyaltyPointsOf(const TIzpisvaneArticle& Article) const
{
    const double Packs = double(Article.GivenQuantity()) / Article.PackFactor();
    return std::round(Loyalty->BonusArticles.value(Article.ArticleID).PointsFor(Packs));
}

double TIzpisvane::TotalLoyaltyPoints() const
{
    double Points = 0;
    for (const TIzpisvaneArticle& Article : Articles)
        Points += LoyaltyPointsOf(Article);
    return Points;
}

void TIzpisvane::RegisterLoyaltyBonusArticles()
{
    TWSLoyaltyInvCor Issue{
        .ID = ID,
        .DocumentNo = DocumentNo,
        .DocumentDate = DocumentDate,
        .CustomerBarcode =
            GetQueryValue("SELECT BARCODE FROM CUSTOMER WHERE ID = :ID", {{"ID", CustomerID}}).toString(),
        .LoyaltyPointsUsed = TotalLoyaltyPoints(),
        .Remark = Loyalty->Remark,
        .UserID = GetCurrentUserID(),
        .UserName = GetUserName(GetCurrentUserID())};
    for (const TIzpisvaneArticle& Article : Articles)
        if (const double Points = LoyaltyPointsOf(Article); Points != 0)
            Issue.BonusArticles.append(
                {Article.ArticleID, double(Article.GivenQuantity()) / Article.PackFactor(), Points});

    try {
        const TConvertedPoints Left = ConvertLoyaltyPointsToArticles(Issue);
        Loyalty->EventID = Left.EventID;
        Loyalty->PointsAccumulated = Left.Points;
        Loyalty->PointsUsed = Left.Used;
    } catch (const EError& Refusal) {
        throw EError("Грешка при получаването на данни за преобразуването: \r\n" + Refusal.Message());
    }
}

#include "Src/stock/issues/LoyaltyIssue.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/Users.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/stock/Stock.h"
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
    } catch (const EError&) {
        RaiseBehind("Грешка при получаването на данни за преобразуването: \r\n");
    }
    ChangeDatabase({}, [this] {
        ExecSQL(
            "UPDATE LOYALTY_INV_COR SET LOYALTY_EVENT_ID = :EVENT, LOYALTY_POINTS_USED = :POINTS WHERE ID = :ID",
            {{"ID", ID}, {"EVENT", Loyalty->EventID}, {"POINTS", Loyalty->PointsUsed}});
    });
}

// Tells the user that the goods are booked out: after a power cut nobody at the counter knows it.
static void TellOfSettled(const TIzpisvane& Document)
{
    QStringList Goods;
    for (const TIzpisvaneArticle& Article : Document.Articles)
        Goods += Article.ArticleName;
    ShowInfo(Format(
        "Срещу %.0f точки от картата на %s вече са изписани стоки с протокол номер %d:\r\n%s\r\n\r\n"
        "Услугата потвърди точките едва сега. Не изписвайте стоките втори път.",
        {Document.Loyalty->PointsUsed,
         GetQueryValue("SELECT NAME FROM CUSTOMER WHERE ID = :ID", {{"ID", Document.CustomerID}}).toString(),
         Document.DocumentNo, Goods.join("\r\n")}));
}

// Asks for the points of open documents again. The service knows a document by its ID and takes its points
// only once. If it refuses now, it hadn't taken them before.
void SettleLoyaltyIssues()
{
    const auto Open = OpenQuery(R"(SELECT Y.ID, C.DOCUMENT_TYPE_ID
                                   FROM LOYALTY_INV_COR Y
                                   JOIN INV_COR C ON C.ID = Y.ID
                                   WHERE Y.LOYALTY_EVENT_ID IS NULL)");
    for (; !Open->IsEof(); Open->Next()) {
        TIzpisvane Document(ikProtocol,
                            Open->Field("DOCUMENT_TYPE_ID").AsInteger() == IssueType(ikProtocol, true).ID);
        Document.Load(Open->Field("ID").AsInteger());
        Document.Loyalty = TLoyaltyIssue();
        try {
            for (const TIzpisvaneArticle& Article : Document.Articles)
                Document.Loyalty->AddBonusArticle(Article.ArticleID);
        } catch (const EDatabaseError&) {
            throw;
        } catch (const EError& Failure) { // the list has changed; other cards must not wait
            ShowWarning(
                Format("Не е известно дали точките за стоките по протокол номер %d са взети от картата. "
                       "Обърнете се към администратора на програмата.\r\n\r\n",
                       {Document.DocumentNo}) +
                Failure.Message());
            continue;
        }
        try {
            Document.RegisterLoyaltyBonusArticles();
            TellOfSettled(Document);
        } catch (const EError& Failure) {
            if (Failure.MayBeDone())
                throw;
            ChangeDatabase({}, [&] {
                ExecSQL("DELETE FROM LOYALTY_INV_COR WHERE ID = :ID", {{"ID", Document.ID}});
            });
            ShowWarning(
                Format("С протокол номер %d са дадени стоки за точки, но точките не са взети от картата. "
                       "Коригирайте протокола или се обърнете към администратора на програмата.\r\n\r\n",
                       {Document.DocumentNo}) +
                Failure.Message());
        }
    }
}

#include "Src/WS/chain/service/OrderChain.h"

#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLValues.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"

namespace {

constexpr int SignatureLength = 20;

TChainService Sites(const QString& WaitText)
{
    return TChainService(TChainService::EAccount::Store, WaitText);
}

QString Joined(const QList<int>& Numbers)
{
    QStringList Texts;
    for (const int Number : Numbers)
        Texts += QString::number(Number);
    return Texts.join(',');
}

TXMLDocument QuestionDocument(const TOrderChainQuestion& Question)
{
    TXMLDocument Document("params");
    const std::pair<const char*, QVariant> Parameters[] = {{"article_ids", Joined(Question.ArticleIDs)},
                                                           {"pharm_ids", Joined(Question.PharmacyIDs)},
                                                           {"period_from", Question.From},
                                                           {"period_to", Question.To}};
    for (const auto& [Name, Value] : Parameters)
        SetValues(*Document.Root()->AddChild("param"), {{"name", Name}, {"data", Value}});
    return Document;
}

} // namespace

TOrderChainSites OrderChainSites()
{
    const TChainReply Reply =
        Sites("Извличане на данни за обектите от веригата...").Get({"pharmacyOrder", "orderChainInfo"});
    TOrderChainSites Result;
    try {
        for (const QString& ID :
             XMLGetAttributeText("order_pharmacy_ids", &Reply.Root()).split(',', Qt::SkipEmptyParts))
            Result.OrderPharmacyIDs += WholeIn(ID).value_or(-1);
        for (const TChainValues& Pharmacy : Reply.List("pharmacies", "pharmacy"))
            Result.Pharmacies.append({Pharmacy.Integer("id"), Pharmacy.Text("name")});
    } catch (const EError&) {
        throw EError("Невалиден формат на данните за обектите от веригата!");
    }
    return Result;
}

void LoadOrderChainArticlesInfo(const TOrderChainQuestion& Question)
{
    const TChainReply Reply = Sites("Извличане на данни за наличности...")
                                  .Post({"pharmacyOrder", "orderArticlesInfo"}, QuestionDocument(Question));
    if (!XMLFindChildNode("articles", &Reply.Root()))
        throw EError("Отговорът на веригата не съдържа данни за стоките.");
    const auto Quantity = [](const TChainValues& Article, const char* Name) {
        return std::max(0, Article.Integer(Name));
    };
    ChangeDatabase({}, [&] {
        for (const TChainValues& Article : Reply.List("articles", "article"))
            ExecStoredProc("SP_REG_ORDER_CHAIN_INFO",
                           {{"ORDER_SIGNATURE", Question.Signature.left(SignatureLength)},
                            {"ARTICLE_ID", Article.Integer("id")},
                            {"QUANTITY_LEFT1", Quantity(Article, "quantity_left1")},
                            {"QUANTITY_LEFT2", Quantity(Article, "quantity_left2")},
                            {"MIN_EXPIRY_DATE", Article.Written("min_expiry_date")},
                            {"GIVEN_QUANTITY1", Quantity(Article, "given_quantity1")},
                            {"GIVEN_QUANTITY2", Quantity(Article, "given_quantity2")},
                            {"PHARM_ID", Article.Integer("pharm_id")},
                            {"LOCAL_CLIENT_ID", Question.LocalClientID}});
    });
}

void DeleteOrderChainInfo(const QString& Signature)
{
    ChangeDatabase({}, [&] {
        ExecSQL("DELETE FROM ORDER_CHAIN_INFO WHERE ORDER_SIGNATURE = :SIGNATURE",
                {{"SIGNATURE", Signature.left(SignatureLength)}});
    });
}

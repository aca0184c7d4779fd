#include "Src/stock/issues/Izpisvane.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/MasterData.h"

TIzpisvane::TIzpisvane(TIssueKind Kind, bool IsNZOK) : Kind(Kind), IsNZOK(IsNZOK), UserID(GetCurrentUserID())
{}

bool TIzpisvane::HasLines() const
{
    return std::ranges::any_of(Articles, &TIzpisvaneArticle::GivenQuantity);
}

bool TIzpisvane::HasPayments() const
{
    return QueryHasRows("SELECT 1 FROM INV_COR_PAYMENT WHERE INV_COR_ID = :ID", {{"ID", ID}});
}

bool TIzpisvane::IsModified() const
{
    return IsHeaderModified() || std::ranges::any_of(Articles, &TIzpisvaneArticle::IsChanged);
}

bool TIzpisvane::IsForOwnCompany() const
{
    return !CustomerID.isNull() && IsInvoiceOfOwnCompany(CustomerID.toInt());
}

bool TIzpisvane::IsReadOnly() const
{
    return QueryHasRows(R"(SELECT 1 FROM INV_COR_TRANSFORM WHERE INV_COR_ID = :ID
                           UNION ALL
                           SELECT 1 FROM INV_COR_TRANSFER WHERE INV_COR_ID = :ID
                           UNION ALL
                           SELECT 1 FROM STORE_TRANSFER WHERE SRC_DOC_ID = :ID
                           UNION ALL
                           SELECT 1 FROM LOYALTY_INV_COR WHERE ID = :ID AND LOYALTY_EVENT_ID IS NULL)",
                        {{"ID", ID}});
}

bool TIzpisvane::MayBeEdited() const
{
    const int MaxDays = AppOptions->InvCorMaxDaysForEditing();
    const bool IsTooOld = AppOptions->AdvancedOptions()->EnableInvCorReadOnlyModeAfterXDays() &&
                          MaxDays > 0 && DocumentDate.addDays(MaxDays + 1) <= N18Now();
    return !IsTooOld && (Type().EditRight == 0 || HasRight(Type().EditRight));
}

QString TIzpisvane::GetCaption() const
{
    return Loyalty ? "Изписване на стоки по програма \"Лоялност\"" : Type().Caption;
}

QString TIzpisvane::GetAltCaption() const
{
    return Kind == ikProtocol && !IsNZOK && !Loyalty ? "Вътрешно изписване - Свободна" : GetCaption();
}

int TIzpisvane::GetNextDocumentNo() const
{
    return NextInvCorNo(Type().ID);
}

int TIzpisvane::FindIDByDocumentNo(int No) const
{
    const QVariant Found =
        GetQueryValue("SELECT ID FROM INV_COR WHERE DOCUMENT_TYPE_ID = :TYPE AND DOCUMENT_NO = :NO",
                      {{"TYPE", Type().ID}, {"NO", No}});
    return Found.isNull() ? -1 : Found.toInt();
}

void TIzpisvane::PrepareNew(const QString& NewRemark)
{
    Check(RecordExistsByKey("CUSTOMER", "ID", DefaultCustomerID),
          "В ном. клиенти не съществува позиция \"клиент по подразбиране\"!");
    DocumentNo = GetNextDocumentNo();
    DocumentDate = N18Now();
    Remark = NewRemark;
    CustomerID = DefaultCustomerID;
}

TIzpisvaneArticle* TIzpisvane::FindArticle(int ArticleID)
{
    const auto Found = std::ranges::find(Articles, ArticleID, &TIzpisvaneArticle::ArticleID);
    return Found == Articles.end() ? nullptr : &*Found;
}

TIzpisvaneArticle& TIzpisvane::ArticleFor(int ArticleID)
{
    if (TIzpisvaneArticle* Known = FindArticle(ArticleID))
        return *Known;
    if (Loyalty && IsNew())
        Loyalty->AddBonusArticle(ArticleID);
    return Articles.emplace_back(ArticleID);
}

TIssuedLots TIzpisvane::OfferedLots(const TIzpisvaneArticle& Article) const
{
    TIssuedLots Lots =
        ReadLots(Article.ArticleID, IsNZOK ? "HELD <> 0 OR QUANTITY_LEFT > 0 AND DEL_TYPE_ID = 2"
                                           : "HELD <> 0 OR QUANTITY_LEFT > 0 AND DEL_TYPE_ID <> 2");
    for (const TIzpisvaneArticleItem& Own : Article.Items) {
        const auto Fresh =
            std::ranges::find(Lots, Own.DeliveryItemID, &TIzpisvaneArticleItem::DeliveryItemID);
        if (Fresh != Lots.end()) {
            Fresh->GivenQuantity = Own.GivenQuantity;
        } else if (Own.GivenQuantity != 0) { // the lot was sold out since the line was entered
            TIzpisvaneArticleItem& Gone = Lots.emplace_back(Own);
            Gone.QuantityLeft = Gone.StoredQuantity = 0;
        }
    }
    return Lots;
}

void TIzpisvane::AddArticleAllLots(int ArticleID)
{
    TIzpisvaneArticle& Article = ArticleFor(ArticleID);
    Article.Items = OfferedLots(Article);
    for (TIzpisvaneArticleItem& Lot : Article.Items)
        if (Lot.IsSalable)
            Lot.GivenQuantity = Lot.Available();
}

QString TIzpisvane::ListChangedArticles(const std::function<bool(int ArticleID)>& IsBarred) const
{
    QString Lines;
    for (const TIzpisvaneArticle& Article : Articles)
        if (Article.IsChanged() && IsBarred(Article.ArticleID))
            Lines +=
                Format("Код на стока: %d Наименование: %s\r\n", {Article.ArticleID, Article.ArticleName});
    return Lines;
}

QString TIzpisvane::CheckInventoryMode() const
{
    const QString Counted = ListChangedArticles([this](int ArticleID) {
        return TArticle::IsArticleBlockedByInventory(ArticleID, FromStore()) ||
               (!IsNZOK && TArticle::IsArticleBlockedByInventory(ArticleID, dkConsignment));
    });
    return Counted.isEmpty() ? Counted : "Съществуват стоки в режим на инвентаризация!\r\n\r\n" + Counted;
}

QString TIzpisvane::CheckCentralLock() const
{
    const QString Locked = ListChangedArticles(IsArticleCentralLocked);
    return Locked.isEmpty() ? Locked
                            : "Съществуват стоки, които са заключени на централно ниво!\r\n\r\n" + Locked +
                                  "\r\nВсякакви манипулации върху тях са забранени.";
}

TMissingPacks TIzpisvane::GetMissingEMVSPacks() const
{
    TMissingPacks Missing;
    for (const TIzpisvaneArticle& Article : Articles)
        if (const int Packs = Article.EMVSPacksNeeded() - Article.EMVSInfo.ItemsCount();
            Article.IsEMVSProduct && Packs > 0) {
            ++Missing.Lines;
            Missing.Packs += Packs;
        }
    return Missing;
}

TProductState TIzpisvane::GetEMVSProductStateID() const
{
    if (Kind == ikProtocol && IsNZOK && (ReasonID == irDestroyed || ReasonID == irStolen))
        return ReasonID == irDestroyed ? psDestroyed : psStolen;
    return Type().PackState;
}

bool TIzpisvane::HasEMVSArticles() const
{
    return std::ranges::any_of(Articles, &TIzpisvaneArticle::IsEMVSProduct);
}

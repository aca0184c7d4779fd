#include "Src/nomenclatures/articles/Article.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/ArticleKinds.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/settings/AppGeneralOptions.h"

void TArticle::SetBARCODE1(const QString& Value)
{
    Publish(FBARCODE1, ReadBarcode(Value));
}

void TArticle::SetBARCODE2(const QString& Value)
{
    Publish(FBARCODE2, ReadBarcode(Value));
}

void TArticle::SetADDITIONAL_INFO(const QString& Value)
{
    PublishHere(FADDITIONAL_INFO, Value);
    if (Value.isEmpty()) {
        SetSHOW_ADDITIONAL_INFO_IN_DIRECT_SALE(false);
        SetSHOW_ADDITIONAL_INFO_IN_SALE_NZOK(false);
    }
}

int TArticle::VATLevel() const
{
    for (const TVATLevel& Level : GeneralOptions->VATLevels)
        if (Level.VAT() == VAT())
            return Level.ID();
    return -1;
}

void TArticle::SetVATLevel(int ID)
{
    for (const TVATLevel& Level : GeneralOptions->VATLevels)
        if (Level.ID() == ID)
            SetVAT(Level.VAT());
}

Currency TArticle::DeliveryPriceLimit() const
{
    return IS_MINISTRY_PRICE() ? GetMaxDeliveryPrice(BASE_PRICE()) : Currency();
}

void TArticle::Assign(const TNomenklatureObject& Other)
{
    TNomenklatureObject::Assign(Other);
    const auto& Article = static_cast<const TArticle&>(Other);
    FMeasures = Article.FMeasures;
    FMeasuresChanged = Article.FMeasuresChanged;
    FBlocked = Article.FBlocked;
    FSupplierMeasures = Article.FSupplierMeasures;
    FSubstitudes.reset();
    FLastSalePrice = Article.FLastSalePrice;
    FPeriodID = Article.FPeriodID;
    Promotions.Assign(Article.Promotions);
    RepeatablePromotions.Assign(Article.RepeatablePromotions);
    FWeeklyChanged = Article.FWeeklyChanged;
    FStored = Article.FStored;
    FMoveLots = Article.FMoveLots;
    FMoveNZOKLots = Article.FMoveNZOKLots;
}

bool TArticle::IsModified() const
{
    return TNomenklatureObject::IsModified() || Promotions.IsModified() ||
           (FSubstitudes && FSubstitudes->IsModified());
}

QString TArticle::PeriodText() const
{
    if (FPeriodID < 0)
        return {};
    const QVariantList Dates =
        GetQueryValue("SELECT START_DATE, END_DATE FROM NHIF_PERIOD WHERE ID = :ID", {{"ID", FPeriodID}})
            .toList();
    return FormatDateTime("dd.mm.yyyy", Dates.value(0).toDate()) + " - " +
           FormatDateTime("dd.mm.yyyy", Dates.value(1).toDate());
}

void TArticle::SetMeasures(TArticleMeasures Measures)
{
    std::ranges::sort(Measures, {}, &TArticleMeasure::Factor);
    for (TArticleMeasure& Measure : Measures)
        Measure.IsAtomic = &Measure == &Measures.back();
    if (Measures == FMeasures)
        return;
    const TArticleMeasures Old = std::exchange(FMeasures, Measures);
    SetModified(true);
    FMeasuresChanged = true;
    KeepReserves(Old);
    FBlocked.removeIf([this](const int& NameID) {
        return std::ranges::find(FMeasures, NameID, &TArticleMeasure::MeasureNameID) == FMeasures.end();
    });
}

// Converts reserves to packs when their measure is gone. They stay as large as they were.
void TArticle::KeepReserves(const TArticleMeasures& Old)
{
    for (const auto& [MeasureID, Least, Most] :
         {std::tuple("MIN_RESERVE_MEASURE_ID", "MIN_RESERVE", "MAX_RESERVE"),
          {"MIN_RESERVE_NZOK_MEASURE_ID", "MIN_RESERVE_NZOK", "MAX_RESERVE_NZOK"}}) {
        const int Gone = IndexOfMeasure(Old, property(MeasureID).toInt());
        if (Gone < 0 || IndexOfMeasure(FMeasures, Old[Gone].ID) >= 0)
            continue;
        for (const char* Reserve : {Least, Most})
            setProperty(Reserve, std::ceil(property(Reserve).toDouble() / Old[Gone].Factor));
        setProperty(MeasureID, PackMeasureID());
    }
}

int TArticle::AtomicMeasureID() const
{
    const TArticleMeasure* Atomic = FindAtomicMeasure(FMeasures);
    return Atomic ? Atomic->ID : -1;
}

int TArticle::AtomicMeasureFactor() const
{
    const TArticleMeasure* Atomic = FindAtomicMeasure(FMeasures);
    return Atomic ? Atomic->Factor : 0;
}

QString TArticle::AtomicMeasureName() const
{
    const TArticleMeasure* Atomic = FindAtomicMeasure(FMeasures);
    return Atomic ? Atomic->Name : QString();
}

int TArticle::PackMeasureID() const
{
    return FMeasures.empty() ? -1 : FMeasures.front().ID;
}

int TArticle::GetMeasureNameID(int MeasureID) const
{
    const int At = IndexOfMeasure(FMeasures, MeasureID);
    return At < 0 ? -1 : FMeasures[At].MeasureNameID;
}

int TArticle::GetFirstDirectSaleMeasure() const
{
    for (const TArticleMeasure& Measure : FMeasures)
        if (!FBlocked.IsBlocked(Measure.MeasureNameID))
            return Measure.ID;
    return -1;
}

int TArticle::GetAutoDeliveryMeasureForSupplier(int SupplierID) const
{
    const auto Own = std::ranges::find(FMeasures, FSupplierMeasures.value(SupplierID, -1),
                                       &TArticleMeasure::MeasureNameID);
    return Own == FMeasures.end() ? AUTO_DELIVERY_MEASURE_ID() : Own->ID;
}

void TArticle::SetBlockedForDirectSale(const TBlockedForDirectSaleMeasures& Blocked)
{
    PublishHere(FBlocked, Blocked);
}

void TArticle::SetSupplierAutoDeliveryMeasures(const TSupplierAutoDeliveryMeasures& Measures)
{
    PublishHere(FSupplierMeasures, Measures);
}

void TArticle::SetRepeatablePromotions(const TArticleRepeatablePromotions& Promotions)
{
    if (RepeatablePromotions == Promotions)
        return;
    RepeatablePromotions.Assign(Promotions);
    FWeeklyChanged = true;
    TPublishedObject::SetModified(true); // the chain's server knows nothing of these, so it needs no request
}

TArticleSubstitudes& TArticle::GetSubstitudes()
{
    if (!FSubstitudes) {
        FSubstitudes = std::make_unique<TArticleSubstitudes>();
        FSubstitudes->Load(ID());
    }
    return *FSubstitudes;
}

std::optional<TPromotionTerms> TArticle::GetPromotionForDate(const QDateTime& Moment) const
{
    std::optional<TPromotionTerms> Result = RepeatablePromotions.TermsAt(Moment);
    TPromotionTerms Dated;
    for (const TArticlePromotion& Promotion : Promotions) {
        if (!Promotion.IsInForce(Moment))
            continue;
        Result = Result.value_or(TPromotionTerms());
        const Currency Price = Promotion.PROMOTION_SALE_PRICE();
        Dated.DiscountPercent = std::max(Dated.DiscountPercent, Promotion.DISCOUNT_PERCENT().toDouble());
        if (Price > 0 && (Dated.SalePrice.IsZero() || Price < Dated.SalePrice))
            Dated.SalePrice = Price;
        Dated.IsSalePriceLimittedToSuppPrice |= Promotion.IS_S_PR_LIMITTED_TO_SUPP_PRICE();
        Dated.IsHardDiscountPercent |= Promotion.IS_HARD_DISCOUNT_PERCENT();
    }
    return Dated.DiscountPercent > 0 || Dated.SalePrice > 0 ? Dated : Result;
}

bool TArticle::AddBarcode(const QString& Text)
{
    const QString Barcode = ReadBarcode(Text);
    if (Barcode.isEmpty() || Barcode == BARCODE1() || Barcode == BARCODE2())
        return false;
    const int Owner = FindArticleIDByBarcode(Barcode);
    if (Owner > 0 && Owner != ID()) {
        ShowError("Указаният баркод вече се използва в друга стока!");
        return false;
    }
    if (BARCODE1().isEmpty())
        SetBARCODE1(Barcode);
    else if (BARCODE2().isEmpty())
        SetBARCODE2(Barcode);
    else if (Owner < 0)
        AddAdditionalBarcode(Barcode, ID());
    return true;
}

double TArticle::GetGroupDefaultDiscount() const
{
    return GetQueryValue("SELECT DEFAULT_DISCOUNT FROM ARTICLE_GROUP WHERE ID = :ID", {{"ID", GROUP_ID()}})
        .toDouble();
}

double TArticle::GetGroupDefaultNZOKDiscount() const
{
    return GetQueryValue("SELECT DEFAULT_NZOK_DISCOUNT FROM ARTICLE_GROUP WHERE ID = :ID",
                         {{"ID", GROUP_ID()}})
        .toDouble();
}

double TArticle::GetGroupCardDiscount() const
{
    return GetQueryValue("SELECT CUSTOM_CARDS_DISCOUNT FROM ARTICLE_GROUP WHERE ID = :ID",
                         {{"ID", GROUP_ID()}})
        .toDouble();
}

double TArticle::GetCustomerGroupDiscount(int CustomerGroupID) const
{
    return GetQueryValue(R"(
        SELECT DISCOUNT
        FROM CUST_GROUP_ARTICLE
        WHERE ARTICLE_ID = :ID AND CUSTOMER_GROUP_ID = :GROUP)",
                         {{"ID", ID()}, {"GROUP", CustomerGroupID}})
        .toDouble();
}

QString TArticle::GetShelfName() const
{
    return ::GetShelfName(SHELF_ID());
}

QString TArticle::GetNZOKShelfName() const
{
    return ::GetShelfName(NZOK_SHELF_ID());
}

bool TArticle::IsArticleBlockedByInventory(int ID, TDeliveryKind Store)
{
    return QueryHasRows("SELECT ID FROM ARTICLE WHERE ID = :ID AND IS_INVENTORISED = 'T'", {{"ID", ID}}) &&
           IsStoreCounted(Store);
}

bool TArticle::HasFundMaxPrice() const
{
    return PRODUCT_GROUP_ID() == pgMedicines || !GeneralOptions->NZOKLimitPricesOnlyForMedArticles();
}

bool TArticle::IsCentralLocked() const
{
    return IsArticleCentralLocked(ID());
}

bool IsArticleCentralLocked(int ArticleID)
{
    return IsVirelanMode() &&
           QueryHasRows("SELECT ID FROM ARTICLE_CENTRAL_LOCK WHERE ID = :ID AND IS_CENTRAL_LOCKED = 'T'",
                        {{"ID", ArticleID}});
}

#include "Src/orders/catalogues/RefreshCatalogue.h"

#include "Library/exchange/XMLValues.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/deliveries/suppliers/SupplierCatalogue.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/orders/catalogues/DistributorLists.h"
#include "Src/orders/catalogues/ServiceRows.h"
#include "Src/orders/services/OrderingService.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QSet>

namespace {

const std::vector<TRowValue> PriceValues{
    {"", "SUPPLIER_ID", vkInteger},
    {"ArticleID", "SUPPLIER_ARTICLE_ID", vkText, 30},
    {"ArticleName", "NAME", vkText, 200},
    {"ArticleName", "CYR_NAME", vkText, 200},
    {"ProducerID", "SUPPLIER_PRODUCER_ID", vkInteger, 0, 0},
    {"ProducerName", "SUPPLIER_PRODUCER_NAME", vkText, 200},
    {"MeasureName", "MEASURE_NAME", vkText, 100},
    {"SalePrice", "SALE_PRICE", vkMoney},
    {"DiscountPercent", "DISCOUNT_PERCENT", vkNumber},
    {"SalePriceWithDiscount", "SALE_PRICE_WITH_DISCOUNT", vkMoney},
    {"NZOKRetailerMaxPrice", "NZOK_RETAILER_MAX_PRICE", vkMoney},
    {"NZOKCode", "NZOK_CODE", vkText, 10},
    {"NZOKSalePrice", "NZOK_SALE_PRICE", vkMoney},
    {"NZOKDiscountPercent", "NZOK_DISCOUNT_PERCENT", vkNumber},
    {"NZOKSalePriceWithDiscount", "NZOK_SALE_PRICE_WITH_DISCOUNT", vkMoney},
    {"IsDrug", "IS_DRUG", vkFlag},
    {"InStock", "IN_STOCK", vkFlag},
    {"IsRejectionDelivered", "IS_REJECTION_DELIVERED", vkFlag},
    {"ExpiryDate", "EXPIRY_DATE", vkDate},
    {"PromoQty", "PROMO_QUANTITY", vkInteger, 0, 0},
    {"PromoRabatQuantity", "PROMO_RABAT_QUANTITY", vkInteger, 0, 0},
    {"PromoRabatArticleID", "PROMO_RABAT_ARTICLE_ID", vkText, 30},
    {"PromoDiscountPercent", "PROMO_DISCOUNT_PERCENT", vkNumber},
    {"PromoRabatName", "PROMO_RABAT_NAME", vkText, 200},
    {"IsInTargetAction", "IS_IN_TARGET_ACTION", vkFlag},
    {"PromoDescriptionFree", "PROMO_DESCRIPTION_FREE", vkText, 4000},
    {"PromoDescriptionNZOK", "PROMO_DESCRIPTION_NZOK", vkText, 4000},
};

// Stores the last row of a code that comes several times: orders know an article by its code.
TRowTarget IntoCatalogue()
{
    QStringList Columns;
    for (const TRowValue& Value : PriceValues)
        Columns += Value.To;
    return ByStatements({"DELETE FROM SUPPLIER_ARTICLE "
                         "WHERE SUPPLIER_ID = :SUPPLIER_ID AND SUPPLIER_ARTICLE_ID = :SUPPLIER_ARTICLE_ID",
                         QString("INSERT INTO SUPPLIER_ARTICLE (ID, %1) "
                                 "VALUES (NEXT VALUE FOR SUPPLIER_ARTICLE_ID, :%2)")
                             .arg(Columns.join(", "), Columns.join(", :"))});
}

const TRowFile MasterGoods{"Article",
                           "описания на стоки",
                           {{RowNumber, "ID"},
                            {"PZN", "ARTICLE_ID", vkInteger},
                            {"CyrName", "CYR_NAME", vkText, 100},
                            {"LatName", "LAT_NAME", vkText, 100},
                            {"MeasureName", "MEASURE_NAME", vkText, 100},
                            {"ProducerCode", "PRODUCER_CODE", vkInteger},
                            {"ProducerName", "PRODUCER_NAME", vkText, 100},
                            {"BasePrice", "BASE_PRICE", vkMoney},
                            {"SalePrice", "SALE_PRICE", vkMoney},
                            {"MaxPrice", "MAX_PRICE", vkMoney},
                            {"NHIFCode", "NHIF_CODE", vkText, 10},
                            {"NHIFSalePrice", "NHIF_SALE_PRICE", vkMoney},
                            {"NHIFBasePrice", "NHIF_BASE_PRICE", vkMoney},
                            {"NHIFMaxPrice", "NHIF_MAX_PRICE", vkMoney},
                            {"isMedicalPrescription", "IS_MEDICAL_PRESCRIPTION", vkFlag},
                            {"isWebSaleProhibition", "IS_WEB_SALE_PROHIBITION", vkFlag},
                            {"isDrugstoreAllowed", "IS_DRUGSTORE_ALLOWED", vkFlag},
                            {"isDrug", "IS_DRUG", vkFlag},
                            {"isForRefrigerator", "IS_FOR_REFRIGERATOR", vkFlag},
                            {"AdvertismentText", "ADVERTISMENT_TEXT"},
                            {"Barcode1", "BARCODE1", vkText, 20},
                            {"Barcode2", "BARCODE2", vkText, 20},
                            {"Description", "DESCRIPTION"},
                            {"OverrateGroupID", "OVERRATE_GROUP_ID", vkInteger}},
                           IntoTable("QUARNEL_ARTICLE")};

const TRowFile MasterPromotions{"PromoItem",
                                "промоции",
                                {{RowNumber, "ID"},
                                 {"PromoName", "PROMO_NAME", vkText, 200},
                                 {"InternalName", "INTERNAL_NAME", vkText, 200},
                                 {"ArticlePZN", "ARTICLE_ID", vkText, 30},
                                 {"StartDate", "START_DATE"},
                                 {"EndDate", "END_DATE"},
                                 {"isExclusive", "IS_EXCLUSIVE", vkFlag},
                                 {"isQuarnelAction", "IS_QUARNEL_ACTION", vkFlag},
                                 {"isZemmy", "IS_ZEMMY", vkFlag},
                                 {"isWebDenied", "IS_WEB_DENIED", vkFlag},
                                 {"isDailyPromo", "IS_DAILY_PROMO", vkFlag},
                                 {"isTopOffer", "IS_TOP_OFFER", vkFlag},
                                 {"ProductPromoID", "PRODUCT_PROMO_ID", vkInteger},
                                 {"PromoQuantity", "PROMO_QUANTITY", vkInteger},
                                 {"PromoDiscountType", "PROMO_DISCOUNT_TYPE", vkNumber},
                                 {"PromoDiscountPercent", "PROMO_DISCOUNT_PERCENT", vkNumber},
                                 {"PromoRabatQuantity", "PROMO_RABAT_QUANTITY", vkInteger},
                                 {"PromoRabatArticlePZN", "PROMO_RABAT_ARTICLE_ID", vkInteger},
                                 {"TargetPromoID", "TARGET_PROMO_ID", vkInteger},
                                 {"TargetAmount", "TARGET_AMOUNT", vkMoney},
                                 {"TargetMinQuantity", "TARGET_MIN_QUANTITY", vkInteger},
                                 {"TargetMaxQuantity", "TARGET_MAX_QUANTITY", vkInteger},
                                 {"TargetRabatQuantity", "TARGET_RABAT_QUANTITY", vkInteger},
                                 {"MinQuantity", "MIN_QUANTITY", vkInteger},
                                 {"MaxQuantity", "MAX_QUANTITY", vkInteger},
                                 {"InfoText", "INFO_TEXT"},
                                 {"OrderTypeRestriction", "ORDER_TYPE_RESTRICTION"}},
                                IntoTable("QUARNEL_PROMOTION"),
                                [](TRow& Row) {
                                    for (const char* Moment : {"START_DATE", "END_DATE"})
                                        Row[Moment] = WSXMLStrToDateTime(Row[Moment].toString());
                                    bool Ok = false;
                                    Row["ORDER_TYPE_RESTRICTION"] =
                                        Row["ORDER_TYPE_RESTRICTION"].toString().toInt(&Ok);
                                    if (!Ok)
                                        throw ERowFault("Липсва ограничението за вид заявка.");
                                    return true;
                                }};

const TRowFile FreeGoods{"RebateItem",
                         "рабати",
                         {{RowNumber, "ID"},
                          {"ArticlePZN", "ARTICLE_ID", vkText, 30},
                          {"ProductPromoID", "PRODUCT_PROMO_ID", vkInteger},
                          {"TargetPromoID", "TARGET_PROMO_ID", vkInteger},
                          {"PZN", "RABAT_ARTICLE_ID", vkInteger, 0, 0},
                          {"Qty", "RABAT_QUANTITY", vkInteger}},
                         IntoTable("QUARNEL_PROMO_REBATE")};

// All that the service has told. It is complete before anything is stored.
struct TFetched {
    TXMLDocument Prices, Descriptions, Promotions;
};

TFetched Fetch(int SupplierID, EServiceDialect Dialect, TServiceWait& Wait)
{
    TWSOrderSettings Settings;
    Settings.LoadForSupplier(SupplierID);
    TOrderingServiceClient Service(Settings, Dialect);
    Service.OnWaiting = [&] { Wait.Pulse(); };
    TFetched Fetched;
    if (Dialect == EServiceDialect::Distributor) {
        Fetched.Descriptions = Service.ArticleDescriptions();
        Fetched.Promotions = Service.PromotionMasterData();
    }
    Fetched.Prices = Service.Prices();
    return Fetched;
}

QStringList Take(TServiceRows&& Rows, const TRowFile& File, TServiceWait& Wait)
{
    Rows.Style = {.Date = "yyyy-MM-dd", .WrongDateIsNone = true, .EmptyIsNull = true, .HasWordFlags = true};
    TakeRows(Rows, File, [&](qint64, qint64) { Wait.Pulse(); }).Refuse();
    return Rows.Unreadable;
}

QStringList StorePrices(int SupplierID, const TXMLDocument& Prices, TServiceWait& Wait)
{
    ExecSQL("DELETE FROM SUPPLIER_ARTICLE WHERE SUPPLIER_ID = :ID", {{"ID", SupplierID}});
    const TRowFile File{"Item", "стоки", PriceValues, IntoCatalogue(), [SupplierID](TRow& Row) {
                            Row["SUPPLIER_ID"] = SupplierID;
                            return !Row["SUPPLIER_ARTICLE_ID"].toString().isEmpty();
                        }};
    return Take(TServiceRows(Prices.Root(), "Item", File.Values), File, Wait);
}

QStringList StoreMasterData(const TFetched& Fetched, TServiceWait& Wait)
{
    for (const char* Table : {"QUARNEL_ARTICLE", "QUARNEL_PROMOTION", "QUARNEL_PROMO_REBATE"})
        ExecSQL(QString("DELETE FROM ") + Table);
    TRowFile Goods = MasterGoods;
    Goods.Rule = [Codes = std::make_shared<QSet<int>>()](TRow& Row) {
        const int Code = Row["ARTICLE_ID"].toInt();
        const bool IsFirst = Code > 0 && !Codes->contains(Code);
        Codes->insert(Code);
        return IsFirst;
    };
    const TXMLNode* Items = Fetched.Promotions.Root();
    const auto TakeFilled = [&](TServiceRows&& Rows, const TRowFile& File) {
        Rows.ZeroIsNone = true;
        return Take(std::move(Rows), File, Wait);
    };
    return TakeFilled({Fetched.Descriptions.Root(), "Article", Goods.Values}, Goods) +
           TakeFilled({Items, "PromoItem", MasterPromotions.Values}, MasterPromotions) +
           TakeFilled({Items, "PromoItem", "RebateItems", "RebateItem", FreeGoods.Values}, FreeGoods);
}

// Answers prices that couldn't be read.
QStringList Refresh(int SupplierID, const QString& SupplierName)
{
    const EServiceDialect Dialect = DialectOf(SupplierID);
    auto Wait = std::make_unique<TServiceWait>("Свързване със сървъра на " + SupplierName + "...");
    const TFetched Fetched = Fetch(SupplierID, Dialect, *Wait);
    Wait = std::make_unique<TServiceWait>("Обработка на стоките...");
    QStringList Unreadable;
    ChangeDatabase({}, [&] {
        if (Dialect == EServiceDialect::Distributor)
            Unreadable = StoreMasterData(Fetched, *Wait);
        Unreadable += StorePrices(SupplierID, Fetched.Prices, *Wait);
        Wait.reset(); // the work that follows shows its own progress
        if (Dialect == EServiceDialect::Distributor)
            TakeDistributorLists(SupplierID);
        else
            CopySupplierArticlesToPriceList(SupplierID);
        SetWSOrderLastNomUpdateDate(SupplierID, N18Now());
    });
    return Unreadable;
}

} // namespace

void RefreshSupplierCatalogue(int SupplierID)
{
    const TLastingLock Lock(lkChainGoods);
    QStringList Unreadable;
    try {
        Unreadable = Refresh(SupplierID, GetSupplierName(SupplierID));
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        throw EError("Грешка при получаване на данни за номенклатура на доставчика: \r\n" +
                     Error.Message().left(200) + "\r\n...");
    }
    if (!Unreadable.isEmpty())
        ShowWarning(
            QString("Номенклатурата е актуализирана, но %1 цени или отстъпки не са числа и липсват:\r\n")
                .arg(Unreadable.size()) +
            Unreadable.first(std::min<qsizetype>(Unreadable.size(), 10)).join("\r\n"));
}

void OfferCatalogueRefresh(int SupplierID)
{
    const QDateTime Last = GetWSOrderLastNomUpdateDate(SupplierID);
    if (Confirm(QString("Последната дата на актуализиране на номенклатурата за доставчик \"%1\" е %2\r\n"
                        "Желаете ли да бъде извършена актуализация?")
                    .arg(GetSupplierName(SupplierID),
                         Last.isValid() ? Last.toString("dd.MM.yyyy HH:mm:ss") : "няма актуализация")))
        RefreshSupplierCatalogue(SupplierID);
}

void RefreshDueCatalogue(int SupplierID)
{
    if (IsSupplierNomenclatureUpdateDue(SupplierID))
        Guarded([=] { OfferCatalogueRefresh(SupplierID); });
}

#include "Src/partners/cards/ProductList.h"

#include "Platform/forms/Guard.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/ProgramClock.h"
#include "Src/partners/cards/CardService.h"
#include "Src/partners/cards/ProgrammeDetails.h"

namespace {

const QDate NeverUpdated(2010, 5, 20);

struct TUpdateRules {
    bool OnlyIfDue = false;
    bool LinksProducts = false;
    bool EndsTheDay = true; // also tells the pharmacy's stock, and no other update is needed today
};

bool IsUpdateDue(const TProgrammeDetails& Programme)
{
    return ReadEnvVar(Programme.LastUpdateKey, NeverUpdated).toDate() < N18Date();
}

void Delete(const TProgrammeDetails& Programme, const QString& Code)
{
    ExecSQL("DELETE FROM " + Programme.Table + " WHERE PRODUCT_CODE = :CODE", {{"CODE", Code}});
}

// Stores a product. One that the pharmacy has already keeps its link.
void Store(const TProgrammeDetails& Programme, const QString& Code, const TCardProduct& Product)
{
    const auto Barcode = [](const QString& Text) { return Text.isEmpty() ? QVariant() : Text.left(20); };
    const TParams Values{{"CODE", Code},
                         {"NAME", Product.Name.left(200)},
                         {"NZOK_CODE", Product.FundCode.left(10)},
                         {"BARCODE1", Barcode(Product.Barcode1)},
                         {"BARCODE2", Barcode(Product.Barcode2)}};
    if (ExecSQL("UPDATE " + Programme.Table + R"(
                 SET PRODUCT_DESCRIPTION = :NAME, NZOK_CODE = :NZOK_CODE, BARCODE1 = :BARCODE1, BARCODE2 = :BARCODE2
                 WHERE PRODUCT_CODE = :CODE)",
                Values) > 0)
        return;
    ExecSQL("INSERT INTO " + Programme.Table + R"(
                 (ID, PRODUCT_CODE, PRODUCT_DESCRIPTION, NZOK_CODE, BARCODE1, BARCODE2)
             VALUES (:ID, :CODE, :NAME, :NZOK_CODE, :BARCODE1, :BARCODE2))",
            Values + TParams{{"ID", NextID(Programme.Table + "_ID")}});
}

void StoreList(const TProgrammeDetails& Programme, const TCardProductList& List)
{
    QMap<QString, TCardProduct> Products; // of a product that is named twice the last entry counts
    for (const TCardProduct& Product : List.Products)
        Products[Product.Code.left(50)] = Product;
    if (Programme.ReplacesList)
        for (const QString& Code :
             FillStringsFromQuery("SELECT PRODUCT_CODE FROM " + Programme.Table, "PRODUCT_CODE"))
            if (!Products.contains(Code))
                Delete(Programme, Code);
    for (auto Product = Products.cbegin(); Product != Products.cend(); ++Product)
        if (Product->IsActive)
            Store(Programme, Product.key(), *Product);
        else
            Delete(Programme, Product.key());
    WriteEnvVar(Programme.VersionKey, List.Version);
}

// Links products with articles, first by the fund's code and then by the barcodes.
void LinkByCodes(const TProgrammeDetails& Programme)
{
    const auto Rows = OpenQuery("SELECT * FROM " + Programme.Table + " WHERE ARTICLE_ID IS NULL ORDER BY ID");
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
        for (const auto& [Column, Table] :
             {std::pair("NZOK_CODE", "ARTICLE_NZOK"), {"BARCODE1", "ARTICLE"}, {"BARCODE2", "ARTICLE"}}) {
            const QString Code = Row[Column].AsString().trimmed();
            if (Code.isEmpty())
                continue;
            const QVariant Article = GetQueryValue(QString(R"(SELECT FIRST 1 A.ID
                                                              FROM %1 A
                                                              WHERE A.%2 = :CODE AND NOT EXISTS (SELECT 1 FROM %3 P WHERE P.ARTICLE_ID = A.ID))")
                                                       .arg(Table, Column, Programme.Table),
                                                   {{"CODE", Code}});
            if (Article.isNull())
                continue;
            ExecSQL("UPDATE " + Programme.Table + " SET ARTICLE_ID = :ARTICLE WHERE ID = :ID",
                    {{"ARTICLE", Article}, {"ID", Row["ID"].Value()}});
            break;
        }
}

void TellStock(TCardProgramme Programme)
{
    const QString& Table = DetailsOf(Programme).Table;
    std::vector<TCardStock> Stock;
    const auto Rows = OpenQuery(R"(
        SELECT P.PRODUCT_CODE, COALESCE(M.FACTOR, 1) FACTOR,
               (SELECT SUM(L.QUANTITY_LEFT) FROM DELIVERY_ITEM L
                WHERE L.ARTICLEID = P.ARTICLE_ID AND L.QUANTITY_LEFT > 0) QUANTITY
        FROM )" + Table + R"( P
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = P.ARTICLE_ID AND M.IS_ATOMIC = 'T'
        WHERE P.ARTICLE_ID IS NOT NULL)");
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
        Stock.push_back({Row["PRODUCT_CODE"].AsString(),
                         Row["QUANTITY"].AsFloat() / std::max(1.0, Row["FACTOR"].AsFloat())});
    if (Stock.empty())
        return;
    try {
        TCardService(Programme).SendStock(Stock);
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        ShowError("Грешка при изпращане на данни за наличности по стоки Pfizer:\r\n" + Error.Message());
    }
    const QStringList Suppliers = FillStringsFromQuery(R"(
        SELECT DISTINCT S.NAME
        FROM )" + Table + R"( P
        INNER JOIN DELIVERY_ITEM L ON L.ARTICLEID = P.ARTICLE_ID
        INNER JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        INNER JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
        WHERE COALESCE(S.BULSTAT, '') = '' AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER WHERE DEST_DOC_ID = D.ID))",
                                                       "NAME");
    if (!Suppliers.isEmpty())
        ShowWarning(
            "Съществуват доставки на артикули от промоции на Pfizer със следните доставчици без "
            "Булстат:  \r\n" +
            Suppliers.join("\r\n") +
            "\r\nЗа да участват в промоции към Pfizer е необходимо доставчиците да имат въведен Булстат!");
}

// Brings the list up to date. False while another workstation does so.
bool Update(TCardProgramme Programme, const TUpdateRules& Rules)
{
    const TProgrammeDetails& Details = DetailsOf(Programme);
    std::optional<TLastingLock> Turn;
    try {
        Turn.emplace(Details.Turn);
    } catch (const ELocked&) {
        return false;
    }
    const bool IsDue = IsUpdateDue(Details);
    if (Rules.OnlyIfDue && !IsDue)
        return true;
    std::optional<TCardProductList> New;
    try {
        New = TCardService(Programme).AskNewProducts();
        if (New || Rules.LinksProducts)
            ChangeDatabase({lkSettings, Details.Turn}, [&] {
                if (New)
                    StoreList(Details, *New);
                if (Rules.LinksProducts)
                    LinkByCodes(Details);
            });
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        throw EError(Format("Грешка при проверка/актуализиране на номенклатура на стоките - %s: \r\n",
                            {Details.Name}) +
                     Error.Message());
    }
    if (!Rules.EndsTheDay || !(New || IsDue))
        return true;
    if (Details.TakesStock)
        TellStock(Programme);
    WriteEnvVar(Details.LastUpdateKey, N18Date());
    return true;
}

int CountUnlinked(TCardProgramme Programme)
{
    return GetQueryValue("SELECT COUNT(*) FROM " + DetailsOf(Programme).Table + " WHERE ARTICLE_ID IS NULL")
        .toInt();
}

} // namespace

void UpdateDueProducts()
{
    for (const TCardProgramme Programme : CardProgrammes)
        if (HasContract(Programme) && IsUpdateDue(DetailsOf(Programme)))
            Guarded([=] {
                if (!Update(Programme, {.OnlyIfDue = true, .LinksProducts = true}))
                    return;
                if (const int Unlinked = CountUnlinked(Programme))
                    ShowWarning(UnlinkedProductsNote(Programme, Unlinked));
            });
}

void UpdateProducts(TCardProgramme Programme)
{
    if (!Update(Programme, {}))
        throw EError(Format("В момента се извършва актуализация на продуктите на \"%s\" от друг компютър!\r\n"
                            "Моля, опитайте по-късно!",
                            {DetailsOf(Programme).Name}));
}

int UpdateProductsAtCounter(TCardProgramme Programme)
{
    Update(Programme, {.LinksProducts = true, .EndsTheDay = false});
    return CountUnlinked(Programme);
}

QString UnlinkedProductsNote(TCardProgramme Programme, int Count)
{
    const TProgrammeDetails& Details = DetailsOf(Programme);
    const QString What = Count == 1 ? Format("Съществува 1 стока на %s", {Details.Name})
                                    : Format("Съществуват %d стоки на %s", {Count, Details.Name});
    return What + " без код на съответствие!\r\nМожете да укажете " + (Count == 1 ? "връзката" : "връзките") +
           " от меню Настройки->Номенклатури->" + Details.ListName + ".";
}

void LinkProduct(TCardProgramme Programme, int ProductID, int ArticleID)
{
    const TProgrammeDetails& Details = DetailsOf(Programme);
    const TParams Link{{"ARTICLE", ArticleID}, {"ID", ProductID}};
    ChangeDatabase({Details.Turn}, [&] {
        if (QueryHasRows("SELECT 1 FROM " + Details.Table + " WHERE ARTICLE_ID = :ARTICLE AND ID <> :ID",
                         Link))
            throw EError("Избраната стока е свързана вече с друга стока от номенклатурата на " +
                         Details.Name + "!");
        ExecSQL("UPDATE " + Details.Table + " SET ARTICLE_ID = :ARTICLE WHERE ID = :ID", Link);
    });
}

void UnlinkProduct(TCardProgramme Programme, int ProductID)
{
    const TProgrammeDetails& Details = DetailsOf(Programme);
    ChangeDatabase({Details.Turn}, [&] {
        ExecSQL("UPDATE " + Details.Table + " SET ARTICLE_ID = NULL WHERE ID = :ID", {{"ID", ProductID}});
    });
}

#include "Src/orders/lines/Catalogue.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/ListedItems.h"
#include "Src/core/documents/DocumentQueries.h"

#include <algorithm>

namespace {

// The table with a supplier's goods, which queries call C.
// For free sale {NZOK_} in Columns is replaced by nothing.
struct TCatalogueTable {
    QString Table, Code, Columns;
    bool IsOfOneSupplier = false; // the table has no SUPPLIER_ID
    bool HasNumbers = false;      // codes are stored as numbers
    bool ShowsFirstStep = false;
};

const TCatalogueTable Distributor{
    .Table = "ARTICLE_ORVEL",
    .Code = "CAST(C.ID AS VARCHAR(50))",
    .Columns =
        R"(C.{NZOK_}PRICE PRICE, C.{NZOK_}DISCOUNT DISCOUNT, C.EXPIRY_DATE, C.IS_DRUG, C.INTERNET_PROHIBITION, C.ZEMMY_TYPE,
        (SELECT FIRST 1 'T' FROM ARTICLE_ORVEL_TARGETACTION T WHERE T.ID = C.ID) IS_IN_TARGET_ACTION,
        P.{NZOK_}QUANTITY1 QUANTITY1, P.{NZOK_}PERCENT_DISCOUNT1 DISCOUNT1, P.{NZOK_}REBATE_DISCOUNT1 REBATE1,
        P.{NZOK_}QUANTITY2 QUANTITY2, P.{NZOK_}PERCENT_DISCOUNT2 DISCOUNT2, P.{NZOK_}REBATE_DISCOUNT2 REBATE2,
        P.{NZOK_}QUANTITY3 QUANTITY3, P.{NZOK_}PERCENT_DISCOUNT3 DISCOUNT3, P.{NZOK_}REBATE_DISCOUNT3 REBATE3,
        P.{NZOK_}QUANTITY4 QUANTITY4, P.{NZOK_}PERCENT_DISCOUNT4 DISCOUNT4, P.{NZOK_}REBATE_DISCOUNT4 REBATE4,
        F.REBATE_ARTICLE_NAME1 FREE1, F.REBATE_ARTICLE_NAME2 FREE2, F.REBATE_ARTICLE_NAME3 FREE3,
        F.REBATE_ARTICLE_NAME4 FREE4)",
    .IsOfOneSupplier = true,
    .HasNumbers = true,
    .ShowsFirstStep = true,
};

const TCatalogueTable Service{
    .Table = "SUPPLIER_ARTICLE",
    .Code = "C.SUPPLIER_ARTICLE_ID",
    .Columns =
        R"(C.{NZOK_}SALE_PRICE_WITH_DISCOUNT PRICE, C.{NZOK_}DISCOUNT_PERCENT DISCOUNT, C.EXPIRY_DATE, C.IS_DRUG,
        C.IS_IN_TARGET_ACTION, COALESCE(C.IN_STOCK, 'F') IN_STOCK,
        C.PROMO_DESCRIPTION_{STORE} PROMO_TEXT, IIF(C.PROMO_DESCRIPTION_{STORE} IS NULL, 0, C.PROMO_QUANTITY) QUANTITY1,
        C.PROMO_DISCOUNT_PERCENT DISCOUNT1, C.PROMO_RABAT_QUANTITY REBATE1, C.PROMO_RABAT_NAME FREE1)",
};

bool HasColumn(const TStatement& Row, const QString& Name)
{
    return std::ranges::any_of(Row.Columns(),
                               [&](const TColumn& Column) { return Column.Field.Name == Name; });
}

class TTableCatalogue : public TCatalogue {
public:
    TTableCatalogue(const TCatalogueTable& Table, int SupplierID, TDeliveryKind Store)
        : FTable(Table), FSupplierID(SupplierID), FStore(Store)
    {}

    std::vector<TOffer> Find(EBy By, const QStringList& Keys) override
    {
        std::vector<TOffer> Found;
        const QString Sql = Select(By);
        for (const QString& Items : ListItems(Keys))
            ForEachRow(DM->MainTransaction, Sql, {{"ITEMS", Items}, {"SUPPLIER", FSupplierID}},
                       [&](const TStatement& Row) { Found.push_back(Read(Row)); });
        return Found;
    }

private:
    bool IsLinkedByFundCode() const { return FStore == dkNZOK; }

    // A condition for the goods with that code, made so that an index finds them.
    QString IsCalled(const QString& Code) const
    {
        return FTable.HasNumbers ? "C.ID = " + NumberFrom(Code) : FTable.Code + " = " + Code;
    }

    // Joins from a key to the goods, and from these to our article.
    QString Joins(EBy By) const
    {
        const QString Goods = "LEFT JOIN " + FTable.Table + " C ON %1" +
                              (FTable.IsOfOneSupplier ? "" : " AND C.SUPPLIER_ID = :SUPPLIER") + '\n';
        const QString Linked =
            "LEFT JOIN SUPPLIER_CODE L ON L.SUPPLIER_ID = :SUPPLIER AND L.SUPPLIER_CODE = " + FTable.Code +
            '\n';
        if (By == EBy::Article)
            return IsLinkedByFundCode()
                       ? "LEFT JOIN ARTICLE_NZOK Z ON Z.ID = CAST(I.ITEM AS INTEGER)\n" +
                             Goods.arg("C.NZOK_CODE = NULLIF(Z.NZOK_CODE, '')") + Linked
                       : "LEFT JOIN SUPPLIER_CODE L ON L.ARTICLE_ID = CAST(I.ITEM AS INTEGER) AND L.SUPPLIER_ID = :SUPPLIER\n" +
                             Goods.arg(IsCalled("L.SUPPLIER_CODE"));
        return Goods.arg(By == EBy::Code ? IsCalled("I.ITEM") : "C.NZOK_CODE = I.ITEM") + Linked +
               (IsLinkedByFundCode() ? "LEFT JOIN ARTICLE_NZOK Z ON Z.NZOK_CODE = NULLIF(C.NZOK_CODE, '')\n"
                                     : "");
    }

    // Among goods with the same fund code, the ones that the user has linked come first, then the cheapest.
    QString Select(EBy By) const
    {
        QString Columns = FTable.Columns;
        Columns.replace("{NZOK_}", FStore == dkNZOK ? "NZOK_" : "")
            .replace("{STORE}", FStore == dkNZOK ? "NZOK" : "FREE");
        const QString Article = IsLinkedByFundCode() ? "Z.ID" : "L.ARTICLE_ID";
        return "SELECT " + Article + " ARTICLE_ID, " + FTable.Code + " CODE, C.NAME, C.NZOK_CODE, " +
               Columns + "\nFROM SP_LISTED(:ITEMS) I\n" + Joins(By) +
               (FTable.IsOfOneSupplier ? "LEFT JOIN ACTION_ARTICLE_ORVEL P ON P.ID = C.ID\n"
                                         "LEFT JOIN ACTION_ARTICLE_ORVEL2 F ON F.ID = C.ID\n"
                                       : "") +
               "WHERE C.NAME IS NOT NULL\nORDER BY IIF(L.ARTICLE_ID = " + Article +
               ", 0, 1), PRICE NULLS LAST";
    }

    TOffer Read(const TStatement& Row) const
    {
        const auto Value = [&](const QString& Column) {
            return HasColumn(Row, Column) ? Row.Value(Column) : QVariant();
        };
        const auto Is = [&](const char* Column) { return IsTrue(Value(Column).toString()); };
        TOffer Offer;
        Offer.SupplierID = FSupplierID;
        Offer.Store = FStore;
        Offer.ArticleID = Value("ARTICLE_ID").toInt();
        Offer.Code = Value("CODE").toString();
        Offer.Name = Value("NAME").toString();
        Offer.NZOKCode = Value("NZOK_CODE").toString();
        Offer.PromotionText = Value("PROMO_TEXT").toString();
        if (const QVariant Price = Value("PRICE"); !Price.isNull())
            Offer.Price = Price.value<Currency>();
        Offer.Discount = Value("DISCOUNT").toDouble();
        Offer.Expiry = Value("EXPIRY_DATE").toDate();
        if (const QVariant InStock = Value("IN_STOCK"); !InStock.isNull())
            Offer.InStock = IsTrue(InStock.toString());
        Offer.IsOpiate = Is("IS_DRUG");
        Offer.InTargetAction = Is("IS_IN_TARGET_ACTION");
        Offer.OnlyByPhone = Value("INTERNET_PROHIBITION").toInt() > 0;
        Offer.IsZemmy = Value("ZEMMY_TYPE").toInt() > 0;
        Offer.ShowsFirstStep = FTable.ShowsFirstStep;
        for (const QString Step : {"1", "2", "3", "4"})
            if (HasColumn(Row, "QUANTITY" + Step))
                Offer.Steps.push_back({Value("QUANTITY" + Step).toInt(), Value("DISCOUNT" + Step).toDouble(),
                                       Value("REBATE" + Step).toInt(),
                                       Value("FREE" + Step).toString().trimmed()});
        return Offer;
    }

    const TCatalogueTable& FTable;
    const int FSupplierID;
    const TDeliveryKind FStore;
};

} // namespace

void TCatalogue::Offer(TOrderLines& Lines)
{
    QStringList IDs;
    for (const TOrderLine& Line : Lines)
        IDs += QString::number(Line.Article.ID);
    QHash<int, TOffer> Offers;
    for (TOffer& Each : Find(EBy::Article, IDs))
        if (!Offers.contains(Each.ArticleID))
            Offers.insert(Each.ArticleID, std::move(Each));
    for (TOrderLine& Line : Lines)
        Line.Offer = Offers.value(Line.Article.ID);
}

std::unique_ptr<TCatalogue> OpenCatalogue(int SupplierID, TDeliveryKind Store)
{
    const bool IsDistributor = SupplierID == GetDistributorSupplierID();
    return std::make_unique<TTableCatalogue>(IsDistributor ? Distributor : Service, SupplierID, Store);
}

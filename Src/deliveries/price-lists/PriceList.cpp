#include "Src/deliveries/price-lists/PriceList.h"

#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/TextRoutines.h"
#include "Src/deliveries/price-lists/PriceListFormat.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QFileInfo>
#include <QRegularExpression>

namespace {

struct TListedPrices {
    Currency Price;
    Currency Discount;
    Currency PriceWithDiscount;
};

struct TPriceItem {
    QString SupplierCode;
    QString Name;
    QString ProducerName;
    QString NZOKCode;
    TListedPrices Free;
    TListedPrices NZOK;
};

// Reads the rows of a supplier's file. An article has one row or, where the format says so, a second one with
// the fund's prices.
class TPriceReader {
public:
    TPriceReader(const TPriceListFormat& Format, const TSheetRows& Rows, TRowFaults& Faults)
        : FFormat(Format), FRows(Rows), FFaults(Faults)
    {}

    std::vector<TPriceItem> Read();

private:
    void CheckColumns() const;
    void ReadRow();
    bool IsNZOKRow() const;
    TPriceItem& ItemOf(const QString& Code);

    int Column(const QString& Title) const { return IndexOfText(FRows[0], Title.trimmed(), false); }
    QString Text(const QString& Title) const { return FRows[FRowNo].value(Column(Title)); }
    QString Code() const { return Text(FFormat.CODE()).left(30).trimmed(); }
    Currency Number(const QString& Title);

    const TPriceListFormat& FFormat;
    const TSheetRows& FRows;
    TRowFaults& FFaults;
    int FRowNo = 0;
    std::vector<TPriceItem> FItems;
    QHash<QString, size_t> FItemOfCode;
    QSet<QString> FWithoutPrice; // codes whose price can't be read
};

std::vector<TPriceItem> TPriceReader::Read()
{
    CheckColumns();
    for (FRowNo = 1; FRowNo < FRows.size(); ++FRowNo)
        if (!Code().isEmpty())
            ReadRow();
    if (FItems.empty())
        throw EError("Във файла няма стока с код.");
    std::erase_if(
        FItems, [&](const TPriceItem& Item) { return FWithoutPrice.contains(Item.SupplierCode.toUpper()); });
    if (FItems.empty())
        FFaults.Refuse();
    return std::move(FItems);
}

void TPriceReader::CheckColumns() const
{
    QStringList Required = FFormat.RequiredColumns();
    if (FFormat.USE_NZOK_PRICE_LINE())
        Required += FFormat.NZOK_PRICE_LINE();
    for (const QString& Title : Required)
        if (Column(Title) < 0)
            throw EError(Title.isEmpty() ? "Невалиден формат! Посочете първо колоните на файла с „Формат F7“."
                                         : "Невалиден формат! Липсва колона „" + Title + "“.");
}

void TPriceReader::ReadRow()
{
    const QStringList Said{FFormat.NAME(), FFormat.PRICE(), FFormat.PRICE_WITH_DISCOUNT(),
                           FFormat.NZOK_PRICE(), FFormat.NZOK_PRICE_WITH_DISCOUNT()};
    if (std::ranges::all_of(Said, [&](const QString& Title) { return Text(Title).isEmpty(); })) {
        FFaults.List.push_back({FRowNo + 1, Code() + ": няма нито наименование, нито цена."});
        return;
    }
    TPriceItem& Item = ItemOf(Code());
    const bool HasFreePrices = !IsNZOKRow();
    const bool HasNZOKPrices = IsNZOKRow() || !FFormat.USE_NZOK_PRICE_LINE();
    if (HasFreePrices || Item.SupplierCode.isEmpty()) {
        Item.SupplierCode = Code();
        Item.Name = Text(FFormat.NAME()).left(100);
        Item.ProducerName = Text(FFormat.PRODUCER());
    }
    if (HasFreePrices)
        Item.Free = {Number(FFormat.PRICE()), Number(FFormat.DISCOUNT()),
                     Number(FFormat.PRICE_WITH_DISCOUNT())};
    if (HasNZOKPrices) {
        Item.NZOKCode = Text(FFormat.NZOK_CODE()).left(10);
        Item.NZOK = {Number(FFormat.NZOK_PRICE()), Number(FFormat.NZOK_DISCOUNT()),
                     Number(FFormat.NZOK_PRICE_WITH_DISCOUNT())};
    }
}

bool TPriceReader::IsNZOKRow() const
{
    return FFormat.USE_NZOK_PRICE_LINE() &&
           Text(FFormat.NZOK_PRICE_LINE()).compare(FFormat.NZOK_PRICE_LINE_VALUE(), Qt::CaseInsensitive) == 0;
}

// Both rows of an article tell about one item. Without second rows each row is an item of its own.
TPriceItem& TPriceReader::ItemOf(const QString& Code)
{
    const QString Key = Code.toUpper();
    if (!FFormat.USE_NZOK_PRICE_LINE() || !FItemOfCode.contains(Key)) {
        FItemOfCode[Key] = FItems.size();
        FItems.emplace_back();
    }
    return FItems[FItemOfCode[Key]];
}

Currency TPriceReader::Number(const QString& Title)
{
    try {
        return ParsePriceValue(Text(Title));
    } catch (const EConvertError& Fault) {
        FFaults.List.push_back({FRowNo + 1, Code() + ": " + Fault.Message()});
        if (Title == FFormat.PRICE()) // goods can be ordered without the other values
            FWithoutPrice += Code().toUpper();
        return 0;
    }
}

void InsertPriceItem(int SupplierID, const TPriceItem& Item)
{
    ExecSQL(R"(INSERT INTO ARTICLE_SUPPLIER (
                   ID, SUPPLIER_ID, SUPPLIER_CODE, NAME, PRODUCER_NAME, PRICE, DISCOUNT, PRICE_WITH_DISCOUNT,
                   NZOK_CODE, NZOK_PRICE, NZOK_DISCOUNT, NZOK_PRICE_WITH_DISCOUNT)
               VALUES (
                   NEXT VALUE FOR ARTICLE_SUPPLIER_ID, :SUPPLIER, :CODE, :NAME, :PRODUCER, :PRICE, :DISCOUNT, :NET,
                   :NZOK_CODE, :NZOK_PRICE, :NZOK_DISCOUNT, :NZOK_NET))",
            {{"SUPPLIER", SupplierID},
             {"CODE", Item.SupplierCode},
             {"NAME", Item.Name},
             {"PRODUCER", Item.ProducerName},
             {"PRICE", Item.Free.Price},
             {"DISCOUNT", Item.Free.Discount.ToDouble()},
             {"NET", Item.Free.PriceWithDiscount},
             {"NZOK_CODE", Item.NZOKCode},
             {"NZOK_PRICE", Item.NZOK.Price},
             {"NZOK_DISCOUNT", Item.NZOK.Discount.ToDouble()},
             {"NZOK_NET", Item.NZOK.PriceWithDiscount}});
}

} // namespace

Currency ParsePriceValue(QString Text)
{
    static const QRegularExpression Unit("(лв\\.?|%)$", QRegularExpression::CaseInsensitiveOption);
    const QString Written = Text.trimmed();
    Text.removeIf([](QChar Sign) { return Sign.isSpace() || Sign == '"' || Sign == '\''; });
    Text.remove(Unit);
    // When the text has both signs, the first one parts the thousands: 1.234,50 as well as 1,234.50.
    if (const auto Comma = Text.lastIndexOf(','), Point = Text.lastIndexOf('.'); Comma >= 0 && Point >= 0)
        Text.remove(Comma < Point ? ',' : '.');
    if (Text == "-" || Text == "–") // spreadsheets write zero as a dash
        return 0;
    bool IsNumber = false;
    const Currency Value = Currency::FromString(Text, &IsNumber);
    if (!IsNumber && !Text.isEmpty())
        throw EConvertError("„" + Written.left(30) + "“ не е цена.");
    return Value;
}

TRowFaults ImportPriceList(int SupplierID, const QString& FileName,
                           const std::function<void(int)>& OnProgress)
{
    TRowFaults Faults;
    Faults.FileName = QFileInfo(FileName).fileName();
    const TPriceListFormat Format(SupplierID);
    const TSheetRows Rows = Format.ReadRows(FileName);
    try {
        const std::vector<TPriceItem> Items = TPriceReader(Format, Rows, Faults).Read();
        ChangeDatabase({}, [&] {
            // Comes first, so that a second import of the same list waits here.
            ExecSQL(
                "UPDATE SUPPLIER_PRICELIST_FORMATS SET LAST_PRICELIST_UPDATE = CURRENT_TIMESTAMP WHERE ID = :ID",
                {{"ID", SupplierID}});
            ExecSQL("DELETE FROM ARTICLE_SUPPLIER WHERE SUPPLIER_ID = :ID", {{"ID", SupplierID}});
            for (size_t At = 0; At < Items.size(); ++At) {
                InsertPriceItem(SupplierID, Items[At]);
                if (OnProgress && At % 100 == 0)
                    OnProgress(int(100 * At / Items.size()));
            }
        });
    } catch (const EError& Failure) {
        throw EError("Грешка при актуализиране на ценова листа: " + Failure.Message() +
                     "\r\nВероятно имате грешка във формата.");
    }
    return Faults;
}

bool IsChainWarehouse(int SupplierID)
{
    return SupplierID == GetDistributorSupplierID();
}

std::unique_ptr<TQuery> OpenPriceList(int SupplierID)
{
    const bool IsChain = IsChainWarehouse(SupplierID);
    const char* Catalogue = R"(
        SELECT CAST(ID AS VARCHAR(15)) SUPPLIER_CODE, NAME, BASE_PRICE PRICE, DISCOUNT, PRICE PRICE_WITH_DISCOUNT, NZOK_CODE,
               NZOK_BASE_PRICE NZOK_PRICE, NZOK_DISCOUNT, NZOK_PRICE NZOK_PRICE_WITH_DISCOUNT
        FROM ARTICLE_ORVEL)";
    const char* Imported = "SELECT * FROM ARTICLE_SUPPLIER WHERE SUPPLIER_ID = :SUPPLIER";
    auto List = OpenQuery(
        QString(R"(
        SELECT L.SUPPLIER_CODE SUPPLIER_CODE, L.NAME NAME, %2 PRODUCER_NAME, L.PRICE, L.DISCOUNT, L.PRICE_WITH_DISCOUNT,
               L.NZOK_CODE NZOK_CODE, L.NZOK_PRICE, L.NZOK_DISCOUNT, L.NZOK_PRICE_WITH_DISCOUNT,
               A.ID PHARMACY_CODE, A.CYR_NAME PHARMACY_NAME, N.NZOK_CODE PHARMACY_NZOK_CODE
        FROM (%1) L
        LEFT JOIN SUPPLIER_CODE C ON C.SUPPLIER_ID = :SUPPLIER AND C.SUPPLIER_CODE = L.SUPPLIER_CODE
        LEFT JOIN ARTICLE A ON A.ID = C.ARTICLE_ID
        LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID)")
            .arg(IsChain ? Catalogue : Imported,
                 IsChain ? "(SELECT P.NAME FROM PRODUCER P WHERE P.ID = A.PRODUCER_ID)" : "L.PRODUCER_NAME"),
        {{"SUPPLIER", SupplierID}});
    List->KeyFields = "SUPPLIER_CODE";
    return List;
}

QDateTime GetPriceListDate(int SupplierID)
{
    const QDateTime Moment =
        IsChainWarehouse(SupplierID)
            ? GeneralOptions->LastArticleOrvelUpdateDate()
            : GetQueryValue("SELECT LAST_PRICELIST_UPDATE FROM SUPPLIER_PRICELIST_FORMATS WHERE ID = :ID",
                            {{"ID", SupplierID}})
                  .toDateTime();
    return Moment.date() < QDate(2013, 3, 3) ? QDateTime() : Moment;
}

void LinkPriceListByNZOKCodes(int SupplierID, bool InactiveToo)
{
    ChangeDatabase({lkArticles}, [&] {
        const auto List = OpenPriceList(SupplierID);
        for (int Row = 0, Rows = List->RowCount(); Row < Rows; ++Row) {
            const QString Code = List->Value(Row, "NZOK_CODE").toString();
            if (!List->Value(Row, "PHARMACY_CODE").isNull() || !IsValidNZOKCode(Code))
                continue;
            const QVariantList Found =
                GetQueryValue("SELECT ID, IS_ACTIVE FROM ARTICLE_NZOK WHERE NZOK_CODE = :CODE",
                              {{"CODE", Code}})
                    .toList();
            if (!Found.isEmpty() && (InactiveToo || IsTrue(Found[1].toString())))
                LinkSupplierCode(SupplierID, Found[0].toInt(), List->Value(Row, "SUPPLIER_CODE").toString());
        }
    });
}

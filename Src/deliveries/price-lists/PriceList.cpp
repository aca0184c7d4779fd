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

std::vector<TPriceItem> ReadPriceItems(const TPriceListFormat& Format, const TSheetRows& Rows,
                                       TRowFaults& Faults)
{
    const auto Column = [&](const QString& Title) { return IndexOfText(Rows[0], Title.trimmed(), false); };
    QStringList Required = Format.RequiredColumns();
    if (Format.USE_NZOK_PRICE_LINE())
        Required += Format.NZOK_PRICE_LINE();
    for (const QString& Title : Required)
        if (Column(Title) < 0)
            throw EError(Title.isEmpty() ? "Невалиден формат! Посочете първо колоните на файла с „Формат F7“."
                                         : "Невалиден формат! Липсва колона „" + Title + "“.");

    std::vector<TPriceItem> Items;
    QHash<QString, size_t> ItemOfCode;
    QSet<QString> Unreadable;
    for (int RowNo = 1; RowNo < Rows.size(); ++RowNo) {
        const auto Text = [&](const QString& Title) { return Rows[RowNo].value(Column(Title)); };
        const QString Code = Text(Format.CODE()).left(30).trimmed();
        const auto Number = [&](const QString& Title) -> Currency {
            try {
                return ParsePriceValue(Text(Title));
            } catch (const EConvertError& Fault) {
                Faults.List.push_back({RowNo + 1, Code + ": " + Fault.Message()});
                if (Title == Format.PRICE()) // goods can be ordered without the other values
                    Unreadable += Code.toUpper();
                return 0;
            }
        };
        if (Code.isEmpty())
            continue;
        const QStringList Said{Format.NAME(), Format.PRICE(), Format.PRICE_WITH_DISCOUNT(),
                               Format.NZOK_PRICE(), Format.NZOK_PRICE_WITH_DISCOUNT()};
        if (std::ranges::all_of(Said, [&](const QString& Title) { return Text(Title).isEmpty(); })) {
            Faults.List.push_back({RowNo + 1, Code.left(30) + ": няма нито наименование, нито цена."});
            continue;
        }
        const bool HasTwoRows = Format.USE_NZOK_PRICE_LINE();
        const bool IsNZOKRow =
            HasTwoRows &&
            Text(Format.NZOK_PRICE_LINE()).compare(Format.NZOK_PRICE_LINE_VALUE(), Qt::CaseInsensitive) == 0;
        if (!HasTwoRows || !ItemOfCode.contains(Code.toUpper())) {
            ItemOfCode[Code.toUpper()] = Items.size();
            Items.emplace_back();
        }
        TPriceItem& Item = Items[ItemOfCode[Code.toUpper()]];
        if (!IsNZOKRow || Item.SupplierCode.isEmpty()) {
            Item.SupplierCode = Code;
            Item.Name = Text(Format.NAME()).left(100);
            Item.ProducerName = Text(Format.PRODUCER());
        }
        if (!IsNZOKRow)
            Item.Free = {Number(Format.PRICE()), Number(Format.DISCOUNT()),
                         Number(Format.PRICE_WITH_DISCOUNT())};
        if (IsNZOKRow || !HasTwoRows) {
            Item.NZOKCode = Text(Format.NZOK_CODE()).left(10);
            Item.NZOK = {Number(Format.NZOK_PRICE()), Number(Format.NZOK_DISCOUNT()),
                         Number(Format.NZOK_PRICE_WITH_DISCOUNT())};
        }
    }
    if (Items.empty())
        throw EError("Във файла няма стока с код.");
    std::erase_if(Items,
                  [&](const TPriceItem& Item) { return Unreadable.contains(Item.SupplierCode.toUpper()); });
    if (Items.empty())
        Faults.Refuse();
    return Items;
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
        const std::vector<TPriceItem> Items = ReadPriceItems(Format, Rows, Faults);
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

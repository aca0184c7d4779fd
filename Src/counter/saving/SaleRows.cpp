#include "Src/counter/saving/SaleRows.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/users/Session.h"
#include "Src/counter/saving/SaleRecords.h"

namespace {

const char SaleIsGone[] = "Продажбата е изтрита или анулирана от друго работно място. Затворете я без запис.";

TParams HeaderValues(const TSaleDocument& Sale)
{
    return {{"ID", Sale.ID()},
            {"CUSTOMER_ID", Sale.Customer.ID()},
            {"SALE_DATE", Sale.SaleDate()},
            {"IS_TICKET_PRINTED", Sale.IsTicketPrinted()},
            {"INVOICE_NO", Sale.InvoiceNo()},
            {"INVOICE_DATE", Sale.InvoiceNo().isNull() ? QVariant() : Sale.InvoiceDate()},
            {"DISCOUNT", Sale.Discount()},
            {"DISCOUNT_METHOD", Sale.DiscountMethodNumber()},
            {"PAYMENT_TYPE_ID", Sale.PaymentTypeNumber()},
            {"PAYMENT_DATE", Sale.PaymentDate()}};
}

void InsertHeader(TSaleDocument& Sale)
{
    const int SaleType = Sale.Traits().SaleType;
    Sale.SetDocumentNo(NextDocumentNo(SaleType));
    if (Sale.UseSaveTimeAsSaleDate)
        Sale.DateNow();
    ExecSQL(
        R"(INSERT INTO SALE (ID, USER_ID, SALE_TYPE_ID, CUSTOMER_ID, SALE_DATE, IS_TICKET_PRINTED, IS_TAXED,
                             INVOICE_NO, INVOICE_DATE, DOCUMENT_NO, DISCOUNT, DISCOUNT_METHOD,
                             PAYMENT_TYPE_ID, PAYMENT_DATE, ENTRY_KEY, ROUNDING)
           VALUES (:ID, :USER_ID, :SALE_TYPE_ID, :CUSTOMER_ID, :SALE_DATE, :IS_TICKET_PRINTED, :IS_TAXED,
                   :INVOICE_NO, :INVOICE_DATE, :DOCUMENT_NO, :DISCOUNT, :DISCOUNT_METHOD,
                   :PAYMENT_TYPE_ID, :PAYMENT_DATE, :ENTRY_KEY, :ROUNDING))",
        HeaderValues(Sale) + TParams{{"USER_ID", Sale.UserID()},
                                     {"SALE_TYPE_ID", SaleType},
                                     {"IS_TAXED", Sale.IsTaxed()},
                                     {"DOCUMENT_NO", Sale.DocumentNo()},
                                     {"ENTRY_KEY", Sale.EntryKey},
                                     {"ROUNDING", Sale.Rounding()}});
    Sale.N18Document.SetN18RegisterDate(N18Now());
    Sale.N18Document.Insert(Sale.ID());
}

// Keeps the number of an invoice that another workstation has issued meanwhile.
void UpdateHeader(const TSaleDocument& Sale)
{
    const qint64 Rows = ExecSQL(R"(
        UPDATE SALE
        SET CUSTOMER_ID = :CUSTOMER_ID, SALE_DATE = :SALE_DATE,
            IS_TICKET_PRINTED = :IS_TICKET_PRINTED,
            INVOICE_NO = COALESCE(CAST(:INVOICE_NO AS BIGINT), INVOICE_NO),
            INVOICE_DATE = COALESCE(CAST(:INVOICE_DATE AS TIMESTAMP), INVOICE_DATE),
            DISCOUNT = :DISCOUNT, DISCOUNT_METHOD = :DISCOUNT_METHOD,
            PAYMENT_TYPE_ID = :PAYMENT_TYPE_ID, PAYMENT_DATE = :PAYMENT_DATE
        WHERE ID = :ID)",
                                HeaderValues(Sale));
    if (Rows == 0)
        throw EError(SaleIsGone);
}

void StoreCard(const TSaleDocument& Sale, TCardProgramme Programme, bool IsNew)
{
    const TParams Key{{"ID", Sale.ID()}, {"FUND_ID", int(Programme)}};
    if (const QString Number = Sale.CustomerCard(Programme); !Number.isEmpty())
        ExecSQL(R"(UPDATE OR INSERT INTO FUND_SALE (ID, FUND_ID, CARD_NUMBER, CASHREG_ID, TRANSACTION_ID)
                   VALUES (:ID, :FUND_ID, :CARD_NUMBER, 0, ''))",
                Key + TParams{{"CARD_NUMBER", Number.left(20)}});
    else if (!IsNew)
        ExecSQL("DELETE FROM FUND_SALE WHERE ID = :ID AND FUND_ID = :FUND_ID", Key);
}

// A row of SALE_ITEM, as far as it can change.
struct TItemValues {
    int LotID = -1;
    int MeasureID = -1;
    int Quantity = 0;
    Currency UnitSalePrice, Discount, VAT; // percentages are kept to four decimals
    bool IsStorned = false;

    bool operator==(const TItemValues&) const = default;
    auto Money() const { return std::tuple(LotID, Quantity, UnitSalePrice, Discount, VAT); }
};

struct TItemToStore {
    TSaleLine& Line;
    TLotPart& Part;
    std::optional<TItemValues> Stored = {};
};

TItemValues ValuesOf(const TItemToStore& Item)
{
    const TItemRow Row = Item.Part.Row();
    return {Item.Part.DeliveryItemID, Item.Line.MeasureID(), Item.Part.GivenQuantity(), Row.UnitSalePrice,
            Currency(Row.Discount),   Currency(Row.VAT),     Item.Line.IsStorned()};
}

TItemValues ValuesOf(TDataSet& Row)
{
    return {Row["DELIVERY_ITEM_ID"].AsInteger(), Row["MEASURE_ID"].AsInteger(),
            Row["GIVEN_QUANTITY"].AsInteger(),   Row["UNIT_SALE_PRICE"].AsCurrency(),
            Currency(Row["DISCOUNT"].AsFloat()), Currency(Row["VAT"].AsFloat()),
            Row["IS_STORNED"].AsBoolean()};
}

std::vector<TItemToStore> ItemsOf(const TSaleDocument& Sale)
{
    std::vector<TItemToStore> Items;
    for (TSaleLine* Line : Sale.Lines())
        for (TLotPart* Part : Line->Parts())
            Items.push_back({*Line, *Part});
    return Items;
}

// Gives each stored row to the part that takes from the same lot, and returns the goods of the other rows.
void MatchStoredItems(int SaleID, std::vector<TItemToStore>& Items)
{
    const auto Rows =
        OpenQuery(R"(SELECT I.*, (SELECT COUNT(*) FROM SALE_COR_ITEM C WHERE C.SALE_ITEM_ID = I.ID) CREDITS
                     FROM SALE_ITEM I
                     WHERE I.SALE_ID = :ID
                     ORDER BY I.ID)",
                  {{"ID", SaleID}});
    if (Rows->RowCount() == 0)
        throw EError(SaleIsGone);
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        const TItemValues Stored = ValuesOf(Row);
        const auto Item = std::ranges::find_if(Items, [&Stored](const TItemToStore& Each) {
            return !Each.Stored && Each.Part.DeliveryItemID == Stored.LotID;
        });
        if (Row["CREDITS"].AsInteger() > 0 &&
            (Item == Items.end() || Item->Part.GivenQuantity() != Stored.Quantity))
            throw EError("Към продажбата има кредитно известие и количествата ѝ не могат да се променят.");
        if (Item == Items.end()) {
            ExecSQL("EXECUTE PROCEDURE SP_DELETE_SALE_ITEM(:ID, :USER_ID)",
                    {{"ID", Row["ID"].Value()}, {"USER_ID", GetCurrentUserID()}});
            continue;
        }
        Item->Stored = Stored;
        Item->Part.ID = Row["ID"].AsInteger();
    }
}

QString ShortageMessage(const TSaleLine& Line, int LotID)
{
    const QVariant DeliveryNo = GetQueryValue(R"(SELECT D.DOCUMENT_NO
                                                 FROM DELIVERY_ITEM L
                                                 INNER JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                                                 WHERE L.ID = :ID)",
                                              {{"ID", LotID}});
    return Format(
        "Недостатъчно количество на %s към доставка %u.\nВероятно междувременно е продадена на друго гише.",
        {Line.Article.CYR_NAME(), DeliveryNo.toInt()});
}

void StoreItem(int SaleID, const TItemToStore& Item, const QSet<int>& HeldLots)
{
    const TItemValues New = ValuesOf(Item);
    if (New == Item.Stored)
        return;
    const int More = New.Quantity - (Item.Stored ? Item.Stored->Quantity : 0);
    if (More > 0 && HeldLots.contains(New.LotID))
        throw ELotRanShort(Item.Line, Format("Партида %s на %s междувременно е спряна от продажба.",
                                             {Item.Part.ParcelNo, Item.Line.Article.CYR_NAME()}));
    if (More != 0 && !TakeQuantity(New.LotID, More))
        throw ELotRanShort(Item.Line, ShortageMessage(Item.Line, New.LotID));

    const TParams Values{{"MEASURE_ID", New.MeasureID},
                         {"GIVEN_QUANTITY", New.Quantity},
                         {"UNIT_SALE_PRICE", New.UnitSalePrice},
                         {"DISCOUNT", New.Discount.ToDouble()},
                         {"VAT", New.VAT.ToDouble()},
                         {"IS_STORNED", New.IsStorned}};
    if (Item.Stored) {
        ExecSQL(R"(UPDATE SALE_ITEM
                   SET MEASURE_ID = :MEASURE_ID, GIVEN_QUANTITY = :GIVEN_QUANTITY, UNIT_SALE_PRICE = :UNIT_SALE_PRICE,
                       DISCOUNT = :DISCOUNT, VAT = :VAT, IS_STORNED = :IS_STORNED
                   WHERE ID = :ID)",
                Values + TParams{{"ID", Item.Part.ID}});
        return;
    }
    Item.Part.ID = NextID("SALE_ITEM_ID");
    ExecSQL(R"(INSERT INTO SALE_ITEM (ID, SALE_ID, DELIVERY_ITEM_ID, ARTICLE_ID, MEASURE_ID, GIVEN_QUANTITY,
                                      UNIT_SALE_PRICE, DISCOUNT, VAT, IS_STORNED)
               VALUES (:ID, :SALE_ID, :DELIVERY_ITEM_ID, :ARTICLE_ID, :MEASURE_ID, :GIVEN_QUANTITY,
                       :UNIT_SALE_PRICE, :DISCOUNT, :VAT, :IS_STORNED))",
            Values + TParams{{"ID", Item.Part.ID},
                             {"SALE_ID", SaleID},
                             {"DELIVERY_ITEM_ID", New.LotID},
                             {"ARTICLE_ID", Item.Line.Article.ID()}});
}

void StoreSubstitution(const TItemToStore& Item)
{
    const TSaleLine& Line = Item.Line;
    if (Line.IsSubstitution())
        ExecSQL(
            R"(UPDATE OR INSERT INTO SALE_ITEM_SUBSTITUTION (ID, ARTICLE_ID, SEQUENCE_ID, SUBSTITUTION_TYPE,
                                                             SUBSTITUTION_REASON)
               VALUES (:ID, :ARTICLE_ID, :SEQUENCE_ID, :SUBSTITUTION_TYPE, :SUBSTITUTION_REASON))",
            {{"ID", Item.Part.ID},
             {"ARTICLE_ID", Line.SubstitutedArticleID()},
             {"SEQUENCE_ID", Line.SubstitutedSequenceID().left(10)},
             {"SUBSTITUTION_TYPE", Line.SubstitutionType().left(10)},
             {"SUBSTITUTION_REASON", Line.SubstitutionReason().left(2000)}});
    else if (Item.Stored)
        ExecSQL("DELETE FROM SALE_ITEM_SUBSTITUTION WHERE ID = :ID", {{"ID", Item.Part.ID}});
}

void StoreCardItem(int SaleID, const TItemToStore& Item)
{
    const TCardTerms& Card = Item.Line.Card;
    if (Card.Programme != cpNone) {
        ExecSQL(R"(UPDATE OR INSERT INTO FUND_SALE_ITEM (ID, SALE_ID, FUND_ID, DISCOUNT, DISCOUNT_SUM,
                                                         STANDARD_ARTICLE_DISCOUNT, PRODUCT_CODE,
                                                         USP_DISCOUNT_SUM, MAX_PACK_QUANTITY)
                   VALUES (:ID, :SALE_ID, :FUND_ID, :DISCOUNT, :DISCOUNT_SUM, :STANDARD_ARTICLE_DISCOUNT,
                           :PRODUCT_CODE, :USP_DISCOUNT_SUM, :MAX_PACK_QUANTITY))",
                {{"ID", Item.Part.ID},
                 {"SALE_ID", SaleID},
                 {"FUND_ID", int(Card.Programme)},
                 {"DISCOUNT", Item.Part.CardDiscount},
                 {"DISCOUNT_SUM", Item.Part.Row().CardDiscountSum},
                 {"STANDARD_ARTICLE_DISCOUNT", Card.StandardDiscount},
                 {"PRODUCT_CODE", Card.ProductCode},
                 {"USP_DISCOUNT_SUM", Item.Part.ProgrammeDiscountSum},
                 {"MAX_PACK_QUANTITY", Card.MaxPackQuantity}});
        return;
    }
    // The rows of a programme that the pharmacy has left were not loaded, so they stay.
    for (const TCardProgramme Programme : CardProgrammes)
        if (Item.Stored && HasContract(Programme))
            ExecSQL("DELETE FROM FUND_SALE_ITEM WHERE ID = :ID AND FUND_ID = :FUND_ID",
                    {{"ID", Item.Part.ID}, {"FUND_ID", int(Programme)}});
}

} // namespace

void StoreSaleHeader(TSaleDocument& Sale, bool IsNew)
{
    IsNew ? InsertHeader(Sale) : UpdateHeader(Sale);
    for (const TCardProgramme Programme : CardProgrammes)
        if (HasContract(Programme))
            StoreCard(Sale, Programme, IsNew);
    Sale.StoreOwnHeader(IsNew);
}

void StoreSaleItems(TSaleDocument& Sale, bool IsNew)
{
    std::vector<TItemToStore> Items = ItemsOf(Sale);
    QList<TKnownLot> Lots;
    for (const TItemToStore& Item : Items)
        Lots.append({Item.Part.DeliveryItemID, Item.Line.Article.ID(), Item.Line.AtomicFactor()});
    const QSet<int> HeldLots = CheckKnownLots(Lots);
    if (!IsNew)
        MatchStoredItems(Sale.ID(), Items);

    for (const TItemToStore& Item : Items) {
        StoreItem(Sale.ID(), Item, HeldLots);
        Item.Part.StoreOwnRows(!Item.Stored);
        StoreSubstitution(Item);
        StoreCardItem(Sale.ID(), Item);
        if (Item.Stored)
            DeleteEMVSItemInfo(pdSale, Item.Part.ID);
    }
    // The packs of a line are stored with its first part.
    for (TSaleLine* Line : Sale.Lines())
        if (Line->EMVSBarcodesCount() > 0)
            Line->EMVSInfo.SaveToDB(Line->Parts().first()->ID);
}

void KeepInvoicedNames(int SaleID)
{
    ExecSQL(R"(UPDATE SALE_ITEM I
               SET INVOICED_NAME = (SELECT CYR_NAME FROM ARTICLE WHERE ID = I.ARTICLE_ID)
               WHERE SALE_ID = :ID AND INVOICED_NAME IS NULL)",
            {{"ID", SaleID}});
}

bool AreItemsStored(const TSaleDocument& Sale)
{
    QList<decltype(TItemValues().Money())> Held, Stored;
    for (const TItemToStore& Item : ItemsOf(Sale))
        Held.append(ValuesOf(Item).Money());
    const auto Rows = OpenQuery("SELECT * FROM SALE_ITEM WHERE SALE_ID = :ID", {{"ID", Sale.ID()}});
    for (; !Rows->IsEof(); Rows->Next())
        Stored.append(ValuesOf(*Rows).Money());
    return std::ranges::is_permutation(Held, Stored);
}

#include "Src/stock/issues/Izpisvane.h"

#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/documents/DocumentLogs.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/files/SavedFile.h"
#include "Src/core/users/Session.h"
#include "Src/customers/record/Customer.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/PackScanning.h"

namespace {

EError IssueIsGone()
{
    return EError("Изписването не е намерено. Вероятно е изтрито от друго работно място.");
}

// Deletes the header and the rows that extend it. The lines must have gone before.
void DeleteIssueHeader(int ID)
{
    ExecSQL("DELETE FROM SESPA_INV_COR WHERE ID = :ID", {{"ID", ID}});
    ExecSQL("DELETE FROM INV_COR WHERE ID = :ID", {{"ID", ID}});
}

} // namespace

EUnableToDecreaseQLeftException::EUnableToDecreaseQLeftException(const TIzpisvaneArticle& Article,
                                                                 const TIzpisvaneArticleItem& Lot)
    : EError(Format("Няма достатъчно количество за изписване на партида %s от стоката: %d: %s",
                    {Lot.ParcelNo, Article.ArticleID, Article.ArticleName}))
{}

TIssuedLots TIzpisvane::ReadLots(int ArticleID, const char* Condition) const
{
    const auto Rows = OpenQuery(QString(R"(
        SELECT T.*, COALESCE(INVOICED_PRICE, ROUND(BUY_PRICE, 2) + NULLIF(C.DELTA_PRICE, 0), BUY_PRICE) PACK_PRICE,
               (SELECT DEL_ITEM_SALE_PRICE FROM SP_GET_DI_SALE_PRICE(T.ID, :MOMENT)) SALE_PRICE
        FROM (SELECT L.ID, FN_LOT_PRESENT(L.ID, NULL) QUANTITY_LEFT, L.BUY_PRICE, L.SUPPLIER_UNIT_PRICE, P.PARCEL_NO, P.EXPIRY_DATE,
                     D.DEL_TYPE_ID, D.DEL_DATE, S.NAME SUPPLIER_NAME,
                     IIF(FN_MAY_BE_SOLD(L.ID, L.IS_NOT_FOR_SALE, COALESCE(P.IS_BLOCKED, 'F'), NULL), 'T', 'F')
                         IS_SALABLE,
                     I.INVOICED_PRICE, COALESCE(-I.QUANTITY, 0) HELD
              FROM DELIVERY_ITEM L
              LEFT JOIN (SELECT DELIVERY_ITEM_ID, SUM(QUANTITY) QUANTITY, MAX(INVOICED_PRICE) INVOICED_PRICE
                         FROM INV_COR_ITEM
                         WHERE INV_COR_ID = :ID
                         GROUP BY DELIVERY_ITEM_ID) I ON I.DELIVERY_ITEM_ID = L.ID  -- may stand in several rows
              LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
              LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
              LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
              WHERE L.ARTICLEID = :ARTICLE) T
        LEFT JOIN SP_SPR_ARTICLE_PRICE_COR(:DAY_OF, T.ID) C ON TRUE
        WHERE %1
        ORDER BY DEL_DATE, ID)")
                                    .arg(Condition),
                                {{"ID", ID},
                                 {"ARTICLE", ArticleID},
                                 {"DAY_OF", DocumentDate.date()},
                                 {"MOMENT", IsNew() ? QVariant() : DocumentDate}});
    TIssuedLots Lots;
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
        Lots.push_back({.DeliveryItemID = Row["ID"].AsInteger(),
                        .ParcelNo = Row["PARCEL_NO"].AsString(),
                        .ExpiryDate = Row["EXPIRY_DATE"].AsDate(),
                        .SupplierName = Row["SUPPLIER_NAME"].AsString(),
                        .BuyPrice = Row["PACK_PRICE"].AsCurrency(),
                        .SalePrice = Row["SALE_PRICE"].AsCurrency(),
                        .SupplierUnitPrice = Row["SUPPLIER_UNIT_PRICE"].AsCurrency(),
                        .IsSalable = Row["IS_SALABLE"].AsBoolean(),
                        .QuantityLeft = Row["QUANTITY_LEFT"].AsInteger(),
                        .StoredQuantity = Row["HELD"].AsInteger(),
                        .GivenQuantity = Row["HELD"].AsInteger()});
    return Lots;
}

// The line that holds all packs of an article; 0 when the article has no line.
int TIzpisvane::FirstLineOf(int ArticleID) const
{
    return GetQueryValue(R"(SELECT MIN(I.ID + 0)
                            FROM INV_COR_ITEM I
                            LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
                            WHERE I.INV_COR_ID = :ID AND L.ARTICLEID + 0 = :ARTICLE)",
                         {{"ID", ID}, {"ARTICLE", ArticleID}})
        .toInt();
}

void TIzpisvane::Load(int StoredID)
{
    FSeenHeader.Forget();
    FSeenHeader.See({"INV_COR", "ID", {"CUSTOMER_ID", "DOCUMENT_DATE", "REMARK"}}, StoredID);
    FSeenHeader.See({"INV_COR_ADD", "ID", {"REASON_ID", "INV_PAYMENT_DATE", "INV_PAYMENT_TYPE_ID"}},
                    StoredID);
    FSeenHeader.See({"SESPA_INV_COR", "ID", {"SESPA_INV_COR_TYPE_ID", "COUNTRY_CODE"}}, StoredID);
    const auto Header = OpenQuery(R"(
        SELECT C.USER_ID, C.DOCUMENT_NO, C.DOCUMENT_DATE, C.REMARK, C.CUSTOMER_ID, A.REASON_ID,
               COALESCE(A.INV_PAYMENT_DATE, CAST(C.DOCUMENT_DATE AS DATE)) INV_PAYMENT_DATE,
               COALESCE(A.INV_PAYMENT_TYPE_ID, 1) INV_PAYMENT_TYPE_ID, N.INNER_INVOICE_NO, N.INNER_INVOICE_DATE,
               S.SESPA_INV_COR_TYPE_ID, S.COUNTRY_CODE, Y.LOYALTY_EVENT_ID, Y.LOYALTY_POINTS_USED
        FROM INV_COR C
        LEFT JOIN INV_COR_ADD A ON A.ID = C.ID
        LEFT JOIN INV_COR_INVOICE N ON N.ID = C.ID
        LEFT JOIN SESPA_INV_COR S ON S.ID = C.ID
        LEFT JOIN LOYALTY_INV_COR Y ON Y.ID = C.ID
        WHERE C.ID = :ID)",
                                  {{"ID", StoredID}});
    if (Header->IsEmpty())
        throw IssueIsGone();
    TDataSet& Row = *Header;
    ID = StoredID;
    UserID = Row["USER_ID"].AsInteger();
    DocumentNo = Row["DOCUMENT_NO"].AsInteger();
    DocumentDate = Row["DOCUMENT_DATE"].AsDateTime();
    Remark = Row["REMARK"].AsString();
    CustomerID = Row["CUSTOMER_ID"].Value();
    ReasonID = Row["REASON_ID"].AsInteger();
    InvPaymentDate = Row["INV_PAYMENT_DATE"].AsDate();
    InvPaymentTypeID = Row["INV_PAYMENT_TYPE_ID"].AsInteger();
    InnerInvoiceNo = Row["INNER_INVOICE_NO"].Value();
    InnerInvoiceDate = Row["INNER_INVOICE_DATE"].AsDate();
    WantsInvoice = false;
    SespaInvCorTypeID = Row["SESPA_INV_COR_TYPE_ID"].AsInteger();
    CountryCode = Row["COUNTRY_CODE"].AsString();
    FStoredHeader = *this;
    if (!Row["LOYALTY_EVENT_ID"].IsNull()) {
        Loyalty = Loyalty.value_or(TLoyaltyIssue());
        Loyalty->EventID = Row["LOYALTY_EVENT_ID"].AsInteger();
        Loyalty->PointsUsed = Row["LOYALTY_POINTS_USED"].AsFloat();
    }

    Articles.clear();
    const auto Lines =
        OpenQuery(R"(SELECT L.ARTICLEID, MIN(I.ID) FIRST_LINE, MAX(I.INVOICED_VAT) INVOICED_VAT,
                            MAX(I.INVOICED_NAME) INVOICED_NAME
                     FROM INV_COR_ITEM I
                     LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
                     WHERE I.INV_COR_ID = :ID
                     GROUP BY L.ARTICLEID)",
                  {{"ID", ID}});
    for (; !Lines->IsEof(); Lines->Next()) {
        TIzpisvaneArticle& Article = Articles.emplace_back(Lines->Field("ARTICLEID").AsInteger());
        if (!Lines->Field("INVOICED_VAT").IsNull()) {
            Article.VAT = Lines->Field("INVOICED_VAT").AsFloat();
            Article.ArticleName = Lines->Field("INVOICED_NAME").AsString();
        }
        Article.Items = ReadLots(Article.ArticleID, "HELD <> 0");
        Article.EMVSInfo.LoadFromDB(Lines->Field("FIRST_LINE").AsInteger());
    }
}

bool TIzpisvane::Save()
{
    if (IsNew() && !HasLines())
        return false;
    std::vector<TLock> Locks{lkStock, lkIssueDocuments, lkMoves};
    if (WantsInvoice)
        Locks.push_back(lkSales);
    if (HasEMVSArticles())
        Locks.insert(Locks.end(), {lkLineVerification, lkIssueVerification});

    TIzpisvane Saved = *this;
    bool Remains = false;
    const bool SpendsPoints = Loyalty && IsNew();
    ChangeDatabase(Locks, [&] {
        Remains = Saved.Store();
        if (IsNew() && !RecoverFile.isEmpty())
            NoteSavedFile(RecoverFile, Saved.DocumentNo);
        if (SpendsPoints)
            ExecSQL("INSERT INTO LOYALTY_INV_COR (ID, LOYALTY_POINTS_USED) VALUES (:ID, :POINTS)",
                    {{"ID", Saved.ID}, {"POINTS", TotalLoyaltyPoints()}});
    });
    const auto TakeOver = [&] {
        *this = std::move(Saved);
        if (Remains)
            Load(ID);
    };
    // Takes the points only after the goods were stored, and so are certain to be there. While nobody knows
    // whether the points were taken, the document stays.
    try {
        if (SpendsPoints)
            Saved.RegisterLoyaltyBonusArticles();
    } catch (const EError& Failure) {
        if (!Failure.MayBeDone()) {
            ChangeDatabase(Locks, [&] { Saved.Withdraw(); });
            throw;
        }
        TakeOver();
        throw EError(
            Failure.Message() +
            Format("\r\n\r\nНе е сигурно дали точките са взети от картата. Стоките са изписани с протокол "
                   "номер %d: дайте ги на клиента и затворете прозореца. Точките се вземат веднъж, при "
                   "следващото преобразуване.",
                   {DocumentNo}));
    }
    TakeOver();
    return Remains;
}

void TIzpisvane::SaveHeader()
{
    ChangeDatabase({lkIssueDocuments}, [this] {
        StoreHeader();
        if (DocumentDate.date() != FStoredHeader.DocumentDate.date())
            RefuseDayBeforeDelivery(ID);
    });
    FStoredHeader = *this;
}

void TIzpisvane::DeleteInvoice()
{
    DeleteSaleInvoice(InnerInvoiceNo, StoreID(FromStore()), GetCurrentUserID());
    InnerInvoiceNo = {};
    InnerInvoiceDate = {};
}

bool TIzpisvane::Store()
{
    for (const QString& Why : {CheckInventoryMode(), CheckCentralLock()})
        if (!Why.isEmpty())
            throw EError(Why);
    if (std::ranges::any_of(Articles, &TIzpisvaneArticle::IsChanged)) {
        if (IsReadOnly())
            throw EError("Изписването вече е прехвърлено в продажба или трансфер и не може да се променя.");
        if (QueryHasRows("SELECT 1 FROM INV_COR_INVOICE WHERE ID = :ID AND INNER_INVOICE_NO IS NOT NULL",
                         {{"ID", ID}}))
            throw EError("Към изписването вече е издадена фактура и стоките му не могат да се променят.\n"
                         "Затворете го без запис и го отворете отново.");
    }

    QList<TKnownLot> Lots;
    for (const TIzpisvaneArticle& Article : Articles)
        for (const TIzpisvaneArticleItem& Lot : Article.Items)
            if (Lot.QuantityToTake() != 0)
                Lots.append({Lot.DeliveryItemID, Article.ArticleID, Article.PackFactor()});
    CheckKnownLots(Lots);
    const bool MovesOtherwise = !Lots.isEmpty() || DocumentDate.date() != FStoredHeader.DocumentDate.date();

    StoreHeader();
    QStringList SurplusPacks;
    for (TIzpisvaneArticle& Article : Articles) {
        int Taken = 0;
        for (const TIzpisvaneArticleItem& Lot : Article.Items) {
            Taken += Lot.QuantityToTake();
            StoreLot(Article, Lot);
        }
        if (Taken < 0 && Article.GivenQuantity() > 0)
            SurplusPacks +=
                DescribeSurplusPacks(Article.ArticleName, Article.EMVSInfo, Article.EMVSPacksNeeded());
        if (Article.EMVSInfo.ItemsCount() > 0 && Article.GivenQuantity() > 0)
            Article.EMVSInfo.SaveToDB(FirstLineOf(Article.ArticleID), GetEMVSProductStateID());
    }
    AfterCommit([SurplusPacks] { WarnOfSurplusPacks(SurplusPacks); });
    StoreInvoice();
    if (MovesOtherwise)
        RefuseDayBeforeDelivery(ID);
    if (QueryHasRows("SELECT 1 FROM INV_COR_ITEM WHERE INV_COR_ID = :ID", {{"ID", ID}}))
        return true;
    if (HasPayments())
        throw EError("По протокола има въведени плащания. Изтрийте ги, преди да изтриете всичките му стоки.");
    DeleteIssueHeader(std::exchange(ID, -1));
    Articles.clear();
    return false;
}

void TIzpisvane::StoreHeader()
{
    if ((IsNew() || CustomerID != FStoredHeader.CustomerID) && !CustomerID.isNull() &&
        !RecordExistsByKey("CUSTOMER", "ID", CustomerID.toInt()))
        throw ECustomerDeleted();
    if (IsNew()) {
        const TInsertedInvCor New = InsertInvCor({.TypeID = Type().ID,
                                                  .Date = DocumentDate,
                                                  .UserID = UserID,
                                                  .Remark = Remark,
                                                  .CustomerID = CustomerID});
        ID = New.ID;
        DocumentNo = New.No;
    } else if (!RecordExistsByKey("INV_COR", "ID", ID)) {
        throw IssueIsGone();
    } else if (IsHeaderModified()) {
        FSeenHeader.RefuseChanges(
            "Данните на изписването междувременно са променени на друго работно място. Отворете го отново.");
        ExecSQL(
            "UPDATE INV_COR SET CUSTOMER_ID = :CUSTOMER, DOCUMENT_DATE = :MOMENT, REMARK = :REMARK WHERE ID = :ID",
            {{"ID", ID}, {"CUSTOMER", CustomerID}, {"MOMENT", DocumentDate}, {"REMARK", Remark}});
    } else {
        return;
    }
    ExecSQL(R"(UPDATE OR INSERT INTO INV_COR_ADD (ID, REASON_ID, INV_PAYMENT_DATE, INV_PAYMENT_TYPE_ID)
               VALUES (:ID, :REASON, :PAYMENT_DATE, :PAYMENT_TYPE))",
            {{"ID", ID},
             {"REASON", ReasonID > 0 ? ReasonID : QVariant()},
             {"PAYMENT_DATE", InvPaymentDate},
             {"PAYMENT_TYPE", InvPaymentTypeID}});
    ExecSQL(
        "UPDATE OR INSERT INTO SESPA_INV_COR (ID, SESPA_INV_COR_TYPE_ID, COUNTRY_CODE) VALUES (:ID, :TYPE, :COUNTRY)",
        {{"ID", ID},
         {"TYPE", SespaInvCorTypeID},
         {"COUNTRY", CountryCode.isEmpty() ? QVariant() : CountryCode.left(20)}});
    FSeenHeader.SeeAgain();
}

// Gives the document an invoice number, unless another workstation has done so meanwhile.
void TIzpisvane::StoreInvoice() const
{
    const TParams Of{{"ID", ID}};
    ExecSQL("UPDATE OR INSERT INTO INV_COR_INVOICE (ID) VALUES (:ID)", Of);
    if (WantsInvoice && HasLines() &&
        GetQueryValue("SELECT INNER_INVOICE_NO FROM INV_COR_INVOICE WHERE ID = :ID", Of).isNull()) {
        if (QueryHasRows("SELECT 1 FROM INV_COR_TRANSFORM WHERE INV_COR_ID = :ID", Of))
            throw EError("Протоколът е прехвърлен в продажба и клиентът би платил два пъти.\n"
                         "Издайте фактурата към продажбата.");
        ExecSQL(
            "UPDATE INV_COR_INVOICE SET INNER_INVOICE_NO = :NO, INNER_INVOICE_DATE = :ISSUED WHERE ID = :ID",
            {{"ID", ID}, {"NO", DrawInvoiceNo()}, {"ISSUED", DocumentDate.date()}});
        StoreInvoicedAmounts();
    }
}

// Keeps what the invoice says: later corrections of suppliers, other rates and names must not change it.
void TIzpisvane::StoreInvoicedAmounts() const
{
    TIzpisvane Stored(Kind, IsNZOK); // others may have added lines
    Stored.Load(ID);
    Currency Total, TaxBase;
    for (const TIzpisvaneArticle& Article : Stored.Articles) {
        Total += Article.TotalBuyPrice();
        TaxBase += Article.TotalBuyPriceNoVAT();
        for (const TIzpisvaneArticleItem& Lot : Article.Items)
            ExecSQL(R"(UPDATE INV_COR_ITEM
                       SET INVOICED_PRICE = :PRICE, INVOICED_VAT = :VAT, INVOICED_NAME = :NAME
                       WHERE INV_COR_ID = :ID AND DELIVERY_ITEM_ID = :LOT)",
                    {{"ID", ID},
                     {"LOT", Lot.DeliveryItemID},
                     {"PRICE", Lot.BuyPrice},
                     {"VAT", Article.VAT},
                     {"NAME", Article.ArticleName}});
    }
    ExecSQL("UPDATE INV_COR_INVOICE SET TOTAL = :TOTAL, TAX_BASE = :BASE WHERE ID = :ID",
            {{"ID", ID}, {"TOTAL", Total}, {"BASE", TaxBase}});
}

// Takes the difference to the stored line from the lot, whoever has written that line.
void TIzpisvane::StoreLot(const TIzpisvaneArticle& Article, const TIzpisvaneArticleItem& Lot) const
{
    if (Lot.QuantityToTake() == 0)
        return;
    if (Lot.GivenQuantity == 0)
        return ReleaseLot(Article, Lot);
    const int Held =
        -GetQueryValue(
             "SELECT SUM(QUANTITY) FROM INV_COR_ITEM WHERE INV_COR_ID = :ID AND DELIVERY_ITEM_ID = :LOT",
             {{"ID", ID}, {"LOT", Lot.DeliveryItemID}})
             .toInt();
    if (!TakeWithInvCor(ID, Lot.DeliveryItemID, Lot.GivenQuantity - Held))
        throw EUnableToDecreaseQLeftException(Article, Lot);
}

// Warns of packs whose line is being removed, unless the article keeps them: they were reported as destroyed
// when the line was stored, or may have been.
static void WarnOfTakenPacks(int LineID, const TEMVSInvCorItemInfo& Kept)
{
    TEMVSInvCorItemInfo Stored;
    Stored.LoadFromDB(LineID);
    QList<int> Taken;
    for (const TEMVSPackInfo& Pack : Stored.Packs())
        if (!Kept.FindPack(Pack.PackID) && (Pack.CheckedState == csPassed || IsUnsettled(Pack.PackID)))
            Taken += Pack.PackID;
    AfterCommit([Taken] {
        WarnOfPacks(
            "Има опаковки, които вече не са в изписването, а са отчетени в БОВЛ като изведени от продажба.",
            Taken);
    });
}

void TIzpisvane::ReleaseLot(const TIzpisvaneArticle& Article, const TIzpisvaneArticleItem& Lot) const
{
    const auto Lines =
        OpenQuery(R"(SELECT ID, QUANTITY, (SELECT NAME FROM N_INV_COR_TYPE WHERE ID = :TYPE) TYPE_NAME
                     FROM INV_COR_ITEM
                     WHERE INV_COR_ID = :ID AND DELIVERY_ITEM_ID = :LOT)",
                  {{"ID", ID}, {"LOT", Lot.DeliveryItemID}, {"TYPE", Type().ID}});
    for (; !Lines->IsEof(); Lines->Next()) {
        const int LineID = Lines->Field("ID").AsInteger(), Quantity = Lines->Field("QUANTITY").AsInteger();
        if (!TakeQuantity(Lot.DeliveryItemID, Quantity))
            throw EUnableToDecreaseQLeftException(Article, Lot);
        LogDeletedItem(GetCurrentUserID(), DocumentNo, Lines->Field("TYPE_NAME").AsString(), N18Now(),
                       DocumentDate, Article.ArticleName, Quantity, Article.AtomicMeasure().Name,
                       Lot.BuyPrice * Quantity / Article.PackFactor());
        WarnOfTakenPacks(LineID, Article.EMVSInfo);
        DeleteEMVSItemInfo(pdInvCor, LineID);
        ExecSQL("DELETE FROM INV_COR_ITEM WHERE ID = :ID", {{"ID", LineID}});
    }
}

// Removes a document that has just been inserted, as if it had never been there.
void TIzpisvane::Withdraw() const
{
    for (const TIzpisvaneArticle& Article : Articles) {
        DeleteEMVSItemInfo(pdInvCor, FirstLineOf(Article.ArticleID));
        for (const TIzpisvaneArticleItem& Lot : Article.Items)
            if (!TakeQuantity(Lot.DeliveryItemID, -Lot.GivenQuantity))
                throw EUnableToDecreaseQLeftException(Article, Lot);
    }
    ExecSQL("DELETE FROM INV_COR_ITEM WHERE INV_COR_ID = :ID", {{"ID", ID}});
    ExecSQL("DELETE FROM LOYALTY_INV_COR WHERE ID = :ID", {{"ID", ID}});
    DeleteIssueHeader(ID);
}

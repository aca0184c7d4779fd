#include "Src/stock/transfers/StoreTransfer.h"

#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/InvCor.h"
#include "Src/customers/record/Customer.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/SupplierData.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/stock/transfers/TransferredLot.h"

struct TStoreTransfer::TSource {
    TDeliveryKind Store; // the store that the caller has named
    TDeliveryItem Lot = {};
    TDelivery Delivery{};
    bool IsDrug = false; // a controlled drug, whose special form goes with it
};

namespace {

void CheckMayBeTransferred(int ArticleID, TDeliveryKind Store)
{
    if (IsArticleCentralLocked(ArticleID))
        throw EError("Стоката е заключена на централно ниво!");
    CheckArticleMayMove(ArticleID, Store);
}

int CodeTransferPartner(const char* Table, const char* Insert)
{
    if (!RecordExistsByKey(Table, "ID", CodeTransferPartnerID))
        ExecSQL(Insert, {{"ID", CodeTransferPartnerID}, {"NAME", "НЗОК АВТ. ТРАНСФЕР НА КОДОВЕ"}});
    return CodeTransferPartnerID;
}

} // namespace

void CheckSamePacks(int Factor, int OtherFactor)
{
    if (Factor != OtherFactor)
        throw EError(
            "Количеството в опаковка на двете стоки се различава.\r\nКоригирайте данните, за да можете да "
            "осъществите прехвърляне!");
}

void TStoreTransfer::TransferQuantity(int UserID, TDeliveryKind From, TDeliveryKind To, const TKnownLot& Lot,
                                      int Quantity, int DestArticleID)
{
    if (Quantity < 1)
        throw EError("Прехвърляното количество трябва да е по-голямо от нула!");
    ChangeDatabase({lkStock, lkIssueDocuments, lkArticles}, [&] {
        CheckKnownLots({Lot});
        TSource Source{From};
        TArticle Article, Heir;
        if (!Source.Lot.Load(Lot.ID) || !Article.Load(Source.Lot.ARTICLE_ID) ||
            !Heir.Load(DestArticleID < 0 ? Article.ID() : DestArticleID))
            throw EError("Партидата или стоката вече е изтрита от друго работно място.");
        Source.Delivery.LoadByID(Source.Lot.DELIVERY_ID);
        Source.IsDrug = Article.IS_DRUG();
        CheckMayBeTransferred(Article.ID(), Source.Delivery.DeliveryKind());
        CheckMayBeTransferred(Heir.ID(), To);
        CheckSamePacks(AtomicFactor(Article.Measures()), AtomicFactor(Heir.Measures()));

        TDelivery Receipt(To);
        const bool IsNewPair = !FindOpenPair(Source, Receipt);
        if (IsNewPair)
            BeginPair(Source, UserID, Receipt);
        if (!TakeWithInvCor(FSrcDocID, Lot.ID, Quantity))
            throw EError(
                Format("Недостатъчна наличност!\r\n%s към доставка %d вероятно междувременно е взета на "
                       "друго гише.",
                       {Article.CYR_NAME(), Source.Delivery.DOCUMENT_NO()}));
        const int NewLotID = ReceiveTransferredLot(Receipt, Source.Lot, From, Heir, Quantity);
        FSupplierID = Receipt.SUPPLIER_ID();

        if (IsNewPair)
            ExecSQL(
                R"(INSERT INTO STORE_TRANSFER (ID, TRANSFER_DATE, SRC_DEL_TYPE_ID, DEST_DEL_TYPE_ID, SRC_DOC_ID, DEST_DOC_ID)
                   VALUES (:ID, :TODAY, :SRC_TYPE, :DEST_TYPE, :PROTOCOL, :RECEIPT))",
                {{"ID", FID},
                 {"TODAY", N18Date()},
                 {"SRC_TYPE", StoreID(From)},
                 {"DEST_TYPE", StoreID(To)},
                 {"PROTOCOL", FSrcDocID},
                 {"RECEIPT", Receipt.ID()}});
        ExecSQL(R"(INSERT INTO STORE_TRANSFER_ITEM (ID, STORE_TRANSFER_ID, SRC_DEL_ITEM_ID, DEST_DEL_ITEM_ID)
                   VALUES (NEXT VALUE FOR STORE_TRANSFER_ITEM_ID, :ID, :OLD_LOT, :NEW_LOT))",
                {{"ID", FID}, {"OLD_LOT", Lot.ID}, {"NEW_LOT", NewLotID}});
    });
}

int TStoreTransfer::GetDestDelItemID(int SrcDelItemID) const
{
    return GetQueryValue(R"(SELECT COALESCE(MAX(DEST_DEL_ITEM_ID), -1)
                            FROM STORE_TRANSFER_ITEM
                            WHERE STORE_TRANSFER_ID = :ID AND SRC_DEL_ITEM_ID = :LOT)",
                         {{"ID", FID}, {"LOT", SrcDelItemID}})
        .toInt();
}

// Finds today's newest pair of documents for such goods, if it may still grow. A protocol that was invoiced
// or sold may not.
bool TStoreTransfer::FindOpenPair(const TSource& Source, TDelivery& Receipt)
{
    const TDelivery& Origin = Source.Delivery;
    const char* Like = Source.IsDrug
                           ? R"(D.SUPPLIER_ID = :SUPPLIER AND D.SPECIAL_FORM_NO IS NOT DISTINCT FROM :FORM_NO
                                          AND D.SPECIAL_FORM_DATE IS NOT DISTINCT FROM :FORM_DATE)"
                       : IsNZOKLinkedArticlesTransfer ? "D.SUPPLIER_ID = :SUPPLIER"
                                                      : "TRUE";
    const auto Newest =
        OpenQuery(QString(R"(
        SELECT FIRST 1 T.ID, T.SRC_DOC_ID, T.DEST_DOC_ID, C.DOCUMENT_DATE,
               (SELECT COUNT(*) FROM INV_COR_ITEM WHERE INV_COR_ID = C.ID) LINES
        FROM STORE_TRANSFER T
        JOIN INV_COR C ON C.ID = T.SRC_DOC_ID
        JOIN DELIVERY D ON D.ID = T.DEST_DOC_ID
        WHERE T.TRANSFER_DATE = :TODAY AND T.SRC_DEL_TYPE_ID = :SRC_TYPE AND T.DEST_DEL_TYPE_ID = :DEST_TYPE AND %1
          AND NOT EXISTS (SELECT 1 FROM INV_COR_TRANSFORM WHERE INV_COR_ID = C.ID)
          AND NOT EXISTS (SELECT 1 FROM INV_COR_INVOICE WHERE ID = C.ID AND INNER_INVOICE_NO + 0 IS NOT NULL)
        ORDER BY T.ID + 0 DESC)")
                      .arg(Like),
                  {{"TODAY", N18Date()},
                   {"SRC_TYPE", StoreID(Source.Store)},
                   {"DEST_TYPE", Receipt.DEL_TYPE_ID()},
                   {"SUPPLIER", Source.IsDrug || IsNZOKLinkedArticlesTransfer ? ChooseSupplier(Source) : 0},
                   {"FORM_NO", Origin.SPECIAL_FORM_NO()},
                   {"FORM_DATE", Origin.SPECIAL_FORM_DATE()}});
    TDataSet& Pair = *Newest;
    const qint64 MaxAge = GeneralOptions->MaxStoreTransferInvCorAgeInMins() * 60LL;
    if (Pair.IsEmpty() || Pair["LINES"].AsInteger() >= GeneralOptions->MaxStoreTransferDocItemsCount() ||
        (MaxAge > 0 && Pair["DOCUMENT_DATE"].AsDateTime().secsTo(N18Now()) > MaxAge))
        return false;
    FID = Pair["ID"].AsInteger();
    FSrcDocID = Pair["SRC_DOC_ID"].AsInteger();
    Receipt.LoadByID(Pair["DEST_DOC_ID"].AsInteger());
    return true;
}

void TStoreTransfer::BeginPair(const TSource& Source, int UserID, TDelivery& Receipt)
{
    FID = NextID("STORE_TRANSFER_ID");

    TIzpisvane Protocol(ikProtocol, Source.Store != dkFreeSale);
    Protocol.UserID = UserID;
    Protocol.Remark = "Авт. трансфер наличности";
    Protocol.CustomerID = ChooseCustomer();
    Protocol.SaveHeader();
    FSrcDocID = Protocol.ID;

    Receipt.SetSUPPLIER_ID(ChooseSupplier(Source));
    Receipt.SetIS_TAXED(IsSupplierTaxRegistered(Receipt.SUPPLIER_ID()));
    Receipt.SetREMARK("Авт. трансфер");
    if (Source.IsDrug) {
        Receipt.SetSPECIAL_FORM_NO(Source.Delivery.SPECIAL_FORM_NO());
        Receipt.SetSPECIAL_FORM_DATE(Source.Delivery.SPECIAL_FORM_DATE());
    }
}

int TStoreTransfer::ChooseCustomer() const
{
    if (IsNZOKLinkedArticlesTransfer)
        return CodeTransferPartner("CUSTOMER",
                                   "INSERT INTO CUSTOMER (ID, NAME, DISCOUNT) VALUES (:ID, :NAME, 0)");
    if (const int Chosen = GeneralOptions->AutoTransferCustomerID();
        RecordExistsByKey("CUSTOMER", "ID", Chosen))
        return Chosen;
    if (!RecordExistsByKey("CUSTOMER", "ID", DefaultCustomerID))
        ExecSQL("INSERT INTO CUSTOMER (ID, NAME, DISCOUNT) VALUES (:ID, 'Клиент', 0)",
                {{"ID", DefaultCustomerID}});
    return DefaultCustomerID;
}

int TStoreTransfer::ChooseSupplier(const TSource& Source) const
{
    if (IsNZOKLinkedArticlesTransfer)
        return CodeTransferPartner(
            "SUPPLIER", "INSERT INTO SUPPLIER (ID, NAME, IS_TAX_REGISTERED) VALUES (:ID, :NAME, 'T')");
    if (const int Chosen = GeneralOptions->AutoTransferSupplierID();
        RecordExistsByKey("SUPPLIER", "ID", Chosen))
        return Chosen;
    if (Source.IsDrug)
        return Source.Delivery.SUPPLIER_ID();
    const QVariant Nameless = GetQueryValue("SELECT FIRST 1 ID FROM SUPPLIER WHERE STICKER = '00'");
    if (Nameless.isNull())
        throw EError("Не е открит доставчик \"НАЧАЛНО ЗАВЕЖДАНЕ\"!");
    return Nameless.toInt();
}

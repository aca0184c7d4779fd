#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/deliveries/payments/SupplierPayments.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

enum { FreeSaleCorrection = 1, NZOKCorrection = 6 };

const TRecordTable& CorrectionTable()
{
    static const TRecordTable Table{"INV_COR",
                                    {"ID", "DOCUMENT_TYPE_ID", "USER_ID", "DELIVERY_ID", "DOCUMENT_NO",
                                     "DOCUMENT_DATE", "REMARK", "INVOICE_NO", "INVOICE_DATE"}};
    return Table;
}

int FindCorrection(int Type, int DocumentNo)
{
    return GetQueryValue("SELECT ID FROM INV_COR WHERE DOCUMENT_TYPE_ID = :TYPE AND DOCUMENT_NO = :NO",
                         {{"TYPE", Type}, {"NO", DocumentNo}})
        .toInt();
}

void DeleteCorrection(int ID)
{
    CheckHasNoPayments(ID, sdCorrection);
    CorrectionTable().Delete(ID);
    ExecSQL("DELETE FROM SESPA_INV_COR WHERE ID = :ID", {{"ID", ID}});
}

// Refuses a price for a lot that came by a transfer: goods have the price of their first lot.
void RefusePriceOfTransferred(const TCorrectedLot& Lot)
{
    const QVariantList First = GetQueryValue(R"(SELECT DOCUMENT_NO, DEL_TYPE_ID
                                                FROM LOT
                                                WHERE ID = FN_FIRST_LOT(:ID) AND ID <> :ID)",
                                             {{"ID", Lot.DELIVERY_ITEM_ID}})
                                   .toList();
    if (!First.isEmpty())
        throw EError(
            Format("%s\r\nСтоката е дошла с трансфер. Коригирайте цената ѝ в складова разписка № %d (%s), "
                   "с която е доставена.",
                   {Lot.ARTICLE_NAME, First[0], DeliveryTypeName(First[1].toInt())}));
}

} // namespace

TDeliveryCorrectionInvoice::TDeliveryCorrectionInvoice(TDeliveryKind Kind)
    : FDOCUMENT_TYPE_ID(Kind == dkNZOK ? NZOKCorrection : FreeSaleCorrection),
      FUSER_ID(GetCurrentUserID()),
      FDOCUMENT_DATE(N18Now()),
      FINVOICE_DATE(N18Date())
{}

TDeliveryKind TDeliveryCorrectionInvoice::Kind() const
{
    return DOCUMENT_TYPE_ID() == NZOKCorrection ? dkNZOK : dkFreeSale;
}

void TDeliveryCorrectionInvoice::LoadByDocumentNo(int DocumentNo)
{
    SetDOCUMENT_NO(DocumentNo);
    if (CorrectionTable().Load(*this, FindCorrection(DOCUMENT_TYPE_ID(), DocumentNo)))
        SetSespaInvCorTypeID(
            GetQueryValue("SELECT SESPA_INV_COR_TYPE_ID FROM SESPA_INV_COR WHERE ID = :ID", {{"ID", ID()}})
                .toInt());
    SetModified(false);
}

bool TDeliveryCorrectionInvoice::MayCorrectPrices() const
{
    return GeneralOptions->AllowMoreThanOneDelPriceInvCor() ||
           QueryHasRows("SELECT 1 FROM INV_COR_ITEM WHERE INV_COR_ID = :ID AND DELTA_PRICE IS NOT NULL",
                        {{"ID", ID()}}) ||
           !QueryHasRows(R"(SELECT 1 FROM INV_COR C
                            JOIN INV_COR_ITEM I ON I.INV_COR_ID = C.ID
                            WHERE C.DOCUMENT_TYPE_ID = :TYPE AND C.DELIVERY_ID = :DELIVERY AND I.DELTA_PRICE IS NOT NULL)",
                         {{"TYPE", DOCUMENT_TYPE_ID()}, {"DELIVERY", DELIVERY_ID()}});
}

void TDeliveryCorrectionInvoice::SaveHeader()
{
    if (IsModified() && !IsNew())
        ChangeDatabase({lkIssueDocuments}, [this] {
            StoreHeader();
            RefuseDayBeforeDelivery(ID());
        });
}

bool TDeliveryCorrectionInvoice::Save()
{
    const bool Corrects = Lots.CorrectQuantities() || Lots.CorrectPrices();
    if (!Corrects && IsNew())
        return false;
    ChangeDatabase({lkStock, lkIssueDocuments, lkArticles, lkMoves}, [&] {
        if (!RecordExistsByKey("DELIVERY", "ID", DELIVERY_ID()))
            throw EError(
                "Доставката междувременно е изтрита от друго работно място. Корекцията не е записана.");
        if (IsNew() && FindCorrection(DOCUMENT_TYPE_ID(), DOCUMENT_NO())) // stored elsewhere meanwhile
            SetDOCUMENT_NO(NextInvCorNo(DOCUMENT_TYPE_ID()));
        Lots.Stored.RefuseChanges("Корекцията междувременно е променена от друго работно място.\n"
                                  "Затворете я без запис и я отворете отново.");
        QList<TKnownLot> Known;
        for (const TCorrectedLot& Lot : Lots)
            Known.append({Lot.DELIVERY_ITEM_ID, Lot.ARTICLE_ID, AtomicFactor(Lot.Measures)});
        CheckKnownLots(Known);
        QList<int> Moved;
        for (const TCorrectedLot& Lot : Lots)
            if (Lot.CORRECTED_QUANTITY != Lot.OLD_CORRECTED_QUANTITY)
                Moved += Lot.ARTICLE_ID;
        CheckArticlesMayMove(Moved, Kind()); // the articles may be counted just now
        StoreHeader();
        for (const TCorrectedLot& Lot : Lots)
            StoreLine(Lot);
        RefuseDayBeforeDelivery(ID());
        Lots.Stored.SeeAgain();
        if (!Corrects)
            DeleteCorrection(ID());
    });
    return Corrects;
}

void TDeliveryCorrectionInvoice::StoreHeader()
{
    CorrectionTable().Store(*this);
    ExecSQL("UPDATE OR INSERT INTO SESPA_INV_COR (ID, SESPA_INV_COR_TYPE_ID) VALUES (:ID, :TYPE)",
            {{"ID", ID()}, {"TYPE", SespaInvCorTypeID()}});
}

// Stores a line and moves the lot by the difference to the line that is stored now, whoever has stored it.
// Several rows of a lot become one when they change.
void TDeliveryCorrectionInvoice::StoreLine(const TCorrectedLot& Lot) const
{
    const TParams Key{{"CORRECTION", ID()}, {"LOT", Lot.DELIVERY_ITEM_ID}};
    const TParams Line =
        Key + TParams{{"QUANTITY", Lot.CORRECTED_QUANTITY},
                      {"DELTA", Lot.CorrectsPrice() ? QVariant::fromValue(Lot.DELTA_PRICE) : QVariant()}};
    const QString OfLot = " WHERE INV_COR_ID = :CORRECTION AND DELIVERY_ITEM_ID = :LOT";
    const QVariantList Before =
        GetQueryValue("SELECT SUM(QUANTITY), SUM(DELTA_PRICE) FROM INV_COR_ITEM" + OfLot, Key).toList();
    const QVariant Stored = Before.value(0);
    if (Stored == Lot.CORRECTED_QUANTITY && Before.value(1).value<Currency>() == Lot.DELTA_PRICE)
        return;
    if (Stored.isNull() && Lot.CorrectsPrice())
        RefusePriceOfTransferred(Lot);
    if (!Lot.CorrectsQuantity() && !Lot.CorrectsPrice())
        ExecSQL("DELETE FROM INV_COR_ITEM" + OfLot, Key);
    else if (!Stored.isNull()) {
        const QVariant First = GetQueryValue("SELECT MIN(ID) FROM INV_COR_ITEM" + OfLot, Key);
        ExecSQL("DELETE FROM INV_COR_ITEM" + OfLot + " AND ID <> :FIRST_ID",
                Key + TParams{{"FIRST_ID", First}});
        ExecSQL("UPDATE INV_COR_ITEM SET QUANTITY = :QUANTITY, DELTA_PRICE = :DELTA" + OfLot, Line);
    } else
        ExecSQL(
            R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY, OLD_QUANTITY_LEFT, DELTA_PRICE)
               VALUES (NEXT VALUE FOR INV_COR_ITEM_ID, :CORRECTION, :LOT, :QUANTITY, :DELIVERED, :DELTA))",
            Line + TParams{{"DELIVERED", Lot.QUANTITY}});
    const int Taken = Stored.toInt() - Lot.CORRECTED_QUANTITY;
    if (Taken != 0 && !TakeQuantity(Lot.DELIVERY_ITEM_ID, Taken))
        throw EError(Lot.ARTICLE_NAME + "\r\nОставащото количество не може да е отрицателно!\r\nНалични са " +
                     Lot.Text(GetLotQuantityLeft(Lot.DELIVERY_ITEM_ID)) + ". Корекцията не е записана.");
}

void DeleteCorrectionsOf(int DeliveryID)
{
    const auto Corrections = OpenQuery(
        "SELECT ID FROM INV_COR WHERE DELIVERY_ID = :ID AND DOCUMENT_TYPE_ID IN (:FREE_SALE, :FUND)",
        {{"ID", DeliveryID}, {"FREE_SALE", FreeSaleCorrection}, {"FUND", NZOKCorrection}});
    for (; !Corrections->IsEof(); Corrections->Next())
        DeleteCorrection(Corrections->Field("ID").AsInteger());
}

#include "Src/sale/corrections/SaleCorrection.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/Rivals.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/documents/DocumentLogs.h"
#include "Src/core/users/Session.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/counter/saving/SaleRows.h"
#include "Src/fiscal/documents/Storno.h"
#include "Src/fiscal/receipts/PendingReceipt.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/verification/PackScanning.h"

namespace {

const std::vector<TLock> CorrectionLocks{
    lkSales, lkStock, lkSaleCorrections, lkMoves, lkLineVerification, lkCorrectionVerification};

const char NoteIsHeld[] =
    "В системата са открити документи, които не позволяват изтриването на кредитното известие!";

// What the customer still has of a lot part after all other credit notes; 0 when the part is gone.
int CreditableQuantity(int SaleItemID, int NoteID)
{
    return GetQueryValue(R"(SELECT I.GIVEN_QUANTITY + (SELECT COALESCE(SUM(C.DELTA_QUANTITY), 0)
                                                       FROM SALE_COR_ITEM C
                                                       WHERE C.SALE_ITEM_ID = I.ID AND C.SALE_COR_ID <> :NOTE)
                            FROM SALE_ITEM I
                            WHERE I.ID = :ID)",
                         {{"ID", SaleItemID}, {"NOTE", NoteID}})
        .toInt();
}

// Refuses a change that would alter the total of a later note: that counts from what this one has left, and
// its money has been paid out.
void KeepLaterNotes(int SaleID, int NoteID, const std::function<void()>& Change)
{
    const auto Totals = [=] {
        QMap<int, Currency> ByNumber;
        const auto Later =
            OpenQuery(R"(SELECT C.DOCUMENT_NO, (SELECT TOTAL FROM SP_SALE_COR_TOTAL(C.ID)) TOTAL
                         FROM SALE_COR C
                         WHERE C.SALE_ID = :SALE AND C.ID + 0 > :NOTE)",
                      {{"SALE", SaleID}, {"NOTE", NoteID}});
        for (; !Later->IsEof(); Later->Next())
            ByNumber[Later->Field("DOCUMENT_NO").AsInteger()] = Later->Field("TOTAL").AsCurrency();
        return ByNumber;
    };
    const QMap<int, Currency> Before = Totals();
    Change();
    const QMap<int, Currency> After = Totals();
    for (const int No : Before.keys())
        if (After[No] != Before[No])
            throw EError(Format("Това би променило сумата на по-късната корекция № %d към същата продажба.\n"
                                "Изтрийте първо нея или въведете нова корекция.",
                                {No}));
}

} // namespace

void TSaleCorrection::LoadSale(int SaleID)
{
    FSaleKind = GetSaleDocumentKind(SaleID);
    if (FSaleKind == sdkDrugSale && CreditNoteHooks.LoadDrugSale) {
        FSale = CreditNoteHooks.LoadDrugSale(SaleID);
    } else if (!IsOfPrescription()) {
        auto Sale = std::make_unique<TSale>();
        Sale->Load(SaleID);
        FSale = std::move(Sale);
    } else if (CreditNoteHooks.LoadPrescription) {
        FSale = CreditNoteHooks.LoadPrescription(SaleID);
    } else {
        throw EError("Рецептите по НЗОК не могат да се сторнират с тази версия на програмата.");
    }
}

TSaleCorrection::TEarlierNotes TSaleCorrection::ReadEarlierNotes() const
{
    const auto Notes = OpenQuery(R"(SELECT TOTAL, TAX_BASE
                                    FROM SALE_COR
                                    WHERE SALE_ID = :SALE AND ID + 0 < :NOTE)",
                                 {{"SALE", Sale().ID()}, {"NOTE", IsNew() ? INT_MAX : ID}});
    TEarlierNotes Earlier;
    for (; !Notes->IsEof(); Notes->Next()) {
        const Currency Total = Notes->Field("TOTAL").AsCurrency();
        ++Earlier.Count;
        Earlier.Total += Total;
        Earlier.VAT += Total - Notes->Field("TAX_BASE").AsCurrency();
    }
    return Earlier;
}

void TSaleCorrection::LoadItems()
{
    FEarlierNotes = ReadEarlierNotes();
    for (const TSaleLine* Line : Sale().Lines())
        for (const TLotPart* Part : Line->Parts()) {
            TSaleCorrectionItem& Item = Items.Add(std::make_unique<TSaleCorrectionItem>(*this, *Line, *Part));
            Item.Quantity = CreditableQuantity(Part->ID, ID);
            const QVariantList Earlier = GetQueryValue(R"(SELECT SUM(DELTA_QUANTITY), SUM(DELTA_PRICE)
                                                          FROM SALE_COR_ITEM
                                                          WHERE SALE_ITEM_ID = :ITEM AND SALE_COR_ID + 0 < :NOTE)",
                                                       {{"ITEM", Part->ID}, {"NOTE", IsNew() ? INT_MAX : ID}})
                                             .toList();
            Item.QuantityBefore = Part->GivenQuantity() + Earlier[0].toInt();
            Item.EarlierDeltaPrice = Earlier[1].value<Currency>();
            if (IsNew())
                continue;
            const auto Stored =
                OpenQuery("SELECT * FROM SALE_COR_ITEM WHERE SALE_COR_ID = :NOTE AND SALE_ITEM_ID = :ITEM",
                          {{"NOTE", ID}, {"ITEM", Part->ID}});
            if (Stored->IsEmpty())
                continue;
            Item.ID = Stored->Field("ID").AsInteger();
            Item.SetDeltaQuantity(Item.StoredDeltaQuantity = Stored->Field("DELTA_QUANTITY").AsInteger());
            Item.SetDeltaPrice(Item.StoredDeltaPrice = Stored->Field("DELTA_PRICE").AsCurrency());
            Item.Packs.LoadFromDB(Item.ID);
        }
    SetModified(false);
}

void TSaleCorrection::PrepareForSale(int SaleID)
{
    LoadSale(SaleID);
    LoadItems();
}

bool TSaleCorrection::PrepareStorno(int SaleID)
{
    PrepareForSale(SaleID);
    for (int At = Items.Count() - 1; At >= 0; --At)
        if (Items[At].Quantity <= 0)
            Items.Take(At);
    if (IsOfPrescription())
        StornoAll();
    return Items.Count() > 0;
}

void TSaleCorrection::Load(int DocumentNo)
{
    LoadByID(GetQueryValue("SELECT ID FROM SALE_COR WHERE DOCUMENT_NO = :NO", {{"NO", DocumentNo}}).toInt());
}

void TSaleCorrection::LoadByID(int ID)
{
    const auto Rows = OpenQuery(R"(SELECT C.*, A.SESPA_SALE_COR_TYPE_ID
                                   FROM SALE_COR C
                                   LEFT JOIN SESPA_SALE_COR A ON A.ID = C.ID
                                   WHERE C.ID = :ID)",
                                {{"ID", ID}});
    if (Rows->IsEmpty())
        throw EError("Кредитното известие е изтрито от друго работно място.");
    TDataSet& Row = *Rows;
    this->ID = ID;
    UserID = Row["USER_ID"].AsInteger();
    DocumentNo = Row["DOCUMENT_NO"].AsInteger();
    DocumentDate = Row["DOCUMENT_DATE"].AsDateTime();
    InvoiceNo = Row["INVOICE_NO"].Value();
    InvoiceDate = Row["INVOICE_DATE"].AsDateTime();
    Remark = Row["REMARK"].AsString();
    SespaSaleCorTypeID = Row["SESPA_SALE_COR_TYPE_ID"].AsInteger();
    N18Document.Load(ID);
    LoadSale(Row["SALE_ID"].AsInteger());
    LoadItems();
}

void TSaleCorrection::Save()
{
    if (!HasDeltas())
        return Delete();
    ChangeDatabase(CorrectionLocks, [this] {
        QList<TKnownLot> Lots;
        for (const TSaleCorrectionItem& Item : Items)
            if (Item.HasDelta() || Item.ID >= 0)
                Lots.append({Item.Part.DeliveryItemID, Item.Line.Article.ID(), Item.Line.AtomicFactor()});
        CheckKnownLots(Lots);
        if (IsNew())
            InsertHeader();
        else if (!RecordExistsByKey("SALE_COR", "ID", ID))
            throw EError("Кредитното известие междувременно е изтрито от друго работно място.\n"
                         "Откажете този документ и го въведете отново.");
        SaveSespaInfo();
        KeepLaterNotes(Sale().ID(), ID, [this] {
            for (TSaleCorrectionItem& Item : Items) {
                FollowStored(Item);
                if (Item.HasDelta())
                    StoreItem(Item);
                else if (Item.ID >= 0)
                    RemoveItem(Item);
            }
        });
        if (ReadEarlierNotes() != FEarlierNotes)
            throw EError("Междувременно към продажбата е записано друго кредитно известие.\n"
                         "Откажете този документ и го въведете отново.");
        StoreIssuedAmounts();
        SavePacks();
    });
    SetModified(false);
}

// Stores the amounts from which later notes and the list of invoices count.
void TSaleCorrection::StoreIssuedAmounts() const
{
    const TInvoiceTotals Issued = Totals();
    ExecSQL("UPDATE SALE_COR SET TOTAL = :TOTAL, TAX_BASE = :BASE WHERE ID = :ID",
            {{"ID", ID}, {"TOTAL", Issued.Total}, {"BASE", Issued.TaxBase}});
    KeepInvoicedNames(Sale().ID());
}

void TSaleCorrection::InsertHeader()
{
    if (BearsInvoiceNo()) {
        SetUntilRollback(InvoiceNo, DrawInvoiceNo());
        SetUntilRollback(InvoiceDate, N18Now());
    }
    SetUntilRollback(ID, NextID("SALE_COR_ID"));
    DocumentNo = GetMaxValue("DOCUMENT_NO", "SALE_COR") + 1;
    DocumentDate = N18Now();
    ExecSQL(
        R"(INSERT INTO SALE_COR (ID, USER_ID, SALE_ID, DOCUMENT_NO, DOCUMENT_DATE, INVOICE_NO, INVOICE_DATE, REMARK)
           VALUES (:ID, :USER_ID, :SALE_ID, :DOCUMENT_NO, :DOCUMENT_DATE, :INVOICE_NO, :INVOICE_DATE, :REMARK))",
        {{"ID", ID},
         {"USER_ID", UserID},
         {"SALE_ID", Sale().ID()},
         {"DOCUMENT_NO", DocumentNo},
         {"DOCUMENT_DATE", DocumentDate},
         {"INVOICE_NO", InvoiceNo},
         {"INVOICE_DATE", InvoiceNo.isNull() ? QVariant() : InvoiceDate},
         {"REMARK", Remark.isEmpty() ? QVariant() : Remark.left(200)}});
    N18Document.SetN18RegisterDate(DocumentDate);
    N18Document.Insert(ID);
    if (NeedsReceipt()) { // which also marks the sale
        NoteOwedReceipt(ID, dtSaleCor);
        return;
    }
    MarkN18SaleStorned(Sale().ID(), FreesPrescriptionNo());
    ForgetOwedReceipt(Sale().ID()); // it can't be printed any more
}

void TSaleCorrection::SaveSespaInfo() const
{
    ChangeDatabase({}, [this] {
        ExecSQL("UPDATE OR INSERT INTO SESPA_SALE_COR (ID, SESPA_SALE_COR_TYPE_ID) VALUES (:ID, :TYPE_ID)",
                {{"ID", ID}, {"TYPE_ID", SespaSaleCorTypeID}});
    });
}

// Takes over what another till has meanwhile stored in the same note.
void TSaleCorrection::FollowStored(TSaleCorrectionItem& Item) const
{
    const QVariantList Stored = GetQueryValue(R"(SELECT ID, DELTA_QUANTITY, DELTA_PRICE
                                                 FROM SALE_COR_ITEM
                                                 WHERE SALE_COR_ID = :NOTE AND SALE_ITEM_ID = :ITEM)",
                                              {{"NOTE", ID}, {"ITEM", Item.Part.ID}})
                                    .toList();
    const QString Of = " на " + Item.Line.Article.CYR_NAME();
    int Quantity = Item.DeltaQuantity();
    Currency Price = Item.DeltaPrice();
    Settle(Quantity, Item.StoredDeltaQuantity, Stored.value(1).toInt(), "върнатото количество" + Of);
    Settle(Price, Item.StoredDeltaPrice, Stored.value(2).value<Currency>(), "намалението на цената" + Of);
    if (Quantity < 0 && Price < 0) // each till has changed one of the two, and a line has only one of them
        RefuseLaterChange("върнатото" + Of, true);
    Item.SetDeltaQuantity(Quantity);
    Item.SetDeltaPrice(Price);
    SetUntilRollback(Item.ID, Stored.isEmpty() ? -1 : Stored[0].toInt());
}

void TSaleCorrection::StoreItem(TSaleCorrectionItem& Item)
{
    const int Delta = Item.DeltaQuantity();
    const int Creditable = CreditableQuantity(Item.Part.ID, ID);
    if (Creditable < (Delta < 0 ? -Delta : Item.Quantity))
        throw EError(Format(
            "Невъзможна корекцията със %u %s на %s. Вероятно междувременно количеството е коригирано на друго гише.",
            {Delta < 0 ? -Delta : Item.Quantity, Item.MeasureName(), Item.Line.Article.CYR_NAME()}));

    const auto Stored = OpenQuery(
        "SELECT ID, DELTA_QUANTITY FROM SALE_COR_ITEM WHERE SALE_COR_ID = :NOTE AND SALE_ITEM_ID = :ITEM",
        {{"NOTE", ID}, {"ITEM", Item.Part.ID}});
    const bool IsStored = !Stored->IsEmpty();
    if (!TakeQuantity(Item.Part.DeliveryItemID,
                      Delta - (IsStored ? Stored->Field("DELTA_QUANTITY").AsInteger() : 0)))
        throw EError(Format(
            "За позицията '%s' е отразено движение, което не позволява редакцията и в кредитното известие!",
            {Item.Line.Article.CYR_NAME()}));

    SetUntilRollback(Item.ID, IsStored ? Stored->Field("ID").AsInteger() : NextID("SALE_COR_ITEM_ID"));
    SetUntilRollback(Item.StoredDeltaQuantity, Delta);
    SetUntilRollback(Item.StoredDeltaPrice, Item.DeltaPrice());
    ExecSQL(
        R"(UPDATE OR INSERT INTO SALE_COR_ITEM (ID, SALE_COR_ID, SALE_ITEM_ID, DELTA_QUANTITY, DELTA_PRICE)
           VALUES (:ID, :SALE_COR_ID, :SALE_ITEM_ID, :DELTA_QUANTITY, :DELTA_PRICE))",
        {{"ID", Item.ID},
         {"SALE_COR_ID", ID},
         {"SALE_ITEM_ID", Item.Part.ID},
         {"DELTA_QUANTITY", Delta == 0 ? QVariant() : Delta},
         {"DELTA_PRICE", Item.DeltaPrice().IsZero() ? QVariant() : QVariant(Item.DeltaPrice())}});
}

void TSaleCorrection::RemoveItem(TSaleCorrectionItem& Item)
{
    if (!IsTrue(GetQueryValue("SELECT ARES FROM SP_DELETE_SALE_COR_ITEM(:ID)", {{"ID", Item.ID}}).toString()))
        throw EError(Format(
            "За позицията '%s' е отразено движение, което не позволява редакцията и в кредитното известие!",
            {Item.Line.Article.CYR_NAME()}));
    NoteRemoved(Item);
}

void TSaleCorrection::NoteRemoved(TSaleCorrectionItem& Item) const
{
    LogDeletedItem(GetCurrentUserID(), DocumentNo, "кредитно продажба", N18Now(), DocumentDate,
                   Item.Line.Article.CYR_NAME(), Item.StoredDeltaQuantity, Item.MeasureName(),
                   Item.GetStoredTotal());
    SetUntilRollback(Item.ID, -1);
    SetUntilRollback(Item.StoredDeltaQuantity, 0);
    SetUntilRollback(Item.StoredDeltaPrice, 0);
}

void TSaleCorrection::Delete()
{
    if (IsNew())
        return;
    ChangeDatabase(CorrectionLocks, [this] {
        if (BearsInvoiceNo())
            ExecSQL("EXECUTE PROCEDURE SP_DELETE_SALE_COR_INVOICE(:NO, :USER_ID)",
                    {{"NO", InvoiceNo}, {"USER_ID", GetCurrentUserID()}});
        QVariantList Answer;
        KeepLaterNotes(Sale().ID(), ID, [&] {
            Answer =
                GetQueryValue("SELECT ARES, ASALE_COR_ITEM_ID FROM SP_DELETE_SALE_COR(:ID)", {{"ID", ID}})
                    .toList();
        });
        const bool IsDeleted = IsTrue(Answer[0].toString());
        for (TSaleCorrectionItem& Item : Items)
            if (IsDeleted && Item.ID >= 0)
                NoteRemoved(Item);
            else if (!IsDeleted && Item.ID == Answer[1].toInt())
                throw EError(Format(
                    "За позицията '%s' е отразено движение, което не позволява изтриването и от кредитното известие!",
                    {Item.Line.Article.CYR_NAME()}));
        if (!IsDeleted)
            throw EError(NoteIsHeld);
        ForgetOwedReceipt(ID, dtSaleCor);
    });
    ID = -1;
    InvoiceNo = {};
}

void TSaleCorrection::SavePacks()
{
    ChangeDatabase({lkLineVerification, lkCorrectionVerification}, [this] {
        for (TSaleCorrectionItem& Item : Items)
            if (Item.StoredDeltaQuantity < 0 && Item.Packs.ItemsCount() > 0) {
                OnRollback([&Packs = Item.Packs, Before = Item.Packs] { Packs = Before; });
                Item.Packs.SaveToDB(Item.ID);
            }
    });
}

void TSaleCorrection::RegisterPacks()
{
    if (IsNew() || !IsEMVSVerifyOn(pdSaleCor) || !Sale().HasEMVSItems())
        return;
    SendEMVSPendingPacks(pdSaleCor, ID);
    for (TSaleCorrectionItem& Item : Items)
        if (Item.ID >= 0)
            Item.Packs.LoadFromDB(Item.ID);
}

bool HasLaterBatchMovements(int DeliveryItemID, const QDateTime& Moment)
{
    constexpr int Sales = 2, IssueDocuments = 3;
    return QueryHasRows(
        R"(SELECT FIRST 1 LINE_ID
           FROM STOCK_MOVE
           WHERE LOT_ID = :LOT AND MOVED_AT > :MOMENT AND SOURCE IN (:SALES, :ISSUES))",
        {{"LOT", DeliveryItemID}, {"MOMENT", Moment}, {"SALES", Sales}, {"ISSUES", IssueDocuments}});
}

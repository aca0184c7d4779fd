#include "Src/counter/document/SaleDocument.h"

#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Failures.h"

namespace {

struct TPartOfLine {
    TSaleLine* Line = nullptr;
    TLotPart* Part = nullptr;
};

TPartOfLine FindStoredPart(const QList<TSaleLine*>& Lines, int SaleItemID)
{
    for (TSaleLine* Line : Lines)
        for (TLotPart* Part : Line->Parts())
            if (Part->ID == SaleItemID)
                return {Line, Part};
    throw EError("Продажбата току-що е променена от друго работно място. Отворете я отново.");
}

} // namespace

void TSaleDocument::LoadDocument(int ID)
{
    const auto Rows =
        OpenQuery(R"(SELECT S.*, (SELECT COUNT(*) FROM SALE_COR C WHERE C.SALE_ID = S.ID) CORRECTIONS
                     FROM SALE S
                     WHERE S.ID = :ID)",
                  {{"ID", ID}});
    if (Rows->IsEmpty())
        throw EError(Format("Не съществува продажба с ID=%d !", {ID}));

    TDataSet& Row = *Rows;
    ClearDocument();
    FID = ID;
    SeeStoredRows();
    FUserID = Row["USER_ID"].AsInteger();
    FDocumentNo = Row["DOCUMENT_NO"].AsInteger();
    FSaleDate = Row["SALE_DATE"].AsDateTime();
    FIsTicketPrinted = Row["IS_TICKET_PRINTED"].AsBoolean();
    FIsTaxed = Row["IS_TAXED"].AsBoolean();
    if (!Row["INVOICE_NO"].IsNull()) {
        FInvoiceNo = Row["INVOICE_NO"].AsInt64();
        FInvoiceDate = Row["INVOICE_DATE"].AsDateTime();
    }
    FDiscount = Row["DISCOUNT"].AsFloat();
    SetDiscountMethodNumber(Row["DISCOUNT_METHOD"].AsInteger());
    FRounding = Row["ROUNDING"].AsInteger();
    SetPaymentTypeNumber(Row["PAYMENT_TYPE_ID"].AsInteger());
    FPaymentDate = Row["PAYMENT_DATE"].AsDate();
    HasCorrection = Row["CORRECTIONS"].AsInteger() > 0;
    IsCreatedNew = false;
    Customer.Load(Row["CUSTOMER_ID"].AsInteger());
    N18Document.Load(ID);
}

// Notes what is stored of the sale now. Its goods may also change without it: they get another lot, or their
// article another pack.
void TSaleDocument::SeeStoredRows()
{
    FStoredRows.See({"SALE"}, ID());
    FStoredRows.See(
        {"SALE_ITEM", "SALE_ID", {"DELIVERY_ITEM_ID", "GIVEN_QUANTITY", "UNIT_SALE_PRICE", "DISCOUNT"}},
        ID());
}

void TSaleDocument::KnowStoredRows()
{
    FStoredRows.IsEmpty() ? SeeStoredRows() : FStoredRows.SeeAgain();
}

bool TSaleDocument::FollowOthers()
{
    if (IsNew() || FStoredRows.Changes().isEmpty())
        return false;
    if (!RecordExistsByKey("SALE", "ID", ID()))
        throw EError("Продажбата е изтрита от друго работно място. Затворете я без запис.");
    const auto Stays = std::tuple(IsCreatedNew, EntryKey);
    for (const int SaleID = ID();;)
        try {
            LoadAgain(SaleID);
            break;
        } catch (const EError& Failure) { // half a sale, or none, must not stay in its window
            if (!IsLostConnection(Failure))
                throw;
            AwaitConnection();
        }
    std::tie(IsCreatedNew, EntryKey) = Stays;
    return true;
}

void TSaleDocument::NoteReceipt(bool IsPrinted)
{
    const bool WasModified = IsModified();
    SetIsTicketPrinted(IsPrinted);
    SetModified(WasModified);
    if (IsPrinted) // otherwise the mark would pass for another till's change
        Insist([this] { ChangeDatabase({}, [this] { KnowStoredRows(); }); });
}

void TSaleDocument::RefuseRivals() const
{
    const QVariantList Now =
        GetQueryValue(R"(SELECT S.IS_TICKET_PRINTED, (SELECT COUNT(*) FROM SALE_COR WHERE SALE_ID = S.ID)
                         FROM SALE S
                         WHERE S.ID = :ID)",
                      {{"ID", ID()}})
            .toList();
    if (Now.isEmpty())
        return;
    const char* What =
        !IsTicketPrinted() && IsTrue(Now[0].toString())
            ? "Фискалният бон на продажбата е отпечатан" // maybe from here, as a receipt that was left open
        : !HasCorrection && Now[1].toInt() > 0 ? "Продажбата е сторнирана от друго работно място"
        : !FStoredRows.Changes().isEmpty() ? "Продажбата е променена от друго работно място"
                                           : nullptr;
    if (What)
        throw EError(QString(What) + ", докато беше отворена тук.\n"
                                     "Затворете я без запис и я отворете отново, за да я видите каквато е.");
}

void TSaleDocument::LoadLineDetails()
{
    const QList<TSaleLine*> All = Lines();
    const auto Rows = OpenQuery(R"(
        SELECT I.ID, U.ID SUBSTITUTION, U.ARTICLE_ID, U.SEQUENCE_ID, U.SUBSTITUTION_TYPE, U.SUBSTITUTION_REASON,
               (SELECT COUNT(*) FROM EMVS_SALE_ITEM_INFO P WHERE P.SALE_ITEM_ID = I.ID) PACKS
        FROM SALE_ITEM I
        LEFT JOIN SALE_ITEM_SUBSTITUTION U ON U.ID = I.ID
        WHERE I.SALE_ID = :ID)",
                                {{"ID", ID()}});
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        const auto [Line, Part] = FindStoredPart(All, Row["ID"].AsInteger());
        if (Row["PACKS"].AsInteger() > 0)
            Line->EMVSInfo.LoadFromDB(Part->ID, false);
        if (Row["SUBSTITUTION"].IsNull())
            continue;
        Line->SetIsSubstitution(true);
        Line->SetSubstitutedArticleID(Row["ARTICLE_ID"].AsInteger());
        Line->SetSubstitutedSequenceID(Row["SEQUENCE_ID"].AsString());
        Line->SetSubstitutionType(Row["SUBSTITUTION_TYPE"].AsString());
        Line->SetSubstitutionReason(Row["SUBSTITUTION_REASON"].AsString());
    }
    for (const TCardProgramme Programme : CardProgrammes)
        if (HasContract(Programme))
            LoadCard(Programme);
    for (TSaleLine* Line : All)
        Line->SetModified(false);
}

void TSaleDocument::LoadCard(TCardProgramme Programme)
{
    const auto Rows = OpenQuery(R"(SELECT S.CARD_NUMBER, I.*
                                   FROM FUND_SALE S
                                   LEFT JOIN FUND_SALE_ITEM I ON I.SALE_ID = S.ID AND I.FUND_ID = S.FUND_ID
                                   WHERE S.ID = :ID AND S.FUND_ID = :FUND)",
                                {{"ID", ID()}, {"FUND", int(Programme)}});
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        SetCustomerCard(Programme, Row["CARD_NUMBER"].AsString());
        if (Row["ID"].IsNull())
            continue;
        const auto [Line, Part] = FindStoredPart(Lines(), Row["ID"].AsInteger());
        Part->CardDiscount = Row["DISCOUNT"].AsFloat();
        Part->ProgrammeDiscountSum = Row["USP_DISCOUNT_SUM"].AsCurrency();
        Line->Card = {.Programme = Programme,
                      .ProductCode = Row["PRODUCT_CODE"].AsString(),
                      .StandardDiscount = Row["STANDARD_ARTICLE_DISCOUNT"].AsFloat(),
                      .USPDiscountSum = Part->ProgrammeDiscountSum,
                      .MaxPackQuantity = int(Row["MAX_PACK_QUANTITY"].AsFloat())};
    }
}

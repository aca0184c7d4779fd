// What the recovery file keeps of a sale, its lines and their parts. Each has
// one list of values, which is both written and read. Their order is the file's
// format: a local variable that nobody reads only holds its place there.

#include "Library/streams/PassValues.h"
#include "Src/sale/model/RetailSale.h"

namespace {

// Passes the columns of a grid. Those that are read are dropped.
void PassColumns(auto& Stream, const TPropFieldDefs& Columns)
{
    int Left = int(Columns.size());
    PassAll(Stream, Left);
    for (int At = 0; At < Left; ++At) {
        TPropFieldDef Column = IsReading<decltype(Stream)> ? TPropFieldDef() : Columns[At];
        int Kind = int(Column.Kind);
        PassAll(Stream, Column.Name, Kind, Column.Size, Column.Required);
    }
}

// Add(Owner) makes the object for each row that is read.
void PassRows(auto& Stream, auto& Owner, auto& Rows, const auto& Add)
{
    int Count = Rows.Count();
    PassAll(Stream, Count);
    for (int At = 0; At < Count; ++At)
        if constexpr (IsReading<decltype(Stream)>)
            PassAll(Stream, *Add(Owner));
        else
            PassAll(Stream, Rows[At]);
}

// Each card programme has its own places in a line's record. Those of other programmes stay empty.
TCardTerms TermsOf(const TSaleLine& Line, TCardProgramme Programme)
{
    return Line.IsCardItem(Programme) ? Line.Card : TCardTerms();
}

void PassCardProduct(auto& Stream, TCardTerms& Card, TCardProgramme Programme)
{
    bool IsSet = Card.Programme != cpNone;
    PassAll(Stream, IsSet, Card.StandardDiscount, Card.ProductCode);
    Card.Programme = IsSet ? Programme : cpNone;
}

void PassCardGrant(auto& Stream, TCardTerms& Card)
{
    PassAll(Stream, Card.MaxPackQuantity, TAsFloat{Card.USPDiscountSum});
}

// Passes values that older records lack: such a record ends before them.
void PassIfThere(const std::function<void()>& PassThem)
{
    try {
        PassThem();
    } catch (const EInvalidValue&) {
    }
}

void PassLine(auto& Stream, auto& L)
{
    const auto SetArticle = [](auto& Line, int ID) {
        if (!Line.SetArticle(ID) && ID != -1)
            throw EInvalidValue();
    };
    const auto SetMeasure = [](auto& Line, int ID) {
        if (IndexOfMeasure(Line.Article.Measures(), ID) >= 0)
            Line.SetMeasureID(ID);
    };
    const auto SetWarning = [](auto& Line, int State) {
        if (State >= 0 && State <= 3)
            Line.ExpiryWarningState = State;
    };
    int GridRow = -1;
    TArticleMeasure Measure = L.Measure(); // only written: names and factor come from the article
    Currency Reserved;
    PassAll(Stream, TThroughSetter{L, L.Article.ID(), SetArticle}, GridRow,
            TThroughSetter{L, L.MeasureID(), SetMeasure}, Measure.Name, Measure.ShortName, Measure.Factor,
            PASSED(L, Quantity), Reserved, L.AvgUnitSalePrice, L.QuantityLeft, L.QuantityLeftNZOK,
            L.NotDistributed, TThroughSetter{L, L.ExpiryWarningState, SetWarning});
    PassColumns(Stream, L.DeliverySales.FieldDefs());
    PassRows(Stream, L, L.DeliverySales, [](auto& Line) { return &Line.AddDeliverySale(); });

    bool IsModified = L.IsModified();
    TCardTerms Pfizer = TermsOf(L, cpPfizer), Merz = TermsOf(L, cpMerz);
    PassAll(Stream, IsModified);
    PassCardProduct(Stream, Pfizer, cpPfizer);
    PassAll(Stream, PASSED(L, IsStorned), PASSED(L, MKB), PASSED(L, Period));
    PassCardGrant(Stream, Pfizer);
    PassCardProduct(Stream, Merz, cpMerz);
    PassCardGrant(Stream, Merz);
    PassAll(Stream, L.EMVSInfo);
    PassIfThere([&] {
        PassAll(Stream, PASSED(L, IsSubstitution), PASSED(L, SubstitutedArticleID),
                PASSED(L, SubstitutedSequenceID), PASSED(L, SubstitutionType), PASSED(L, SubstitutionReason));
    });
    if constexpr (IsReading<decltype(Stream)>) {
        L.Card = Pfizer.Programme != cpNone ? Pfizer : Merz;
        L.SetModified(IsModified);
    }
}

} // namespace

void TDeliverySale::PassRecord(auto& Stream, auto& P)
{
    // These three are only written here: the line reads its own.
    bool IsStorned = P.FLine->IsStorned();
    QString MKB = P.FLine->MKB();
    int Period = P.FLine->Period();
    double Pfizer = P.FLine->IsCardItem(cpPfizer) ? P.CardDiscount : 0;
    double Merz = P.FLine->IsCardItem(cpMerz) ? P.CardDiscount : 0;
    PassAll(Stream, P.FDiscount, P.FUnitSalePrice, P.ID, P.DeliveryItemID, P.FGivenQuantity, P.ParcelNo,
            P.ExpiryDate, P.InvoiceNo, P.InvoiceDate, P.Supplier, P.FTotalPrice, P.DocumentNo, P.VAT,
            TAsFloat{P.BuyPrice}, TAsFloat{P.SupplierUnitPriceVAT}, Pfizer, IsStorned, MKB,
            P.PrescribedQuantity, TAsFloat{P.UnitReimbPrice}, Period, TAsFloat{P.ProgrammeDiscountSum}, Merz);
    if constexpr (IsReading<decltype(Stream)>)
        P.CardDiscount = std::max(Pfizer, Merz);
}

void TDeliverySale::WriteToStream(TDVWriter& Writer) const
{
    PassRecord(Writer, *this);
}

void TDeliverySale::ReadFromStream(TDVReader& Reader)
{
    PassRecord(Reader, *this);
    if (FGivenQuantity <= 0 || FUnitSalePrice < 0)
        throw EInvalidValue();
}

void TSaleItem::WriteToStream(TDVWriter& Writer) const
{
    PassLine(Writer, *this);
}

void TSaleItem::ReadFromStream(TDVReader& Reader)
{
    PassLine(Reader, *this);
}

void TSale::PassRecord(auto& Stream, auto& S)
{
    const auto SetDiscount = [](auto& Sale, double Percent) { Sale.SetDiscountAsIs(Percent); };
    const auto SetIsNew = [](auto& Sale, bool IsNew) {
        if (IsNew)
            Sale.SetID(-1);
    };
    int GridRow = -1;
    QString PaymentName;     // only the database knows it, and the file is written when that can't be reached
    int UserID = S.UserID(); // only written: the sale belongs to the user who goes on with it
    PassAll(Stream, S.Doctor, S.Customer, GridRow, PASSED(S, IsTicketPrinted), PASSED(S, IsTaxed),
            PASSED(S, SaleDate), TThroughSetter{S, S.Discount(), SetDiscount},
            PASSED(S, DiscountMethodNumber), PASSED(S, PaymentTypeNumber), PaymentName,
            PASSED(S, PaymentDate), PASSED(S, ID), UserID, PASSED(S, DocumentNo), PASSED(S, InvoiceNo),
            PASSED(S, InvoiceDate), PASSED(S, PatientAge), PASSED(S, Remark), PASSED(S, PrescriptionNo),
            PASSED(S, PrescriptionDate));
    PassColumns(Stream, S.Items.FieldDefs());
    PassAll(Stream, S.EditItem());
    if constexpr (IsReading<decltype(Stream)>)
        S.Items.Clear();
    PassRows(Stream, S, S.Items,
             [](auto& Sale) { return &Sale.Items.Add(std::make_unique<TSaleItem>(Sale)); });

    bool IsModified = S.IsModified();
    PassAll(Stream, S.HasCorrection, IsModified, TThroughSetter{S, S.IsNew(), SetIsNew},
            PASSED(S, PfizerCustomerCard), PASSED(S, IsVeteranSale), PASSED(S, AmbSheetNo),
            PASSED(S, AmbSheetPrescrNo), PASSED(S, PatientBookletNo));
    PassIfThere([&] {
        int DeletedPacks = 0; // none: saving finds the packs of deleted lines itself
        QString Pack;
        PassAll(Stream, PASSED(S, PharmacistUIN), PASSED(S, MerzCustomerCard), PASSED(S, LoyaltyEventID),
                PASSED(S, PartnerOrderID), DeletedPacks);
        for (; DeletedPacks > 0; --DeletedPacks)
            PassAll(Stream, Pack);
        PassAll(Stream, S.N18Document, PASSED(S, SIndex), PASSED(S, SIndexPrevDate),
                PASSED(S, SespaCountryCode), PASSED(S, SespaExportPlannedDate), PASSED(S, LoyaltyDiscountSum),
                PASSED(S, LoyaltyDiscountSumEventID), PASSED(S, LoyaltySaleRemark), PASSED(S, InvoiceRemark),
                S.FAdditionalDiscountAdded, // the lines have this discount already
                PASSED(S, IsAdditionalDiscountAdded), S.UseSaveTimeAsSaleDate, PASSED(S, Rounding));
    });
    if constexpr (IsReading<decltype(Stream)>)
        S.SetModified(IsModified);
}

void TSale::WriteToStream(TDVWriter& Writer) const
{
    PassRecord(Writer, *this);
}

void TSale::ReadFromStream(TDVReader& Reader)
{
    PassRecord(Reader, *this);
    Doctor.Load(Doctor.ID()); // the doctor's window saves at once, so the database knows at least as much
}

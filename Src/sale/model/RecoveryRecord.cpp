// What the recovery file keeps of a sale, its lines and their parts. The order of the values is the file's
// format; those that the reader passes over hold their places in it.

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"
#include "Src/sale/model/RetailSale.h"

namespace {

void WriteColumns(TDVWriter& Writer, const TPropFieldDefs& Columns)
{
    Writer.WriteInteger(int(Columns.size()));
    for (const TPropFieldDef& Column : Columns) {
        Writer.WriteString(Column.Name);
        Writer.WriteInteger(int(Column.Kind));
        Writer.WriteInteger(Column.Size);
        Writer.WriteBoolean(Column.Required);
    }
}

void SkipColumns(TDVReader& Reader)
{
    for (int Left = Reader.ReadInteger(); Left > 0; --Left) {
        Reader.ReadString();
        Reader.ReadInteger();
        Reader.ReadInteger();
        Reader.ReadBoolean();
    }
}

// Each programme has its places in a line's record; those of the others stay empty.
TCardTerms TermsOf(const TSaleLine& Line, TCardProgramme Programme)
{
    return Line.IsCardItem(Programme) ? Line.Card : TCardTerms();
}

void WriteCardProduct(TDVWriter& Writer, const TCardTerms& Card)
{
    Writer.WriteBoolean(Card.Programme != cpNone);
    Writer.WriteFloat(Card.StandardDiscount);
    Writer.WriteString(Card.ProductCode);
}

void WriteCardGrant(TDVWriter& Writer, const TCardTerms& Card)
{
    Writer.WriteInteger(Card.MaxPackQuantity);
    Writer.WriteFloat(Card.USPDiscountSum.ToDouble());
}

TCardTerms ReadCardProduct(TDVReader& Reader, TCardProgramme Programme)
{
    TCardTerms Card{Reader.ReadBoolean() ? Programme : cpNone};
    Card.StandardDiscount = Reader.ReadFloat();
    Card.ProductCode = Reader.ReadString();
    return Card;
}

void ReadCardGrant(TDVReader& Reader, TCardTerms& Card)
{
    Card.MaxPackQuantity = Reader.ReadInteger();
    Card.USPDiscountSum = Currency(Reader.ReadFloat());
}

// A record from before these values existed ends without them.
void ReadIfThere(const std::function<void()>& Read)
{
    try {
        Read();
    } catch (const EInvalidValue&) {
    }
}

} // namespace

void TDeliverySale::WriteToStream(TDVWriter& Writer) const
{
    Writer.WriteFloat(FDiscount);
    Writer.WriteCurrency(FUnitSalePrice);
    Writer.WriteInteger(ID);
    Writer.WriteInteger(DeliveryItemID);
    Writer.WriteInteger(FGivenQuantity);
    Writer.WriteString(ParcelNo);
    Writer.WriteDate(ExpiryDate);
    Writer.WriteString(InvoiceNo);
    Writer.WriteDate(InvoiceDate);
    Writer.WriteString(Supplier);
    Writer.WriteCurrency(FTotalPrice);
    Writer.WriteInteger(DocumentNo);
    Writer.WriteFloat(VAT);
    Writer.WriteFloat(BuyPrice.ToDouble());
    Writer.WriteFloat(SupplierUnitPriceVAT.ToDouble());
    Writer.WriteFloat(FLine->IsCardItem(cpPfizer) ? CardDiscount : 0);
    Writer.WriteBoolean(FLine->IsStorned());
    Writer.WriteString(FLine->MKB());
    Writer.WriteInteger(PrescribedQuantity);
    Writer.WriteFloat(UnitReimbPrice.ToDouble());
    Writer.WriteInteger(FLine->Period());
    Writer.WriteFloat(ProgrammeDiscountSum.ToDouble());
    Writer.WriteFloat(FLine->IsCardItem(cpMerz) ? CardDiscount : 0);
}

void TDeliverySale::ReadFromStream(TDVReader& Reader)
{
    FDiscount = Reader.ReadFloat();
    FUnitSalePrice = Reader.ReadCurrency();
    ID = Reader.ReadInteger();
    DeliveryItemID = Reader.ReadInteger();
    FGivenQuantity = Reader.ReadInteger();
    ParcelNo = Reader.ReadString();
    ExpiryDate = Reader.ReadDate().date();
    InvoiceNo = Reader.ReadString();
    InvoiceDate = Reader.ReadDate().date();
    Supplier = Reader.ReadString();
    FTotalPrice = Reader.ReadCurrency();
    DocumentNo = Reader.ReadInteger();
    VAT = Reader.ReadFloat();
    BuyPrice = Currency(Reader.ReadFloat());
    SupplierUnitPriceVAT = Currency(Reader.ReadFloat());
    CardDiscount = Reader.ReadFloat();
    Reader.ReadBoolean(); // the storno mark, the diagnosis and the period come again with the line
    Reader.ReadString();
    PrescribedQuantity = Reader.ReadInteger();
    UnitReimbPrice = Currency(Reader.ReadFloat());
    Reader.ReadInteger();
    ProgrammeDiscountSum = Currency(Reader.ReadFloat());
    CardDiscount = std::max(CardDiscount, Reader.ReadFloat());
    if (FGivenQuantity <= 0 || FUnitSalePrice < 0)
        throw EInvalidValue();
}

void TSaleItem::WriteToStream(TDVWriter& Writer) const
{
    Writer.WriteInteger(Article.ID());
    Writer.WriteInteger(-1); // the current row of the grid
    Writer.WriteInteger(MeasureID());
    Writer.WriteString(Measure().Name);
    Writer.WriteString(Measure().ShortName);
    Writer.WriteInteger(Measure().Factor);
    Writer.WriteInteger(Quantity());
    Writer.WriteCurrency(0); // reserved
    Writer.WriteCurrency(AvgUnitSalePrice);
    Writer.WriteInteger(QuantityLeft);
    Writer.WriteInteger(QuantityLeftNZOK);
    Writer.WriteBoolean(NotDistributed);
    Writer.WriteInteger(ExpiryWarningState);
    WriteColumns(Writer, DeliverySales.FieldDefs());
    Writer.WriteInteger(DeliverySales.Count());
    for (const TDeliverySale& Part : DeliverySales)
        Part.WriteToStream(Writer);
    Writer.WriteBoolean(IsModified());
    WriteCardProduct(Writer, TermsOf(*this, cpPfizer));
    Writer.WriteBoolean(IsStorned());
    Writer.WriteString(MKB());
    Writer.WriteInteger(Period());
    WriteCardGrant(Writer, TermsOf(*this, cpPfizer));
    WriteCardProduct(Writer, TermsOf(*this, cpMerz));
    WriteCardGrant(Writer, TermsOf(*this, cpMerz));
    EMVSInfo.WriteToStream(Writer);
    Writer.WriteBoolean(IsSubstitution());
    Writer.WriteInteger(SubstitutedArticleID());
    Writer.WriteString(SubstitutedSequenceID());
    Writer.WriteString(SubstitutionType());
    Writer.WriteString(SubstitutionReason());
}

void TSaleItem::ReadFromStream(TDVReader& Reader)
{
    const int ArticleID = Reader.ReadInteger();
    if (!SetArticle(ArticleID) && ArticleID != -1)
        throw EInvalidValue();
    Reader.ReadInteger();
    if (const int ID = Reader.ReadInteger(); IndexOfMeasure(Article.Measures(), ID) >= 0)
        SetMeasureID(ID);
    Reader.ReadString(); // the names and the factor of the measure are the article's
    Reader.ReadString();
    Reader.ReadInteger();
    SetQuantity(Reader.ReadInteger());
    Reader.ReadCurrency();
    AvgUnitSalePrice = Reader.ReadCurrency();
    QuantityLeft = Reader.ReadInteger();
    QuantityLeftNZOK = Reader.ReadInteger();
    NotDistributed = Reader.ReadBoolean();
    if (const int State = Reader.ReadInteger(); State >= 0 && State <= 3)
        ExpiryWarningState = State;
    SkipColumns(Reader);
    for (int Left = Reader.ReadInteger(); Left > 0; --Left)
        AddDeliverySale().ReadFromStream(Reader);
    const bool WasModified = Reader.ReadBoolean();
    TCardTerms Pfizer = ReadCardProduct(Reader, cpPfizer);
    SetIsStorned(Reader.ReadBoolean());
    SetMKB(Reader.ReadString());
    SetPeriod(Reader.ReadInteger());
    ReadCardGrant(Reader, Pfizer);
    TCardTerms Merz = ReadCardProduct(Reader, cpMerz);
    ReadCardGrant(Reader, Merz);
    Card = Pfizer.Programme != cpNone ? Pfizer : Merz;
    EMVSInfo.ReadFromStream(Reader);
    ReadIfThere([&] {
        SetIsSubstitution(Reader.ReadBoolean());
        SetSubstitutedArticleID(Reader.ReadInteger());
        SetSubstitutedSequenceID(Reader.ReadString());
        SetSubstitutionType(Reader.ReadString());
        SetSubstitutionReason(Reader.ReadString());
    });
    SetModified(WasModified);
}

void TSale::WriteToStream(TDVWriter& Writer) const
{
    Doctor.WriteToStream(Writer);
    Customer.WriteToStream(Writer);
    Writer.WriteInteger(-1); // the row that the grid is adding
    Writer.WriteBoolean(IsTicketPrinted());
    Writer.WriteBoolean(IsTaxed());
    Writer.WriteDate(SaleDate());
    Writer.WriteFloat(Discount());
    Writer.WriteInteger(DiscountMethod());
    Writer.WriteInteger(PaymentType());
    Writer.WriteString({}); // its name, which only the database knows: this is written when that is lost
    Writer.WriteDate(PaymentDate());
    Writer.WriteInteger(ID());
    Writer.WriteInteger(UserID());
    Writer.WriteInteger(DocumentNo());
    Writer.WriteVariant(InvoiceNo());
    Writer.WriteDate(InvoiceDate());
    Writer.WriteFloat(PatientAge());
    Writer.WriteString(Remark());
    Writer.WriteInteger(PrescriptionNo());
    Writer.WriteDate(PrescriptionDate());
    WriteColumns(Writer, Items.FieldDefs());
    EditItem().WriteToStream(Writer);
    Writer.WriteInteger(Items.Count());
    for (const TSaleItem& Line : Items)
        Line.WriteToStream(Writer);
    Writer.WriteBoolean(HasCorrection);
    Writer.WriteBoolean(IsModified());
    Writer.WriteBoolean(IsNew());
    Writer.WriteString(PfizerCustomerCard());
    Writer.WriteBoolean(IsVeteranSale());
    Writer.WriteString(AmbSheetNo());
    Writer.WriteString(AmbSheetPrescrNo());
    Writer.WriteString(PatientBookletNo());

    Writer.WriteString(PharmacistUIN());
    Writer.WriteString(MerzCustomerCard());
    Writer.WriteInteger(LoyaltyEventID());
    Writer.WriteInteger(PartnerOrderID());
    Writer.WriteInteger(0); // packs of deleted lines: the save finds them itself
    N18Document.WriteToStream(Writer);
    Writer.WriteInteger(SIndex());
    Writer.WriteDate(SIndexPrevDate());
    Writer.WriteString(SespaCountryCode());
    Writer.WriteDate(SespaExportPlannedDate());
    Writer.WriteCurrency(LoyaltyDiscountSum());
    Writer.WriteInteger(LoyaltyDiscountSumEventID());
    Writer.WriteString(LoyaltySaleRemark());
    Writer.WriteString(InvoiceRemark());
    Writer.WriteFloat(AdditionalDiscountAdded());
    Writer.WriteBoolean(IsAdditionalDiscountAdded());
    Writer.WriteBoolean(UseSaveTimeAsSaleDate);
}

void TSale::ReadFromStream(TDVReader& Reader)
{
    Doctor.ReadFromStream(Reader);
    Doctor.Load(Doctor.ID()); // his window saves at once, so the database knows at least as much
    Customer.ReadFromStream(Reader);
    Reader.ReadInteger();
    SetIsTicketPrinted(Reader.ReadBoolean());
    SetIsTaxed(Reader.ReadBoolean());
    SetSaleDate(Reader.ReadDate());
    SetDiscountAsIs(Reader.ReadFloat());
    SetDiscountMethod(Reader.ReadInteger());
    SetPaymentType(Reader.ReadInteger());
    Reader.ReadString();
    SetPaymentDate(Reader.ReadDate().date());
    SetID(Reader.ReadInteger());
    Reader.ReadInteger(); // the sale is that of the user who goes on with it
    SetDocumentNo(Reader.ReadInteger());
    SetInvoiceNo(Reader.ReadVariant());
    SetInvoiceDate(Reader.ReadDate());
    SetPatientAge(Reader.ReadFloat());
    SetRemark(Reader.ReadString());
    SetPrescriptionNo(Reader.ReadInteger());
    SetPrescriptionDate(Reader.ReadDate().date());
    SkipColumns(Reader);
    EditItem().ReadFromStream(Reader);
    Items.Clear();
    for (int Left = Reader.ReadInteger(); Left > 0; --Left)
        Items.Add(std::make_unique<TSaleItem>(*this)).ReadFromStream(Reader);
    HasCorrection = Reader.ReadBoolean();
    const bool WasModified = Reader.ReadBoolean();
    if (Reader.ReadBoolean())
        SetID(-1);
    SetPfizerCustomerCard(Reader.ReadString());
    SetIsVeteranSale(Reader.ReadBoolean());
    SetAmbSheetNo(Reader.ReadString());
    SetAmbSheetPrescrNo(Reader.ReadString());
    SetPatientBookletNo(Reader.ReadString());

    ReadIfThere([&] {
        SetPharmacistUIN(Reader.ReadString());
        SetMerzCustomerCard(Reader.ReadString());
        SetLoyaltyEventID(Reader.ReadInteger());
        SetPartnerOrderID(Reader.ReadInteger());
        for (int Left = Reader.ReadInteger(); Left > 0; --Left)
            Reader.ReadString();
        N18Document.ReadFromStream(Reader);
        SetSIndex(Reader.ReadInteger());
        SetSIndexPrevDate(Reader.ReadDate());
        SetSespaCountryCode(Reader.ReadString());
        SetSespaExportPlannedDate(Reader.ReadDate());
        SetLoyaltyDiscountSum(Reader.ReadCurrency());
        SetLoyaltyDiscountSumEventID(Reader.ReadInteger());
        SetLoyaltySaleRemark(Reader.ReadString());
        SetInvoiceRemark(Reader.ReadString());
        FAdditionalDiscountAdded = Reader.ReadFloat(); // the lines have it already
        SetIsAdditionalDiscountAdded(Reader.ReadBoolean());
        UseSaveTimeAsSaleDate = Reader.ReadBoolean();
    });
    SetModified(WasModified);
}

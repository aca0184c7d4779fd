#include "Src/special-sales/drugs/DrugSale.h"

#include "Src/core/codes/Identifiers.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/counter/saving/SalePaper.h"
#include "Src/sale/model/SaleArithmetic.h"
#include "Src/settings/AppGeneralOptions.h"

const QString DrugSaleStands = R"(
    EXISTS (SELECT 1
            FROM SALE_ITEM I
            WHERE I.SALE_ID = DS.ID
              AND I.GIVEN_QUANTITY > (SELECT COALESCE(-SUM(C.DELTA_QUANTITY), 0)
                                      FROM SALE_COR_ITEM C
                                      WHERE C.SALE_ITEM_ID = I.ID)))";

namespace {

// Selects the other sales that are numbered together with this one.
const QString SameRegister = R"(
    FROM DRUG_SALE DS
    LEFT JOIN SALE S ON S.ID = DS.ID
    WHERE DS.ID <> :ID AND EXTRACT(YEAR FROM S.SALE_DATE) BETWEEN :FROM_YEAR AND :TO_YEAR AND )";

TParams RegisterOf(const TDrugSale& Sale)
{
    const bool IsYearly = GeneralOptions->ResetDrugSaleDocNoCounterEveryYear();
    const int Year = Sale.SaleDate().date().year();
    return {{"ID", Sale.ID()}, {"FROM_YEAR", IsYearly ? Year : 1}, {"TO_YEAR", IsYearly ? Year : 9999}};
}

QVariant TextOrNull(const QString& Text)
{
    return Text.isEmpty() ? QVariant() : Text;
}

} // namespace

TDrugSale::TDrugSale()
{
    for (auto& Place : FItems)
        Place = std::make_unique<TDrugSaleItem>(*this);
    FPrescriptionDate = SaleDate().date();
    FDispenserUIN = GetUserUIN(UserID());
    SetDiscount(GeneralOptions->SALE_STANDARD_DISCOUNT().ToDouble());
    SetModified(false);
}

TDrugSale::TDrugSale(int ID) : TDrugSale()
{
    Load(ID);
}

void TDrugSale::LoadAgain(int SaleID)
{
    for (const auto& Line : FItems)
        Line->Clear();
    Load(SaleID);
}

void TDrugSale::Load(int ID)
{
    const auto Form = OpenQuery("SELECT * FROM DRUG_SALE WHERE ID = :ID", {{"ID", ID}});
    if (Form->IsEmpty())
        throw EError(Format("Не съществува продажба с ID=%u !", {ID}));
    LoadDocument(ID);
    TDataSet& Head = *Form;
    FDrugSaleTypeID = Head["DRUG_TYPE_ID"].AsInteger();
    FPrescriptionDate = Head["PRESCRIPTION_DATE"].AsDate();
    FFormNo = Head["FORM_NO"].AsString();
    FSaleDocNo = FStoredDocNo = Head["SALE_DOC_NO"].AsInteger();
    FDispenserUIN = Head["DISPENSER_UIN"].AsString();
    if (!Head["DOCTOR_ID"].IsNull())
        Doctor.Load(Head["DOCTOR_ID"].AsInteger());

    const auto Rows = OpenQuery(R"(SELECT I.*, P.PARCEL_NO, P.EXPIRY_DATE
                                   FROM SALE_ITEM I
                                   LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
                                   LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
                                   WHERE I.SALE_ID = :ID
                                   ORDER BY I.ID)",
                                {{"ID", ID}});
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        const auto Place = std::ranges::find_if(FItems, [&Row](const auto& Line) {
            return !Line->HasArticle() || Line->Article.ID() == Row["ARTICLE_ID"].AsInteger();
        });
        Check(Place != FItems.end(), "A special form holds three medicines at most");
        (*Place)->AddStoredPart(Row);
    }
    LoadLineDetails();
    SetModified(false);
}

QList<TSaleLine*> TDrugSale::Lines() const
{
    QList<TSaleLine*> Filled;
    for (const auto& Line : FItems)
        if (Line->HasArticle())
            Filled.append(Line.get());
    return Filled;
}

void TDrugSale::DeleteItem(int Index)
{
    std::rotate(FItems.begin() + Index, FItems.begin() + Index + 1, FItems.end());
    FItems.back()->Clear();
    SetModified(true);
}

void TDrugSale::ChangeDiscountMethod(TDiscountMethod Method)
{
    std::array<double, ItemsCount> Percents{};
    for (int Index = 0; Index < ItemsCount; ++Index)
        Percents.at(Index) = DiscountBy(Method, Item(Index).Discount());
    TSaleDocument::ChangeDiscountMethod(Method);
    for (int Index = 0; Index < ItemsCount; ++Index)
        Item(Index).SetDiscount(Percents.at(Index));
}

Currency TDrugSale::WithSaleDiscount(Currency Amount) const
{
    return ToCents(Currency(Discounted(Amount, Discount(), DiscountMethod())));
}

Currency TDrugSale::GetTotalPrice() const
{
    return WithSaleDiscount(SumOf(FItems, &TDrugSaleItem::GetTotalPrice));
}

Currency TDrugSale::GetTotalPriceNoVAT() const
{
    return TaxBaseOf(*this, TaxedAmounts(*this), GetTotalPrice());
}

bool TDrugSale::IsSaleDocNoUsed() const
{
    return QueryHasRows("SELECT 1" + SameRegister + "DS.SALE_DOC_NO = :NO AND " + DrugSaleStands,
                        RegisterOf(*this) + TParams{{"NO", SaleDocNo()}});
}

void TDrugSale::AssignNextSaleDocNo()
{
    if (!GeneralOptions->ResetDrugSaleDocNoCounterEveryYear())
        return SetSaleDocNo(GetMaxValue("SALE_DOC_NO", "DRUG_SALE") + 1);
    const QVariant Last = GetQueryValue("SELECT FIRST 1 DS.SALE_DOC_NO" + SameRegister + DrugSaleStands +
                                            " ORDER BY DS.SALE_DOC_NO DESC",
                                        RegisterOf(*this));
    SetSaleDocNo(Last.toInt() + 1);
}

// Numbers the sale anew if need be: another till may have taken the number since the window showed it, or
// somebody has renumbered the register.
void TDrugSale::StoreOwnHeader(bool IsNew)
{
    if (!IsNew && SaleDocNo() == FStoredDocNo)
        SetSaleDocNo(
            GetQueryValue("SELECT SALE_DOC_NO FROM DRUG_SALE WHERE ID = :ID", {{"ID", ID()}}).toInt());
    if ((IsNew && SaleDocNo() < 1) || IsSaleDocNoUsed())
        AssignNextSaleDocNo();
    ExecSQL(R"(UPDATE OR INSERT INTO DRUG_SALE (ID, DOCTOR_ID, DRUG_TYPE_ID, PRESCRIPTION_DATE, FORM_NO,
                                                SALE_DOC_NO, DISPENSER_UIN)
               VALUES (:ID, :DOCTOR_ID, :DRUG_TYPE_ID, :PRESCRIPTION_DATE, :FORM_NO, :SALE_DOC_NO, :DISPENSER_UIN))",
            {{"ID", ID()},
             {"DOCTOR_ID", Doctor.ID() < 0 ? QVariant() : Doctor.ID()},
             {"DRUG_TYPE_ID", DrugSaleTypeID()},
             {"PRESCRIPTION_DATE", PrescriptionDate()},
             {"FORM_NO", TextOrNull(FormNo())},
             {"SALE_DOC_NO", SaleDocNo()},
             {"DISPENSER_UIN", TextOrNull(DispenserUIN())}});
    FStoredDocNo = SaleDocNo();
}

bool TDrugSale::Redistribute(TSaleLine& Line)
{
    return static_cast<TDrugSaleItem&>(Line).DistributeAnew();
}

TReceiptSource TDrugSale::Receipt() const
{
    TReceiptSource Source = ReceiptHeader(EReceiptKind::DrugSale);
    for (const auto& Line : FItems) {
        if (!Line->HasArticle())
            continue;
        TReceiptLine Printed = Line->ReceiptLine();
        Printed.Quantity = Line->Quantity();
        Printed.Gross = Line->PriceNoDiscount();
        Printed.Total = Line->GetTotalPrice();
        Printed.Discount = Line->Discount();
        Source.Lines.append(Printed);
    }
    return Source;
}

void TDrugSale::PrintInvoice()
{
    PrintSaleInvoice(*this, "Директна продажба (опиати)");
}

void TDrugSale::PrintPrescriptionForm()
{
    PrintPrescriptionBlank(*this, "Бланка за печат на рец. за опиати");
}

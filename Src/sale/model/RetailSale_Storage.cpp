#include "Src/sale/model/RetailSale.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/counter/saving/SalePaper.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/sale/model/SaleArithmetic.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

const TRecordTable InvoiceInfoRow{"SALE_INVOICE_INFO", {"ID", "INVOICE_REMARK=InvoiceRemark"}};
const TRecordTable VeteranRow{"VETERAN_SALE",
                              {"ID", "IS_VETERAN_SALE=IsVeteranSale", "AMB_SHEET_NO=AmbSheetNo",
                               "AMB_SHEET_PRESCR_NO=AmbSheetPrescrNo",
                               "PATIENT_BOOKLET_NO=PatientBookletNo"}};
const TRecordTable ExtInfoRow{"SALE_EXT_INFO", {"ID", "S_INDEX=SIndex"}};
const TRecordTable ExportRow{
    "SESPA_SALE", {"ID", "COUNTRY_CODE=SespaCountryCode", "EXPORT_PLANNED_DATE=SespaExportPlannedDate"}};
const TRecordTable PartnerRow{"PARTNER_SALE", {"ID", "PARTNER_ORDER_ID=PartnerOrderID"}};

// The prescriptions that are numbered together with this sale's; the sale itself is not among them.
const QString SameSeries = R"(
    FROM SALE S
    INNER JOIN PRESCRIPTION_SALE P ON P.ID = S.ID
    LEFT JOIN VETERAN_SALE V ON V.ID = S.ID
    LEFT JOIN CUSTOMER_ADD C ON C.ID = S.CUSTOMER_ID
    LEFT JOIN VETERAN_GROUP G ON G.ID = COALESCE(V.VETERAN_GROUP_ID, C.VETERAN_GROUP_ID)
    WHERE S.SALE_TYPE_ID + 0 = 1 AND S.ID <> :ID
      AND S.SALE_DATE + 0 >= :START_DATE AND S.SALE_DATE + 0 < :END_DATE
      AND COALESCE(V.IS_VETERAN_SALE, 'F') = :IS_VETERAN_SALE
      AND COALESCE(G.NHIF_CATEGORY, 0) BETWEEN :FROM_CATEGORY AND :TO_CATEGORY)";

TParams SeriesOf(const TSale& Sale)
{
    std::pair Categories{INT_MIN, INT_MAX};
    if (Sale.IsVeteranSale() && GeneralOptions->UseIndependentNumberingVetAndVPIPrescr())
        Categories = Sale.Customer.VeteranCategory() == vcVeteran ? std::pair{1, 1} : std::pair{2, 3};
    const QDateTime NewYear = QDate(Sale.SaleDate().date().year(), 1, 1).startOfDay();
    return {{"ID", Sale.ID()},
            {"START_DATE", NewYear},
            {"END_DATE", NewYear.addYears(1)},
            {"IS_VETERAN_SALE", Sale.IsVeteranSale()},
            {"FROM_CATEGORY", Categories.first},
            {"TO_CATEGORY", Categories.second}};
}

} // namespace

void TSale::AssignNextPrescriptionNo()
{
    const QVariant Last = GetQueryValue(
        "SELECT MAX(P.PRESCRIPTION_NO)" + SameSeries + " AND P.PRESCRIPTION_NO > 0", SeriesOf(*this));
    SetPrescriptionNo(Last.toInt() + 1);
}

void TSale::NumberForNewYear()
{
    if (Doctor.ID() >= 0)
        AssignNextPrescriptionNo();
}

std::optional<QDateTime> TSale::PrescriptionNoUsedOn() const
{
    const QVariant Date = GetQueryValue("SELECT S.SALE_DATE" + SameSeries + " AND P.PRESCRIPTION_NO = :NO",
                                        SeriesOf(*this) + TParams{{"NO", PrescriptionNo()}});
    return Date.isNull() ? std::nullopt : std::optional(Date.toDateTime());
}

void TSale::Save(const std::function<void()>& AlsoStore)
{
    SaveSaleDocument(*this, AlsoStore);
}

void TSale::StoreOwnHeader(bool IsNew)
{
    const auto Keep = [&](const TRecordTable& Table, bool HasRow) {
        if (HasRow)
            Table.StoreRow(*this);
        else if (!IsNew)
            Table.Delete(ID());
    };
    SetInvoiceRemark(InvoiceRemark().left(200));
    Keep(InvoiceInfoRow, !InvoiceNo().isNull() || !InvoiceRemark().isEmpty());
    Keep(VeteranRow, IsVeteranSale());
    Keep(ExtInfoRow, IsVeteranSale());
    Keep(ExportRow, !SespaCountryCode().isEmpty());
    if (LoyaltyDiscountSum() > 0)
        InsertLoyaltySale();
    StoreMixedPayments(IsNew);
    StorePrescription();
}

void TSale::StoreMixedPayments(bool IsNew)
{
    if (!IsNew)
        ExecSQL("DELETE FROM SALE_MIXED_PAYMENT WHERE SALE_ID = :ID", {{"ID", ID()}});
    if (PaymentType() != ptMixed)
        return;
    MixedPaymentsInfo.SetSaleTotalPrice(GetTotalPrice()); // other lots may have brought other prices
    for (const TSaleMixedPayment& Payment : MixedPaymentsInfo.Payments())
        ExecSQL(R"(INSERT INTO SALE_MIXED_PAYMENT (ID, SALE_ID, PAYMENT_TYPE_ID, PAYMENT_AMOUNT)
                   VALUES (NEXT VALUE FOR SALE_MIXED_PAYMENT_ID, :SALE_ID, :PAYMENT_TYPE_ID, :PAYMENT_AMOUNT))",
                {{"SALE_ID", ID()},
                 {"PAYMENT_TYPE_ID", int(Payment.PaymentTypeID)},
                 {"PAYMENT_AMOUNT", Payment.PaymentAmount}});
}

void TSale::StorePrescription()
{
    const bool HasDoctor = Doctor.ID() >= 0;
    if (HasDoctor) {
        SetPrescriptionNo(std::max(PrescriptionNo(), 1));
        if (PrescriptionNoUsedOn())
            AssignNextPrescriptionNo();
    }
    const auto WithDoctor = [HasDoctor](const QVariant& Value) { return HasDoctor ? Value : QVariant(); };
    ExecSQL(R"(UPDATE OR INSERT INTO PRESCRIPTION_SALE (ID, DOCTOR_ID, REMARK, PATIENT_AGE, PRESCRIPTION_NO,
                                                        PRESCRIPTION_DATE, PHARMACIST_UIN)
               VALUES (:ID, :DOCTOR_ID, :REMARK, :PATIENT_AGE, :PRESCRIPTION_NO, :PRESCRIPTION_DATE, :PHARMACIST_UIN))",
            {{"ID", ID()},
             {"DOCTOR_ID", WithDoctor(Doctor.ID())},
             {"REMARK", Remark().left(255)},
             {"PATIENT_AGE", PatientAge()},
             {"PRESCRIPTION_NO", WithDoctor(PrescriptionNo())},
             {"PRESCRIPTION_DATE", WithDoctor(PrescriptionDate())},
             {"PHARMACIST_UIN", PharmacistUIN()}});
}

void TSale::InsertLoyaltySale() const
{
    ExecSQL(
        R"(UPDATE OR INSERT INTO LOYALTY_SALE (ID, LOYALTY_EVENT_ID, LOYALTY_DISCOUNT_SUM, LOYALTY_POINTS_GENERATED,
                                     LOYALTY_DISCOUNT_SUM_EVENT_ID)
           VALUES (:ID, :EVENT, :DISCOUNT_SUM, :POINTS, :DISCOUNT_EVENT))",
        {{"ID", ID()},
         {"EVENT", LoyaltyEventID() < 0 ? QVariant() : LoyaltyEventID()}, // not registered yet
         {"DISCOUNT_SUM", LoyaltyDiscountSum()},
         {"POINTS", LoyaltyPointsGenerated()},
         {"DISCOUNT_EVENT", LoyaltyDiscountSumEventID() < 0 ? QVariant() : LoyaltyDiscountSumEventID()}});
}

void TSale::InsertPartnerSale() const
{
    PartnerRow.StoreRow(*this);
}

void TSale::Load(int ID, bool WithPriceRules)
{
    Check(Items.Count() == 0, "A sale is loaded into an empty one");
    LoadDocument(ID);
    for (const TRecordTable* Table : {&InvoiceInfoRow, &VeteranRow, &ExtInfoRow, &ExportRow, &PartnerRow})
        Table->Load(*this, ID);

    const auto Prescription = OpenQuery("SELECT * FROM PRESCRIPTION_SALE WHERE ID = :ID", {{"ID", ID}});
    if (TDataSet& Row = *Prescription; !Row.IsEmpty()) {
        if (!Row["DOCTOR_ID"].IsNull())
            Doctor.Load(Row["DOCTOR_ID"].AsInteger());
        FPrescriptionNo = Row["PRESCRIPTION_NO"].AsInteger();
        FPrescriptionDate =
            Row["PRESCRIPTION_DATE"].IsNull() ? SaleDate().date() : Row["PRESCRIPTION_DATE"].AsDate();
        FPharmacistUIN = Row["PHARMACIST_UIN"].AsString();
        FPatientAge = Row["PATIENT_AGE"].AsFloat();
        FRemark = Row["REMARK"].AsString();
    }
    const auto Loyalty = OpenQuery("SELECT * FROM LOYALTY_SALE WHERE ID = :ID", {{"ID", ID}});
    if (TDataSet& Row = *Loyalty; !Row.IsEmpty()) {
        if (!Row["LOYALTY_EVENT_ID"].IsNull())
            FLoyaltyEventID = Row["LOYALTY_EVENT_ID"].AsInteger();
        FLoyaltyDiscountSum = Row["LOYALTY_DISCOUNT_SUM"].AsCurrency();
        FLoyaltyPointsGenerated = Row["LOYALTY_POINTS_GENERATED"].AsFloat();
        if (!Row["LOYALTY_DISCOUNT_SUM_EVENT_ID"].IsNull())
            FLoyaltyDiscountSumEventID = Row["LOYALTY_DISCOUNT_SUM_EVENT_ID"].AsInteger();
    }

    LoadItems();
    LoadLineDetails();
    if (PaymentType() == ptMixed)
        LoadMixedPayments();
    ApplyPriceRules = WithPriceRules;
    SetModified(false);
}

void TSale::LoadAgain(int SaleID)
{
    const bool WithPriceRules = ApplyPriceRules;
    Clear();
    ApplyPriceRules = WithPriceRules;
    Doctor.Clear();
    Load(SaleID, WithPriceRules);
    Items.Refresh();
}

void TSale::LoadItems()
{
    const auto Rows = OpenQuery(R"(
        SELECT I.*, L.BUY_PRICE, L.SUPPLIER_UNIT_PRICE, L.VAT DELIVERY_ITEM_VAT, P.PARCEL_NO, P.EXPIRY_DATE,
               D.DOCUMENT_NO, D.INVOICE_NO, D.INVOICE_DATE, S.NAME SUPPLIER,
               V.PRESCRIBED_QUANTITY, V.MKB, V.UNIT_REIMBURSATION_PRICE, V.PERIOD
        FROM SALE_ITEM I
        LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
        LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
        LEFT JOIN VET_PRESCR_ITEM V ON V.ID = I.ID
        WHERE I.SALE_ID = :ID
        ORDER BY I.ID)",
                                {{"ID", ID()}});
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        TSaleItem* Line = FindItemByArticleID(Row["ARTICLE_ID"].AsInteger());
        if (!Line) {
            Line = &Items.Add(std::make_unique<TSaleItem>(*this));
            Line->SetArticle(Row["ARTICLE_ID"].AsInteger());
            if (const int MeasureID = Row["MEASURE_ID"].AsInteger();
                IndexOfMeasure(Line->Article.Measures(), MeasureID) >= 0)
                Line->SetMeasureID(MeasureID);
        }
        Line->AddDeliverySale().LoadFromQuery(Row);
        Line->SetQuantity(Line->DistributedQuantity());
        Line->SetIsStorned(Row["IS_STORNED"].AsBoolean());
        Line->SetMKB(Row["MKB"].AsString());
        Line->SetPeriod(Row["PERIOD"].AsInteger());
        Line->AvgUnitSalePrice =
            SumOf(Line->DeliverySales, &TDeliverySale::UnitSalePrice) / Line->DeliverySales.Count();
    }
}

void TSale::LoadMixedPayments()
{
    MixedPaymentsInfo.SetSaleTotalPrice(GetTotalPrice());
    const auto Rows =
        OpenQuery("SELECT * FROM SALE_MIXED_PAYMENT WHERE SALE_ID = :ID ORDER BY ID", {{"ID", ID()}});
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
        if (const TPaymentType Type{Row["PAYMENT_TYPE_ID"].AsInteger()}; Type != ptCash) // cash is the rest
            MixedPaymentsInfo.SetPayment(Type, Row["PAYMENT_AMOUNT"].AsCurrency());
    MixedPaymentsInfo.RemoveZeroPayments();
}

bool VoidN18SaleById(int SaleID)
{
    TSale Sale;
    Sale.Load(SaleID);
    return VoidN18Sale(Sale);
}

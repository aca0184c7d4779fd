#include "Src/nzok-prescriptions/model/Prescription.h"

#include "Platform/values/Format.h"
#include "Src/core/CutoverDates.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/CompressedBlob.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/nzok-prescriptions/model/FundNomenclature.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

TParams YearOf(const TPrescription& Prescription)
{
    return {{"ID", Prescription.ID()}, {"YEAR", Prescription.SaleDate().date().year()}};
}

QVariant NullUnless(bool Holds, const QVariant& Value)
{
    return Holds ? Value : QVariant();
}

} // namespace

std::optional<QDateTime> TPrescription::PrescriptionNoUsedOn() const
{
    const QVariant Date = GetQueryValue(R"(SELECT S.SALE_DATE
                                           FROM PRESCRIPTION P
                                           JOIN SALE S ON S.ID = P.ID + 0
                                           WHERE P.SALE_YEAR = :YEAR AND P.PRESCRIPTION_NO = :NUMBER AND P.ID <> :ID
                                             AND S.SALE_TYPE_ID + 0 = 2)",
                                        YearOf(*this) + TParams{{"NUMBER", PrescriptionNo()}});
    return Date.isNull() ? std::nullopt : std::optional(Date.toDateTime());
}

void TPrescription::AssignNextPrescriptionNo()
{
    const QVariant Last = GetQueryValue(R"(SELECT FIRST 1 PRESCRIPTION_NO
                                           FROM PRESCRIPTION
                                           WHERE SALE_YEAR = :YEAR AND ID <> :ID
                                           ORDER BY SALE_YEAR DESC, PRESCRIPTION_NO DESC)",
                                        YearOf(*this));
    SetPrescriptionNo(std::max(Last.toInt(), 0) + 1);
}

void TPrescription::Save(const std::function<void()>& AlsoStore)
{
    SaveSaleDocument(*this, AlsoStore);
}

bool TPrescription::Redistribute(TSaleLine& Line)
{
    auto& Item = static_cast<TPrescriptionItem&>(Line);
    if (!Item.ExecuteQuantityDistribution())
        return false;
    Item.ConvertGeneralStoreDeliveries(); // saving goes on at once, and needs all goods in the fund's store
    Recalculate();                        // the lots may give less than before
    return true;
}

void TPrescription::StoreOwnHeader(bool IsNew)
{
    Check(Doctor.ID() >= 0, "Why is the doctor not loaded ?!?");
    OnRollback([this, Number = PrescriptionNo(), StoredNo = FStoredNo, Booklet = PatientBookletID()] {
        FPrescriptionNo = Number;
        FStoredNo = StoredNo;
        FPatientBookletID = Booklet;
    });
    if (!IsNew && PrescriptionNo() == FStoredNo) // others may have renumbered the prescriptions meanwhile
        SetPrescriptionNo(
            GetQueryValue("SELECT PRESCRIPTION_NO FROM PRESCRIPTION WHERE ID = :ID", {{"ID", ID()}}).toInt());
    const bool IsNumberFreed = !IsNew && N18Mode && PrescriptionNo() == 0; // a storno frees the number
    if (!IsNumberFreed && (PrescriptionNo() < 0 || PrescriptionNoExists()))
        AssignNextPrescriptionNo();
    if (PrescriptionTypeID() != fbChronic)
        FPartID = 0;
    if (PatientBookletID() < 0)
        FPatientBookletID = GetOrCreatePatientBookletID(PatientBookletNo());
    StorePrescriptionRow(IsNew);
    FStoredNo = PrescriptionNo();

    const TParams Key{{"ID", ID()}};
    ExecSQL(R"(UPDATE OR INSERT INTO PRESCRIPTION_ADD (ID, IS_CHECKED, PHARMACIST_UIN, REMARK)
               VALUES (:ID, :IS_CHECKED, :PHARMACIST_UIN, :REMARK))",
            Key + TParams{{"IS_CHECKED", IsChecked()},
                          {"PHARMACIST_UIN", PharmacistUIN()},
                          {"REMARK", NullUnless(!Remark().isEmpty(), Remark().left(2000))}});
    ExecSQL("UPDATE OR INSERT INTO SALE_EXT_INFO (ID, S_INDEX) VALUES (:ID, :S_INDEX)",
            Key + TParams{{"S_INDEX", SIndex()}});

    if (!IsNew)
        ExecSQL("DELETE FROM PRESCRIPTION_PROTOCOL WHERE PRESCRIPTION_ID = :ID", Key);
    if (HasProtocol() && !PatientProtocol.IsNew())
        ExecSQL(R"(INSERT INTO PRESCRIPTION_PROTOCOL (ID, PRESCRIPTION_ID, PATIENT_PROTOCOL_ID)
                   VALUES (NEXT VALUE FOR PRESCRIPTION_PROTOCOL_ID, :ID, :PROTOCOL))",
                Key + TParams{{"PROTOCOL", PatientProtocol.ID()}});

    if (!EPrescriptionBarcode().isEmpty() && !EPrescriptionRawData().isEmpty())
        ExecSQL(
            "UPDATE OR INSERT INTO E_PRESCRIPTION (ID, BARCODE, RAW_DATA) VALUES (:ID, :BARCODE, :RAW_DATA)",
            Key + TParams{{"BARCODE", EPrescriptionBarcode().left(50)},
                          {"RAW_DATA", CompressedBlob(EPrescriptionRawData())}});
    else if (!IsNew)
        ExecSQL("DELETE FROM E_PRESCRIPTION WHERE ID = :ID", Key);

    Receiver.SetID(ID());
    Receiver.Save();
}

void TPrescription::StorePrescriptionRow(bool IsNew)
{
    const TFundBlank Type = PrescriptionTypeID();
    const bool IsSpecialForm = Type == fbYellow || Type == fbGreen;
    const bool NamesProtocol = SaleDate().date() >= CutoverDate20090601
                                   ? HasProtocol()
                                   : Type == fbOldProtocolA || Type == fbOldProtocolB;
    ExecSQL(R"(
        UPDATE OR INSERT INTO PRESCRIPTION (ID, DOCTOR_ID, PRESCRIPTION_TYPE_ID, PRESCRIPTION_DATE, PRESCRIPTION_NO,
                                            PROTOCOL_TYPE_ID, PROTOCOL_NO, PROTOCOL_DATE, FORM_NO, BLANK_RECIPIENT_EGN,
                                            PRESCRIPTION_PERIOD, AMB_SHEET_NO, AMB_SHEET_PRESCR_NO, PART_ID,
                                            DISP_DATE_PREV_PART, PATIENT_BOOKLET_ID)
        VALUES (:ID, :DOCTOR, :BLANK, :WRITTEN, :NUMBER, :PROTOCOL_TYPE, :PROTOCOL_NO, :PROTOCOL_DATE, :FORM_NO,
                :RECIPIENT, :PERIOD, :SHEET_NO, :NO_IN_SHEET, :PART, :PREVIOUS_PART, :BOOKLET))",
            {{"ID", ID()},
             {"DOCTOR", Doctor.ID()},
             {"BLANK", int(Type)},
             {"WRITTEN", PrescriptionDate()},
             {"NUMBER", PrescriptionNo()},
             {"PROTOCOL_TYPE", ProtocolTypeID()},
             {"PROTOCOL_NO", NullUnless(NamesProtocol, ProtocolNo())},
             {"PROTOCOL_DATE", NullUnless(NamesProtocol, ProtocolDate())},
             {"FORM_NO", NullUnless(IsSpecialForm && !FormNo().isEmpty(), FormNo())},
             {"RECIPIENT", BlankRecipientEGN()},
             {"PERIOD", NullUnless(!IsNew || !IsSpecialForm, PrescriptionPeriod())},
             {"SHEET_NO", AmbSheetNo()},
             {"NO_IN_SHEET", AmbSheetPrescrNo()},
             {"PART", PartID()},
             {"PREVIOUS_PART", NullUnless(DispDatePrevPart() < SaleDate().date(), DispDatePrevPart())},
             {"BOOKLET", PatientBookletID()}});
}

void TPrescription::Load(int ID)
{
    Clear();
    LoadDocument(ID);
    LoadHeader();
    Receiver.Load(ID);
    LoadItems();
    LoadLineDetails();
    Recalculate({.WarnOnly = true});
    SetModified(false);
}

std::unique_ptr<TPrescription> LoadPrescription(int SaleID)
{
    auto Prescription = std::make_unique<TPrescription>();
    Prescription->Load(SaleID);
    return Prescription;
}

void TPrescription::LoadHeader()
{
    const auto Rows = OpenQuery(R"(
        SELECT P.*, A.PHARMACIST_UIN, A.REMARK, COALESCE(A.IS_CHECKED, 'T') IS_CHECKED, X.S_INDEX, E.BARCODE,
               E.RAW_DATA, L.PATIENT_PROTOCOL_ID
        FROM PRESCRIPTION P
        LEFT JOIN PRESCRIPTION_ADD A ON A.ID = P.ID
        LEFT JOIN SALE_EXT_INFO X ON X.ID = P.ID
        LEFT JOIN E_PRESCRIPTION E ON E.ID = P.ID
        LEFT JOIN PRESCRIPTION_PROTOCOL L ON L.PRESCRIPTION_ID = P.ID
        WHERE P.ID = :ID)",
                                {{"ID", ID()}});
    if (Rows->IsEmpty())
        throw EError(Format("Не съществува продажба с ID=%u !", {ID()}));

    TDataSet& Row = *Rows;
    const auto DateOf = [&](const char* Column) {
        return Row[Column].IsNull() ? SaleDate().date() : Row[Column].AsDate();
    };
    FPrescriptionTypeID = TFundBlank(Row["PRESCRIPTION_TYPE_ID"].AsInteger());
    FPrescriptionNo = FStoredNo = Row["PRESCRIPTION_NO"].AsInteger();
    FPrescriptionDate = DateOf("PRESCRIPTION_DATE");
    FPrescriptionPeriod = Row["PRESCRIPTION_PERIOD"].IsNull() ? GetDefaultPrescriptionPeriod()
                                                              : Row["PRESCRIPTION_PERIOD"].AsInteger();
    FFormNo = Row["FORM_NO"].AsString();
    FPartID = Row["PART_ID"].AsInteger();
    FDispDatePrevPart = DateOf("DISP_DATE_PREV_PART");
    FSIndex = Row["S_INDEX"].AsInteger();
    FAmbSheetNo = Row["AMB_SHEET_NO"].AsString();
    FAmbSheetPrescrNo = Row["AMB_SHEET_PRESCR_NO"].AsString();
    FProtocolTypeID = std::max(Row["PROTOCOL_TYPE_ID"].AsInteger(), NoProtocol);
    FProtocolNo = Row["PROTOCOL_NO"].AsString();
    FProtocolDate = DateOf("PROTOCOL_DATE");
    FBlankRecipientEGN = Row["BLANK_RECIPIENT_EGN"].AsString().trimmed();
    FIsChecked = Row["IS_CHECKED"].AsBoolean();
    FPharmacistUIN = Row["PHARMACIST_UIN"].AsString();
    FRemark = Row["REMARK"].AsString();
    FEPrescriptionBarcode = Row["BARCODE"].AsString();
    FEPrescriptionRawData = GetDecompressedBlobText(Row["RAW_DATA"].AsBytes());

    Doctor.Load(Row["DOCTOR_ID"].AsInteger());
    LoadPatientBooklet(Row["PATIENT_BOOKLET_ID"].IsNull() ? -1 : Row["PATIENT_BOOKLET_ID"].AsInteger());
    if (HasProtocol() && !Row["PATIENT_PROTOCOL_ID"].IsNull())
        PatientProtocol.LoadByID(Row["PATIENT_PROTOCOL_ID"].AsInteger());
}

void TPrescription::LoadItems()
{
    const auto Rows = OpenQuery(R"(
        SELECT I.*, P.PRESCRIBED_QUANTITY, P.MKB, P.UNIT_REIMBURSATION_PRICE, P.PERIOD,
               L.STICKER, L.BUY_PRICE, L.SUPPLIER_UNIT_PRICE, L.VAT LOT_VAT, B.PARCEL_NO, B.EXPIRY_DATE,
               S.IS_SPECIAL
        FROM SALE_ITEM I
        JOIN PRESCRIPTION_ITEM P ON P.ID = I.ID
        LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
        LEFT JOIN PARCEL B ON B.ID = L.PARCEL_ID
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
        WHERE I.SALE_ID = :ID
        ORDER BY I.ID)",
                                {{"ID", ID()}});
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        TPrescriptionItem* Item = FindItemByArticle(Row["ARTICLE_ID"].AsInteger());
        if (!Item) {
            Check(Items().size() < LineCount, "A prescription has three articles at most");
            Item = &GetItem(int(Items().size()));
            Item->LoadFromQuery(Row);
            Item->SetDiseaseName(GetDiseaseNameByMKB(Item->MKB(), SaleDate().date()));
        }
        TRpDelivery& Part =
            Item->AddDelivery({.ID = Row["DELIVERY_ITEM_ID"].AsInteger(),
                               .ParcelNo = Row["PARCEL_NO"].AsString(),
                               .ExpiryDate = Row["EXPIRY_DATE"].AsDate(),
                               .SalePrice = Item->UnitSalePrice() + Item->UnitReimbursationPrice(),
                               .BuyPrice = Row["BUY_PRICE"].AsCurrency(),
                               .SupplierUnitPrice = Row["SUPPLIER_UNIT_PRICE"].AsCurrency(),
                               .VAT = Row["LOT_VAT"].AsFloat()});
        Part.ID = Row["ID"].AsInteger();
        Part.Sticker = Row["STICKER"].AsString();
        Part.SetGivenQuantity(Row["GIVEN_QUANTITY"].AsInteger());
        Item->SetGivenQuantity(Item->DistributedQuantity());
        if (GeneralOptions->UseSpecialSupplierForNZOKPrescr() && Row["IS_SPECIAL"].AsBoolean())
            FIsSpecialPrescription = true;
    }
}

#include "Src/customers/record/Customer.h"

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"

// A customer as the recovery files of documents hold him. The values came in three generations, and a stream
// may end after any of them. The later two hold booleans as the texts T and F. Nothing new is added: the
// record of a sale goes on behind its customer, and a stored one is loaded again anyway.

namespace {

TRecordTable StreamedRun(const char* Properties)
{
    return {"CUSTOMER", QString(Properties).split(' ')};
}

const TRecordTable StreamedBuyer = StreamedRun(
    "ID PID IID Discount DiscountNZOK Address BarcodeBook Bulstat Tel PatientEGN RecipientName Barcode "
    "CompanyName CompanyAddress TaxNo Name RecipientPassportNo RecipientPassportDate MOL RecipientEGN VatID");
const TRecordTable StreamedPatient =
    StreamedRun("SocialStatus NumberOfChildren Diagnosis Description MaternityTypeID BookLetNo");
const TRecordTable StreamedForeigner = StreamedRun(
    "EUIID CountryCode CertificateType CountryIDNo CertificateNumber LastName PersonalIDNo FirstName "
    "MiddleName DateOfBirth IssueDate ValidFromDate ValidToDate Sex");
const TRecordTable StreamedVeteran =
    StreamedRun("VeteranDiscount VeteranBookletNo VeteranGroupID VeteranBookletDate TelkResolutionNo "
                "TelkResolutionDate DisabPercent");
const TRecordTable StreamedRemarks = StreamedRun("CustomerRemark ShipmentAddress");
const TRecordTable StreamedKinds = StreamedRun("EmailAccount RegionID CustomerTypeID CustomerGroupID");
const TRecordTable StreamedConsent = StreamedRun("GDPRModifier GDPRModifyDate");

// What documents can change of a customer. All else is changed
// in the customer's own window, which saves it at once.
constexpr const char* TypedInDocuments[] = {
    "Address",        "Barcode", "Discount", "SocialStatus", "NumberOfChildren", "Diagnosis",   "CompanyName",
    "CompanyAddress", "Bulstat", "VatID",    "MOL",          "RecipientName",    "RecipientEGN"};

} // namespace

void TCustomer::WriteToStream(TDVWriter& Writer) const
{
    const auto WriteFlag = [&Writer](bool Flag) { Writer.WriteString(Flag ? "T" : "F"); };
    StreamedBuyer.WriteToStream(*this, Writer);
    Writer.WriteBoolean(PID() != -1);
    Writer.WriteBoolean(IID() != -1);
    Writer.WriteBoolean(IsModified());
    StreamedPatient.WriteToStream(*this, Writer);
    Writer.WriteBoolean(EUIID() != -1);
    StreamedForeigner.WriteToStream(*this, Writer);

    WriteFlag(IsVeteran());
    StreamedVeteran.WriteToStream(*this, Writer);

    StreamedRemarks.WriteToStream(*this, Writer);
    WriteFlag(IsInnerCustomer());
    StreamedKinds.WriteToStream(*this, Writer);
    WriteFlag(GDPRAgreement());
    StreamedConsent.WriteToStream(*this, Writer);
}

void TCustomer::ReadFromStream(TDVReader& Reader)
{
    Clear();
    StreamedBuyer.ReadFromStream(*this, Reader);
    Reader.ReadBoolean(); // tells which rows the customer has, which is known from their IDs
    Reader.ReadBoolean();
    const bool WasModified = Reader.ReadBoolean();
    StreamedPatient.ReadFromStream(*this, Reader);
    Reader.ReadBoolean();
    StreamedForeigner.ReadFromStream(*this, Reader);

    bool HasWholeVeteran = false;
    try {
        SetIsVeteran(IsTrue(Reader.ReadString()));
        StreamedVeteran.ReadFromStream(*this, Reader);
        HasWholeVeteran = true;

        StreamedRemarks.ReadFromStream(*this, Reader);
        SetIsInnerCustomer(IsTrue(Reader.ReadString()));
        StreamedKinds.ReadFromStream(*this, Reader);
        SetGDPRAgreement(IsTrue(Reader.ReadString()));
        StreamedConsent.ReadFromStream(*this, Reader);
    } catch (const EInvalidValue&) { // an older stream ends here
        if (!HasWholeVeteran)
            SetIsVeteran(false);
    }

    // The stream may be days old. For a stored customer, only data that the user can have typed are taken
    // from it: saving must not bring back anything else that has been changed or erased since.
    if (TCustomer Stored; ID() > DefaultCustomerID && Stored.Load(ID())) {
        if (WasModified)
            for (const char* Property : TypedInDocuments)
                Stored.setProperty(Property, property(Property));
        Assign(Stored);
        FInitialBarcode = Stored.InitialBarcode();
    }
    SetModified(WasModified);
}

#include "Src/customers/record/Customer.h"

#include "Library/texts/Texts.h"
#include "Platform/forms/Guard.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/N18Mode.h"
#include "Src/core/TextRoutines.h"
#include "Src/customers/record/CustomerLookups.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/chain/service/Loyalty.h"

#include <QPointer>

namespace {

const TRecordTable::TNullRule NoText = [](const QObject&, const QVariant& Value) {
    return Value.toString().isEmpty();
};
const TRecordTable::TNullRule NoKind = [](const QObject&, const QVariant& Value) {
    return Value.toInt() == 0;
};
const TRecordTable::TNullRule NoID = [](const QObject&, const QVariant& Value) { return Value.toInt() < 0; };
const TRecordTable::TNullRule NoVeteran = [](const QObject& Customer, const QVariant&) {
    return !Customer.property("IsVeteran").toBool();
};
const TRecordTable::TNullRule NoVeteranGroup = [](const QObject& Customer, const QVariant& Value) {
    return NoVeteran(Customer, Value) || Value.toInt() <= 0;
};
const TRecordTable::TNullRule NoConsent = [](const QObject& Customer, const QVariant&) {
    return !Customer.property("GDPRAgreement").toBool();
};

const TRecordTable InvoiceTable = TRecordTable(
    "INVOICE",
    {"ID", "COMPANY_NAME=CompanyName", "COMPANY_ADDRESS=CompanyAddress", "TAX_NO=TaxNo", "BULSTAT=Bulstat",
     "RECIPIENT_NAME=RecipientName", "RECIPIENT_PASSPORT_NO=RecipientPassportNo",
     "RECIPIENT_PASSPORT_DATE=RecipientPassportDate", "RECIPIENT_EGN=RecipientEGN", "MOL", "VAT_ID=VatID"});

// A table that keeps customers in one of their roles, under the customer's ID.
struct TRole {
    const char* Version; // the column of SelectCustomers with the row's version; null when there is no row
    TRecordTable Table;
    bool (TCustomer::*IsNeeded)() const = nullptr; // null when every customer has a row
    const char* RowProperty = nullptr;             // holds the ID while the row is stored
};

const TRole Roles[] = {
    {"CUSTOMER_VERSION",
     TRecordTable("CUSTOMER", {"ID", "NAME=Name", "ADDRESS=Address", "BARCODE=Barcode", "DISCOUNT=Discount",
                               "SOCIAL_STATUS=SocialStatus", "NUMBER_OF_CHILDREN=NumberOfChildren",
                               "DIAGNOSIS=Diagnosis", "DESCRIPTION=Description"})
         .NullWhen(NoText, {"BARCODE"})},
    {"PATIENT_VERSION",
     TRecordTable("PATIENT",
                  {"ID", "TEL=Tel", "EGN=PatientEGN", "BARCODE_BOOK=BarcodeBook",
                   "DISCOUNT_NZOK=DiscountNZOK", "MATERNITY_TYPE_ID=MaternityTypeID", "BOOKLET_NO=BookLetNo"})
         .NullWhen(NoText, {"TEL", "BARCODE_BOOK", "BOOKLET_NO"})
         .NullWhen(NoKind, {"MATERNITY_TYPE_ID"}),
     &TCustomer::IsPatient, "PID"},
    {"INVOICE_VERSION", InvoiceTable, &TCustomer::HasInvoiceData, "IID"},
    {"FOREIGNER_VERSION",
     TRecordTable("PATIENT_EU_INFO", {"ID", "COUNTRY_CODE=CountryCode", "COUNTRY_ID_NO=CountryIDNo",
                                      "CERTIFICATE_TYPE=CertificateType", "ISSUE_DATE=IssueDate",
                                      "VALID_FROM_DATE=ValidFromDate", "VALID_TO_DATE=ValidToDate",
                                      "CERTIFICATE_NUMBER=CertificateNumber", "PERSONAL_ID_NO=PersonalIDNo",
                                      "FIRST_NAME=FirstName", "MIDDLE_NAME=MiddleName", "LAST_NAME=LastName",
                                      "BIRTH_DATE=DateOfBirth", "SEX=Sex"})
         .NullWhen(NoText, {"COUNTRY_CODE", "COUNTRY_ID_NO", "CERTIFICATE_TYPE", "CERTIFICATE_NUMBER",
                            "PERSONAL_ID_NO", "FIRST_NAME", "MIDDLE_NAME", "LAST_NAME"}),
     &TCustomer::HasEUData, "EUIID"},
    {"MORE_VERSION",
     TRecordTable("CUSTOMER_ADD", {"ID",
                                   "IS_VETERAN=IsVeteran",
                                   "VETERAN_DISCOUNT=VeteranDiscount",
                                   "VETERAN_BOOKLET_NO=VeteranBookletNo",
                                   "VETERAN_GROUP_ID=VeteranGroupID",
                                   "VETERAN_BOOKLET_DATE=VeteranBookletDate",
                                   "TELK_RESOLUTION_NO=TelkResolutionNo",
                                   "TELK_RESOLUTION_DATE=TelkResolutionDate",
                                   "DISAB_PERCENT=DisabPercent",
                                   "VET_CERTIFICATE_NO=VetCertificateNo",
                                   "VET_CERTIFICATE_DATE=VetCertificateDate",
                                   "CUSTOMER_REMARK=CustomerRemark",
                                   "SHIPMENT_ADDRESS=ShipmentAddress",
                                   "IS_INNER_CUSTOMER=IsInnerCustomer",
                                   "EMAIL_ACCOUNT=EmailAccount",
                                   "CUSTOMER_REGION_ID=RegionID",
                                   "CUSTOMER_TYPE_ID=CustomerTypeID",
                                   "CUSTOMER_GROUP_ID=CustomerGroupID",
                                   "GDPR_AGREEMENT=GDPRAgreement",
                                   "GDPR_MODIFIER=GDPRModifier",
                                   "GDPR_MODIFY_DATE=GDPRModifyDate"})
         .NullWhen(NoVeteran,
                   {"VETERAN_DISCOUNT", "VETERAN_BOOKLET_NO", "VETERAN_BOOKLET_DATE", "TELK_RESOLUTION_NO",
                    "TELK_RESOLUTION_DATE", "DISAB_PERCENT", "VET_CERTIFICATE_NO", "VET_CERTIFICATE_DATE"})
         .NullWhen(NoVeteranGroup, {"VETERAN_GROUP_ID"})
         .NullWhen(NoID, {"CUSTOMER_REGION_ID", "CUSTOMER_TYPE_ID", "CUSTOMER_GROUP_ID"})
         .NullWhen(NoConsent, {"GDPR_MODIFIER", "GDPR_MODIFY_DATE"})},
    {"AGENCY_VERSION", TRecordTable("SESPA_CUSTOMER", {"ID", "POST_CODE=SespaPostCode"})},
};

const char SelectCustomers[] =
    R"(
    SELECT FIRST 1 C.*, P.*, I.*, F.*, M.*, A.*,
           C.RDB$RECORD_VERSION AS CUSTOMER_VERSION, P.RDB$RECORD_VERSION AS PATIENT_VERSION,
           I.RDB$RECORD_VERSION AS INVOICE_VERSION, F.RDB$RECORD_VERSION AS FOREIGNER_VERSION,
           M.RDB$RECORD_VERSION AS MORE_VERSION, A.RDB$RECORD_VERSION AS AGENCY_VERSION
    FROM CUSTOMER C
    LEFT JOIN PATIENT P ON P.ID = C.ID
    LEFT JOIN INVOICE I ON I.ID = C.ID
    LEFT JOIN PATIENT_EU_INFO F ON F.ID = C.ID
    LEFT JOIN CUSTOMER_ADD M ON M.ID = C.ID
    LEFT JOIN SESPA_CUSTOMER A ON A.ID = C.ID
    WHERE )";

constexpr int LongestCustomerID = 7; // digits
constexpr int LongestCustomerKey = 200;
constexpr int EGNLength = 10;

// The parameter is longer than the column that it is compared with, since any text can be typed.
QString EqualsKey(const QString& Column)
{
    return QString("%1 = CAST(:KEY AS VARCHAR(%2))").arg(Column).arg(LongestCustomerKey);
}

// The inner query makes the search begin in an index of the patients, not with every customer.
const QString PatientByBooklet = "(SELECT FIRST 1 ID FROM PATIENT WHERE " + EqualsKey("BARCODE_BOOK") + ")";
const QString HasThatCard = EqualsKey("C.BARCODE");

} // namespace

const TRecordTable& TCustomer::Table() const
{
    return Roles[0].Table;
}

int TCustomer::TextLength(const QString& Property) const
{
    int Length = 0;
    for (const TRole& Role : Roles)
        Length = std::max(Length, Role.Table.TextLength(Property));
    return Length;
}

bool TCustomer::LoadWhere(const QString& Condition, const QVariant& Key)
{
    if (Key.toString().size() > LongestCustomerKey)
        return false;
    const auto Row = OpenQuery(SelectCustomers + Condition, {{"KEY", Key}});
    if (Row->IsEmpty())
        return false;
    LoadFromDataSet(*Row);
    return true;
}

bool TCustomer::Load(int ID)
{
    return LoadWhere("C.ID = :KEY", ID);
}

// Loads the customer with that name or number. When there are several, the user chooses. He also chooses when
// the key is the number that all foreigners share, even if only one is known. A foreigner who isn't in the
// list is new.
bool TCustomer::LoadOneOf(const QString& Table, const QString& Column, const QString& Key)
{
    const auto Fitting =
        OpenQuery("SELECT FIRST 2 ID FROM " + Table + " WHERE ID + 0 > 0 AND " + EqualsKey(Column),
                  {{"KEY", Key.left(LongestCustomerKey)}});
    if (Fitting->IsEmpty())
        return false;
    int ID = Fitting->Field(0).AsInteger();
    Fitting->Next();
    const bool IsForeigner = Key == ForeignPatientEGN;
    if ((IsForeigner || !Fitting->IsEof()) && !SelectNamesake(ID, Column, Key)) {
        if (IsForeigner)
            return false;
        throw EAbort();
    }
    return Load(ID);
}

bool TCustomer::LoadByIDBarcodeOrName(const QString& Key)
{
    if (Key.isEmpty())
        return Load(DefaultCustomerID);
    const auto IsNumber = [](const QString& Text) { return ClassifyDigits(Text) == 1; };
    if (IsNumber(Key))
        return Key.size() > LongestCustomerID ? LoadWhere(HasThatCard, Key) : Load(Key.toInt());
    if (GeneralOptions->AllowToUseCustomerBarcodeWithSpaces() && IsNumber(QString(Key).remove(' ')))
        return LoadWhere(HasThatCard, Key);
    if (Key.startsWith('-') && IsNumber(Key.mid(1)))
        return LoadWhere(HasThatCard, Key);
    return Key.size() <= LongestCustomerKey && LoadOneOf("CUSTOMER C", "UPPER(C.NAME)", Key.toUpper());
}

bool TCustomer::LoadByIDEGNBarcodeOrName(const QString& Key)
{
    return (Key.size() == EGNLength && IsDigitsOnly(Key) && LoadOneOf("PATIENT P", "P.EGN", Key)) ||
           LoadByIDBarcodeOrName(Key);
}

bool TCustomer::LoadByCode(const QString& Code, bool ExcludeDefault)
{
    if (ClassifyNumericText(Code) != 1)
        return false;
    const QString But = ExcludeDefault ? QString(" AND C.ID <> %1").arg(DefaultCustomerID) : QString();
    if (Code.size() == EGNLength && LoadOneOf("PATIENT P", "P.EGN", Code))
        return true; // otherwise the code may be a card
    if (Code.size() <= LongestCustomerID && GeneralOptions->SearchCustomerByIdSaleNZOK()) {
        bool IsID = false;
        const int ID = Code.toInt(&IsID);
        return IsID && LoadWhere("C.ID = :KEY" + But, ID);
    }
    return LoadWhere((IsInternalEAN13(Code) ? "C.ID = " + PatientByBooklet : HasThatCard) + But, Code);
}

void TCustomer::LoadFromDataSet(const TDataSet& Row)
{
    Clear();
    for (const TRole& Role : Roles) {
        const bool HasRow = !Row.Value(Row.Row(), Role.Version).isNull();
        if (HasRow)
            Role.Table.LoadFromDataSet(*this, Row, Role.Version);
        else
            Role.Table.Forget(*this);
        if (HasRow && Role.RowProperty)
            setProperty(Role.RowProperty, ID());
    }
    SetTaxNo(TaxNo().trimmed());
    SetBulstat(Bulstat().trimmed());
    if (RecipientEGN().trimmed().isEmpty())
        SetRecipientEGN({});
    if (!GDPRAgreement()) {
        SetGDPRModifier(-1);
        SetGDPRModifyDate({});
    }
    InvoiceTable.CountAsLoaded(*this);
    FInitialBarcode = Barcode();
    SetModified(false);
}

void TCustomer::Insert(bool GenerateID)
{
    ChangeDatabase({}, [&] {
        RestoreAfterRollback();
        if (GenerateID)
            SetID(NextID("CUSTOMER_ID"));
        StoreRows();
    });
}

void TCustomer::Update()
{
    Check(ID() != -1, "A new customer is inserted, not updated");
    if (!IsModified() || ID() == DefaultCustomerID)
        return;
    ChangeDatabase({}, [&] {
        RestoreAfterRollback();
        FollowStored();
        StoreRows();
    });
}

void TCustomer::Save(bool)
{
    if (ID() == -1)
        Insert();
    else
        Update();
}

void TCustomer::StoreRows()
{
    SetSespaPostCode(SespaPostCode().left(10));
    for (const TRole& Role : Roles) {
        const bool IsNeeded = !Role.IsNeeded || (this->*Role.IsNeeded)();
        if (IsNeeded)
            Role.Table.StoreRow(*this);
        else if (property(Role.RowProperty) != -1)
            Role.Table.DeleteRow(*this);
        if (Role.RowProperty)
            setProperty(Role.RowProperty, IsNeeded ? ID() : -1);
    }
    SetModified(false);
    SendToLoyaltyProgramme();
}

// Takes over what only others have changed. Raises when they have changed the same data as the user. He has
// then read their values, so the next attempt is stored.
void TCustomer::FollowStored()
{
    TCustomer Present;
    if (!Present.Load(ID()))
        throw ECustomerDeleted();
    if (!Table().IsLoaded(*this))
        return;
    QStringList Rivals;
    for (const TRole& Role : Roles)
        Rivals += Role.Table.Rivals(*this, Present);
    if (!Rivals.isEmpty())
        RefuseOverwriting("клиентът", Rivals);
    for (const TRole& Role : Roles)
        Role.Table.TakeOver(*this, Present);
}

void TCustomer::RestoreAfterRollback()
{
    OnRollback([Him = QPointer(this), OldID = ID(), Rows = std::array{PID(), IID(), EUIID()},
                Card = FInitialBarcode, WasModified = IsModified()] {
        if (!Him)
            return;
        Him->SetID(OldID);
        Him->SetPID(Rows[0]);
        Him->SetIID(Rows[1]);
        Him->SetEUIID(Rows[2]);
        Him->FInitialBarcode = Card;
        Him->SetModified(WasModified);
    });
}

bool TCustomer::IsSharedWithChain() const
{
    return IsVirelanMode() && GeneralOptions->LoyaltyProgramIsActive() &&
           GeneralOptions->LoyaltyProgramSynchCustomers() && HasCard();
}

// Tells the chain after the commit, when no lock is held. The customer stays saved whatever the chain
// answers. It finds him by the card that it knows, which is kept until it has answered.
void TCustomer::SendToLoyaltyProgramme()
{
    if (!IsSharedWithChain())
        return;
    if (!FInitialBarcode.isEmpty() && FInitialBarcode != Barcode())
        ExecSQL(R"(INSERT INTO LOYALTY_CHANGED_CARD (CUSTOMER_ID, KNOWN_CARD)
                   SELECT ID, :CARD
                   FROM CUSTOMER C
                   WHERE ID = :ID AND NOT EXISTS (SELECT 1 FROM LOYALTY_CHANGED_CARD WHERE CUSTOMER_ID = C.ID))",
                {{"CARD", FInitialBarcode}, {"ID", ID()}});
    const auto Saved = std::make_shared<TCustomer>();
    Saved->Assign(*this);
    Saved->FInitialBarcode = std::exchange(FInitialBarcode, Barcode());
    AfterCommit([Saved] { Guarded([&] { Saved->TellChain(); }); });
}

void TCustomer::TellChain()
{
    const QVariant Known =
        GetQueryValue("SELECT KNOWN_CARD FROM LOYALTY_CHANGED_CARD WHERE CUSTOMER_ID = :ID", {{"ID", ID()}});
    if (!Known.isNull())
        FInitialBarcode = Known.toString();
    SyncLoyaltyCustomer(*this);
    if (!Known.isNull())
        ChangeDatabase({}, [&] {
            ExecSQL("DELETE FROM LOYALTY_CHANGED_CARD WHERE CUSTOMER_ID = :ID", {{"ID", ID()}});
        });
}

void TCustomer::TellChainOfNewCard() const
{
    if (!IsSharedWithChain() || !RecordExistsByKey("LOYALTY_CHANGED_CARD", "CUSTOMER_ID", ID()))
        return;
    TCustomer Stored;
    if (Stored.Load(ID()))
        Stored.TellChain();
}

void TCustomer::Delete()
{
    if (ID() <= DefaultCustomerID)
        throw EError("Този клиент е служебен и не може да бъде изтрит.");
    ChangeDatabase({lkSales, lkIssueDocuments}, [this] {
        if (IsTrue(ExecStoredProc("SP_DELETE_CUSTOMER", {{"CUSTOMER_ID", ID()}})["ARES"].toString()))
            return;
        throw EError(
            N18Mode
                ? "Невъзможно е деактивирането на клиента. Съществуват продажби, или изписвания към този клиент."
                : "Невъзможно е изтриването на клиента. Съществуват продажби, или изписвания към този клиент. "
                  "Първо изтрийте продажбите / изписванията.");
    });
}

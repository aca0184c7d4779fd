#include "Src/customers/record/Customer.h"

#include "Library/texts/Texts.h"
#include "Platform/forms/Guard.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DatabaseSchema.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/N18Mode.h"
#include "Src/core/TextRoutines.h"
#include "Src/customers/record/CustomerLookups.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/chain/service/Loyalty.h"

#include <QMetaProperty>
#include <QPointer>

namespace {

// When a column gets null in place of its property's value.
enum TNullRule { nrNever, nrEmpty, nrZero, nrNegative, nrNoVeteran, nrNoGroup, nrNoConsent };

struct TCustomerColumn {
    TCustomerColumn(const QString& Name, const char* Property, TNullRule Null = nrNever)
        : Name(Name),
          Property(
              TCustomer::staticMetaObject.property(TCustomer::staticMetaObject.indexOfProperty(Property))),
          Null(Null)
    {}

    QString Name;
    QMetaProperty Property;
    TNullRule Null;
};

// One of the tables that keep a customer under his ID.
struct TCustomerTable {
    QString Name;
    QString Alias;
    std::vector<TCustomerColumn> Columns;
    bool (TCustomer::*IsNeeded)() const = nullptr; // none: every customer has a row
    const char* RowProperty = nullptr;             // holds the ID while the row is stored
};

// clang-format off
const TCustomerTable CustomerTables[] = {
    {"CUSTOMER", "C", {
        {"NAME", "Name"},
        {"ADDRESS", "Address"},
        {"BARCODE", "Barcode", nrEmpty},
        {"DISCOUNT", "Discount"},
        {"SOCIAL_STATUS", "SocialStatus"},
        {"NUMBER_OF_CHILDREN", "NumberOfChildren"},
        {"DIAGNOSIS", "Diagnosis"},
        {"DESCRIPTION", "Description"},
    }},
    {"PATIENT", "P", {
        {"TEL", "Tel", nrEmpty},
        {"EGN", "PatientEGN"},
        {"BARCODE_BOOK", "BarcodeBook", nrEmpty},
        {"DISCOUNT_NZOK", "DiscountNZOK"},
        {"MATERNITY_TYPE_ID", "MaternityTypeID", nrZero},
        {"BOOKLET_NO", "BookLetNo", nrEmpty},
    }, &TCustomer::IsPatient, "PID"},
    {"INVOICE", "I", {
        {"COMPANY_NAME", "CompanyName"},
        {"COMPANY_ADDRESS", "CompanyAddress"},
        {"TAX_NO", "TaxNo"},
        {"BULSTAT", "Bulstat"},
        {"RECIPIENT_NAME", "RecipientName"},
        {"RECIPIENT_PASSPORT_NO", "RecipientPassportNo"},
        {"RECIPIENT_PASSPORT_DATE", "RecipientPassportDate"},
        {"RECIPIENT_EGN", "RecipientEGN"},
        {"MOL", "MOL"},
        {"VAT_ID", "VatID"},
    }, &TCustomer::HasInvoiceData, "IID"},
    {"PATIENT_EU_INFO", "EU", {
        {"COUNTRY_CODE", "CountryCode", nrEmpty},
        {"COUNTRY_ID_NO", "CountryIDNo", nrEmpty},
        {"CERTIFICATE_TYPE", "CertificateType", nrEmpty},
        {"ISSUE_DATE", "IssueDate"},
        {"VALID_FROM_DATE", "ValidFromDate"},
        {"VALID_TO_DATE", "ValidToDate"},
        {"CERTIFICATE_NUMBER", "CertificateNumber", nrEmpty},
        {"PERSONAL_ID_NO", "PersonalIDNo", nrEmpty},
        {"FIRST_NAME", "FirstName", nrEmpty},
        {"MIDDLE_NAME", "MiddleName", nrEmpty},
        {"LAST_NAME", "LastName", nrEmpty},
        {"BIRTH_DATE", "DateOfBirth"},
        {"SEX", "Sex"},
    }, &TCustomer::HasEUData, "EUIID"},
    {"CUSTOMER_ADD", "CA", {
        {"IS_VETERAN", "IsVeteran"},
        {"VETERAN_DISCOUNT", "VeteranDiscount", nrNoVeteran},
        {"VETERAN_BOOKLET_NO", "VeteranBookletNo", nrNoVeteran},
        {"VETERAN_GROUP_ID", "VeteranGroupID", nrNoGroup},
        {"VETERAN_BOOKLET_DATE", "VeteranBookletDate", nrNoVeteran},
        {"TELK_RESOLUTION_NO", "TelkResolutionNo", nrNoVeteran},
        {"TELK_RESOLUTION_DATE", "TelkResolutionDate", nrNoVeteran},
        {"DISAB_PERCENT", "DisabPercent", nrNoVeteran},
        {"VET_CERTIFICATE_NO", "VetCertificateNo", nrNoVeteran},
        {"VET_CERTIFICATE_DATE", "VetCertificateDate", nrNoVeteran},
        {"CUSTOMER_REMARK", "CustomerRemark"},
        {"SHIPMENT_ADDRESS", "ShipmentAddress"},
        {"IS_INNER_CUSTOMER", "IsInnerCustomer"},
        {"EMAIL_ACCOUNT", "EmailAccount"},
        {"CUSTOMER_REGION_ID", "RegionID", nrNegative},
        {"CUSTOMER_TYPE_ID", "CustomerTypeID", nrNegative},
        {"CUSTOMER_GROUP_ID", "CustomerGroupID", nrNegative},
        {"GDPR_AGREEMENT", "GDPRAgreement"},
        {"GDPR_MODIFIER", "GDPRModifier", nrNoConsent},
        {"GDPR_MODIFY_DATE", "GDPRModifyDate", nrNoConsent},
    }},
    {"SESPA_CUSTOMER", "SC", {{"POST_CODE", "SespaPostCode"}}},
};
// clang-format on

const TCustomerTable& MainCustomerTable = CustomerTables[0];

// Of each table its key, then its columns.
QString BuildCustomerSelect()
{
    QStringList Columns;
    QString From = "CUSTOMER C";
    for (const TCustomerTable& Table : CustomerTables) {
        Columns += Table.Alias + ".ID";
        for (const TCustomerColumn& Column : Table.Columns)
            Columns += Table.Alias + "." + Column.Name;
        if (&Table != &MainCustomerTable)
            From += QString("\nLEFT JOIN %1 %2 ON %2.ID = C.ID").arg(Table.Name, Table.Alias);
    }
    return QString("SELECT FIRST 1 %1\nFROM %2\nWHERE ").arg(Columns.join(", "), From);
}

constexpr int LongestCustomerID = 7; // digits
constexpr int LongestCustomerKey = 200;
constexpr int EGNLength = 10;

// What was typed may be longer than the column that it is compared with.
QString EqualsKey(const QString& Column)
{
    return QString("%1 = CAST(:KEY AS VARCHAR(%2))").arg(Column).arg(LongestCustomerKey);
}

// Written so that the search begins in an index of the patients, not with every customer.
const QString PatientByBooklet = "(SELECT FIRST 1 ID FROM PATIENT WHERE " + EqualsKey("BARCODE_BOOK") + ")";
const QString HasThatCard = EqualsKey("C.BARCODE");

QVariant ColumnValue(const TCustomer& Customer, const TCustomerColumn& Column)
{
    const QVariant Value = Column.Property.read(&Customer);
    switch (Column.Null) {
    case nrEmpty:
        return Value.toString().isEmpty() ? QVariant() : Value;
    case nrZero:
        return Value.toInt() == 0 ? QVariant() : Value;
    case nrNegative:
        return Value.toInt() < 0 ? QVariant() : Value;
    case nrNoVeteran:
        return Customer.IsVeteran() ? Value : QVariant();
    case nrNoGroup:
        return Customer.IsVeteran() && Value.toInt() > 0 ? Value : QVariant();
    case nrNoConsent:
        return Customer.GDPRAgreement() ? Value : QVariant();
    case nrNever:
        break;
    }
    return Value;
}

QVariantList RowValues(const TCustomer& Customer, const TCustomerTable& Table)
{
    QVariantList Values;
    Values.reserve(std::ssize(Table.Columns));
    for (const TCustomerColumn& Column : Table.Columns)
        Values += ColumnValue(Customer, Column);
    return Values;
}

bool NeedsRow(const TCustomer& Customer, const TCustomerTable& Table)
{
    return !Table.IsNeeded || (Customer.*Table.IsNeeded)();
}

void InsertCustomerRow(const TCustomerTable& Table, int ID, const QVariantList& Values)
{
    QStringList Names{"ID"};
    TParams Params{{"ID", ID}};
    for (qsizetype At = 0; At < Values.size(); ++At) {
        Names += Table.Columns[At].Name;
        Params.append({Names.last(), Values[At]});
    }
    ExecSQL(QString("INSERT INTO %1 (%2) VALUES (:%3)").arg(Table.Name, Names.join(", "), Names.join(", :")),
            Params);
}

// Leaves the columns that are as they were loaded to whoever else has changed them. False without a row.
bool UpdateCustomerRow(const TCustomerTable& Table, int ID, const QVariantList& Values,
                       const QVariantList& Loaded)
{
    QStringList Changes;
    TParams Params{{"ID", ID}};
    for (qsizetype At = 0; At < Values.size(); ++At)
        if (Loaded.isEmpty() || Loaded[At] != Values[At]) {
            Changes += QString("%1 = :%1").arg(Table.Columns[At].Name);
            Params.append({Table.Columns[At].Name, Values[At]});
        }
    if (Changes.isEmpty())
        return RecordExistsByKey(Table.Name, "ID", ID);
    return ExecSQL(QString("UPDATE %1 SET %2 WHERE ID = :ID").arg(Table.Name, Changes.join(", ")), Params) >
           0;
}

} // namespace

const TRecordTable& TCustomer::Table() const
{
    static const TRecordTable Result{MainCustomerTable.Name, {"ID"}};
    return Result;
}

int TCustomer::TextLength(const QString& Property) const
{
    for (const TCustomerTable& Table : CustomerTables)
        for (const TCustomerColumn& Column : Table.Columns)
            if (Property == Column.Property.name())
                return ColumnLength(Table.Name, Column.Name);
    return 0;
}

bool TCustomer::LoadWhere(const QString& Condition, const QVariant& Key)
{
    static const QString Select = BuildCustomerSelect();
    if (Key.toString().size() > LongestCustomerKey)
        return false;
    const QVariantList Row = GetQueryValue(Select + Condition, {{"KEY", Key}}).toList();
    if (Row.isEmpty())
        return false;
    LoadFromRow(Row);
    return true;
}

bool TCustomer::Load(int ID)
{
    return LoadWhere("C.ID = :KEY", ID);
}

// Names repeat: of several the user chooses. The number that stands for all foreigners tells nobody apart, so
// he also chooses when one is known; whoever isn't in the list is new.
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
        return true; // else it may be a card
    if (Code.size() <= LongestCustomerID && GeneralOptions->SearchCustomerByIdSaleNZOK()) {
        bool IsID = false;
        const int ID = Code.toInt(&IsID);
        return IsID && LoadWhere("C.ID = :KEY" + But, ID);
    }
    return LoadWhere((IsInternalEAN13(Code) ? "C.ID = " + PatientByBooklet : HasThatCard) + But, Code);
}

void TCustomer::LoadFromDataSet(const TDataSet& Row)
{
    QVariantList Values;
    for (int Field = 0; Field < std::ssize(Row.FieldDefs()); ++Field)
        Values += Row.Value(Row.Row(), Field);
    LoadFromRow(Values);
}

// A null leaves the property as it is in a new customer.
void TCustomer::LoadFromRow(const QVariantList& Row)
{
    Clear();
    SetID(Row.first().toInt());
    std::vector<const TCustomerTable*> Found;
    qsizetype Next = 0;
    for (const TCustomerTable& Table : CustomerTables) {
        qsizetype At = std::exchange(Next, Next + 1 + std::ssize(Table.Columns));
        if (Row.value(At).isNull())
            continue;
        Found.push_back(&Table);
        if (Table.RowProperty)
            setProperty(Table.RowProperty, ID());
        for (const TCustomerColumn& Column : Table.Columns) {
            const QVariant Stored = Row.value(++At);
            if (Stored.isNull() || (Column.Null == nrNoConsent && !GDPRAgreement()))
                continue;
            const bool IsFlag = Column.Property.typeId() == QMetaType::Bool;
            Column.Property.write(this, IsFlag ? IsTrue(Stored.toString()) : Stored);
        }
    }
    SetTaxNo(TaxNo().trimmed());
    SetBulstat(Bulstat().trimmed());
    if (RecipientEGN().trimmed().isEmpty())
        SetRecipientEGN({});
    for (const TCustomerTable* Table : Found)
        FLoaded[Table->Name] = RowValues(*this, *Table);
    FRows = Row;
    FInitialBarcode = Barcode();
    SetModified(false);
}

void TCustomer::Insert(bool GenerateID)
{
    StoreRows(GenerateID ? NextID("CUSTOMER_ID") : ID(), true);
}

void TCustomer::Update()
{
    Check(ID() != -1, "A new customer is inserted, not updated");
    if (IsModified() && ID() != DefaultCustomerID)
        StoreRows(ID(), false);
}

void TCustomer::Save(bool)
{
    if (ID() == -1)
        Insert();
    else
        Update();
}

void TCustomer::StoreRows(int NewID, bool IsInsert)
{
    SetSespaPostCode(SespaPostCode().left(10));
    ChangeDatabase({}, [&] {
        if (!IsInsert)
            FollowStored();
        for (const TCustomerTable& Table : CustomerTables) {
            if (!NeedsRow(*this, Table)) {
                if (property(Table.RowProperty) != -1)
                    ExecSQL(QString("DELETE FROM %1 WHERE ID = :ID").arg(Table.Name), {{"ID", NewID}});
                continue;
            }
            const QVariantList Values = RowValues(*this, Table);
            if (!IsInsert && UpdateCustomerRow(Table, NewID, Values, FLoaded.value(Table.Name)))
                continue;
            if (!IsInsert && &Table == &MainCustomerTable)
                throw ECustomerDeleted();
            InsertCustomerRow(Table, NewID, Values);
        }
        CountAsStored(NewID);
        SendToLoyaltyProgramme();
    });
}

// Takes over what only others have changed, and refuses what they have changed otherwise. The user has read
// then what they have written, so the next try is stored.
void TCustomer::FollowStored()
{
    TCustomer Present;
    if (FRows.isEmpty() || !Present.Load(ID()) || Present.FRows == FRows)
        return;
    bool HasRivals = false;
    QStringList Shown;
    QList<const TCustomerColumn*> TheirsAlone;
    const TCustomer Blank; // what he has of a table without a row
    qsizetype At = 0;
    for (const TCustomerTable& Table : CustomerTables) {
        const QVariantList Mine = RowValues(*this, Table), Theirs = RowValues(Present, Table);
        const bool HadRow = FLoaded.contains(Table.Name);
        QVariantList Loaded = HadRow ? FLoaded[Table.Name] : RowValues(Blank, Table);
        ++At; // the key
        for (qsizetype Column = 0; Column < Mine.size(); ++Column, ++At) {
            if (Present.FRows[At] == FRows[At] || Mine[Column] == Theirs[Column])
                continue;
            if (Mine[Column] == Loaded[Column]) {
                TheirsAlone += &Table.Columns[Column];
                continue;
            }
            HasRivals = true;
            Loaded[Column] = Theirs[Column];
            if (Theirs[Column].typeId() == QMetaType::QString && !Theirs[Column].toString().isEmpty())
                Shown += Theirs[Column].toString();
        }
        if (HadRow)
            FLoaded[Table.Name] = Loaded;
    }
    if (!HasRivals) {
        for (const TCustomerColumn* Column : TheirsAlone)
            Column->Property.write(this, Column->Property.read(&Present));
        return;
    }
    FRows = Present.FRows;
    throw EError(
        "Докато клиентът беше отворен, същите данни са променени и на друго работно място" +
        (Shown.isEmpty() ? "" : ". Там сега стои „" + Shown.join("“, „") + "“") +
        ".\nЗапишете още веднъж, за да остане вашата промяна, или затворете без запис, за да остане другата.");
}

void TCustomer::CountAsStored(int NewID)
{
    OnRollback([Him = QPointer(this), OldID = ID(), Rows = std::array{PID(), IID(), EUIID()},
                Loaded = FLoaded, Read = FRows, Card = FInitialBarcode, WasModified = IsModified()] {
        if (!Him)
            return;
        Him->SetID(OldID);
        Him->SetPID(Rows[0]);
        Him->SetIID(Rows[1]);
        Him->SetEUIID(Rows[2]);
        Him->FLoaded = Loaded;
        Him->FRows = Read;
        Him->FInitialBarcode = Card;
        Him->SetModified(WasModified);
    });
    SetID(NewID);
    FRows.clear();
    FLoaded.clear();
    for (const TCustomerTable& Table : CustomerTables) {
        const bool HasRow = NeedsRow(*this, Table);
        if (HasRow)
            FLoaded[Table.Name] = RowValues(*this, Table);
        if (Table.RowProperty)
            setProperty(Table.RowProperty, HasRow ? NewID : -1);
    }
    SetModified(false);
}

bool TCustomer::IsSharedWithChain() const
{
    return IsVirelanMode() && GeneralOptions->LoyaltyProgramIsActive() &&
           GeneralOptions->LoyaltyProgramSynchCustomers() && HasCard();
}

// The chain hears of him once he is committed and no lock is held; he stays saved whatever it answers. It
// finds him by the card that it knows, which is kept until it has answered.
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

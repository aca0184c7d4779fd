#pragma once

#include "Src/core/ProgramClock.h"
#include "Src/customers/record/VeteranCategory.h"
#include "Src/nomenclatures/records/NomenklatureObject.h"

class QWidget;

constexpr int DefaultCustomerID = 1; // the buyer when nobody is named; never rewritten or deleted
inline const QString ForeignPatientEGN = "0000000000"; // shared by all who are insured abroad
inline const QDate NoEndDate(2200, 12, 31);            // stands for certificates that don't expire

enum TPatientMaternityType { pmtNone, pmtPregnant, pmtSucklingMother };
// The pages of the patient's window.
enum TCustomerPage { cpGeneral, cpInvoice, cpForeigner, cpVeteran, cpMore, cpSespa };

// A person or firm that the pharmacy serves, in all its roles at once: buyer with a card, patient of the
// fund, insured in another country, recipient of invoices, veteran. Each role has a table of its own, and a
// row there for as long as the customer has the data of that role.
//
//     TCustomer Customer;
//     if (Customer.LoadByIDBarcodeOrName(Typed) && Customer.Validate().isEmpty()) ...
class TCustomer : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED(QString, Name)
    PUBLISHED(QString, Address)
    PUBLISHED(QString, Barcode) // the card's barcode
    PUBLISHED(double, Discount) // below 0 prices go up
    PUBLISHED(QString, SocialStatus)
    PUBLISHED(QString, NumberOfChildren)
    PUBLISHED(QString, Diagnosis)
    PUBLISHED(QString, Description)

    // Patient. PID, IID and EUIID are the customer's ID while
    // the row of that role is stored, and -1 otherwise.
    PUBLISHED(int, PID, -1)
    PUBLISHED(QString, Tel)
    PUBLISHED(QString, PatientEGN)
    PUBLISHED(QString, BarcodeBook)
    PUBLISHED(double, DiscountNZOK)
    PUBLISHED(int, MaternityTypeID, pmtNone)
    Q_PROPERTY(int MaternityType READ MaternityType)
    PUBLISHED(QString, BookLetNo)

    // Recipient of invoices:
    PUBLISHED(int, IID, -1)
    PUBLISHED(QString, CompanyName)
    PUBLISHED(QString, CompanyAddress)
    PUBLISHED(QString, TaxNo)
    PUBLISHED(QString, Bulstat)
    PUBLISHED(QString, RecipientName)
    PUBLISHED(QString, RecipientPassportNo) // for a firm its licence
    PUBLISHED(QDateTime, RecipientPassportDate)
    PUBLISHED(QString, RecipientEGN)
    PUBLISHED(QString, VatID)
    PUBLISHED(QString, InvoiceNoVatReason) // only for the present invoice; not stored
    PUBLISHED(QString, MOL)

    // Person who is insured in another country:
    PUBLISHED(int, EUIID, -1)
    PUBLISHED(QString, CountryCode)
    PUBLISHED(QString, CountryIDNo)
    PUBLISHED(QString, CertificateType)
    PUBLISHED(QDate, IssueDate)
    PUBLISHED(QDate, ValidFromDate)
    PUBLISHED(QDate, ValidToDate)
    PUBLISHED(QString, CertificateNumber)
    PUBLISHED(QString, PersonalIDNo)
    PUBLISHED(QString, FirstName)
    PUBLISHED(QString, MiddleName)
    PUBLISHED(QString, LastName)
    PUBLISHED(QDate, DateOfBirth)
    PUBLISHED(int, Sex) // 0 for male, 1 for female

    // Veteran:
    PUBLISHED_WITH_RULE(bool, IsVeteran)
    PUBLISHED(double, VeteranDiscount)
    PUBLISHED(QString, VeteranBookletNo)
    PUBLISHED(int, VeteranGroupID)
    PUBLISHED(QDate, VeteranBookletDate)
    PUBLISHED(QString, TelkResolutionNo)
    PUBLISHED(QDate, TelkResolutionDate)
    PUBLISHED(double, DisabPercent)
    PUBLISHED(QString, VetCertificateNo)
    PUBLISHED(QDate, VetCertificateDate)
    Q_PROPERTY(int NHIFCategory READ NHIFCategory)

    PUBLISHED(QString, CustomerRemark)
    PUBLISHED(QString, ShipmentAddress)
    PUBLISHED(bool, IsInnerCustomer)
    PUBLISHED(QString, EmailAccount)
    PUBLISHED(int, RegionID, -1)
    Q_PROPERTY(QString CustomerRegionVisual READ CustomerRegionVisual)
    PUBLISHED(int, CustomerTypeID, -1)
    Q_PROPERTY(QString InitialBarcode READ InitialBarcode)
    PUBLISHED(int, CustomerGroupID, -1)
    PUBLISHED(bool, GDPRAgreement)
    PUBLISHED(int, GDPRModifier, -1)
    PUBLISHED(QDateTime, GDPRModifyDate)
    PUBLISHED(QString, SespaPostCode)

public:
    Q_INVOKABLE TCustomer() {}

    void SetIsVeteran(const bool& Value); // when false, the veteran's discount goes, too
    void RecordConsent();                 // notes that the user at work gets the consent now
    void GenerateBarcode();               // makes a card number of the ID

    bool IsPatient() const { return !PatientEGN().isEmpty() || HasEUData(); }
    bool HasInvoiceData() const { return !VatID().isEmpty() || !Bulstat().isEmpty(); }
    bool HasEUData() const;
    bool HasCard() const { return !Barcode().trimmed().isEmpty() && ID() != DefaultCustomerID; }
    bool HasPersonalData() const; // data of the kinds that need a consent
    bool HasRequiredGDPRAgreement() const { return GDPRAgreement() || !HasPersonalData(); }

    TPatientMaternityType MaternityType() const { return TPatientMaternityType(MaternityTypeID()); }
    TVeteranCategory VeteranCategory() const; // that of the customer's veteran group
    int NHIFCategory() const { return int(VeteranCategory()); }
    double GetPatientAge() const;
    // The fund's list of people without regular health insurance doesn't have him.
    bool IsNotVoidPatient() const;
    QString CustomerRegionVisual() const;                             // "Младост / София"
    // The card by which the chain knows the customer.
    const QString& InitialBarcode() const { return FInitialBarcode; }
    QString GetPurchaseStatisticsText() const;
    static QString GetPersonalDataFieldsText(const QString& Separator);
    QString DisplayName() const override { return Name(); }
    int TextLength(const QString& Property) const override;
    bool NameExists() const override { return false; } // names may repeat

    // These load a customer. They answer false, and change nothing, when there is no such customer. A key is
    // what the user has typed or scanned: nothing stands for the default customer, up to seven digits for an
    // ID, and any other text for a card or a name.
    bool Load(int ID) override;
    bool LoadByIDBarcodeOrName(const QString& Key);
    bool LoadByIDEGNBarcodeOrName(const QString& Key);
    bool LoadByCode(const QString& Code, bool ExcludeDefault); // by EGN, or barcode of booklet or card
    void LoadFromDataSet(const TDataSet& Row) override; // needs the columns that Load reads

    // These tell the user what is wrong, and answer the property that has to be mended. Empty when the
    // customer can be saved.
    QString Validate() override;
    QString ValidatePatient();         // also checks that no other patient has the same numbers
    QString CheckRemovedRoles() const; // only checks that data stay with which his documents were issued

    // Each of these is a unit of work, or joins the one that runs. When that fails, the
    // customer is as he was before. Update writes what has changed since he was loaded,
    // and raises ECustomerDeleted when another workstation has deleted him. When it has
    // changed the same data differently, Update refuses once and tells that.
    void Insert(bool GenerateID = true);
    void Update();
    void Save(bool AskUser = true) override; // inserts or updates
    void Delete() override;                  // raises while the customer has documents

    // Tells the chain of a new card that the customer got while the chain couldn't be reached: it would know
    // neither the card nor his points. Raises when it still can't be reached.
    void TellChainOfNewCard() const;

    // These show the customer's windows. True when the user has changed something, which is saved then. The
    // patient's window can open on a page, and its list of protocols on a protocol with a number.
    bool AddWithDialog(QWidget* Owner = nullptr);
    bool EditWithDialog(QWidget* Owner = nullptr);
    bool EditPatientData(int PageIndex = cpGeneral, bool ReadOnlyGeneral = false,
                         const QString& ProtocolNo = {}, QWidget* Owner = nullptr);

    void WriteToStream(TDVWriter& Writer) const override;
    void ReadFromStream(TDVReader& Reader) override;

protected:
    const TRecordTable& Table() const override;

private:
    bool LoadWhere(const QString& Condition, const QVariant& Key);
    bool LoadOneOf(const QString& Table, const QString& Column, const QString& Key);
    void StoreRows();
    void FollowStored();
    void RestoreAfterRollback();
    bool IsSharedWithChain() const;
    void SendToLoyaltyProgramme();
    void TellChain();

    QString CheckCard() const;
    QString CheckEGN() const;
    QString CheckInvoiceData() const;
    QString CheckKept() const;
    QString CheckCertificate() const;
    QString CheckVeteran();
    QString CheckConsent();
    QString RefuseEGN() const;

    QString FInitialBarcode;
};

class ECustomerDeleted : public EError {
public:
    ECustomerDeleted() : EError("Клиентът е изтрит от друго работно място. Изберете друг клиент.") {}
};

// Lets the user find the customer among the drug agency's recipients, and takes the numbers from there.
extern std::function<bool(TCustomer& Customer)> SearchSespaRecipient;

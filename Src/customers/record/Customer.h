#pragma once

#include "Src/core/ProgramClock.h"
#include "Src/customers/record/VeteranCategory.h"
#include "Src/nomenclatures/records/NomenklatureObject.h"

class QWidget;

constexpr int DefaultCustomerID = 1; // who buys when nobody is named; never rewritten or deleted
inline const QString ForeignPatientEGN = "0000000000"; // of all who are insured abroad
inline const QDate NoEndDate(2200, 12, 31);            // of a certificate that doesn't expire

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
    PUBLISHED(QString, Barcode) // of the card
    PUBLISHED(double, Discount) // below 0 makes dearer
    PUBLISHED(QString, SocialStatus)
    PUBLISHED(QString, NumberOfChildren)
    PUBLISHED(QString, Diagnosis)
    PUBLISHED(QString, Description)

    // The patient. PID, IID and EUIID are the customer's ID while that row is stored, else -1.
    PUBLISHED(int, PID, -1)
    PUBLISHED(QString, Tel)
    PUBLISHED(QString, PatientEGN)
    PUBLISHED(QString, BarcodeBook)
    PUBLISHED(double, DiscountNZOK)
    PUBLISHED(int, MaternityTypeID, pmtNone)
    Q_PROPERTY(int MaternityType READ MaternityType)
    PUBLISHED(QString, BookLetNo)

    // The recipient of invoices.
    PUBLISHED(int, IID, -1)
    PUBLISHED(QString, CompanyName)
    PUBLISHED(QString, CompanyAddress)
    PUBLISHED(QString, TaxNo)
    PUBLISHED(QString, Bulstat)
    PUBLISHED(QString, RecipientName)
    PUBLISHED(QString, RecipientPassportNo) // of a firm: its licence
    PUBLISHED(QDateTime, RecipientPassportDate)
    PUBLISHED(QString, RecipientEGN)
    PUBLISHED(QString, VatID)
    PUBLISHED(QString, InvoiceNoVatReason) // for the invoice at hand; not stored
    PUBLISHED(QString, MOL)

    // The insured of another country.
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
    PUBLISHED(int, Sex) // 0 male, 1 female

    // The veteran.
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

    void SetIsVeteran(const bool& Value); // who is none loses the veteran's discount
    void RecordConsent();                 // given now, to the user at work
    void GenerateBarcode();               // a card number made of the ID

    bool IsPatient() const { return !PatientEGN().isEmpty() || HasEUData(); }
    bool HasInvoiceData() const { return !VatID().isEmpty() || !Bulstat().isEmpty(); }
    bool HasEUData() const;
    bool HasCard() const { return !Barcode().trimmed().isEmpty() && ID() != DefaultCustomerID; }
    bool HasPersonalData() const; // of the kinds that need a consent
    bool HasRequiredGDPRAgreement() const { return GDPRAgreement() || !HasPersonalData(); }

    TPatientMaternityType MaternityType() const { return TPatientMaternityType(MaternityTypeID()); }
    TVeteranCategory VeteranCategory() const; // of his group
    int NHIFCategory() const { return int(VeteranCategory()); }
    double GetPatientAge() const;
    bool IsNotVoidPatient() const; // not in the fund's list of people without a regular health insurance
    QString CustomerRegionVisual() const;                             // "Младост / София"
    const QString& InitialBarcode() const { return FInitialBarcode; } // the card by which the chain knows him
    QString GetPurchaseStatisticsText() const;
    static QString GetPersonalDataFieldsText(const QString& Separator);
    QString DisplayName() const override { return Name(); }
    int TextLength(const QString& Property) const override;
    bool NameExists() const override { return false; } // names may repeat

    // All of these answer false, and change nothing, when there is no such customer. A key is what the user
    // typed or scanned: nothing for the default customer, up to seven digits for an ID, else a card or a
    // name.
    bool Load(int ID) override;
    bool LoadByIDBarcodeOrName(const QString& Key);
    bool LoadByIDEGNBarcodeOrName(const QString& Key);
    bool LoadByCode(const QString& Code, bool ExcludeDefault); // an EGN, a booklet's or a card's barcode
    void LoadFromDataSet(const TDataSet& Row) override;        // with the columns that Load reads

    // Tell the user what is wrong and answer which property it is about; empty when he can be saved.
    QString Validate() override;
    QString ValidatePatient();         // and that no other patient has his numbers
    QString CheckRemovedRoles() const; // only that he keeps the data which his documents were issued with

    // Each is a unit of work, or joins the one that runs. When that fails, he is as he was before. Update
    // writes what has changed since the loading, and raises ECustomerDeleted when another workstation has
    // deleted him. Where that has changed the same to something else, it refuses once and says so.
    void Insert(bool GenerateID = true);
    void Update();
    void Save(bool AskUser = true) override; // the one or the other
    void Delete() override;                  // raises while he has documents

    // He got another card while the chain was away: it would know neither that nor his points. Raises when it
    // still is.
    void TellChainOfNewCard() const;

    // His windows; true when the user has changed something, which is then saved. The patient's window opens
    // on a page, and its list of protocols on the one with that number.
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

// Lets the user find the customer among the drug agency's recipients, and takes his numbers from there.
extern std::function<bool(TCustomer& Customer)> SearchSespaRecipient;

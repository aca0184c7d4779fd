#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Src/customers/record/Customer.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>

// The base of the two windows of a customer: a working copy of his data, with its controls and their rules.
// Confirming checks the copy, leads the user to what is wrong, and saves; only then does the customer change.
class TCustomerForm : public TTVNForm {
    Q_OBJECT

protected:
    TCustomerForm(const QString& Caption, TCustomer& Customer, QWidget* Owner);

    void LayPages(const std::vector<TPage>& Sheets);
    void ForgetStoredRows(); // makes the copy a new customer
    void TakeVeteranGroup();
    virtual QString Validate() = 0; // answers the property that has to be mended, like the record's own

    TLayoutRows InvoiceRows() const;
    TLayoutRows ForeignerRows() const;
    TLayoutRows VeteranRows() const;
    TLayoutRows MoreRows() const;
    TLayoutRows ConsentRows() const;

    TCustomer FCopy;
    QString FProtocolNo;
    QTabWidget* FPages = nullptr;

    CONTROL(TDVObjectEdit, edName, "Name");
    CONTROL(TDVObjectEdit, edAddress, "Address");
    CONTROL(TDVObjectEdit, edBarcode, "Barcode");
    ACTION(acGenerateBarcode, "<-", "");

    CONTROL(TDVObjectEdit, edTel, "Tel");
    CONTROL(TDVObjectEdit, edEGN, "PatientEGN");
    ACTION(acBirthDate, "Рождена дата", "");
    CONTROL(TDVObjectEdit, edBarcodeBook, "BarcodeBook");
    CONTROL(TDVObjectEdit, edDiscountNZOK, "DiscountNZOK", "0.00", DiscountOrSurcharge);
    CONTROL(TDVObjectComboBox, cbMaternity, "MaternityTypeID");
    CONTROL(TDVObjectEdit, edBookletNo, "BookLetNo");
    ACTION(acProtocols, "П&ротоколи", "");
    ACTION(acDiseases, "Д&иагнози", "");

    CONTROL(TDVObjectEdit, edTaxNo, "TaxNo");
    CONTROL(TDVObjectEdit, edBulstat, "Bulstat");
    CONTROL(TDVObjectEdit, edRecipientName, "RecipientName");
    CONTROL(TDVObjectEdit, edLicenceNo, "RecipientPassportNo");
    CONTROL(TDVObjectDateTimePicker, dtpLicenceDate, "RecipientPassportDate");
    CONTROL(TDVObjectEdit, edMOL, "MOL");
    CONTROL(TDVObjectEdit, edRecipientEGN, "RecipientEGN");
    CONTROL(TDVObjectEdit, edCompanyName, "CompanyName");
    CONTROL(TDVObjectEdit, edCompanyAddress, "CompanyAddress");
    CONTROL(TDVObjectEdit, edVatID, "VatID");

    CONTROL(TDVObjectEdit, edFirstName, "FirstName");
    CONTROL(TDVObjectEdit, edMiddleName, "MiddleName");
    CONTROL(TDVObjectEdit, edLastName, "LastName");
    CONTROL(TDVObjectDateTimePicker, dtpDateOfBirth, "DateOfBirth");
    CONTROL(TDVObjectComboBox, cbSex, "Sex", {{"Мъж", 0}, {"Жена", 1}});
    CONTROL(TDVObjectEdit, edCountry, "CountryCode");
    CONTROL(QLabel, lblCountry);
    ACTION(acSelectCountry, "F1", "");
    CONTROL(TDVObjectEdit, edInsurerNo, "CountryIDNo");
    CONTROL(TDVObjectEdit, edCertificateType, "CertificateType");
    CONTROL(QLabel, lblCertificateType);
    ACTION(acSelectCertificateType, "F1", "");
    CONTROL(TDVObjectDateTimePicker, dtpIssueDate, "IssueDate");
    CONTROL(TDVObjectDateTimePicker, dtpValidFrom, "ValidFromDate");
    CONTROL(TDVObjectCheckBox, cbHasEndDate, "има крайна дата");
    CONTROL(TDVObjectDateTimePicker, dtpValidTo, "ValidToDate");
    CONTROL(TDVObjectEdit, edCertificateNumber, "CertificateNumber");
    CONTROL(TDVObjectEdit, edPersonalIDNo, "PersonalIDNo");

    CONTROL(TDVObjectCheckBox, cbIsVeteran, "Ветеран", "IsVeteran");
    CONTROL(TDVObjectComboBox, cbVeteranGroup, "VeteranGroupID");
    CONTROL(TDVObjectEdit, edVeteranDiscount, "VeteranDiscount", "0.00", UpTo100Percent);
    CONTROL(TDVObjectEdit, edVeteranBookletNo, "VeteranBookletNo");
    CONTROL(TDVObjectDateTimePicker, dtpVeteranBookletDate, "VeteranBookletDate");
    CONTROL(TDVObjectEdit, edTelkNo, "TelkResolutionNo");
    CONTROL(TDVObjectDateTimePicker, dtpTelkDate, "TelkResolutionDate");
    CONTROL(TDVObjectEdit, edDisabPercent, "DisabPercent", "0.00", UpTo100Percent);
    CONTROL(TDVObjectEdit, edVetCertificateNo, "VetCertificateNo");
    CONTROL(TDVObjectDateTimePicker, dtpVetCertificateDate, "VetCertificateDate");

    CONTROL(TDVObjectEdit, edEmail, "EmailAccount");
    CONTROL(TDVObjectEdit, edShipmentAddress, "ShipmentAddress");
    CONTROL(TDVObjectEdit, edRemark, "CustomerRemark");
    ACTION(acRegion, "Изберете регион ...", "");
    CONTROL(TDVObjectComboBox, cbType, "CustomerTypeID");
    CONTROL(TDVObjectComboBox, cbGroup, "CustomerGroupID");
    CONTROL(TDVObjectCheckBox, cbIsInner, "Вътрешен клиент", "IsInnerCustomer");
    CONTROL(TDVObjectCheckBox, cbConsent, "Съгласие за предоставяне на лични данни", "GDPRAgreement");
    ACTION(acDeclaration, "Д&екларация", "");
    ACTION(acUpdateDeclaration, "Актуализирай", "");
    CONTROL(TDVObjectEdit, edPostCode, "SespaPostCode");

    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

    bool KeyPreview(QKeyEvent& Key) override;

private:
    void SetUpForeigner();
    void ShowCertificate();
    void ShowRegion();
    void FollowCopy();
    bool IsInvoicedFirmChanged() const;
    void Save();
    void SelectBooklet();

    void acGenerateBarcodeExecute();
    void acBirthDateExecute();
    void acProtocolsExecute();
    void acDiseasesExecute();
    void acSelectCountryExecute();
    void acSelectCertificateTypeExecute();
    void acRegionExecute();
    void acDeclarationExecute();
    void acUpdateDeclarationExecute();
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TCustomer& FCustomer;
};

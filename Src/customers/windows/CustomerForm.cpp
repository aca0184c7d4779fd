#include "Src/customers/windows/CustomerForm.h"

#include "Library/texts/PersonalNumber.h"
#include "Platform/forms/PlainTexts.h"
#include "Src/core/codes/Identifiers.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/windows/DateDialogs.h"
#include "Src/customers/Customers.h"
#include "Src/customers/patients/PatientChecks.h"
#include "Src/customers/patients/PatientDiseaseForm.h"
#include "Src/customers/patients/PatientProtocolsForm.h"
#include "Src/customers/privacy/ConsentForm.h"
#include "Src/customers/windows/CustomerRegionSelectForm.h"
#include "Src/nomenclatures/lookups/SmallNomenclatures.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QKeyEvent>
#include <QPushButton>
#include <QTabWidget>

namespace {

TKeyItems NamesOfTable(const QString& Table)
{
    return FillKeyedListsFromQuery(QString("SELECT ID, NAME FROM %1 ORDER BY ID").arg(Table), "ID", "NAME");
}

void EnableWithCaptions(const std::vector<QWidget*>& Controls, bool Enabled)
{
    for (QWidget* Control : Controls) {
        Control->setEnabled(Enabled);
        if (QLabel* Caption = LabelOf(*Control))
            Caption->setEnabled(Enabled);
    }
}

void CheckShownEGN(TDVObjectEdit& Edit, bool IsForeigner = false)
{
    Edit.MarkWrong(!Edit.text().isEmpty() && !IsForeigner && !IsValidEGN(Edit.text()));
}

} // namespace

TCustomerForm::TCustomerForm(const QString& Caption, TCustomer& Customer, QWidget* Owner)
    : TTVNForm(Caption, Owner), FCustomer(Customer)
{
    FCopy.Assign(Customer);
    edBookletNo->setMaxLength(8);
    SetUpForeigner();
    cbMaternity->SetKeyItems(NamesOfTable("N_PATIENT_MATERNITY_TYPE"));
    cbVeteranGroup->SetKeyItems(NamesOfTable("VETERAN_GROUP"));
    cbType->SetKeyItems(NamesOfTable("N_CUSTOMER_TYPE"));
    cbGroup->SetKeyItems(NamesOfTable("CUSTOMER_GROUP"));
    cbVeteranGroup->OnKeyValueChanged = [this](int, int) { TakeVeteranGroup(); };
    cbIsVeteran->OnToggled = [this](bool) { FollowCopy(); };
    cbConsent->OnToggled = [this](bool IsGiven) {
        if (IsGiven)
            FCopy.RecordConsent();
        FollowCopy();
    };
    for (QLineEdit* Edit : {edBarcode, edBarcodeBook})
        if (ReadScannedCodes)
            ReadScannedCodes(*Edit);

    acGenerateBarcode->setToolTip("Генериране на баркод");
    acUpdateDeclaration->setToolTip("Актуализирай декларация за съгласие за предоставяне на лични данни");
    acDiseases->setVisible(GeneralOptions->CheckPatientDiseasesListInPrescr());
    acDiseases->OnUpdate = [this] { acDiseases->setEnabled(FCopy.ID() != -1); };
    // Only for an empty field, or a second Enter after a scan would press the button.
    acGenerateBarcode->OnUpdate = [this] {
        acGenerateBarcode->setEnabled(FCopy.ID() != -1 && edBarcode->text().isEmpty());
    };
    acProtocols->OnUpdate = [this] { acProtocols->setEnabled(FCopy.PID() > 0); };
    acConfirm->OnUpdate = [this] { FollowCopy(); };
}

// Makes the fields for codes find their row. A code that isn't in the list empties its field.
void TCustomerForm::SetUpForeigner()
{
    const auto CodeBy = [](bool (*Find)(const QString&, TCodedName&)) {
        return [Find](const QString& Text) -> QVariant {
            TCodedName Found;
            return Find(Text, Found) ? Found.Code : QString("");
        };
    };
    edCountry->OnConvert = CodeBy(FindISOCountry);
    edCertificateType->OnConvert = CodeBy(FindCertificateDocType);
    for (TDVObjectEdit* Edit : {edCountry, edCertificateType}) {
        Edit->OnValueChanged = [this](const QVariant&, const QVariant&) { ShowCertificate(); };
        Edit->setFixedWidth(fontMetrics().horizontalAdvance('0') * 8);
    }
    dtpDateOfBirth->YearsAhead = 0;
    dtpValidTo->LooksAhead = true;
    cbHasEndDate->setToolTip("Удостоверителният документ има дата на валидност");
    cbHasEndDate->setChecked(FCopy.ValidToDate() < NoEndDate);
    cbHasEndDate->OnToggled = [this](bool HasEnd) {
        FCopy.SetValidToDate(HasEnd ? FCopy.ValidFromDate() : NoEndDate);
        RefreshBoundControls(*this);
        FollowCopy();
    };
}

void TCustomerForm::LayPages(const std::vector<TPage>& Sheets)
{
    FPages = static_cast<QTabWidget*>(Pages(Sheets));
    FPages->setUsesScrollButtons(false);
    Lay({{FPages}, {acConfirm, acCancel}});
    Edit(FCopy);
    for (const TAction* Action : {acSelectCountry, acSelectCertificateType, acGenerateBarcode})
        if (QPushButton* Button = ButtonOf(*Action)) {
            Button->setFixedWidth(fontMetrics().horizontalAdvance('0') * 5);
            if (Action != acGenerateBarcode)
                Button->setFocusPolicy(Qt::NoFocus); // the action's key works in the field before the button
        }
    ShowCertificate();
    ShowRegion();
    AskBeforeDropping();
}

void TCustomerForm::ForgetStoredRows()
{
    const bool WasModified = FCopy.IsModified();
    for (const char* Key : {"ID", "PID", "IID", "EUIID"})
        FCopy.setProperty(Key, -1);
    FCopy.SetModified(WasModified);
}

// Enables, shows and marks controls by the data of the copy.
void TCustomerForm::FollowCopy()
{
    const bool HasCertificate = !FCopy.CertificateType().isEmpty();
    EnableWithCaptions({dtpIssueDate, dtpValidFrom, cbHasEndDate}, HasCertificate);
    dtpValidTo->setEnabled(HasCertificate && cbHasEndDate->isChecked());

    EnableWithCaptions({cbVeteranGroup, edVeteranDiscount, edVeteranBookletNo, dtpVeteranBookletDate,
                        edTelkNo, dtpTelkDate, edDisabPercent, edVetCertificateNo, dtpVetCertificateDate},
                       FCopy.IsVeteran());
    const bool Expires = FCopy.VeteranGroupID() == 2 || FCopy.VeteranGroupID() == 3;
    dtpVetCertificateDate->LooksAhead = Expires;
    LabelOf(*dtpVetCertificateDate)
        ->setText(Expires ? "Дата, до която е валиден удост. документ:" : "Дата на удост. документ:");

    acDeclaration->setVisible(FCopy.GDPRAgreement());
    acUpdateDeclaration->setVisible(FCopy.GDPRAgreement());
    CheckShownEGN(*edEGN, edEGN->text() == ForeignPatientEGN);
    CheckShownEGN(*edRecipientEGN);
}

void TCustomerForm::ShowCertificate()
{
    TCodedName Country, Type;
    FindISOCountry(FCopy.CountryCode(), Country);
    FindCertificateDocType(FCopy.CertificateType(), Type);
    lblCountry->setText(Country.Name);
    lblCertificateType->setText(Type.Name);
    FollowCopy();
}

void TCustomerForm::ShowRegion()
{
    const QString Path = FCopy.CustomerRegionVisual();
    acRegion->setText(AsCaption(Path.size() > 50 ? Path.left(47) + "..." : Path));
    acRegion->setToolTip(Path);
}

void TCustomerForm::TakeVeteranGroup()
{
    FCopy.SetVeteranDiscount(GetQueryValue("SELECT DEFAULT_DISCOUNT FROM VETERAN_GROUP WHERE ID = :ID",
                                           {{"ID", FCopy.VeteranGroupID()}})
                                 .toDouble());
    RefreshBoundControls(*this);
    FollowCopy();
}

bool TCustomerForm::KeyPreview(QKeyEvent& Key)
{
    const QWidget* Focus = focusWidget();
    if (Key.key() != Qt::Key_F1 || Key.modifiers() != Qt::NoModifier)
        return false;
    if (Focus == edCountry)
        acSelectCountry->Execute();
    else if (Focus == edCertificateType)
        acSelectCertificateType->Execute();
    else if (Focus == edBookletNo && FCopy.PID() != -1)
        SelectBooklet();
    else
        return false;
    return true;
}

void TCustomerForm::SelectBooklet()
{
    int ID = FindPatientBooklet(FCopy.PID(), edBookletNo->text());
    if (SelectPatientBooklet(FCopy.PID(), ID))
        edBookletNo->SetValue(
            GetQueryValue("SELECT BOOKLET_NO FROM PATIENT_BOOKLET WHERE ID = :ID", {{"ID", ID}}));
}

void TCustomerForm::acSelectCountryExecute()
{
    TCodedName Country;
    FindISOCountry(FCopy.CountryCode(), Country);
    if (!SelectCountry(Country))
        return;
    edCountry->SetValue(Country.Code);
    ShowCertificate();
    edInsurerNo->setFocus();
}

void TCustomerForm::acSelectCertificateTypeExecute()
{
    TCodedName Type;
    FindCertificateDocType(FCopy.CertificateType(), Type);
    if (!SelectCertificateDocType(Type))
        return;
    edCertificateType->SetValue(Type.Code);
    ShowCertificate();
    dtpIssueDate->setFocus();
}

void TCustomerForm::acGenerateBarcodeExecute()
{
    FCopy.GenerateBarcode();
    RefreshBoundControls(*this);
}

void TCustomerForm::acBirthDateExecute()
{
    QDate Born = GetBirthDateFromEGN(edEGN->text());
    if (Born == UnknownBirthDate)
        Born = N18Date();
    if (SelectDate("Изберете дата", "Рождена дата :", Born, 0))
        edEGN->SetValue(GenerateUniquePatientEGN(FCopy.ID(), Born));
}

void TCustomerForm::acProtocolsExecute()
{
    TPatientProtocolsDetailsForm(FCopy.PID(), FProtocolNo, this).ShowModal();
}

void TCustomerForm::acDiseasesExecute()
{
    TPatientDiseaseForm(FCopy.ID(), this).ShowModal();
}

void TCustomerForm::acRegionExecute()
{
    if (int ID = FCopy.RegionID(); TCustomerRegionSelectForm::SelectCustomerRegion(ID, this))
        FCopy.SetRegionID(ID);
    ShowRegion();
}

void TCustomerForm::acDeclarationExecute()
{
    ShowGDPRAgreement();
}

void TCustomerForm::acUpdateDeclarationExecute()
{
    if (!Confirm("ВНИМАНИЕ: Всички промени, направени от вас по бланката - декларация за съгласие \n"
                 "за предоставяне на лични данни, ще бъдат загубени!\n"
                 "Сигурни ли сте, че желаете да свалите актуално копие на декларацията?"))
        return;
    DownloadGDPRAgreement("Възникна грешка при актуализирането на бланката на декларацията!");
    ShowInfo("Декларацията беше актуализирана успешно!");
}

bool TCustomerForm::IsInvoicedFirmChanged() const
{
    return (FCopy.CompanyName() != FCustomer.CompanyName() || FCopy.Bulstat() != FCustomer.Bulstat()) &&
           QueryHasRows(R"(SELECT 1 FROM SALE WHERE CUSTOMER_ID = :ID AND INVOICE_NO + 0 > 0
                           UNION ALL
                           SELECT 1 FROM INV_COR C
                           JOIN INV_COR_INVOICE N ON N.ID = C.ID
                           WHERE C.CUSTOMER_ID = :ID AND N.INNER_INVOICE_NO + 0 > 0)",
                        {{"ID", FCustomer.ID()}});
}

void TCustomerForm::acConfirmExecute()
{
    if (!FCopy.IsModified())
        return CloseUnchanged();
    if (const QString Faulty = Validate(); !Faulty.isEmpty()) {
        RefreshBoundControls(*this); // a check may have changed something
        FollowCopy();
        return FocusDataProperty(*this, Faulty);
    }
    if (IsInvoicedFirmChanged() &&
        !ConfirmWithCare(
            "На този клиент са издадени фактури. Отпечатани отново, те ще са с новите име и ЕИК.\r\n"
            "За друга фирма въведете нов клиент. Да се променят ли данните?"))
        return;
    try {
        Save();
    } catch (const ECustomerDeleted&) {
        if (!Confirm(
                "Клиентът е изтрит от друго работно място. Да се запишат ли въведените данни като нов клиент?"))
            return;
        ForgetStoredRows();
        Save();
    }
    CloseWith(mrOk);
}

// Saves the customer himself and not the copy: only he knows the card that he had before.
void TCustomerForm::Save()
{
    TCustomer Before;
    Before.Assign(FCustomer);
    FCustomer.Assign(FCopy);
    try {
        FCustomer.Save();
    } catch (...) {
        FCopy.Assign(FCustomer); // the customer may have taken over what others have changed
        FCustomer.Assign(Before);
        throw;
    }
}

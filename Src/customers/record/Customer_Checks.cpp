#include "Src/customers/record/Customer.h"

#include "Library/texts/PersonalNumber.h"
#include "Library/texts/Texts.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/customers/patients/PatientChecks.h"

namespace {

// Asks the user. Empty when he wants to go on all the same, otherwise the property that he has to mend.
QString UnlessConfirmed(const QString& Property, const QString& Question)
{
    return Confirm(Question) ? QString() : Property;
}

QString FirstFault(std::initializer_list<std::function<QString()>> Checks)
{
    for (const auto& Run : Checks)
        if (const QString Faulty = Run(); !Faulty.isEmpty())
            return Faulty;
    return {};
}

} // namespace

QString TCustomer::Validate()
{
    if (ID() == DefaultCustomerID && !IsModified())
        return {};
    return FirstFault({
        [this] { return CheckCard(); },
        [this] { return CheckRemovedRoles(); },
        [this] { return Name().isEmpty() ? Refuse("Name", "Въведете име на клиент/пациент.") : QString(); },
        [this] { return CheckEGN(); },
        [this] { return CheckInvoiceData(); },
        [this] { return CheckCertificate(); },
        [this] { return CheckVeteran(); },
        [this] { return CheckConsent(); },
        [this] { return CheckKept(); },
    });
}

QString TCustomer::ValidatePatient()
{
    if (const QString Faulty = Validate(); !Faulty.isEmpty())
        return Faulty;
    if (PatientEGN().isEmpty())
        return RefuseEGN();
    const auto AnotherHas = [this](const QString& Column, const QString& Value) {
        return QueryHasRows(QString("SELECT ID FROM PATIENT WHERE %1 = :VALUE AND ID <> :ID").arg(Column),
                            {{"VALUE", Value}, {"ID", ID()}});
    };
    if (PatientEGN() != ForeignPatientEGN && AnotherHas("EGN", PatientEGN()))
        return Refuse("PatientEGN", "Повтарящ се ЕГН!\nВ базата данни вече съществува пациент с такова ЕГН.");
    if (!BarcodeBook().isEmpty() && AnotherHas("BARCODE_BOOK", BarcodeBook()))
        return Refuse("BarcodeBook",
                      "Повтарящ се баркод на рецептурна книжка!\n"
                      "В базата данни вече съществува пациент с такъв баркод на рецептурна книжка.");
    if (!BookLetNo().isEmpty() && !IsDigitsOnly(BookLetNo()))
        return UnlessConfirmed(
            "BookLetNo",
            "Въведена е невалидна стойност за номер на рецептурната книжка (трябва да има само цифри)!\n"
            "Желаете ли да продължите без да го коригирате?");
    return {};
}

QString TCustomer::CheckCard() const
{
    if (Barcode().isEmpty())
        return {};
    const auto Other = OpenQuery("SELECT NAME FROM CUSTOMER WHERE BARCODE = :BARCODE AND ID <> :ID",
                                 {{"BARCODE", Barcode()}, {"ID", ID()}});
    if (Other->IsEmpty())
        return {};
    return Refuse(
        "Barcode",
        QString("В номенклатурата на аптеката вече съществува друг клиент със същия Баркод %1!\n\"%2\"")
            .arg(Barcode(), Other->Field("NAME").AsString()));
}

QString TCustomer::CheckRemovedRoles() const
{
    const TParams Him{{"ID", ID()}};
    if (PID() != -1 && !IsPatient()) {
        if (HasNZOKPrescriptionSales(ID()))
            return Refuse("PatientEGN", "Този клиент е пациент по НЗОК (има изписани рецепти). "
                                        "Не се разрешава изтриването на данни по НЗОК като ЕГН напр.");
        if (QueryHasRows(
                "SELECT FIRST 1 S.ID FROM SALE S JOIN DRUG_SALE D ON D.ID = S.ID WHERE S.CUSTOMER_ID = :ID",
                Him))
            return Refuse(
                "PatientEGN",
                "Към този клиент съществуват изпълнени рецепти за опиати. Не се разрешава изтриването на ЕГН, "
                "защото отпечатването му е задължително в справка \"Специален Регистър\".");
    }
    if (IID() != -1 && !HasInvoiceData() &&
        QueryHasRows("SELECT FIRST 1 ID FROM SALE WHERE CUSTOMER_ID = :ID AND INVOICE_NO IS NOT NULL", Him))
        return Refuse("TaxNo",
                      "Към този клиент съществуват данни за фактура, които не могат да бъдат изтрити, "
                      "защото съществуват издадени фактури към него.");
    return {};
}

QString TCustomer::RefuseEGN() const
{
    return Refuse(
        "PatientEGN",
        HasEUData()
            ? QString("Невалидно ЕГН на пациент с данни за ЗЗОЛ от ЕС (ЕГН трябва да е %1)!")
                  .arg(ForeignPatientEGN)
            : "Грешен или непълно въведен ЕГН!\n"
              "ЕГН трябва да е съставен от 10 цифри и да не съдържа интервали или други специални символи.");
}

QString TCustomer::CheckEGN() const
{
    if (!IsPatient())
        return {};
    if (HasEUData())
        return PatientEGN() == ForeignPatientEGN ? QString() : RefuseEGN();
    if (PatientEGN().size() != 10 || !IsDigitsOnly(PatientEGN()))
        return RefuseEGN();
    if (PatientEGN() == ForeignPatientEGN)
        return Refuse(
            "FirstName",
            QString(
                "Въвели сте %1 за ЕГН на пациента!\n"
                "Трябва да въведете данни за ЗЗОЛ от ЕС на пациента, тъй като това ЕГН се използва само за чужденци!")
                .arg(ForeignPatientEGN));
    if (!IsValidEGN(PatientEGN()) &&
        ConfirmStaying("Невалидно ЕГН! Желаете ли да коригирате въведеното ЕГН?"))
        return "PatientEGN";
    return {};
}

// Asks about data that can't be stored, since the number of their owner is missing.
QString TCustomer::CheckKept() const
{
    const auto IsAnyTyped = [](std::initializer_list<QString> Texts) {
        return std::ranges::any_of(Texts, [](const QString& Text) { return !Text.trimmed().isEmpty(); });
    };
    if (!IsPatient() && IsAnyTyped({Tel(), BookLetNo(), BarcodeBook()}))
        return UnlessConfirmed("PatientEGN",
                               "Телефонът и рецептурната книжка се записват само с ЕГН на клиента.\n"
                               "Желаете ли да продължите без тях?");
    if (!HasInvoiceData() && IsAnyTyped({CompanyName(), CompanyAddress(), MOL()}))
        return UnlessConfirmed("Bulstat",
                               "Данните на фирмата се записват само с нейния ЕИК или номер по ДДС.\n"
                               "Желаете ли да продължите без тях?");
    return {};
}

QString TCustomer::CheckInvoiceData() const
{
    if (!HasInvoiceData())
        return {};
    const QString Sure = "\nСигурни ли сте, че желаете да продължите?";
    if (VatID().isEmpty() && Bulstat().size() < 9 && !Confirm("Невалиден булстат!" + Sure))
        return "Bulstat";
    if (!RecipientEGN().isEmpty() && !IsValidEGN(RecipientEGN()))
        return UnlessConfirmed("RecipientEGN", "Невалиден ЕГН!" + Sure);
    return {};
}

QString TCustomer::CheckCertificate() const
{
    const std::pair<const char*, QString> Expected[] = {
        {"CountryCode", "Не е избран код на държава!"},
        {"CountryIDNo", "Не е въведен идентификационен номер на осигурителна институция!"},
        {"CertificateType", "Не е избран вид удостоверителен документ!"},
        {"ValidFromDate", "Не е въведено от кога важи удостоверителният документ!"},
    };
    if (HasEUData())
        for (const auto& [Property, Lack] : Expected)
            if (property(Property).toString().isEmpty() &&
                !Confirm(Lack + "\nЖелаете ли да продължите без да го въведете?"))
                return Property;
    if (ValidFromDate().isValid() && ValidFromDate() > ValidToDate())
        return Refuse("ValidFromDate",
                      "Периодът на валидност на удостоверителния документ не е въведен коректно!");
    if (!CertificateType().isEmpty() && IssueDate().isValid() && DateOfBirth() > IssueDate())
        return UnlessConfirmed("IssueDate",
                               "Дата на издаване на удостоверителния документ е преди датата на раждане!\n"
                               "Желаете ли да продължите без да я коригирате?");
    return {};
}

QString TCustomer::CheckVeteran()
{
    if (!IsVeteran())
        return {};
    const auto NoNumber = [](const QString& Property, const QString& Of) {
        return Refuse(
            Property,
            QString("Не сте въвели номер на %1 за ветерана!\nНе може да продължите без да го коригирате!")
                .arg(Of));
    };
    const auto NoDate = [](const QString& Property, const QString& Of) {
        return Refuse(
            Property,
            QString("Не сте въвели дата на %1 за ветерана!\nНе може да продължите без да е въведена!")
                .arg(Of));
    };
    if (VeteranBookletNo().isEmpty())
        return NoNumber("VeteranBookletNo", "рецепт. книжка");
    if (!VeteranBookletDate().isValid())
        return NoDate("VeteranBookletDate", "издаване на рецепт. книжка");
    if (VetCertificateNo().isEmpty())
        return NoNumber("VetCertificateNo", "удост. документ");
    if (!VetCertificateDate().isValid())
        return NoDate("VetCertificateDate", "издаване на удост. документ");

    if (VeteranGroupID() <= 0)
        ShowWarning(
            "Клиентът е ветеран без група: за него нищо не се отчита към НЗОК, докато не я изберете.");
    const TVeteranCategory Category = VeteranCategory();
    if (Category == vcWarInvalid && TelkResolutionNo().isEmpty())
        return NoNumber("TelkResolutionNo", "решение на ТЕЛК");
    if (Category == vcWarInvalid && !TelkResolutionDate().isValid())
        return NoDate("TelkResolutionDate", "решение на ТЕЛК");
    if ((Category == vcWarInvalid || Category == vcWarVictim) && DisabPercent() < 0)
        return Refuse("DisabPercent", "Невалидна стойност за процент намалена работоспособност!");
    if (Category == vcWarVictim && DisabPercent() > 0 &&
        Confirm(
            "Въвели сте % намалена работоспособност за военнопострадал. Желаете ли да промените типа на клиента на ВОЕННОИНВАЛИД?")) {
        SetVeteranGroupID(GetQueryValue("SELECT MIN(ID) FROM VETERAN_GROUP WHERE NHIF_CATEGORY = :CATEGORY",
                                        {{"CATEGORY", int(vcWarInvalid)}})
                              .toInt());
        return "VeteranGroupID"; // shows the user the change
    }
    return {};
}

QString TCustomer::CheckConsent()
{
    if (HasRequiredGDPRAgreement())
        return {};
    if (!Confirm("Не сте отбелязали дадено съгласие за предоставяне на лични данни!\n"
                 "Според регламент на ЕС за защита на личните данни \n"
                 "(GDPR - General Data Protection Regulation) \n"
                 "трябва да получите писменото съгласие на клиента.\n"
                 "За целта можете да използвате бланката - декларация.\n\n"
                 "Желаете ли да отбележите дадено съгласие от страна на клиента? "))
        return Refuse("GDPRAgreement",
                      "Без съгласие не може да се пазят: " + GetPersonalDataFieldsText(", ") +
                          ".\nИзтрийте ги, ако клиентът не го дава или го оттегля.");
    RecordConsent();
    return {};
}

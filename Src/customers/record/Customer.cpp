#include "Src/customers/record/Customer.h"

#include "Library/texts/CheckedCode.h"
#include "Library/texts/PersonalNumber.h"
#include "Library/values/Rounding.h"
#include "Src/core/codes/Identifiers.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

bool IsAnyFilled(const QStringList& Texts)
{
    return std::ranges::any_of(Texts, [](const QString& Text) { return !Text.isEmpty(); });
}

} // namespace

void TCustomer::SetIsVeteran(const bool& Value)
{
    if (FIsVeteran && !Value)
        SetVeteranDiscount(0);
    Publish(FIsVeteran, Value);
}

void TCustomer::RecordConsent()
{
    SetGDPRAgreement(true);
    SetGDPRModifier(GetCurrentUserID());
    SetGDPRModifyDate(N18Now());
}

void TCustomer::GenerateBarcode()
{
    SetBarcode(BuildCheckedCode(ID()));
}

bool TCustomer::HasEUData() const
{
    return IsAnyFilled({CountryCode(), CountryIDNo(), CertificateType(), CertificateNumber(), PersonalIDNo(),
                        FirstName(), MiddleName(), LastName()});
}

bool TCustomer::HasPersonalData() const
{
    const QStringList Texts{SocialStatus(),  NumberOfChildren(),       Diagnosis(),       Tel(),
                            RecipientName(), RecipientEGN().trimmed(), ShipmentAddress(), EmailAccount()};
    return RegionID() != -1 || IsAnyFilled(Texts);
}

QString TCustomer::GetPersonalDataFieldsText(const QString& Separator)
{
    QStringList Kinds{"е-мейл",
                      "телефон",
                      "социално положение",
                      "деца",
                      "диагноза",
                      "име на получател (фактура)",
                      "ЕГН на получател (фактура)",
                      "адрес за доставка"};
    if (IsVirelanMode())
        Kinds += "регион";
    return Kinds.join(Separator);
}

TVeteranCategory TCustomer::VeteranCategory() const
{
    return TVeteranCategory(
        GetQueryValue("SELECT NHIF_CATEGORY FROM VETERAN_GROUP WHERE ID = :ID", {{"ID", VeteranGroupID()}})
            .toInt());
}

bool TCustomer::IsNotVoidPatient() const
{
    return PatientEGN().isEmpty() ||
           !QueryHasRows("SELECT 1 FROM VOID_PATIENTS WHERE EGN = :EGN", {{"EGN", PatientEGN().left(10)}});
}

// In whole years for people insured abroad. For others also the months count, as twelfths.
double TCustomer::GetPatientAge() const
{
    const QDate Today = N18Date();
    if (HasEUData())
        return qMax(0, int(DateOfBirth().daysTo(Today) / 365.25));
    if (!IsValidEGN(PatientEGN()))
        return 0;
    const QDate Born = GetBirthDateFromEGN(PatientEGN().left(4) + "01");
    if (Born.year() > Today.year())
        return 0;
    return RoundByMode(rmHalfUp, Today.year() - Born.year() + (Today.month() - Born.month()) / 12.0, 100);
}

QString TCustomer::CustomerRegionVisual() const
{
    if (RegionID() == -1)
        return "Изберете регион...";
    return FillStringsFromQuery(R"(WITH RECURSIVE PATH AS (
                                       SELECT NAME, GROUP_ID FROM CUSTOMER_REGION WHERE ID = :ID
                                       UNION ALL
                                       SELECT R.NAME, R.GROUP_ID
                                       FROM PATH JOIN CUSTOMER_REGION R ON R.ID = PATH.GROUP_ID)
                                   SELECT NAME FROM PATH)",
                                "NAME", {{"ID", RegionID()}})
        .join(" / ");
}

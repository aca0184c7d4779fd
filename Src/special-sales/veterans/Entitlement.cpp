#include "Src/special-sales/veterans/Entitlement.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/customers/record/Customer.h"
#include "Src/documents/FundBlank.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/settings/AppGeneralOptions.h"

TEntitlement::TEntitlement(const TCustomer& Patient) : FPatient(Patient), FCategory(Patient.VeteranCategory())
{}

bool TEntitlement::IsLightInvalid() const
{
    return FCategory == vcWarInvalid && FPatient.IsVeteran() && FPatient.DisabPercent() < 50;
}

QString TEntitlement::Marker() const
{
    const auto SetOr = [](const QString& Set, const char* Usual) {
        return Set.trimmed().isEmpty() ? QString(Usual) : Set.trimmed().left(1).toUpper();
    };
    if (FCategory == vcWarVictim || IsLightInvalid())
        return SetOr(GeneralOptions->VetArtsWarSuffChar(), "K");
    if (FCategory == vcWarInvalid)
        return SetOr(GeneralOptions->VetArtsWarInvChar(), "I");
    return SetOr(GeneralOptions->VetArtsVetIDChar(), "V");
}

QString TEntitlement::MeantFor() const
{
    return FCategory == vcWarInvalid  ? "военноинвалидите"
           : FCategory == vcWarVictim ? "военнопострадалите"
                                      : "ветераните от войните";
}

double TEntitlement::Discount() const
{
    if (!IsLightInvalid())
        return FPatient.VeteranDiscount();
    return GetQueryValue(
               "SELECT DEFAULT_DISCOUNT FROM VETERAN_GROUP WHERE NHIF_CATEGORY = :CATEGORY ORDER BY ID",
               {{"CATEGORY", int(vcWarVictim)}})
        .toDouble();
}

bool TEntitlement::Covers(const TArticle& Article) const
{
    return Article.NZOK_CODE().mid(1, 1).toUpper() == Marker() && Article.IS_ACTIVE() &&
           TFundBlank(Article.PRESCRIPTION_TYPE_ID()) == fbVeterans;
}

bool TEntitlement::HasCertificateThatExpires() const
{
    return FCategory == vcWarInvalid || FCategory == vcWarVictim;
}

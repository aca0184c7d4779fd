#include "Src/WS/chain/service/Loyalty.h"

#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLValues.h"

namespace {

// The customer's values in the service's order, and the properties that hold them.
constexpr std::pair<const char*, const char*> CustomerValues[] = {
    {"id", "ID"},
    {"name", "Name"},
    {"address", "Address"},
    {"barcode", "Barcode"},
    {"discount", "Discount"},
    {"social_status", "SocialStatus"},
    {"number_of_children", "NumberOfChildren"},
    {"diagnosis", "Diagnosis"},
    {"description", "Description"},
    {"tel", "Tel"},
    {"patient_egn", "PatientEGN"},
    {"barcode_book", "BarcodeBook"},
    {"discount_nzok", "DiscountNZOK"},
    {"maternity_type_id", "MaternityTypeID"},
    {"booklet_no", "BookLetNo"},
    {"company_name", "CompanyName"},
    {"company_address", "CompanyAddress"},
    {"tax_no", "TaxNo"},
    {"bulstat", "Bulstat"},
    {"recipient_name", "RecipientName"},
    {"recipient_passport_no", "RecipientPassportNo"},
    {"recipient_passport_date", "RecipientPassportDate"},
    {"recipient_egn", "RecipientEGN"},
    {"vat_id", "VatID"},
    {"invoice_no_vat_reason", "InvoiceNoVatReason"},
    {"mol", "MOL"},
    {"country_code", "CountryCode"},
    {"country_id_no", "CountryIDNo"},
    {"certificate_type", "CertificateType"},
    {"issue_date", "IssueDate"},
    {"valid_from_date", "ValidFromDate"},
    {"valid_to_date", "ValidToDate"},
    {"certificate_number", "CertificateNumber"},
    {"personal_id_no", "PersonalIDNo"},
    {"first_name", "FirstName"},
    {"middle_name", "MiddleName"},
    {"last_name", "LastName"},
    {"date_of_birth", "DateOfBirth"},
    {"sex", "Sex"},
    {"veteran", "IsVeteran"},
    {"veteran_discount", "VeteranDiscount"},
    {"veteran_booklet_no", "VeteranBookletNo"},
    {"veteran_group_id", "VeteranGroupID"},
    {"veteran_booklet_date", "VeteranBookletDate"},
    {"telk_resolution_no", "TelkResolutionNo"},
    {"telk_resolution_date", "TelkResolutionDate"},
    {"disab_percent", "DisabPercent"},
    {"vet_certificate_no", "VetCertificateNo"},
    {"vet_certificate_date", "VetCertificateDate"},
    {"customer_remark", "CustomerRemark"},
    {"shipment_address", "ShipmentAddress"},
    {"inner_customer", "IsInnerCustomer"},
    {"email_account", "EmailAccount"},
    {"nhif_category", "NHIFCategory"},
    {"region_id", "RegionID"},
    {"prev_barcode", "InitialBarcode"},
    {"gdpr_agreement", "GDPRAgreement"},
};

TChainService Programme(const QString& WaitText, const QString& Failure = {})
{
    return TChainService(TChainService::EAccount::Loyalty, WaitText, Failure);
}

QStringList CardPath(const char* Operation, const QString& Card)
{
    return PharmacyPath({Operation, Card});
}

// The number in a child of the root: 0 where the child is missing; a text that is no number raises.
double ChildNumber(const TChainReply& Reply, const QString& Name)
{
    const TXMLNode* Child = XMLFindChildNode(Name, &Reply.Root());
    const std::optional<double> Value = Child ? OrNone(NumberIn, Child->Text()) : 0;
    if (!Value)
        throw EError("Невалиден отговор от услугата! (" + Name + ")");
    return *Value;
}

int ChildInteger(const TChainReply& Reply, const QString& Name)
{
    return WholeIn(XMLGetChildText(Name, &Reply.Root())).value_or(-1);
}

QString Description(const char* Operation, const QString& Card)
{
    return XMLGetChildText(
        "html_preview", &Programme("Проверка на условия...", "Грешка при получаването на данни за условията")
                             .Get(CardPath(Operation, Card))
                             .Root());
}

TConvertedPoints Converted(const TChainReply& Reply)
{
    return {Reply.IsTrue("is_active"), ChildNumber(Reply, "points_accumulated"),
            ChildNumber(Reply, "bonus_points_used"), ChildInteger(Reply, "loyalty_event_id")};
}

} // namespace

TLoyaltyCardPoints CheckLoyaltyCustomerCard(const QString& Card)
{
    const TChainReply Reply =
        Programme("Проверка на клиентска карта").Get(CardPath("checkCustomerCard", Card));
    const std::optional<double> Points = OrNone(NumberIn, Reply.Tag("points_accumulated"));
    if (!Points)
        throw EError("Невалиден отговор от услугата! (points_accumulated)");
    return {Reply.IsTrue("is_active"), *Points};
}

TLoyaltyScheme LoadLoyaltySchemaInfo(const QString& Card)
{
    const TChainReply Reply = Programme("Проверка на условия ...").Get(CardPath("schemaInfo", Card));
    const auto Flag = [&](const char* Name) {
        return XMLGetChildText(Name, &Reply.Root()).compare("true", Qt::CaseInsensitive) == 0;
    };
    return {ChildNumber(Reply, "bonus_points_coeff"), Flag("use_points_discount_conversion"),
            Flag("use_points_articles_conversion"), ChildNumber(Reply, "bonus_points_conversion_coeff"),
            Flag("use_articles_in_active_promotion")};
}

QString GetLoyaltySchemaDescription(const QString& Card)
{
    return Description("schemaDescription", Card);
}

QString GetLoyaltyBonusArticlesDescription(const QString& Card)
{
    return Description("bonusArticlesDescription", Card);
}

TGeneratedPoints GenerateLoyaltyPoints(const QString& Card, const TXMLDocument& Sale)
{
    const TChainReply Reply = Programme("Проверка на точки...").Post(CardPath("generatePoints", Card), Sale);
    return {Reply.IsTrue("is_active"),
            XMLGetChildText("generation_description", &Reply.Root()),
            ChildNumber(Reply, "points_accumulated"),
            ChildNumber(Reply, "current_points_accumulated"),
            ChildNumber(Reply, "unused_sum"),
            ChildInteger(Reply, "loyalty_event_id")};
}

TConvertedPoints ConvertLoyaltyPointsToDiscount(const TPointsToDiscount& Conversion)
{
    TXMLDocument Request("points_to_discount_conversion");
    SetValues(*Request.Root(), {{"customer_barcode", Conversion.Card},
                                {"user_id", Conversion.UserID},
                                {"user_name", Conversion.UserName},
                                {"points_given", Conversion.PointsGiven},
                                {"discount_sum", Conversion.DiscountSum},
                                {"bonus_points_conversion_coeff", Conversion.Coefficient}});
    return Converted(Programme("Проверка на условия...")
                         .Post(CardPath("convertPointsToDiscount", Conversion.Card), Request));
}

TLoyaltyArticles GetLoyaltyArticles(const QString& Card, const QDateTime& KnownVersion)
{
    constexpr auto VersionFormat = "yyyyMMddHHmmss";
    const QDateTime Oldest = QDate(1900, 1, 1).startOfDay();
    const TChainReply Reply =
        Programme("Получаване на данни за номенклатура ...")
            .Get(CardPath("loyaltyArticles", Card) +
                 QStringList((KnownVersion.isValid() ? KnownVersion : Oldest).toString(VersionFormat)));
    const TChainValues Values{Reply.Root()};
    const QDateTime Version = QDateTime::fromString(Values.Text("current_nom_version"), VersionFormat);
    TLoyaltyArticles Result{
        Reply.IsTrue("is_active"), Values.Flag("is_update_needed"), Version.isValid() ? Version : Oldest, {}};
    for (const TChainValues& Article : Reply.List("loyalty_articles", "loyalty_article"))
        Result.Articles.append(
            {Article.Integer("id"), Article.Number("pack_quantity"), Article.Number("bonus_points")});
    return Result;
}

TConvertedPoints ConvertLoyaltyPointsToArticles(const TWSLoyaltyInvCor& Issue)
{
    TXMLDocument Request("loyalty_inv_cor");
    SetValues(*Request.Root(), {{"customer_barcode", Issue.CustomerBarcode},
                                {"id", Issue.ID},
                                {"document_no", Issue.DocumentNo},
                                {"del_type_id", 1},
                                {"user_id", Issue.UserID},
                                {"user_name", Issue.UserName},
                                {"document_date", Issue.DocumentDate},
                                {"remark", Issue.Remark}});
    TXMLNode* Articles = Request.Root()->AddChild("loyalty_articles");
    for (const auto& Article : Issue.BonusArticles)
        SetValues(*Articles->AddChild("loyalty_article"), {{"id", Article.ID},
                                                           {"pack_quantity", Article.PackQuantity},
                                                           {"bonus_points", Article.PointsUsed}});
    return Converted(Programme("Регистриране на бонус-стоки...")
                         .Post(CardPath("convertPointsToArticles", Issue.CustomerBarcode), Request));
}

void PingLoyaltyService()
{
    Programme("Проверка на връзката...").Get(PharmacyPath({"ping"}));
}

bool SyncLoyaltyCustomer(const QObject& Customer)
{
    TXMLDocument Request("customer");
    for (const auto& [Attribute, Property] : CustomerValues)
        SetValues(*Request.Root(), {{Attribute, Customer.property(Property)}});
    return Programme("Синхронизиране на клиент...", "Грешка при синхронизирането")
        .Post(PharmacyPath({"synchCustomer"}), Request)
        .IsTrue("is_active");
}

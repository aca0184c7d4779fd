#include "Src/e-prescriptions/fund/NHIFServicesParams.h"

#include "Library/exchange/XMLNodes.h"
#include "Library/texts/PersonalNumber.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/UserSettings.h"

namespace {

struct TPISReportFilter {
    QString FieldName;
    QString FieldData;
    QString FilterOperation;
};

// What differs between the requests.
struct TNHIFServicesParams {
    QString Action = "getFreeFormReport";
    QString FileActionFileName = {};
    QString FileActionFileId = {};
    QString FileActionFilePurpose = {};
    QString ReportType = {};
    QString ReportSelectFields = {};
    QList<TPISReportFilter> Filters = {};
    bool MaySignPersonally = false;

    TXMLDocument BuildRequestXML() const;
};

using TRequestAttributes = QList<TXMLAttribute>;

TRequestAttributes SignatureAttributes(bool MaySignPersonally)
{
    if (MaySignPersonally)
        if (const auto Own = LoadTvncAppUserSettings(); Own->UsePersonalESignature())
            return {{"sign_with_smart_card", "true"},
                    {"certificate_file_path", ""},
                    {"certificate_password", Own->CertificatePin()},
                    {"custom_smart_card_dll_path", Own->ESignatureDllPath()},
                    {"tvn_certificate_number_offset",
                     QString::number(Own->CertificateIndex() > 1 ? Own->CertificateIndex() - 1 : -1)}};

    const bool WithCard = GeneralOptions->NhifServicesAuthType() == 0;
    const QString Path = GeneralOptions->NhifServicesPath();
    return {{"sign_with_smart_card", WithCard ? "true" : "false"},
            {"certificate_file_path", WithCard ? "" : Path},
            {"certificate_password", GeneralOptions->NhifServicesNonsense().Reveal()},
            {"custom_smart_card_dll_path", WithCard ? Path : ""}};
}

// The gateway wants every attribute, in this order, also those that no service of the pharmacy uses.
TXMLDocument TNHIFServicesParams::BuildRequestXML() const
{
    const QDateTime Midnight = N18Date().startOfDay();
    const QString Today = (Midnight.offsetFromUtc() == 0 ? Midnight.toUTC()
                                                         : Midnight.toOffsetFromUtc(Midnight.offsetFromUtc()))
                              .toString(Qt::ISODateWithMs);
    const TPharmacyIdentifyInfo Identity = GetPharmacyIdentifyInfo();
    const TRequestAttributes Attributes =
        TRequestAttributes{{"sign_only", "false"}} + SignatureAttributes(MaySignPersonally) +
        TRequestAttributes{{"action", Action},
                           {"debug", "false"},
                           {"service_address", GeneralOptions->NhifServicesAddress()},
                           {"timeout", QString::number(GeneralOptions->NhifServicesTimeout())},
                           {"min_args_count", "6"},
                           {"doctor_check_uin", ""},
                           {"doctor_check_practice_no", ""},
                           {"doctor_check_spec_code", "00"},
                           {"doctor_check_to_date", Today},
                           {"doctor_check_contract_type", ""},
                           {"diagnosis_check_identity_type", ""},
                           {"diagnosis_check_identity", ""},
                           {"diagnosis_check_to_date", Today},
                           {"diagnosis_check_mbk", ""}, // the gateway's spelling
                           {"file_action_file_name", FileActionFileName},
                           {"file_action_identity_type", Identity.IdentityType},
                           {"file_action_identity_value", Identity.IdentityValue},
                           {"file_action_file_id", FileActionFileId},
                           {"file_action_date_from", Today},
                           {"file_action_date_to", Today},
                           {"file_action_file_purpose", FileActionFilePurpose},
                           {"report_select_fields", ReportSelectFields},
                           {"report_type", ReportType}};

    TXMLDocument Request("nhif_services_params");
    Request.Indented = true;
    for (const auto& [Name, Value] : Attributes)
        Request.Root()->SetAttribute(Name, Value);
    TXMLNode* List = Request.Root()->AddChild("report_filters");
    for (const TPISReportFilter& Filter : Filters) {
        TXMLNode* Node = List->AddChild("report_filter");
        Node->SetAttribute("field_name", Filter.FieldName);
        Node->SetAttribute("field_data", Filter.FieldData);
        Node->SetAttribute("filter_operation", Filter.FilterOperation);
    }
    return Request;
}

QString StartOfDayText(QDate Day)
{
    return Day.toString(Qt::ISODate) + " 00:00:00";
}

} // namespace

TPharmacyIdentifyInfo GetPharmacyIdentifyInfo()
{
    if (GeneralOptions->NhifServicesSignatureType() == 1) {
        const QString Number = GeneralOptions->NhifServicesSignatureEgn();
        return {IsValidEGN(Number.left(10)) ? "egn" : "lnch", Number.isEmpty() ? "INVALID_EGN" : Number};
    }
    const QString Number = GeneralOptions->PHARMACY_NO();
    return {"pharmacyCode", Number.isEmpty() ? "INVALID_PHARMACY_CODE" : Number};
}

TXMLDocument BuildMonthNotificationsRequest(QDate From, QDate To)
{
    return TNHIFServicesParams{
        .ReportType = "MONTH_NOTIF_INFO",
        .ReportSelectFields =
            "ACC_DATE, DATE_FROM, DATE_TO, CLAIM_ID_HASH, MONTHNOTIF_ID_HASH, CLAIM_STATUS_CODE, "
            "CONTRACT_DATE, CONTRACT_NO, FILE_TYPE_CODE, MSP_CODE, NOM_BUDGET_PAR_ROW_CODE ",
        .Filters = {{"DATE_FROM", StartOfDayText(From), ">="},
                    {"DATE_TO", StartOfDayText(To.addDays(1)), "<"}}}
        .BuildRequestXML();
}

TXMLDocument BuildMonthNotificationFileRequest(const QString& ClaimHash, const QString& NoticeHash)
{
    return TNHIFServicesParams{
        .ReportType = "MONTH_NOTIF_INFO",
        .ReportSelectFields = "MONTHNOTIF_FILE_BYTES",
        .Filters = {{"CLAIM_ID_HASH", ClaimHash, "="}, {"MONTHNOTIF_ID_HASH", NoticeHash, "="}}}
        .BuildRequestXML();
}

TXMLDocument BuildClaimsFilesListRequest(const QString& FromDocumentNo)
{
    return TNHIFServicesParams{.ReportType = "CLAIMS_FILES_LIST",
                               .ReportSelectFields = "FILE_STATUS_CODE, FILE_STATUS_DESCR ",
                               .Filters = {{"DOCUMENT_NO", FromDocumentNo, ">="}}}
        .BuildRequestXML();
}

TXMLDocument BuildUploadFileRequest(const QString& FileOnGateway, const QString& Purpose)
{
    return TNHIFServicesParams{
        .Action = "uploadFile", .FileActionFileName = FileOnGateway, .FileActionFilePurpose = Purpose}
        .BuildRequestXML();
}

TXMLDocument BuildViewFileFullStatusRequest(const QString& FileID)
{
    return TNHIFServicesParams{.Action = "viewFileFullStatus", .FileActionFileId = FileID}.BuildRequestXML();
}

TXMLDocument BuildNhisCallRequest(const QString& Action, const QString& Payload)
{
    return TNHIFServicesParams{.FileActionFileId = Payload.toUtf8().toBase64(),
                               .FileActionFilePurpose = "E_SIGNABLE_WS_CALL",
                               .ReportType = Action,
                               .MaySignPersonally = true}
        .BuildRequestXML();
}

TMonthNotificationSummary ReadMonthNotificationSummary(const TXMLDocument& Notice)
{
    if (!Notice.Root())
        throw EError("Месечното известие на НЗОК е празно.");
    return {XMLGetChildText("inv_type_code", Notice.Root()),
            XMLGetChildText("monthly_notification_num", Notice.Root()),
            XMLGetChildText("inv_summ", Notice.Root())};
}

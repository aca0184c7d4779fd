#include "Src/e-prescriptions/fund/NHIFServicesParams.h"

#include "Library/exchange/XMLNodes.h"
#include "Src/WS/gateway/UserSettings.h"
#include "Tests/Support/OpenPharmacy.h"

class FundRequests : public TOpenPharmacyTest {
protected:
    static std::string Attributes(const TXMLDocument& Request, const QStringList& Names)
    {
        QStringList Values;
        for (const QString& Name : Names)
            Values += XMLGetAttributeText(Name, Request.Root());
        return Values.join('|').toStdString();
    }

    static std::string Filters(const TXMLDocument& Request)
    {
        QStringList Words;
        for (const TXMLNode& Filter : XMLFindChildNode("report_filters", Request.Root())->ChildNodes())
            for (const TXMLAttribute& Attribute : Filter.Attributes())
                Words += Attribute.Value;
        return Words.join('|').toStdString();
    }
};

TEST_F(FundRequests, ThePharmacyOrItsSignerIsNamed)
{
    const std::tuple<int, QString, std::string> Cases[]{{0, "7909099836", "pharmacyCode|2203000001"},
                                                        {1, "7909099836", "egn|7909099836"},
                                                        {1, "7909099837", "lnch|7909099837"},
                                                        {1, "", "lnch|INVALID_EGN"}};
    for (const auto& [Type, Number, Expected] : Cases) {
        General.SetNhifServicesSignatureType(Type);
        General.SetNhifServicesSignatureEgn(Number);
        EXPECT_EQ(Attributes(BuildViewFileFullStatusRequest("7"),
                             {"file_action_identity_type", "file_action_identity_value"}),
                  Expected);
    }
}

TEST_F(FundRequests, APeriodIncludesItsLastDayAndEachServiceSaysWhatItWants)
{
    EXPECT_EQ(Filters(BuildMonthNotificationsRequest({2026, 5, 1}, {2026, 5, 31})),
              "DATE_FROM|2026-05-01 00:00:00|>=|DATE_TO|2026-06-01 00:00:00|<");
    EXPECT_EQ(Filters(BuildMonthNotificationFileRequest("c", "n")), "CLAIM_ID_HASH|c|=|MONTHNOTIF_ID_HASH|n|=");
    EXPECT_EQ(Filters(BuildClaimsFilesListRequest("12")), "DOCUMENT_NO|12|>=");

    const TXMLDocument Upload = BuildUploadFileRequest("C:\\a.xml", "INV");
    EXPECT_EQ(Attributes(Upload, {"action", "file_action_file_name", "file_action_file_purpose", "timeout"}),
              "uploadFile|C:\\a.xml|INV|60");
    EXPECT_EQ(Filters(Upload), "");
    EXPECT_EQ(Upload.Root()->Attributes().size(), 28);
    EXPECT_TRUE(QRegularExpression(R"(^\d{4}-\d\d-\d\dT00:00:00\.000(Z|[+-]\d\d:\d\d)$)")
                    .match(XMLGetAttributeText("doctor_check_to_date", Upload.Root()))
                    .hasMatch());

    EXPECT_EQ(ReadMonthNotificationSummary(TXMLDocument::FromText("<n><inv_summ>12.50</inv_summ></n>")).Sum, "12.50");
}

TEST_F(FundRequests, APersonalSignatureSignsOnlyForTheHealthSystem)
{
    General.SetNhifServicesAuthType(1);
    General.SetNhifServicesPath("a.pfx");
    General.SetNhifServicesNonsense(TSecret("shared"));
    const auto Own = LoadTvncAppUserSettings();
    Own->SetUsePersonalESignature(true);
    Own->SetCertificatePin("1234");
    Own->SetESignatureDllPath("card.dll");
    Own->SetCertificateIndex(3);
    Own->Save();

    const QStringList Signature{"sign_with_smart_card", "certificate_file_path", "certificate_password",
                                "custom_smart_card_dll_path", "tvn_certificate_number_offset"};
    EXPECT_EQ(Attributes(BuildClaimsFilesListRequest("1"), Signature), "false|a.pfx|shared||");
    EXPECT_EQ(Attributes(BuildNhisCallRequest("P003", "я"), Signature), "true||1234|card.dll|2");
    EXPECT_EQ(Attributes(BuildNhisCallRequest("P003", "я"),
                         {"report_type", "file_action_file_id", "file_action_file_purpose"}),
              "P003|0Y8=|E_SIGNABLE_WS_CALL");
}

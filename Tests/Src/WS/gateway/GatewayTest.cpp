#include "Library/exchange/XMLNodes.h"
#include "Platform/values/CodePages.h"
#include "Src/core/files/Downloads.h"
#include "Src/WS/gateway/DrugAgencyCalls.h"
#include "Src/WS/gateway/FundCalls.h"
#include "Src/WS/gateway/HealthSystemCalls.h"
#include "Src/WS/gateway/ServiceCheck.h"
#include "Src/WS/gateway/UserSettings.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Support/ImpatientUser.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QTemporaryFile>
#include <QTest>

class GatewayCalls : public TOpenPharmacyTest {
protected:
    using EFault = TSimulatedGateway::EFault;

    static std::string RefusalOf(const std::function<void()>& Call)
    {
        try {
            Call();
        } catch (const EGateway& Error) {
            return Error.what();
        }
        return "(succeeded)";
    }

    static void AnswerWith(TSimulatedGateway& Who, const QByteArray& Path, const QString& Inner)
    {
        Who.Serve(Path, [=](const THTTPRequest&, TXMLNode& Reply) { Reply.AddChild("xml_data", Inner); });
    }

    TTestGateway Gateway;
    const TXMLDocument Request{"request"};
};

TEST_F(GatewayCalls, TheSettingsSayWhereItIs)
{
    General.SetTVNConnectServicePort(8090);
    General.SetTVNConnectServer("https://gate");
    EXPECT_EQ(GatewayAddress(), "http://127.0.0.1:8090");
    EXPECT_FALSE(IsReachedInTheClear(GatewayAddress()));
    AppOptions->SetDatabaseHostName("server1/3050");
    EXPECT_EQ(GatewayAddress(), "http://server1:8090");
    EXPECT_TRUE(IsReachedInTheClear(GatewayAddress()));
    General.SetTVNConnectUseRemoteServer(true);
    EXPECT_EQ(GatewayAddress(), "https://gate:8090");
}

TEST_F(GatewayCalls, NoBrokenReplyCountsAsSuccess)
{
    Gateway.Serve("/ialZeroReportV3",
                  [](const THTTPRequest&, TXMLNode& Reply) { Reply.AddChild("zero_report_no", "17"); });
    Gateway.Serve("/ehubcmdV1", [](const THTTPRequest&, TXMLNode&) {});
    EXPECT_EQ(SendIALZeroReport(Request), "17");
    for (const EFault Fault : {EFault::Dead, EFault::Cut, EFault::NoXML, EFault::Refuses, EFault::Silent}) {
        const QScopedValueRollback Patience(GatewayTimes.Reply,
                                            Fault == EFault::Silent ? 200 : GatewayTimes.Reply);
        Gateway.Fault = Fault;
        EXPECT_THROW(SendIALZeroReport(Request), EGateway) << int(Fault);
        EXPECT_THROW(SendEHubCommand("{}"), EGateway) << int(Fault);
    }
    Gateway.Fault = EFault::None;
    Gateway.Serve("/ialStornTransactionV3", [](const THTTPRequest&, TXMLNode&) { throw EError("E-7"); });
    EXPECT_TRUE(QString::fromStdString(RefusalOf([&] {
                    SendIALStornTransaction(Request);
                })).startsWith("Услугата отказва и посочва само код: E-7."));
    General.SetTVNConnectPassword(TSecret("wrong"));
    EXPECT_EQ(RefusalOf([&] { SendIALZeroReport(Request); }), "Некоректни данни за потребител/парола! (401)");

    const THTTPServer Hub(
        [](const THTTPRequest&, QTcpSocket& Socket) { Socket.write(THTTPServer::Reply(R"({"a":1})")); });
    General.SetTVNConnectServicePort(Hub.Port());
    EXPECT_EQ(SendEHubCommand("{}"), R"({"a":1})");

    const THTTPServer InWindows1251([](const THTTPRequest&, QTcpSocket& Socket) {
        Socket.write(THTTPServer::Reply(ToWin1251(QString(
            "<?xml version=\"1.0\" encoding=\"windows-1251\"?><r><response_info><error_code>OK</error_code>"
            "</response_info><zero_report_no>Да</zero_report_no></r>"))));
    });
    General.SetTVNConnectServicePort(InWindows1251.Port());
    EXPECT_EQ(SendIALZeroReport(Request), "Да");
}

TEST_F(GatewayCalls, FilesChecksAndTheAgencysListsTravelWhole)
{
    QTemporaryFile Claim;
    ASSERT_TRUE(Claim.open() && Claim.write("<claim/>") > 0 && Claim.flush());
    Gateway.Serve("/upldfl", [](const THTTPRequest& Sent, TXMLNode& Reply) {
        Reply.AddChild("file_path", "in/1.xml");
        Reply.AddChild("file_length", Sent.Body.contains("<claim/>") ? "8" : "");
    });
    EXPECT_EQ(UploadFileToTVNConnect(Claim.fileName()).Length, 8);
    Claim.resize(0);
    EXPECT_THROW(UploadFileToTVNConnect(Claim.fileName()), EGateway) << "no length, no success";

    Gateway.Serve("/nracheck",
                  [](const THTTPRequest& Sent, TXMLNode& Reply) { Reply.AddChild("asked", Sent.Body); });
    EXPECT_TRUE(SendTVNConnectNRACheck("ЕГН 1").contains("<asked>ЕГН 1</asked>"));

    Gateway.Serve("/ialRecipientListV3", [](const THTTPRequest& Sent, TXMLNode& Reply) {
        const TXMLDocument Filters = TXMLDocument::FromBytes(Sent.Body);
        for (const TXMLNode& Filter : Filters.Root()->ChildNodes())
            Reply.AddChild("filtered", XMLGetAttributeText("fieldValue", &Filter));
    });
    const TXMLDocument Filters = BuildIALFiltersDocument({"no value", "name\tЗдраве & Ко"});
    EXPECT_EQ(XMLGetChildText("filtered", GetIALNomenclatureList(inRecipients, Filters).Root()),
              "Здраве & Ко");
}

TEST_F(GatewayCalls, TheFundsTablesAreReadByColumnName)
{
    AnswerWith(Gateway, "/nhifServices",
               "<r><columns>pis:status_code|\"A|B\"| FILE_PROCESS_REPORT</columns>"
               "<responserow><responsecell>0J7Qmg==</responsecell><c>2</c><c>Приет</c></responserow>"
               "<responserow><c>3</c></responserow></r>");
    const TNhifFileStatus Status = GetNhifFileStatus(Request);
    EXPECT_EQ((QStringList{Status.Report, Status.StatusText, Status.StatusCode}),
              (QStringList{"Приет", "", "0J7Qmg=="}));
    EXPECT_EQ(GetNhifMonthNotificationFile(Request), "ОК");
    const auto Table = GetNhifTable(Request);
    const auto Rows = Table->Rows();
    ASSERT_EQ(Rows.size(), 2);
    EXPECT_EQ(Rows[0]["A|B"], "2");

    const std::pair<const char*, const char*> Refusals[] = {
        {"<r><error>Няма договор</error></r>", "Няма договор"},
        {"<r>", "Тагът за XML-данните е с невалиден формат!"},
        {"<r/>", "Не е открита валидна таблична структура в XML-отговора!"},
        {"<r><columns>A</columns></r>", "В XML-отговора не е открита колона с име FILE_PROCESS_REPORT!"}};
    for (const auto& [Inner, Message] : Refusals) {
        AnswerWith(Gateway, "/nhifServices", Inner);
        EXPECT_EQ(RefusalOf([&] { GetNhifFileStatus(Request); }), Message);
    }
}

TEST_F(GatewayCalls, WhoSignsHimselfIsServedByHisOwn)
{
    QStringList Logged;
    const QScopedValueRollback<decltype(LogNHISRequest)> Log(
        LogNHISRequest, [&](const QString&, const QString& Action) { Logged << Action; });
    const QScopedValueRollback<decltype(BuildNhisSignableCallRequest)> Build(
        BuildNhisSignableCallRequest, [](const QString&, const QString&) { return TXMLDocument("call"); });
    TSimulatedGateway Own;
    AnswerWith(Gateway, "/nhisServices", "<shared/>");
    AnswerWith(Own, "/nhisServices", "<own/>");
    const auto Settings = LoadTvncAppUserSettings();
    Settings->SetTvncPort(Own.Port());
    Settings->SetCertificatePin("12345678901234567890");
    Settings->Save();
    EXPECT_EQ(CallTVNConnectNhisServices("preview", "").Root()->Name(), "shared");
    Settings->SetUsePersonalESignature(true);
    Settings->Save();
    EXPECT_EQ(CallTVNConnectNhisServices("dispense", "").Root()->Name(), "own");

    EXPECT_EQ(Logged, QStringList{"dispense"});
    EXPECT_EQ(LoadTvncAppUserSettings()->CertificatePin(), Settings->CertificatePin());
    EXPECT_FALSE(There("SELECT CERTIFICATE_PIN FROM TVNC_APP_USER_SETTINGS").toString().contains("12345678"));
    LogIn("Стефан Колев");
    EXPECT_FALSE(LoadTvncAppUserSettings()->UsePersonalESignature());
}

TEST_F(GatewayCalls, TheCheckAsksOthersForHelpSeldomAndTellsTheTruth)
{
    QStringList Events;
    QObject::connect(&Module.Events, &TDatabaseEvents::Happened,
                     [&](const QString& Name) { Events << Name; });
    const auto Heard = [&](const QStringList& Names) {
        return QTest::qWaitFor([&] { return Events == Names; });
    };
    QString Message;

    TGatewayCheck Check;
    Gateway.Fault = EFault::Dead;
    EXPECT_FALSE(Check.MayBeUsed(Message));
    EXPECT_FALSE(Check.MayBeUsed(Message));
    EXPECT_TRUE(Heard({"TVNC_START"}));
    Gateway.Fault = EFault::None;
    EXPECT_TRUE(Check.MayBeUsed(Message));
    Gateway.Fault = EFault::Dead;
    EXPECT_TRUE(Check.MayBeUsed(Message)) << "it answered a moment ago, and isn't asked";

    TGatewayCheck Later;
    Gateway.Fault = EFault::TooOld;
    EXPECT_FALSE(Later.MayBeUsed(Message));
    EXPECT_EQ(Message, "Услугата TVNConnect трябва да бъде актуализирана!");
    EXPECT_TRUE(Later.MayBeUsed(Message));
    EXPECT_TRUE(Heard({"TVNC_START", "TNVC_UPDATE"}));

    const TImpatientUser User;
    const QScopedValueRollback Second(GatewayTimes.Second, 60000);
    Gateway.Fault = EFault::Dead;
    EXPECT_FALSE(TGatewayCheck().MayBeUsed(Message)) << "nobody has to wait until it has started";
}

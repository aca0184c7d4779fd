#include "Tests/Peers/gateway/ToolServer.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/GridSearch.h"
#include "Platform/values/CodePages.h"
#include "Src/e-prescriptions/fund/FundChecks.h"
#include "Src/e-prescriptions/fund/LumethToolsExchange.h"
#include "Src/e-prescriptions/fund/NhifServicesFileStatusDialogForm.h"
#include "Src/settings/SettingsPages.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QFontDialog>
#include <QTemporaryFile>
#include <QTest>

#include <gmock/gmock-matchers.h>

class ToolServer : public TOpenPharmacyTest {
protected:
    static QByteArray Framed(const QString& Reply)
    {
        QByteArray Bytes;
        QDataStream Stream(&Bytes, QIODevice::WriteOnly);
        Stream << ToWin1251(Reply);
        return Bytes;
    }

    // The rows of the window that the check of diagnoses opens.
    std::string Diagnoses(const TPatientToCheck& Patient)
    {
        QStringList Cells;
        bool IsAnswered = false;
        Answers.Do([&](TForm& Form) {
            auto* Grid = Find<TGrid>(Form, "dgrMkbsData");
            Grid->SortBy("VALID_FROM desc"); // by date, not by the day that comes first
            Grid->SetCurrentField("VALID_FROM");
            EXPECT_TRUE(Grid->Search().GoTo("22.04")) << "typed as it is read";
            Cells += Form.windowTitle();
            for (int Row = 0; Row < Grid->DataSet()->RowCount(); ++Row)
                Cells += Grid->Cell(Row, 0).Text + ' ' + Grid->Cell(Row, 2).Text;
            Form.CloseWith(mrOk);
        });
        NewDiagnosesCheck(
            &Owner, [&] { return Patient; }, [&] { IsAnswered = true; })
            ->Execute();
        EXPECT_TRUE(QTest::qWaitFor([&] { return IsAnswered; }));
        return Cells.join('|').toStdString();
    }

    const TPrescriber Doctor{"0100010001", "2201111001", "01", {2026, 3, 4}};
    TTestGateway Gateway;
    const QScopedValueRollback<int> Patient{GatewayTimes.Second, 10};
    TSimulatedToolServer Server;
    const QScopedValueRollback<quint16> Port{LumethToolsPort, Server.Port()};
    QObject Owner;
};

TEST_F(ToolServer, TheCommandIsAsTheServerExpectsIt)
{
    General.SetNhifServicesNonsense(TSecret("пин"));
    EXPECT_TRUE(ConfirmPrescriber(Doctor));
    EXPECT_EQ(
        Server.LastCommand,
        "<?xml version=\"1.0\" encoding=\"UTF-8\">\r\n<command>\r\n  <type>NHIFServices</type>\r\n"
        "  <action>isDoctorValid</action>\r\n  <params>-card \" \" \"пин\" "
        "\"https://pis.nhif.example/ws/PISService\" 60 isDoctorValid \"0100010001\" \"2201111001\" \"01\" "
        "\"2026-03-04\"</params>\r\n</command>");

    TLumethToolsValidateDoctorRequest Smuggling({"1\" uploadFile \"", "", "", {}});
    Server.LastCommand.clear();
    RunLumethToolsRequest({}, Smuggling);
    EXPECT_TRUE(Smuggling.HasError() && Server.LastCommand.isEmpty());
}

TEST_F(ToolServer, WhateverIsNoClearYesAsksWhetherToStay)
{
    const std::tuple<QByteArray, bool, std::string> Cases[]{
        {Framed("<message>Невалидна комбинация</message>"), true, "не е валиден към 04.03.2026"},
        {Framed("<message>НЯМАТЕ ДОСТЪП ДО ТАЗИ ИНФОРМАЦИЯ</message>"), true, "достъп"},
        {Framed("<ERROR>first element must contain</ERROR><message>валидна комбинация</message>"), true,
         "недостъпна"},
        {Framed("<html>Bad gateway</html>"), true, "не може да бъде разчетен"},
        {Framed("<message>валидна комбинация</message>").chopped(3), true, "Няма връзка"},
        {"\xff\xff\xff\xff", false, "не може да бъде прочетен"},
        {"", false, "не отговаря"}};
    for (const auto& [Raw, HangsUp, Said] : Cases) {
        Server.Raw = Raw;
        Server.HangsUp = HangsUp;
        Answers.Do([](TForm& Question) { QTest::keyClick(&Question, Qt::Key_Escape); });
        EXPECT_FALSE(ConfirmPrescriber(Doctor));
        EXPECT_THAT(Answers.Last(), testing::HasSubstr(Said));
    }
    Server.Raw = Framed("<message> " + QString(7, '?') + ' ' + QString(10, '?') + "</message>");
    EXPECT_TRUE(ConfirmPrescriber(Doctor));
}

TEST_F(ToolServer, AFileGoesOutWholeAndItsStatusComesBack)
{
    General.SetNhifServicesSignatureType(1);
    QTemporaryFile File;
    const QByteArray Content = QByteArray("0123456789").repeated(50000);
    ASSERT_TRUE(File.open() && File.write(Content) && File.flush());
    TLumethToolsNzokFileRequest Upload(File.fileName());
    RunLumethToolsRequest({}, Upload);
    EXPECT_EQ(Upload.DocumentNo, "7001");
    EXPECT_TRUE(Server.LastPayload == Content);

    TLumethToolsNzokFileStatusRequest Status(Upload.DocumentNo);
    RunLumethToolsRequest({}, Status);
    EXPECT_TRUE(Server.LastCommand.contains("viewFileFullStatus egn \"INVALID_EGN\" \"7001\"<"));
    Answers.Do([](TForm& Form) {
        const auto* Memo = Find<QPlainTextEdit>(Form, "memStatus");
        EXPECT_EQ(Memo->toPlainText(), "<status>Обработен</status>");
        EXPECT_EQ(Memo->font().family(), "Courier New");
        QTimer::singleShot(0, [&] {
            auto* Fonts = Form.findChild<QFontDialog*>();
            Fonts->setCurrentFont(QFont(Memo->font().family(), 14));
            Fonts->accept();
        });
        Find<TAction>(Form, "acFont")->Execute();
        Form.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
        QTest::keyClick(&Form, Qt::Key_Return, Qt::ControlModifier);
    });
    EXPECT_EQ(TNhifServicesFileStatusDialogForm(Status.ReplyText).ShowModal(), mrOk);
    Answers.Do([](TForm& Again) {
        EXPECT_EQ(Find<QPlainTextEdit>(Again, "memStatus")->font().pointSize(), 14);
        Again.CloseWith(mrCancel);
    });
    TNhifServicesFileStatusDialogForm(QString()).ShowModal();

    Server.Raw = Framed("<html>Bad gateway</html>");
    TLumethToolsNzokFileRequest Unnumbered(File.fileName());
    RunLumethToolsRequest({}, Unnumbered);
    EXPECT_TRUE(Unnumbered.HasError());
}

TEST_F(ToolServer, TheSettingsTestSignsAsEnteredAndStoresNothing)
{
    TSettingsPages Pages({&General});
    Pages.Enter("NhifServicesNonsense", QVariant::fromValue(TSecret("нов пин")));
    Answers.Click("acConfirm");
    Answers.Click("OK");
    TestPrescriberCheck(Pages);
    EXPECT_TRUE(Server.LastCommand.contains("\"нов пин\""));
    EXPECT_TRUE(General.NhifServicesNonsense().IsEmpty());
}

TEST_F(ToolServer, DiagnosesComeFromTheFundOrFromTheElectronicBooklet)
{
    const std::string Shown = "Диагнози за пациент  - Анна|E78.0 15.01.2023|I10 -";
    EXPECT_EQ(Diagnoses({"DE-1", {2026, 3, 4}, "Анна", true}), Shown);
    EXPECT_TRUE(Server.LastCommand.contains("getDiagnoses ehc \"DE-1\" \"2026-03-04\""));

    ConnectEPrescriptions();
    General.SetNHIFUseEPKDiagnosesCheck(true);
    EXPECT_EQ(Diagnoses({THealthSystem::SampleEGN, {}, "Анна"}), Shown);
    EXPECT_EQ(Gateway.Health.Received("PB003").size(), 1);
}

TEST_F(ToolServer, ASecondPressGivesTheCheckUpAndNothingIsShown)
{
    TAction* Check = NewPrescriberCheck(&Owner, [&] { return Doctor; });
    Check->Execute();
    EXPECT_EQ(Check->text(), "Прекъсни");
    Check->Execute();
    QTest::qWait(100);
    EXPECT_TRUE(Answers.Seen().isEmpty());

    Answers.Click("OK");
    Check->Execute();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Answers.Seen().isEmpty(); }));
    EXPECT_EQ(Check->text(), "Лекар");
}

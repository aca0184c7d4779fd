#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/report-catalogue/fund/Specification.h"
#include "Src/reports/layouts/ReportDesigner.h"
#include "Src/reports/NamedReports.h"
#include "Src/reports/ReportClasses.h"
#include "Src/reports/ReportParameters.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Support/SettingsFolder.h"

#include <QScopedValueRollback>
#include <QTest>

using enum TOt4etPoNZOKDialog::EKind;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

// Takes the place of the fund's reports. It tells which one was run and with what, and prints nothing.
struct TLaunchedReport : TDVReportData {
    static inline QString Launched;

    void DataModuleCreate() override
    {
        Launched = Report.ReportName + (IsNZOKSpecificationRunning ? "" : " without the flag");
        throw EAbort();
    }
};

struct SpecificationLaunch : TOpenPharmacyTest {
    SpecificationLaunch()
    {
        InstallReports();
        if (!IsReportDataClassRegistered("Спецификация"))
            RegisterReportDataClassNoParams<TLaunchedReport>("Спецификация");
        Script(R"(UPDATE REPORT SET DATACLASS = 'Спецификация', TEMPLATE = 'rule'
                  WHERE REPORT_NAME STARTING 'Отчет по НЗОК' OR REPORT_NAME STARTING 'Коригираща спец';
                  DELETE FROM RZOK_COR_INVOICE;
                  DELETE FROM RZOK_INVOICE;)");
        Controller.emplace(nullptr);
        GeneralOptions->SetSpecMasterPharmacistName("Мария Петрова");
        GeneralOptions->SetSpecMasterPharmacistUIN("0123456789");
        GeneralOptions->SetSpecFloor("1");
        GeneralOptions->Save();
    }
    ~SpecificationLaunch() override
    {
        SpecificationHooks = {};
        SharedReportParameters().Clear();
    }

    static void Script(const QString& Text)
    {
        ChangeDatabase({}, [&] { ExecuteSQLScript(Text); });
    }

    // Runs the dialog for the first half of a month. Answers the title of the report that was run.
    std::string Launch(TOt4etPoNZOKDialog::EKind Kind, bool IsCorrection, QDate First, int Warnings = 0)
    {
        TReportParameters& Shared = SharedReportParameters();
        Shared.Clear();
        Shared.SetParameterValue("OverrideSpecReportDateParams", "1");
        Shared.SetParameterValue("StartDate", First);
        Shared.SetParameterValue("EndDate", First.addDays(14));
        Answers.Click("acConfirm");
        while (Warnings-- > 0)
            Answers.Click("OK");
        TLaunchedReport::Launched.clear();
        try {
            RunNZOKSpecification(Kind, IsCorrection);
        } catch (const EAbort&) {
        }
        EXPECT_FALSE(IsNZOKSpecificationRunning);
        return TLaunchedReport::Launched.toStdString();
    }

    static std::string Given(const QString& Names)
    {
        QStringList Values;
        for (const QString& Name : Names.split(' '))
            Values += SharedReportParameters().GetParameterValue(Name).toString().left(10);
        return Values.join('|').toStdString();
    }

    std::string Told() const { return Answers.Seen().join('\n').toStdString(); }

    const QDate March{2016, 3, 1}, April{2016, 4, 1};
    TSettingsFolder Remembered;
    std::optional<TReportController> Controller;
};

} // namespace

TEST_F(SpecificationLaunch, RunsTheFormOfItsPeriodAndChecksOnlyForThatOf2016)
{
    EXPECT_EQ(Launch(NewForm, false, April, 1), "Отчет по НЗОК (от 01.04.2016 г.)");
    EXPECT_EQ(Given("StartDate EndDate UseStornedPrescriptionItems OverrideSpecReportDateParams"),
              "2016-04-01|2016-04-15|F|");
    EXPECT_EQ(Launch(NewForm, true, April, 1), "Коригираща спецификация (от 01.04.2016 г.)");
    EXPECT_EQ(Given("UseStornedPrescriptionItems"), "");

    SpecificationHooks.EnsureNZOKArticleUpdateForPeriod = [](QDate) { return false; };
    EXPECT_EQ(Launch(NewForm, false, April, 1), "");
    EXPECT_EQ(Launch(NewForm, false, March, 1), "Отчет по НЗОК (от 01.06.2009 г.)");
    EXPECT_EQ(Launch(NewForm, true, March, 1), "Коригираща спецификация");
    EXPECT_EQ(Launch(ForeignersOnly, false, April, 1), "Отчет по НЗОК (само чужденци от 01.06.2009 г.)");
    EXPECT_EQ(Launch(ForeignersOnly, true, April, 1), "Коригираща спецификация (само чужденци)");
}

TEST_F(SpecificationLaunch, OfTheElectronicReportIsForItsPeriodWhateverWasPrintedBefore)
{
    const QScopedValueRollback Hooks(FundReportingHooks);
    ConnectNZOKSpecifications();
    Launch(NewForm, false, March, 1);
    Answers.Click("acConfirm");
    Answers.Click("OK");
    EXPECT_THROW(FundReportingHooks.RunSpecification(false, false, April, April.addDays(14)), EAbort);
    EXPECT_EQ(TLaunchedReport::Launched, "Отчет по НЗОК (от 01.04.2016 г.)");
}

TEST_F(SpecificationLaunch, TakesItsNumbersFromTheNewestElectronicInvoiceElseFromThePaperOne)
{
    const QString Numbers =
        "NZOKInvoiceNo NZOKInvoiceDate CompanyContractNo NZOKCorInvoiceNo NZOKUseSpecReportEDocumentData";
    Script("UPDATE RZOK SET COMPANY_CONTRACT_NO = 'Д' || ID;");
    Launch(NewForm, false, April, 1);
    EXPECT_THAT(Told(), HasSubstr("няма генериран отчет за периода 01.04.2016 - 15.04.2016"));
    const int Region = GeneralOptions->PHARMACY_NO().left(2).toInt();
    EXPECT_EQ(Given(Numbers),
              QString("|%1|Д%2||").arg(N18Date().toString(Qt::ISODate)).arg(Region).toStdString());

    Script(R"(
        INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, INVOICE_DATE, CONTRACT_NO, PERIOD_START, PERIOD_END, IS_INVOICE)
        VALUES (1, 6, '2016-04-17', 'Ф', '2016-04-01', '2016-04-15', 'T');
        INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, INVOICE_DATE, CONTRACT_NO, PERIOD_START, PERIOD_END, IS_INVOICE)
        VALUES (2, 7, '2016-04-18', 'Тогава', '2016-04-01', '2016-04-15', 'F');
        INSERT INTO RZOK_COR_INVOICE (ID, INVOICE_NO, RZOK_INVOICE_ID) VALUES (1, 8, 2);
        INSERT INTO NHIF_REPORT_MN_DATA (ID, DATE_FROM, DATE_TO, NOM_BUDGET_PAR_ROW_CODE, MONTHNOTIF_FILE_TYPE_ID, E_INV_FILE_STORE_ID)
        SELECT 900 + ID, '2016-04-01', '2016-04-15 23:59:59', 24, 2, NULLIF(ID, 3) FROM ARTICLE WHERE ID <= 3;)");
    SpecificationHooks.ReadStoredFundEInvoice = [&](int File) {
        TFundInvoiceData Data;
        Data.InvoiceNo = "Е" + QString::number(File);
        Data.InvoiceDate = April;
        return Data;
    };
    for (const auto& [Kind, IsCorrection] : {std::pair(NewForm, false), {ForeignersOnly, true}}) {
        Launch(Kind, IsCorrection, April);
        EXPECT_EQ(Given(Numbers), "7|2016-04-18|Тогава|8|");
    }
    Launch(NewForm, true, April);
    EXPECT_EQ(Given(Numbers), "Е2|2016-04-01|||1");

    // The specification corrects an electronic invoice; there is no other one.
    Script(R"(
        DELETE FROM RZOK_COR_INVOICE;
        DELETE FROM RZOK_INVOICE;
        UPDATE NHIF_REPORT_MN_DATA SET MONTHNOTIF_FILE_TYPE_ID = 5;)");
    Launch(NewForm, true, April);
    EXPECT_EQ(Given(Numbers), "Е2|2016-04-01|||1");
}

TEST_F(SpecificationLaunch, NamesWhatCameBackSinceTheReportAndIsInItsInvoice)
{
    Script(R"(
        INSERT INTO FUND_REPORT (ID, FIRST_DAY, LAST_DAY, IS_AT_FUND) VALUES (900, '2016-04-01', '2016-04-15', 'T');
        INSERT INTO FUND_REPORT_LINE (SALE_ID, FUND_REPORT_ID, NZOK_CODE) SELECT ID, 900, 'CF110' FROM PRESCRIPTION;
        UPDATE N18_SALE SET IS_STORNED = 'F';
        UPDATE N18_SALE SET IS_STORNED = 'T' WHERE ID = (SELECT MAX(N.ID) FROM N18_SALE N JOIN PRESCRIPTION P ON P.ID = N.ID);)");
    const QVariant No = There(
        "SELECT P.PRESCRIPTION_NO FROM N18_SALE N JOIN PRESCRIPTION P ON P.ID = N.ID WHERE N.IS_STORNED = 'T'");
    Launch(NewForm, false, April, 2);
    EXPECT_THAT(Told(),
                AllOf(HasSubstr("няма издадена фактура към НЗОК за периода 01.04.2016"),
                      HasSubstr("са върнати рецепти № " + No.toString().toStdString() + ". Фактурата")));
    Launch(NewForm, true, April, 1); // they are what it is about
}

TEST_F(SpecificationLaunch, AsksForWhatIsMissingOfThePharmacyAndRunsEitherWay)
{
    GeneralOptions->SetSpecMasterPharmacistUIN("");
    GeneralOptions->Save();
    SpecificationHooks.ExecuteNZOKSpecDataDialog = [] { return false; };
    EXPECT_NE(Launch(NewForm, false, April, 3), "");
    EXPECT_THAT(Told(), AllOf(HasSubstr("\n - ръководител"), Not(HasSubstr("\n - адрес")),
                              HasSubstr("Не въведохте")));

    SpecificationHooks.ExecuteNZOKSpecDataDialog = [] {
        GeneralOptions->SetSpecMasterPharmacistUIN("1");
        return true;
    };
    EXPECT_NE(Launch(NewForm, false, April, 2), "");
    EXPECT_NE(Launch(NewForm, false, April, 1), "") << "it was saved";
}

TEST_F(SpecificationLaunch, OnlyShiftAndCtrlOutsideTheOrdinanceOpenTheDesigner)
{
    RegisterReportCatalogue();
    QWidget Window;
    Window.show();
    const auto OpensDesigner = [&](Qt::KeyboardModifiers Keys, bool UnderOrdinance) {
        const QScopedValueRollback Mode(N18Mode, UnderOrdinance);
        bool IsDesigner = false;
        Answers.Click("acConfirm");
        Answers.Do([&](TForm& Form) {
            IsDesigner = dynamic_cast<TReportDesigner*>(&Form);
            Form.close();
        });
        QTest::keyPress(Window.windowHandle(), Qt::Key_A, Keys);
        RunNamedReport("Статистика на разходите");
        QTest::keyRelease(Window.windowHandle(), Qt::Key_A, Qt::NoModifier);
        return IsDesigner;
    };
    const Qt::KeyboardModifiers Both = Qt::ShiftModifier | Qt::ControlModifier;
    EXPECT_TRUE(OpensDesigner(Both, false));
    EXPECT_FALSE(OpensDesigner(Both | Qt::AltModifier, false));
    EXPECT_FALSE(OpensDesigner(Both, true));
    EXPECT_REFUSAL(RunNamedReport("Няма такава"), "Справката не може да бъде намерена");
}

#include "Library/Controls/DVEdit.h"
#include "Platform/reports/Letterhead.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/reports/ReportClasses.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Support/SettingsFolder.h"

#include <QDateTimeEdit>
#include <QLabel>
#include <QListWidget>
#include <QRegularExpression>
#include <QScopedValueRollback>

namespace {

struct EveryReport : TOpenPharmacyTest {
    TSettingsFolder Remembered; // the choices of no other test

    static void AskForEverything(TForm& Form)
    {
        for (const char* Name : {"dpStartDate", "AfterDate", "DeliveriesAfter"})
            if (auto* Start = Form.findChild<QDateTimeEdit*>(Name))
                Start->setDate(N18Date().addYears(-10));
        if (auto* Day = Form.findChild<QDateTimeEdit*>("Day")) // the sample may be of yesterday
            Day->setDate(GetQueryValue("SELECT MAX(SALE_DATE) FROM SALE").toDate());
        NameWhatIsRequired(Form);
        Find<TAction>(Form, "acConfirm")->Execute();
    }

    // Somebody or something of a prescription.
    static void NameWhatIsRequired(TForm& Form)
    {
        const QVariantList Sold = GetQueryValue(R"(
            SELECT FIRST 1 I.ARTICLE_ID, S.CUSTOMER_ID, P.DOCTOR_ID
            FROM PRESCRIPTION P
            JOIN SALE S ON S.ID = P.ID
            JOIN SALE_ITEM I ON I.SALE_ID = S.ID)")
                                      .toList();
        const QStringList Edits{"edArticle", "edCustomer", "edDoctor"};
        for (const QLabel* Label : Form.findChildren<QLabel*>())
            for (int At = 0; At < Edits.size() && Label->styleSheet().contains("red"); ++At)
                if (auto* Edit = Label->buddy()->findChild<TDVEdit*>(Edits[At]))
                    Edit->OnValueChanged({}, Sold.value(At).toString());
    }

    // Of the menu, but for those that wait for their code.
    static std::vector<TReport> Asking(const TReportController& Controller)
    {
        // The first shows what the revenue agency says, and nothing of the pharmacy; the other is of 2009.
        const QStringList Others{"Справка здравноосигурителен статус", "Отчет по НЗОК"};
        std::vector<TReport> Reports;
        for (int At = 0; At < Controller.ReportCount(); ++At)
            if (const TReport Report = Controller.GetReport(At);
                !Report.IsStatic && !Others.contains(Report.ReportName) &&
                IsReportDataClassRegistered(Report.DataClass))
                Reports.push_back(Report);
        EXPECT_GT(Reports.size(), 50u);
        return Reports;
    }
};

} // namespace

TEST_F(EveryReport, ThatAsksFindsRowsInTheSampleAndPrintsOnlyWhatItHas)
{
    Change("INSERT INTO DELETED_ITEM (ID, DOCUMENT_NO, DELETION_DATE) VALUES (1, 7, CURRENT_TIMESTAMP)");
    InstallReports();
    RegisterReportCatalogue();
    TReportController Controller(nullptr);
    for (const TReport& Report : Asking(Controller)) {
        SCOPED_TRACE(Report.ReportName.toStdString());
        try {
            if (LookupReportDataClass(Report.DataClass).TempDataClass)
                Answers.Do(AskForEverything);
            const auto Data = Controller.CreateReportDataModule(Report.DataClass, Report.ReportName);
            const QString Layout = QString::fromUtf8(
                GetQueryValue("SELECT TEMPLATE FROM REPORT WHERE ID = :ID", {{"ID", Report.ID}})
                    .toByteArray());
            EXPECT_TRUE(Layout.contains("{Choices}") || Layout.contains("{StartDate"))
                << "doesn't name the period and the filters";
            const auto Pages = Data->Report.MakePages(Layout);
            Data->OpenQueries();
            Pages->Count();
            EXPECT_EQ(Pages->Missing().join(' ').toStdString(), "");
            EXPECT_FALSE(Data->Report.MainDataSet()->IsEmpty());
            QDir().mkpath(BuildPath("printed/sample"));
            SavePdf(*Pages, BuildPath("printed/sample") + '/' + Report.ReportName + ".pdf");
        } catch (const EError& Error) {
            ADD_FAILURE() << Error.Message().toStdString();
        }
    }
}

TEST_F(EveryReport, OfAnEmptyPeriodNamesThePharmacyAndThePeriodAndSaysThatThereIsNothing)
{
    // These have their lines whatever happened, with zeros.
    const QRegularExpression Forms(
        "^(Рекапитулация|Статистика на разходите|Специален регистър|Отчет по НЗОК.*|"
        "Коригираща спецификация.*)$");
    const QScopedValueRollback Named(Letterhead, QString("Аптека Невен"));
    InstallReports();
    RegisterReportCatalogue();
    int Asked = 0;
    const TReportController Controller(nullptr);
    for (const TReport& Report : Asking(Controller)) {
        SCOPED_TRACE(Report.ReportName.toStdString());
        Answers.Do([](TForm& Form) {
            auto* End = Form.findChild<QDateTimeEdit*>("dpEndDate");
            if (End) {
                Find<QDateTimeEdit>(Form, "dpStartDate")->setDate({2010, 2, 1});
                End->setDate({2010, 2, 15});
                NameWhatIsRequired(Form);
            }
            Find<TAction>(Form, End ? "acConfirm" : "acCancel")->Execute();
        });
        try {
            const std::string Text = Printed(Report.ReportName);
            ++Asked;
            for (const char* Words : {"Аптека Невен", "01.02.2010", "15.02.2010"})
                EXPECT_THAT(Text, testing::HasSubstr(Words));
            EXPECT_EQ(Text.find("Няма данни") == Text.npos, Forms.match(Report.ReportName).hasMatch());
        } catch (const EAbort&) {
        }
    }
    EXPECT_GT(Asked, 35);
}

TEST_F(EveryReport, OfAClosedMonthSaysTheSameAfterLaterCorrectionsPricesAndRates)
{
    InstallReports();
    RegisterReportCatalogue();
    const TReportController Controller(nullptr);
    const QDate ThisMonth = N18Date().addDays(1 - N18Date().day());
    const auto Print = [&] {
        std::map<QString, std::string> Texts;
        for (const TReport& Report : Asking(Controller)) {
            Answers.Do([&](TForm& Form) {
                auto* End = Form.findChild<QDateTimeEdit*>("dpEndDate");
                if (End) {
                    Find<QDateTimeEdit>(Form, "dpStartDate")->setDate(ThisMonth.addMonths(-1));
                    End->setDate(ThisMonth.addDays(-1));
                    NameWhatIsRequired(Form);
                }
                Find<TAction>(Form, End ? "acConfirm" : "acCancel")->Execute();
            });
            try {
                Texts[Report.ReportName] = PrintedAnyTime(Report.ReportName);
            } catch (const EAbort&) {
            }
        }
        return Texts;
    };
    const auto Closed = Print();
    ChangeDatabase({}, [] {
        ExecSQL(
            "INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_DATE) VALUES (-1, 1, CURRENT_TIMESTAMP)");
        ExecSQL(R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, DELTA_PRICE)
                   SELECT NEXT VALUE FOR INV_COR_ITEM_ID, -1, ID, -BUY_PRICE / 4 FROM DELIVERY_ITEM)");
        ExecSQL("INSERT INTO SALE_PRICE_COR (ID, DOCUMENT_DATE) VALUES (-1, CURRENT_TIMESTAMP)");
        ExecSQL(R"(INSERT INTO SALE_PRICE_COR_ITEM
                   SELECT NEXT VALUE FOR SALE_PRICE_COR_ITEM_ID, -1, ID, QUANTITY_LEFT, SALE_PRICE, SALE_PRICE + 1
                   FROM DELIVERY_ITEM)");
        ExecSQL("UPDATE DELIVERY_ITEM SET SALE_PRICE = SALE_PRICE + 1");
        ExecSQL("UPDATE ARTICLE SET VAT = 9");
        ExecSQL("UPDATE CUSTOMER SET DISCOUNT = 7");
        ExecSQL("UPDATE COMPANY_DATA SET IS_TAX_REGISTERED = 'F'");
    });
    for (const auto& [Name, Text] : Print())
        EXPECT_EQ(Text, Closed.at(Name)) << qPrintable(Name);
}

// The dialogs put these into the SQL.
TEST_F(EveryReport, TakesEveryOrderAndFilter)
{
    InstallReports();
    RegisterReportCatalogue();
    TReportController Controller(nullptr);
    for (const TReport& Report : Asking(Controller))
        for (int Choice = 0, Choices = 3; Choice < Choices; ++Choice) {
            Answers.Do([&](TForm& Form) {
                for (auto* Combo : Form.findChildren<QComboBox*>()) {
                    Combo->setCurrentIndex(Choice % Combo->count());
                    if (Combo->objectName() == "cbSort")
                        Choices = std::max(Choices, Combo->count());
                }
                for (auto* Box : Form.findChildren<QCheckBox*>())
                    Box->setChecked(Choice % 2);
                for (auto* List : Form.findChildren<QListWidget*>())
                    List->item(Choice % List->count())->setCheckState(Qt::Checked);
                NameWhatIsRequired(Form);
                Find<TAction>(Form, "acConfirm")->Execute();
            });
            try {
                Controller.CreateReportDataModule(Report.DataClass, Report.ReportName)->OpenQueries();
            } catch (const EError& Error) {
                ADD_FAILURE() << qPrintable(Report.ReportName) << ' ' << Choice
                              << qPrintable(Error.Message());
            }
        }
}

TEST_F(EveryReport, FreeMedicinesAreCountedFromTheFirstMomentAndForWhoSoldThem)
{
    const QVariant Sale = GetQueryValue("SELECT MIN(ID) FROM PRESCRIPTION"),
                   TakenBack = GetQueryValue("SELECT MAX(ID) FROM PRESCRIPTION");
    const QDate Day(2001, 2, 3);
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE ARTICLE_NZOK SET IS_FREE = 'T'");
        for (const QVariant& ID : {Sale, TakenBack})
            ExecSQL("UPDATE SALE SET SALE_DATE = :DAY, USER_ID = :USER_ID WHERE ID = :ID",
                    {{"DAY", Day.startOfDay()}, {"USER_ID", GetCurrentUserID()}, {"ID", ID}});
        ExecSQL("UPDATE OR INSERT INTO N18_SALE (ID, IS_STORNED) VALUES (:ID, 'T')", {{"ID", TakenBack}});
    });
    const auto Told = [&] {
        Answers.Do([&](TForm& Form) {
            Find<QDateTimeEdit>(Form, "dpStartDate")->setDate(Day);
            Find<QDateTimeEdit>(Form, "dpEndDate")->setDate(Day);
            Find<TAction>(Form, "acConfirm")->Execute();
        });
        Answers.Click("OK");
        ShowFreePrescriptionCount();
        return Answers.Seen().last().section(' ', 0, 0).toInt();
    };
    EXPECT_EQ(Told(),
              GetQueryValue("SELECT COUNT(*) FROM SALE_ITEM WHERE SALE_ID = :ID", {{"ID", Sale}}).toInt());
    LogIn("Стефан Колев");
    EXPECT_EQ(Told(), 0);
}

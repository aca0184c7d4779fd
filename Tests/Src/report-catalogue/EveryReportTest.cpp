#include "Platform/reports/Letterhead.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Tests/Src/report-catalogue/AskingReports.h"

#include <QListWidget>
#include <QRegularExpression>
#include <QScopedValueRollback>

namespace {

struct EveryReport : TAskingReportsTest {
    static void AskForEverything(TForm& Form)
    {
        for (const char* Name : {"dpStartDate", "AfterDate", "DeliveriesAfter"})
            if (auto* Start = Form.findChild<QDateTimeEdit*>(Name))
                Start->setDate(N18Date().addYears(-10));
        if (auto* Day = Form.findChild<QDateTimeEdit*>("Day")) // the sample may have been made yesterday
            Day->setDate(GetQueryValue("SELECT MAX(SALE_DATE) FROM SALE").toDate());
        NameWhatIsRequired(Form);
        Find<TAction>(Form, "acConfirm")->Execute();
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
            EXPECT_EQ(Pages->Missing().join(' '), "");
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
    // These forms always have their lines, with zeros.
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

// The choices in the dialogs become part of the SQL.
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

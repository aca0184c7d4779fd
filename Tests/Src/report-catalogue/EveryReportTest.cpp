#include "Library/Controls/DVEdit.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/reports/ReportClasses.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Support/Answers.h"

#include <QDateTimeEdit>
#include <QLabel>

namespace {

struct EveryReport : TOpenPharmacyTest {
    TAnswers Answers;

    // All years, and somebody or something of a prescription where one has to be named.
    static void AskForEverything(TForm& Form)
    {
        for (const char* Name : {"dpStartDate", "AfterDate"})
            if (auto* Start = Form.findChild<QDateTimeEdit*>(Name))
                Start->setDate(N18Date().addYears(-10));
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
        Find<TAction>(Form, "acConfirm")->Execute();
    }
};

// What they list has never happened in the sample pharmacy; their own tests make it happen.
const QStringList EmptyInTheSample{
    "Справка вътрешен оборот", "Опис на специалните формуляри",
    "Справка за изписв. на кол. от налич. на лек. по НЗОК - от лек. до лек.",
    "Справка за изписв. на кол. от налич. на лек. по НЗОК - за няколко лекарства"};
// It shows what the revenue agency says, and nothing of the pharmacy.
const QString AsksOutside = "Справка здравноосигурителен статус";

} // namespace

TEST_F(EveryReport, ThatAsksFindsRowsInTheSampleAndPrintsOnlyWhatItHas)
{
    InstallReports();
    RegisterReportCatalogue();
    TReportController Controller(nullptr);
    int Run = 0;
    for (int At = 0; At < Controller.ReportCount(); ++At) {
        const TReport Report = Controller.GetReport(At);
        if (Report.IsStatic || Report.ReportName == AsksOutside ||
            !IsReportDataClassRegistered(Report.DataClass))
            continue;
        SCOPED_TRACE(Report.ReportName.toStdString());
        ++Run;
        try {
            if (LookupReportDataClass(Report.DataClass).TempDataClass)
                Answers.Do(AskForEverything);
            const auto Data = Controller.CreateReportDataModule(Report.DataClass, Report.ReportName);
            const QString Layout = QString::fromUtf8(
                GetQueryValue("SELECT TEMPLATE FROM REPORT WHERE ID = :ID", {{"ID", Report.ID}})
                    .toByteArray());
            EXPECT_TRUE(Layout.contains("{Choices}")) << "doesn't name the period and the filters";
            const auto Pages = Data->Report.MakePages(Layout);
            Data->OpenQueries();
            Pages->Count();
            EXPECT_EQ(Pages->Missing().join(' ').toStdString(), "");
            EXPECT_TRUE(!Data->Report.MainDataSet()->IsEmpty() ||
                        EmptyInTheSample.contains(Report.ReportName))
                << "has no rows";
            QDir().mkpath(BuildPath("printed/sample"));
            SavePdf(*Pages, BuildPath("printed/sample") + '/' + Report.ReportName + ".pdf");
        } catch (const EError& Error) {
            ADD_FAILURE() << Error.Message().toStdString();
        }
    }
    EXPECT_GT(Run, 0);
}

TEST_F(EveryReport, FreeMedicinesAreCountedFromTheFirstMomentAndForWhoSoldThem)
{
    const QVariant Sale = GetQueryValue("SELECT MIN(ID) FROM PRESCRIPTION");
    const QDate Day(2001, 2, 3);
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE ARTICLE_NZOK SET IS_FREE = 'T'");
        ExecSQL("UPDATE SALE SET SALE_DATE = :DAY, USER_ID = :USER_ID WHERE ID = :ID",
                {{"DAY", Day.startOfDay()}, {"USER_ID", GetCurrentUserID()}, {"ID", Sale}});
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

#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Platform/files/Files.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/FundReports.h"
#include "Src/nzok-prescriptions/periods/FundCounters.h"
#include "Src/nzok-prescriptions/periods/NZOKRecipesRestrictFormulaForm.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QTemporaryDir>

namespace {

class FundPeriods : public TOpenPharmacyTest {
protected:
    // Gives this moment to the newest prescription that isn't from 2020 yet. Answers its ID.
    static int SoldAt(const QDateTime& Moment, int Patient, const QString& Protocol)
    {
        const QVariant ID =
            GetQueryValue("SELECT MAX(ID) FROM SALE WHERE SALE_TYPE_ID = 2 AND SALE_DATE > '2021-01-01'");
        Change("UPDATE SALE SET SALE_DATE = :AT_TIME, CUSTOMER_ID = :PATIENT WHERE ID = :ID",
               {{"AT_TIME", Moment}, {"PATIENT", Patient}, {"ID", ID}});
        Change("UPDATE PRESCRIPTION SET PROTOCOL_NO = :NUMBER, PROTOCOL_TYPE_ID = :KIND WHERE ID = :ID",
               {{"NUMBER", Protocol}, {"KIND", Protocol.isEmpty() ? 1 : 2}, {"ID", ID}});
        return ID.toInt();
    }
};

} // namespace

TEST_F(FundPeriods, AListStaysInForceUntilAPeriodBringsANewOne)
{
    const int First = GenerateNHIFPeriod({2020, 3, 1}, {2020, 3, 15});
    const int Second = GenerateNHIFPeriod({2020, 3, 16}, {2020, 3, 31});
    Change("INSERT INTO NHIF_ART_NZOK_HIST (ID, NHIF_PERIOD_ID) VALUES (-1, :ID)", {{"ID", First}});
    Change("INSERT INTO NHIF_DIS_HIST (ID, NHIF_PERIOD_ID, MKB) VALUES (-1, :ID, 'A00')", {{"ID", Second}});

    EXPECT_EQ(GenerateNHIFPeriod({2020, 3, 1}, {2020, 3, 15}), First);
    EXPECT_EQ(FindNHIFPeriod({2020, 3, 16}, {2020, 3, 31}), Second);
    EXPECT_EQ(FindNHIFPeriod({2020, 3, 16}, {2020, 3, 30}), -1);
    EXPECT_EQ(GetNHIFPeriodIDForDate({2020, 3, 15}), First);
    EXPECT_EQ(GetNHIFPeriodIDForDate({2020, 4, 1}), -1);
    EXPECT_EQ(FindPreviousNHIFPeriodWithArticles({2020, 4, 1}), First);
    EXPECT_EQ(FindPreviousNHIFPeriodWithArticles({2020, 3, 15}), -1);
    EXPECT_FALSE(HasNHIFArticleHistory(Second));
    EXPECT_EQ(FormatNHIFPeriod(Second), "16.03.2020 - 31.03.2020");
    EXPECT_EQ(FormatNHIFPeriod(-1), "");
    EXPECT_EQ(There("SELECT LIST(MKB) FROM SP_GET_NHIF_DISEASE('16.03.2020')").toString(), "A00");
    EXPECT_EQ(There("SELECT COUNT(*) FROM SP_GET_NHIF_DISEASE('15.03.2020')"),
              There("SELECT COUNT(*) FROM DISEASE"));
}

TEST_F(FundPeriods, AHalfMonthEndsWithTheLastMomentOfItsLastDay)
{
    EXPECT_FALSE(IsBeforeCurrentHalfMonth(N18Date()));
    EXPECT_TRUE(IsBeforeCurrentHalfMonth(N18Date().addDays(-16)));

    SoldAt({{2020, 3, 1}, {0, 0}}, 2, "7");
    SoldAt({{2020, 3, 2}, {9, 0}}, 2, "7");
    SoldAt({{2020, 3, 3}, {9, 0}}, 3, "7");
    SoldAt({{2020, 3, 15}, {23, 59, 59}}, 3, "");
    SoldAt({{2020, 3, 16}, {0, 0}}, 3, "8");
    EXPECT_EQ(CountNZOKPrescriptionsInHalfMonth({2020, 3, 9}), 4);

    EXPECT_TRUE(ListNZOKQuantityPerPackProblems({2020, 3, 15}, {2020, 3, 15}).isEmpty());
    Change("UPDATE ARTICLE_NZOK SET QUANTITY_PER_PACK = 999");
    EXPECT_FALSE(ListNZOKQuantityPerPackProblems({2020, 3, 15}, {2020, 3, 15}).isEmpty());
    EXPECT_TRUE(ListNZOKQuantityPerPackProblems({2020, 3, 4}, {2020, 3, 14}).isEmpty());
}

TEST_F(FundPeriods, AReportMadeLongBeforeItsPeriodEndedWasATrial)
{
    const struct {
        int Days, MadeOn;
        bool IsDone;
    } Cases[] = {{3, 28, true}, {3, 27, false}, {2, 28, false}, {1, 29, true}, {1, 28, false}};
    for (const auto& Case : Cases) {
        General.SetNZOKReportIsDoneLessThanNumOfDaysBeforePeriodEnds(Case.Days);
        Change(R"(INSERT INTO RZOK_REPORT_STAT (ID, INVOICE_NO, GEN_DATE, PERIOD_START, PERIOD_END)
                  VALUES (NEXT VALUE FOR RZOK_REPORT_STAT_ID, 55, :MADE, '2020-02-16', '2020-02-29'))",
               {{"MADE", QDateTime({2020, 2, Case.MadeOn}, {18, 0})}});
        QDate Start, End;
        QVariant Invoice;
        EXPECT_EQ(IsNZOKHalfMonthReportDone({2020, 3, 1}, Start, End, Invoice), Case.IsDone)
            << Case.Days << ' ' << Case.MadeOn;
        EXPECT_EQ(Invoice.toInt(), Case.IsDone ? 55 : 0);
        EXPECT_FALSE(IsNZOKHalfMonthReportDoneFor({2020, 3, 16}, Start, End));
    }
}

TEST_F(FundPeriods, AnUpdateIsPendingWhenItWasAnnouncedAndHasNotCome)
{
    const QTemporaryDir Folder;
    const auto Announce = [&](const QByteArray& Text) {
        WriteFile(Folder.filePath("list"), [&](QIODevice& File) { File.write(Text); });
        LoadRequestedPeriods(Folder.filePath("list"));
    };
    const QByteArray Six =
        "01.01.2020\r\n16.01.2020\r\n01.02.2020\r\n16.02.2020\r\n01.03.2020\r\n16.03.2020\r\n";
    GenerateNHIFPeriod({2020, 3, 1}, {2020, 3, 15});
    Announce(Six + "-->\r\n01.04.2020");
    EXPECT_FALSE(HalfMonthHasNoPendingUpdate({2020, 1, 31}));
    EXPECT_FALSE(HalfMonthHasNoPendingUpdate({2020, 3, 20}));
    EXPECT_TRUE(HalfMonthHasNoPendingUpdate({2020, 3, 5})) << "it has come";
    EXPECT_TRUE(HalfMonthHasNoPendingUpdate({2020, 1, 5})) << "only the last five count";
    EXPECT_TRUE(HalfMonthHasNoPendingUpdate({2020, 4, 5})) << "behind the mark";
    Announce(Six);
    EXPECT_TRUE(HalfMonthHasNoPendingUpdate({2020, 3, 20})) << "cut short";
}

TEST_F(FundPeriods, TheFormulaTakesAllItsFiguresOrNone)
{
    const auto Edit = [](TForm& Form, const char* Name) { return Find<QLineEdit>(Form, Name); };
    Answers.Do([&](TForm& Form) {
        EXPECT_EQ(Find<QLabel>(Form, "lblMBORP")->text(), "1320");
        EXPECT_FALSE(Edit(Form, "edRecipeTime")->isEnabled());
        Find<TAction>(Form, "acEnableSettings")->Execute();
        EXPECT_TRUE(Edit(Form, "edRecipeTime")->isEnabled());
        Edit(Form, "edBMFOne")->setText("2");
        for (const char* Bad : {"", "0"}) {
            Edit(Form, "edRecipeTime")->setText(Bad);
            Answers.Click("OK");
            Find<TAction>(Form, "acOk")->Execute();
            EXPECT_EQ(General.NZOKBMFOne(), 0);
        }
        Edit(Form, "edRecipeTime")->setText("12");
        Find<TAction>(Form, "acOk")->Execute();
    });
    EXPECT_EQ(TNZOKRecipesRestrictFormulaForm().ShowModal(), mrOk);
    EXPECT_EQ(General.GetNZOKRecipesLeft(N18Now()), 3.5 * 60 * 8 * 11 / 12);
}

#include "Library/Controls/DVObjectControls.h"
#include "Platform/forms/Action.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/fund/Ot4etPoNZOKDialog.h"
#include "Src/report-catalogue/parameters/RptCommonParamDialog.h"
#include "Src/shared-ui/choosing/LookupField.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QPushButton>
#include <QTest>

#include <gmock/gmock-matchers.h>

namespace {

struct ReportDialog : TOpenPharmacyTest {
    static void Choose(TForm& Form, const QString& Name, int Key)
    {
        Find<TDVObjectComboBox>(Form, Name)->SetKeyValue(Key);
    }
    static void Date(TForm& Form, const QString& Name, QDate Day)
    {
        Find<QDateTimeEdit>(Form, Name)->setDate(Day);
    }
    static QString Type(TForm& Form, const QString& Name, const QString& Text)
    {
        auto* Edit = Find<TDVEdit>(Form, Name);
        Edit->OnValueChanged({}, Text);
        return Edit->text();
    }
    static void Confirm(TForm& Form) { Find<TAction>(Form, "acConfirm")->Execute(); }

    bool Run(TDVDialog& Dialog, const std::function<void(TForm&)>& Work = {})
    {
        Answers.Do([&](TForm& Form) {
            if (Work)
                Work(Form);
            Confirm(Form);
        });
        return Dialog.Execute();
    }

    void ExpectRefused(TForm& Form, const char* Words)
    {
        Answers.Click("OK");
        Confirm(Form);
        EXPECT_THAT(Answers.Last(), testing::HasSubstr(Words));
    }
};

struct TTrialDialog : TRptCommonParamDialog {
    PARAMETER(int, AtLeast, "Най-малко:", 3, "опаковки");
    PARAMETER(bool, WithExpired, "С изтеклите");
    PARAMETER(bool, WithStorned, "Включвай сторнираните");

    TTrialDialog()
        : TRptCommonParamDialog({riMonth, riTimes, riGroups, riProducer, riSaleType, riOwn, riSort})
    {
        SettingsName = "Trial";
        SortFields = {{"A.ID", "По код"}, {"A.CYR_NAME DESC", "По име"}};
    }
};

} // namespace

TEST_F(ReportDialog, SaysWhatWasChosenAndRemembersAllButThePeriod)
{
    TTrialDialog First;
    ASSERT_TRUE(Run(First, [](TForm& Form) {
        Date(Form, "dpStartDate", {2025, 3, 1});
        Date(Form, "dpEndDate", {2025, 3, 31});
        auto* Groups = Find<QListWidget>(Form, "lbGroups");
        for (const char* Name : {"Козметика", "За детето"})
            Groups->findItems(Name, Qt::MatchExactly).front()->setCheckState(Qt::Checked);
        Choose(Form, "cbProducer", 6);
        Choose(Form, "cbSort", 1);
        Find<QCheckBox>(Form, "WithStorned")->setChecked(true);
    }));
    EXPECT_EQ(First.Period, "от 01.03.2025 до 31.03.2025 г.");
    EXPECT_EQ(First.Filters, "Група: За детето, Козметика; Производител: Ориндерма; Най-малко: 3 опаковки; "
                             "със сторнираните");
    EXPECT_EQ(First.Until(), QDate(2025, 4, 1).startOfDay());
    EXPECT_EQ(Only("G", First.GroupIDs) + Only("P", First.ProducerID) + Only("S", First.SupplierID),
              " AND G IN (7,4) AND P IN (6)");

    TTrialDialog Cancelled, Next;
    Answers.Click("acCancel");
    EXPECT_FALSE(Cancelled.Execute());
    ASSERT_TRUE(Run(Next, [](TForm& Form) {
        EXPECT_EQ(Find<QListWidget>(Form, "lbGroups")->currentItem()->text(), "За детето"); // it is visible
    }));
    EXPECT_EQ(Next.Filters, First.Filters);
    EXPECT_EQ(Next.SortExpression, "A.CYR_NAME DESC");
    EXPECT_EQ(Next.EndDate.addDays(1), QDate(N18Date().year(), N18Date().month(), 1).addMonths(1));
}

TEST_F(ReportDialog, GoesToTheNextFieldByEnterAndPrintsByCtrlEnter)
{
    TTrialDialog Dialog;
    Answers.Do([](TForm& Form) {
        auto* Groups = Find<QListWidget>(Form, "lbGroups");
        Groups->setFocus();
        QTest::keyClick(Groups, Qt::Key_Return);
        EXPECT_EQ(Form.ModalResult(), mrNone);
        EXPECT_NE(Form.focusWidget(), Groups);
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return, Qt::ControlModifier);
        EXPECT_EQ(Form.ModalResult(), mrOk);
        Form.CloseWith(mrCancel);
    });
    Dialog.Execute();
}

TEST_F(ReportDialog, TakesNoMistypedCodeForAll)
{
    TRptCommonParamDialog Dialog({riToday, riArticle});
    EXPECT_TRUE(Run(Dialog, [&](TForm& Form) {
        Type(Form, "edArticle", "няма такава");
        ExpectRefused(Form, "не е намерен");
    }));
    EXPECT_EQ(Dialog.ArticleID, Dialog.All) << "confirmed once more";
}

TEST_F(ReportDialog, TakesNoNumberOfDaysOrPacksBelow0)
{
    TTrialDialog Dialog;
    EXPECT_TRUE(Run(Dialog, [&](TForm& Form) {
        EnterText(Find<TDVEdit>(Form, "AtLeast"), "-5");
        ExpectRefused(Form, "от 0 до");
        EnterText(Find<TDVEdit>(Form, "AtLeast"), "5");
    }));
    EXPECT_EQ(Dialog.AtLeast, 5);
}

TEST_F(ReportDialog, BeginsAnewWithWhatItShallForget)
{
    const auto Ask = [&](const std::function<void(TForm&)>& Answer) {
        TRptCommonParamDialog Dialog({Forgotten(riProducer), riGroup});
        Dialog.SettingsName = "Forgetful";
        EXPECT_TRUE(Run(Dialog, Answer));
        const QString Filters = Dialog.Filters;
        EXPECT_TRUE(Run(Dialog));
        EXPECT_EQ(Dialog.Filters, Filters) << "it comes again behind its report";
        return Filters;
    };
    const QString Chosen = Ask([](TForm& Form) {
        Choose(Form, "cbProducer", 6);
        Choose(Form, "cbArticleGroup", 4);
    });
    EXPECT_EQ(Chosen, "Производител: Ориндерма; " + Ask([](TForm&) {}));
}

TEST_F(ReportDialog, RefusesAPeriodThatRunsBackAndARequiredInputLeftOnAll)
{
    TRptCommonParamDialog Dialog({riToday, Required(riProducer)});
    EXPECT_TRUE(Run(Dialog, [&](TForm& Form) {
        auto* Start = Find<QDateTimeEdit>(Form, "dpStartDate");
        QTest::keyClicks(Start, N18Date().toString("ddMMyyyy"));
        Date(Form, "dpEndDate", N18Date().addDays(-1));
        ExpectRefused(Form, "по-ранна");
        QTest::keyClicks(Start, "07042001");
        EXPECT_EQ(Start->date(), QDate(2001, 4, 7));
        Start->setDate(N18Date());
        Date(Form, "dpEndDate", N18Date());
        ExpectRefused(Form, "задължителните");
        Choose(Form, "cbProducer", 2);
    }));
    EXPECT_EQ(Dialog.Period, N18Date().toString("за dd.MM.yyyy г."));
}

TEST_F(ReportDialog, TurnsByHalvesOfAMonth)
{
    for (const auto& [Button, First, Last] :
         {std::tuple{"btnNextPeriod", QDate(2025, 2, 1), QDate(2025, 2, 15)},
          {"btnPreviousPeriod", QDate(2025, 1, 1), QDate(2025, 1, 15)}}) {
        TRptCommonParamDialog Dialog({riWholeHalfMonth});
        Dialog.StartDate = {2025, 1, 16};
        Dialog.EndDate = {2025, 1, 31};
        Run(Dialog, [Button](TForm& Form) { Find<QPushButton>(Form, Button)->click(); });
        EXPECT_EQ(std::pair(Dialog.StartDate, Dialog.EndDate), std::pair(First, Last));
    }
}

TEST_F(ReportDialog, BeginsWithTheHalfMonthThatWasChosenLastWhereItIsToldTo)
{
    TRptCommonParamDialog First({riLastHalfMonth}), Next({riLastHalfMonth});
    First.SettingsName = Next.SettingsName = "TrialHalves";
    Run(First, [](TForm& Form) {
        Date(Form, "dpStartDate", {2025, 3, 18});
        Date(Form, "dpEndDate", {2025, 3, 20});
    });
    Run(Next, [](TForm&) {});
    EXPECT_EQ(std::pair(Next.StartDate, Next.EndDate), std::pair(QDate(2025, 3, 16), QDate(2025, 3, 31)));
}

TEST_F(ReportDialog, TakesOnlyArticlesOfTheChosenProducerAndKeepsTheirList)
{
    const auto Article = [](const QString& Where) {
        return GetQueryValue("SELECT MIN(ID) FROM ARTICLE WHERE IS_SALABLE = 'T' AND " + Where).toString();
    };
    const QString Own = Article("PRODUCER_ID = 1"), Second = Article("PRODUCER_ID = 1 AND ID > " + Own);
    TRptCommonParamDialog Dialog({riProducer, riArticles, riCustomer}), Next({riArticles});
    Dialog.SettingsName = Next.SettingsName = "TrialArticles";
    Run(Dialog, [&](TForm& Form) {
        Choose(Form, "cbProducer", 1);
        EXPECT_EQ(Type(Form, "edArticleItem0", Article("PRODUCER_ID = 2")), "");
        EXPECT_EQ(Type(Form, "edArticleItem0", "') OR 1=1 --"), "");
        Type(Form, "edArticleItem0", Own);
        for (const char* Row : {"edArticleItem1", "edArticleItem2"}) {
            Find<QPushButton>(Form, "sbAddArticleFilter")->click();
            Type(Form, Row, Second);
        }
        Find<QPushButton>(Form, "sbRemoveArticleFilterItem0")->click();
        EXPECT_EQ(Type(Form, "edCustomer", "7700000012"), "12"); // finds the customer by his card
        Type(Form, "edCustomer", GetQueryValue("SELECT EGN FROM PATIENT WHERE ID = 2").toString());
    });
    EXPECT_EQ(Dialog.ArticleIDs, QList{Second.toInt()});
    EXPECT_EQ(Dialog.CustomerName, "Анна Стоянова Илиева");
    Run(Next);
    EXPECT_EQ(Next.ArticleList, Dialog.ArticleList);
}

TEST_F(ReportDialog, AListOfArticlesComesBackInSightAndAPickedOneLeadsOn)
{
    TRptCommonParamDialog Dialog({riArticles}), Next({riArticles}), Other({riArticle, riMonth});
    Dialog.SettingsName = Next.SettingsName = "TrialArticles";
    Run(Dialog, [](TForm& Form) {
        for (int At : {0, 1, 2}) {
            Type(Form, "edArticleItem" + QString::number(At), QString::number(At + 1));
            Find<QPushButton>(Form, "sbAddArticleFilter")->click();
        }
    });
    Run(Next,
        [](TForm& Form) { EXPECT_FALSE(Find<QWidget>(Form, "edArticleItem2")->visibleRegion().isEmpty()); });
    Run(Other, [&](TForm& Form) {
        Answers.Click("acConfirm");
        Find<TAction>(Form, "acLookup")->Execute();
        // The day is selected, so that typing replaces it.
        EXPECT_EQ(Find<QDateTimeEdit>(Form, "dpStartDate")->findChild<QLineEdit*>()->selectedText(), "01");
    });
}

TEST_F(ReportDialog, PacksAreScannedOneAfterAnother)
{
    TRptCommonParamDialog Dialog({riArticles, riGroup});
    Run(Dialog, [](TForm& Form) {
        EXPECT_TRUE(QTest::qWaitForWindowActive(&Form));
        for (const char* Scanned : {"3809990000017", "3809990000024", "777", "3809990000031", ""}) {
            TypeText(Form.focusWidget(), Scanned);
            QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        }
        EXPECT_EQ(Form.focusWidget()->objectName(), "cbArticleGroup");
    });
    EXPECT_EQ(Dialog.ArticleIDs, (QList{1, 2, 3}));
}

TEST_F(ReportDialog, ReportsToTheFundKeepToTheirSideOfJune2009)
{
    TOt4etPoNZOKDialog Old(TOt4etPoNZOKDialog::OldForm), New(TOt4etPoNZOKDialog::NewForm);
    EXPECT_TRUE(Run(Old, [&](TForm& Form) {
        Date(Form, "dpEndDate", {2009, 6, 1});
        ExpectRefused(Form, "31.05.2009");
        Date(Form, "dpEndDate", {2009, 5, 31});
        Choose(Form, "PrescriptionType", 4);
    }));
    EXPECT_EQ(Old.StartDate, QDate(2009, 5, 16));
    TFundClaim::TPrescription Prescription;
    Prescription.Lines.emplace_back();
    EXPECT_FALSE(Old.Listed()(Prescription, {}));
    Prescription.Lines[0].Terms.IsFree = true;
    EXPECT_TRUE(Old.Listed()(Prescription, {}));
    EXPECT_TRUE(Run(New, [&](TForm& Form) {
        Date(Form, "dpStartDate", {2009, 5, 31});
        ExpectRefused(Form, "01.06.2009");
        Date(Form, "dpStartDate", {2009, 6, 1});
    }));
}

TEST_F(ReportDialog, InventoryProtocolsAreMarkedInAListOrTyped)
{
    const QVariantList Protocol =
        GetQueryValue("SELECT FIRST 1 ID, DOCUMENT_NO FROM INV_COR WHERE DOCUMENT_TYPE_ID = 2").toList();
    TRptCommonParamDialog Dialog({riInvProtocols});
    Run(Dialog, [&](TForm& Form) {
        EXPECT_EQ(Type(Form, "edInvProtocol", Protocol[1].toString() + ",99999"), Protocol[1].toString());
        EXPECT_EQ(Type(Form, "edInvProtocol", "0) OR (1=1"), "");
        Answers.Do([&](TForm& List) {
            Answers.Click("OK"); // says that nothing is selected
            Find<TAction>(List, "acOk")->Execute();
            Find<TAction>(List, "acMarkAll")->Execute();
            Answers.Click("Yes");
            Find<TAction>(List, "acOk")->Execute();
        });
        Find<TAction>(Form, "acLookup")->Execute();
    });
    EXPECT_TRUE(Dialog.InvProtocolIDs.contains(Protocol[0].toInt()));
}

TEST_F(ReportDialog, InputsFollowEachOtherAndARangeOfCodesRunsForward)
{
    const QVariantList Codes = GetQueryValue(R"(SELECT MIN(NZOK_CODE), MAX(NZOK_CODE)
                                                FROM ARTICLE_NZOK N JOIN ARTICLE A ON A.ID = N.ID
                                                WHERE N.IS_ACTIVE = 'T' AND A.IS_SALABLE = 'T')")
                                   .toList();
    TRptCommonParamDialog Dialog(
        {riPromotions, riMonth, riProducer, riFixedBonusAmountNZOK, riNZOKCodeRange});
    EXPECT_TRUE(Run(Dialog, [&](TForm& Form) {
        Find<QCheckBox>(Form, "chbxShowRepeatablePromotions")->click();
        Find<QCheckBox>(Form, "chbxShowNormalPromotions")->click();
        EXPECT_FALSE(Find<QWidget>(Form, "dpStartDate")->isEnabled());
        Choose(Form, "cbProducer", 2);
        Find<QCheckBox>(Form, "chbxUseFixedBonusAmountNZOK")->click();
        Type(Form, "edStartArticle", Codes[1].toString());
        Type(Form, "edEndArticle", Codes[0].toString());
        Find<QWidget>(Form, "edStartArticle")->setFocus();
        ExpectRefused(Form, "след кода");
        EXPECT_EQ(Find<TDVEdit>(Form, "edStartArticle")->selectedText(), Codes[1].toString()); // typed anew
        Type(Form, "edEndArticle", "");
    }));
    EXPECT_TRUE(Dialog.ShowRepeatablePromotions && !Dialog.ShowNormalPromotions);
    EXPECT_EQ(Dialog.ProducerID, TReportChoices::All);
    EXPECT_EQ(Dialog.StartArticle.NZOKCode, Codes[1].toString());
    EXPECT_EQ(Dialog.EndArticle.NZOKCode, "ZZ000");
}

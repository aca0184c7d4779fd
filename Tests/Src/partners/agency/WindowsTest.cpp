#include "Tests/Support/Windows.h"
#include "Platform/files/Files.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/suppliers/SespaSupplierInfo.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Src/partners/agency/DataChecks.h"
#include "Src/partners/agency/IALArticlesNomForm.h"
#include "Src/partners/agency/IALReportForm.h"
#include "Src/partners/agency/PartnerSearch.h"
#include "Src/partners/agency/ProductList.h"
#include "Src/partners/agency/ReportFile.h"
#include "Src/partners/agency/ZeroDays.h"
#include "Src/partners/Partners.h"
#include "Src/shared-ui/lists/GUIGenerator.h"
#include "Tests/Src/partners/agency/AgencyFixture.h"

#include <QClipboard>
#include <QDateTimeEdit>
#include <QGuiApplication>
#include <QTemporaryDir>

namespace {

class AgencyWindows : public TAgencyTest, protected TAtTheKeyboard {
protected:
    AgencyWindows()
    {
        ConnectPartners();
        for (const int Article : {1, 2, 3, 20, 26})
            Link(Article, QString("D%1").arg(Article));
    }

    std::string Panel(const char* Name) { return Find<QLabel>(*Report, Name)->text().toStdString(); }
    void Open(const TSespaPeriod& Period)
    {
        Report = std::make_unique<TIALReportForm>(Period);
        Report->show();
    }

    const TSespaPeriod LastWeek = GetSespaDefaultReportPeriod();
    std::unique_ptr<TIALReportForm> Report;
};

} // namespace

TEST_F(AgencyWindows, TheReportIsSentOnceItsDataAreComplete)
{
    // The report names the data that would be missing, and the user enters them.
    Open(LastWeek);
    Answers.Do([this](TForm& Period) {
        auto* First = Find<QDateTimeEdit>(Period, "FromDate");
        First->setDate(First->minimumDate()); // this shows as an empty date
        Answers.Click("OK");
        RunAction(Period, "acConfirm");
        EXPECT_EQ(Answers.Last(), "Въведете начална и крайна дата!");
        Period.CloseWith(mrCancel);
    });
    RunAction(*Report, "acChangePeriod");
    EXPECT_EQ(Panel("panDataCheck"), "Брой за корекция: 1");
    EXPECT_NE(Panel("panSendReportDescription"), "ОК");
    Find<QLabel>(*Report, "panDataCheck")->setText("преди проверката");
    Answers.CloseWith(mrCancel);
    Answers.Click("OK");
    RunAction(*Report, "acSend");
    EXPECT_EQ(Answers.Last(), "Не са коригирани 1 позиции!");
    EXPECT_EQ(Panel("panDataCheck"), "Брой за корекция: 1");
    EXPECT_EQ(Gateway.Agency.Requests, 0);

    Change("UPDATE SESPA_SUPPLIER SET POST_CODE = '4006' WHERE ID = 3");
    const TParams Turn{{"ARESOURCE_ID", lkAgencyReport}}; // as if another workstation was sending it now
    CallProcedure(Pharmacy.Transaction(), "SP_LOCK_RESOURCE", Turn);
    Pharmacy.Transaction().Commit();
    Answers.Click("OK");
    RunAction(*Report, "acSend");
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("извършва същата операция"));
    EXPECT_EQ(Gateway.Agency.Requests, 0);
    CallProcedure(Pharmacy.Transaction(), "SP_UNLOCK_RESOURCE", Turn);
    Pharmacy.Transaction().Commit();

    Answers.Click("Yes"); // reports that nothing moved on some days
    RunAction(*Report, "acSend");
    EXPECT_EQ(Panel("panSendReportDescription"), "ОК");
    EXPECT_EQ(Gateway.Agency.EmptyDays().size(), CollectSespaZeroDates(LastWeek).Count);
    EXPECT_EQ(CountSespaTransactions(LastWeek), 0);

    // The report can also be saved as a text for the agency's site, in packs.
    const QTemporaryDir Folder;
    ExportSespaReportFile(LastWeek, Folder.filePath("report.csv"));
    const QList<QByteArray> Lines = ReadFile(Folder.filePath("report.csv")).trimmed().split('\n');
    EXPECT_EQ(Lines.size() - 1, Gateway.Agency.Transactions().size());
    EXPECT_EQ(
        Lines[0].trimmed(),
        "p_actor_reg_no\tp_report_date\tp_drug_code\tp_batch_no\tp_quantity\tp_trn_type\tp_recipient_code");
    double Written = 0, Told = 0;
    for (const QByteArray& Line : Lines.mid(1))
        Written += Line.split('\t')[4].toDouble();
    for (const TDrugAgency::TTransaction& Known : Gateway.Agency.Transactions())
        Told += std::abs(Known.Packs);
    EXPECT_NEAR(Written, Told, 0.01);
}

TEST_F(AgencyWindows, WhatWasMissedBeforeTheUsualPeriodIsOffered)
{
    Change("UPDATE SESPA_SUPPLIER SET POST_CODE = '4006' WHERE ID = 3");
    EXPECT_EQ(GetSespaDuePeriod().First, LastWeek.First) << "nothing was ever told";
    const TSespaPeriod Month{N18Date().addDays(-30), LastWeek.Last};
    EXPECT_EQ(SendSespaPeriodTransactions(Month).Failure, "");
    EXPECT_EQ(GetSespaDuePeriod().First, LastWeek.First);
    Change(R"(UPDATE SESPA_TRANSACTION SET SESPA_TRANSACTION_ID = NULL
              WHERE ID = (SELECT FIRST 1 TOLD_ID FROM SESPA_LINE
                          WHERE MOVED_AT >= CURRENT_DATE - 11 AND MOVED_AT < CURRENT_DATE - 8 ORDER BY MOVED_AT))");
    EXPECT_LT(GetSespaDuePeriod().First, LastWeek.First);
    EXPECT_EQ(CountSespaTransactions(GetSespaDuePeriod()), 1);
}

TEST_F(AgencyWindows, WhoForgetsTheReportIsAsked)
{
    Answers.Click("Cancel");
    CheckUnsentSespaData();
    EXPECT_TRUE(Answers.Seen().last().contains(" бр. нулеви дни, които не са регистрирани в СЕСПА."))
        << Answers.Last();
    Change("DELETE FROM SESPA_CODE");
    Answers.Click("No"); // doesn't load the list of medicines now
    CheckUnsentSespaData();
    EXPECT_FALSE(PLSUpdateRequested);
}

TEST_F(AgencyWindows, ProblemsAreShownUntilTheyAreSettled)
{
    Change("UPDATE SESPA_SUPPLIER SET POST_CODE = '4006' WHERE ID = 3");
    const QString LineOf =
        "FROM SALE_ITEM I JOIN SALE S ON S.ID = I.SALE_ID WHERE I.ARTICLE_ID = 26 AND S.SALE_DATE >= "
        "CURRENT_DATE - 7 AND S.SALE_DATE < CURRENT_DATE";
    // The agency refuses lines without a batch.
    const int Lot = There("SELECT MIN(I.DELIVERY_ITEM_ID) " + LineOf).toInt();
    Change(
        "UPDATE PARCEL SET PARCEL_NO = NULL WHERE ID = (SELECT PARCEL_ID FROM DELIVERY_ITEM WHERE ID = :ID)",
        {{"ID", Lot}});
    const TSespaSending First = SendSespaPeriodTransactions(LastWeek);
    EXPECT_EQ(First.Failure, "");
    EXPECT_GT(First.Problems, 0);
    EXPECT_EQ(CountSespaErrorTransactions(LastWeek), First.Problems);
    Answers.Do([](TForm& Form) {
        auto& Problems = dynamic_cast<TGUIGenerator&>(Form);
        EXPECT_EQ(Problems.Rows["ERROR_STATUS"].AsString(), "Липсва партиден номер");
        EXPECT_GT(Problems.Rows["DOCUMENT_NO"].AsInteger(), 0);
        Form.CloseWith(mrCancel);
    });
    ShowSespaErrorTransactions(LastWeek);
    EXPECT_EQ(CountLotsWithoutBatch(LastWeek), 1);
    Answers.Do([](TForm& Form) {
        auto& Batches = dynamic_cast<TGUIGenerator&>(Form);
        Batches.Rows.Edit();
        Batches.Rows["PARCEL_NO"] = "Z9";
        Batches.Rows.Post();
        Form.CloseWith(mrCancel);
    });
    EXPECT_EQ(CheckSespaParcelData(LastWeek), 0);
    EXPECT_EQ(SendSespaPeriodTransactions(LastWeek).Problems, 0);
    EXPECT_EQ(CountSespaErrorTransactions(LastWeek), 0);

    // A sale is deleted, and the answer about taking it back is lost.
    const QString Sale = There("SELECT MAX(S.ID) " + LineOf).toString();
    Change("EXECUTE PROCEDURE SP_DELETE_SALE (" + Sale + ", 12)");
    Gateway.Agency.LosesAnswerAfter = 0;
    EXPECT_NE(SendSespaPeriodTransactions(LastWeek).Failure, "");
    const TSespaPeriod LongAgo{Today.addDays(-100), Today.addDays(-99)};
    EXPECT_EQ(CountSespaErrorTransactions(LongAgo), 1) << "whatever its date";
    SendSespaPeriodTransactions(LongAgo);
    EXPECT_EQ(There("SELECT COUNT(*) FROM SESPA_TRANSACTION WHERE STATUS = -1"), 1);
    const int Told = Gateway.Agency.Requests;
    Answers.Do([this](TForm& Form) {
        Answers.Click("Yes");
        RunAction(Form, "acSettle");
        Form.CloseWith(mrCancel);
    });
    EXPECT_EQ(ShowSespaErrorTransactions(LongAgo), 0);
    EXPECT_EQ(SendSespaPeriodTransactions(LongAgo).Failure, "");
    EXPECT_EQ(Gateway.Agency.Requests, Told) << "what the agency has taken back isn't told it again";
}

TEST_F(AgencyWindows, WhatTheAgencyHasNotAnsweredIsNamedAndSentAgain)
{
    EXPECT_EQ(SendSespaPeriodTransactions({Today, Today}).Failure, "");
    Gateway.Fault = TSimulatedGateway::EFault::Empty;
    EXPECT_THAT(SendSespaPeriodTransactions(LastWeek).Failure.toStdString(),
                testing::HasSubstr("не отговори за"));
    EXPECT_GT(CountSespaTransactions(LastWeek), 0);
    Gateway.Fault = TSimulatedGateway::EFault::None;
    EXPECT_EQ(SendSespaPeriodTransactions(LastWeek).Failure, "");
    EXPECT_EQ(CountSespaTransactions(LastWeek), 0);
}

TEST_F(AgencyWindows, ABatchThatLacksItsNumberMayHaveSeveralLots)
{
    Change(R"(UPDATE DELIVERY_ITEM
              SET PARCEL_ID = (SELECT MIN(PARCEL_ID) FROM DELIVERY_ITEM WHERE ARTICLEID = 26) WHERE ARTICLEID = 26)");
    Change("UPDATE PARCEL SET PARCEL_NO = NULL WHERE ARTICLE_ID = 26");
    LeaveInLots(5, "L.ARTICLEID = 26"); // lots that are sold out don't matter
    const TSespaPeriod Months{Today.addDays(-200), Today};
    const int Lots = CountLotsWithoutBatch(Months);
    ASSERT_GT(Lots, 1);
    Answers.Do([](TForm& Form) {
        auto& Batches = dynamic_cast<TGUIGenerator&>(Form);
        EXPECT_EQ(Batches.Rows.Rows().size(), 1);
        Batches.Rows.Edit();
        Batches.Rows["PARCEL_NO"] = "Z9";
        Batches.Rows.Post();
        Form.CloseWith(mrCancel);
    });
    EXPECT_EQ(CheckSespaParcelData(Months), Lots - 1);

    Change("UPDATE PARCEL SET EXPIRY_DATE = '2031-05-31' WHERE PARCEL_NO = 'Z9'");
    Answers.Do([this](TForm& Form) {
        auto& Batches = dynamic_cast<TGUIGenerator&>(Form);
        Batches.Rows.Edit();
        Batches.Rows["PARCEL_NO"] = "Z9";
        Answers.Click("No", "Да стане ли срокът");
        Batches.Rows.Post();
        EXPECT_EQ(Batches.Rows["EXPIRY_DATE"].AsDate(), QDate(2031, 5, 31));
        Form.CloseWith(mrCancel);
    });
    EXPECT_EQ(CheckSespaParcelData(Months), Lots - 2);
    EXPECT_EQ(RowsOf("PARCEL WHERE PARCEL_NO = 'Z9' AND EXPIRY_DATE = '2031-05-31'"), 1);
}

TEST_F(AgencyWindows, ARefusedStornoKeepsNothingElseBack)
{
    Change("UPDATE SESPA_SUPPLIER SET POST_CODE = '4006' WHERE ID = 3");
    ASSERT_EQ(SendSespaPeriodTransactions({Today.addDays(-60), Today.addDays(-8)}).Failure, "");
    Change(
        "EXECUTE PROCEDURE SP_DELETE_SALE ((SELECT MAX(S.ID) FROM SALE S JOIN SALE_ITEM I ON I.SALE_ID = S.ID "
        "WHERE I.ARTICLE_ID = 26 AND S.SALE_DATE < CURRENT_DATE - 7), 12)");
    Gateway.Agency.RefusesStornos = true;
    const TSespaSending Sending = SendSespaPeriodTransactions(LastWeek);
    EXPECT_EQ(Sending.Failure,
              "Грешка при сторниране на транзакция: Транзакцията е заключена.");
    EXPECT_GT(Sending.Sent, 0);
    EXPECT_EQ(CountSespaTransactions(LastWeek), 0);
    EXPECT_EQ(CountSespaErrorTransactions(LastWeek), 1);
    Gateway.Agency.RefusesStornos = false;
    EXPECT_EQ(SendSespaPeriodTransactions(LastWeek).Failure, "");
    EXPECT_EQ(CountSespaErrorTransactions(LastWeek), 0);
}

TEST_F(AgencyWindows, TheProductListIsTakenWholeOrNotAtAll)
{
    Gateway.Agency.Products = {
        {"N1", "", "Ново", "03809990000017"}, {"N2", "CF101", "Каса"}, {"N3", "", "Старо", "", false}};
    Change("DELETE FROM SESPA_CODE");
    Gateway.Fault = TSimulatedGateway::EFault::Cut;
    EXPECT_REFUSAL(ImportSespaPLS(), "преди да отговори докрай");
    Gateway.Fault = TSimulatedGateway::EFault::None;
    const QList<TDrugAgency::TProduct> Whole = std::exchange(Gateway.Agency.Products, {});
    EXPECT_REFUSAL(ImportSespaPLS(), "Невалидни данни за номенклатура") << "an empty list";
    EXPECT_EQ(RowsOf("SESPA_PLS WHERE IS_ACTIVE = 'T'"), 39);

    Gateway.Agency.Products = Whole;
    TIALArticlesNomForm List;
    List.show();
    Answers.Click("Yes");
    Answers.Click("OK");
    RunAction(List, "acUpdate");
    EXPECT_EQ(Answers.Last(), "Автоматично са указани 2 връзки към стоки от номенклатурата на аптеката.");
    EXPECT_EQ(There("SELECT LIST(ARTICLE_ID || SESPA_PLS_DRUG_ID) FROM SESPA_CODE").toString(), "1N1,29N2");
    EXPECT_EQ(RowsOf("SESPA_PLS WHERE IS_ACTIVE = 'T'"), 2) << "the others stay, but are active no more";
    EXPECT_EQ(Find<QLabel>(List, "lblLinksStatusInfo")->text(),
              "Брой свързани : 2 / Брой без съответствие: 0 / Общ брой: 2 ( 100% )");
    EXPECT_EQ(Find<TGrid>(List, "dgrArticleLinks")->DataSet()->RowCount(), 1);
    Answers.Click("OK");
    RunAction(List, "acDeleteLink");
    EXPECT_EQ(RowsOf("SESPA_CODE"), 1);
}

TEST_F(AgencyWindows, AProductIsFoundAgainByEitherCode)
{
    Change("UPDATE SESPA_PLS SET NSCRLP_CODE = 'R7' WHERE DRUG_ID = 'D00007'");
    TXMLDocument List("ial_articles");
    for (const auto& [Name, Code, Price, Day] :
         {std::tuple("drug_id", "X1", "12,50", "2026-03-05T08:30:00+02:00"),
          {"drug_id", "X1", "13.75", "вчера"},
          {"nscrlp_code", "R7", "скъпо", "null"}}) {
        TXMLNode* Product = List.Root()->AddChild("ial_article");
        Product->SetAttribute(Name, Code);
        Product->SetAttribute("retailer_final_price", Price);
        Product->SetAttribute("valid_from", Day);
        Product->SetAttribute("is_active", "T");
        Product->SetAttribute("unheard_of", "1");
    }
    StoreSespaPLS(*List.Root());
    EXPECT_EQ(RowsOf("SESPA_PLS"), 41) << "of a product that is named twice the last one counts";
    EXPECT_EQ(There("SELECT RETAILER_FINAL_PRICE FROM SESPA_PLS WHERE DRUG_ID = 'X1' AND VALID_FROM IS NULL")
                  .value<Currency>(),
              Currency(13.75));
    EXPECT_TRUE(There("SELECT RETAILER_FINAL_PRICE FROM SESPA_PLS WHERE NSCRLP_CODE = 'R7'").isNull());
    EXPECT_EQ(RowsOf("SESPA_PLS WHERE DRUG_ID = 'D00007' AND NSCRLP_CODE = 'R7'"), 1)
        << "the links of articles go by it";
}

TEST_F(AgencyWindows, TheMailOfTheRegistrationFillsTheSettings)
{
    Answers.Do([this](TForm& Form) {
        TMemTable& Settings = dynamic_cast<TGUIGenerator&>(Form).Rows;
        Settings.SortBy("SETTING_DISPLAY_NAME desc");
        QGuiApplication::clipboard()->setText(
            "Здравейте!\r\nYour Client ID:  abc-1 \r\nYour Client secret: s3cret\r\n"
            "Регистрационен номер/Registration number:\r\n");
        RunAction(Form, "acPaste");
        EXPECT_EQ(Settings.Rows()[1]["SETTING_DATA"], "abc-1");
        EXPECT_EQ(Settings.Rows()[2]["SETTING_DATA"].toString().count("•"), 8) << "is not shown";
        Settings.Locate("SETTING_NAME", SespaCompanyPostCode.Name);
        Settings.Edit();
        Settings["SETTING_DATA"] = "9000";
        Settings.Post();
        QGuiApplication::clipboard()->setText("Нищо");
        Answers.Click("OK");
        RunAction(Form, "acPaste");
        Form.CloseWith(mrCancel);
    });
    ShowSespaSettings();
    EXPECT_EQ(SespaActorRegNo(), TSampleSespaUser::RegNo) << "an empty value changes nothing";
    EXPECT_EQ(SespaWSClientID(), "abc-1");
    EXPECT_EQ(SespaWSClientPassword(), "s3cret");
    EXPECT_EQ(RowsOf("SESPA_SETTINGS WHERE SETTING_DATA CONTAINING 's3cret'"), 0);
    EXPECT_EQ(SespaCompanyPostCode(), "9000");
}

TEST_F(AgencyWindows, PartnersAreFoundInTheAgencysLists)
{
    TSespaSupplierInfo Info;
    Info.SetWholesalerName("Фирма Лавелинда");
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(Find<QLineEdit>(Form, "NameFilter")->text(), "Лавелинда");
        Form.CloseWith(mrOk);
    });
    Answers.CloseWith(mrOk);
    SearchSespaWholesaler(Info);
    EXPECT_EQ((QStringList{Info.EIK(), Info.Licence(), Info.PostCode()}),
              (QStringList{"999900130", "Р-Т-103", "9009"}));

    TCustomer Customer;
    Customer.SetBulstat("999900123");
    Answers.CloseWith(mrOk);
    Answers.CloseWith(mrOk);
    EXPECT_TRUE(SearchSespaRecipient(Customer));
    EXPECT_EQ(Customer.SespaPostCode(), "4006");
    EXPECT_EQ(Customer.Bulstat(), "9999001230017") << "a branch has 13 digits";
    EXPECT_EQ(Customer.RecipientPassportNo(), "Р-Т-115");

    int Type = 0; // the type of a credit note
    Answers.Do([](TForm& Form) {
        Find<QComboBox>(Form, "SespaSaleCorTypeID")->setCurrentIndex(1);
        Form.CloseWith(mrOk);
    });
    EXPECT_TRUE(EditSespaSaleCorrectionInfo(Type));
    EXPECT_EQ(Type, 6);
}

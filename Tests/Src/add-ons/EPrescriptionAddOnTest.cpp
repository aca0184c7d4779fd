#include "Tests/Src/add-ons/EPrescriptionTest.h"

#include "Src/add-ons/CardsAddOn.h"
#include "Src/core/Failures.h"
#include "Src/core/N18Mode.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/e-prescriptions/dispensing/Dispensation.h"
#include "Src/e-prescriptions/dispensing/Pharmacist.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/list/MergeSales.h"
#include "Tests/Support/Keys.h"

#include <QLineEdit>
#include <QTest>
#include <QTextEdit>
#include <QTimer>

using testing::ElementsAre;

class WhiteEPrescription : public TEPrescriptionTest {
protected:
    static const TSale& SaleOf(TForm& Editor) { return dynamic_cast<TSaleEditDlgForm&>(Editor).Sale(); }

    static void Remove(TForm& Editor, int ArticleID, TAnswers& Answers)
    {
        auto* Grid = Find<TGrid>(Editor, "dgrSaleItems");
        ASSERT_TRUE(Grid->DataSet()->Locate("ARTICLE_ID", ArticleID));
        Answers.Click("Yes");
        Find<TAction>(Editor, "acDelete")->Execute();
        Return(Editor);
    }

    // Registers a dispensation, as a window does that then loses power before the sale is stored.
    void RegisterAndDie(const QList<TDispensedLine>& Lines)
    {
        const TNHISPharmacist Pharmacist = EnsureNHISPharmacistData();
        TNHISDispensation(SearchNHISPrescriptions(SearchByNRN, NRN, Pharmacist.UIN).front())
            .Register(NextID("SALE_ID"), Lines, Pharmacist);
    }

    std::string DispensationsOfLastSale()
    {
        return There(QString("SELECT LIST(COALESCE(NRN_DISPENSATION, '?')) FROM NHIS_SALE "
                             "WHERE IS_DISPENSED = 'T' AND SALE_ID = %1")
                         .arg(LastSale()))
            .toString()
            .toStdString();
    }

    void AnswerReason()
    {
        Answers.Do([](TForm&) { Scan("Пациентът се отказа"); });
    }
};

TEST_F(WhiteEPrescription, FromTheEGNToTheReceiptInTwoPartsWithOneDoctorAndOnePatient)
{
    LookUp(EGN, [&](TForm& Lookup) {
        Press(Qt::Key_Tab);
        Press(Qt::Key_Down);
        Press(Qt::Key_Space); // selects the syrup again
        Open([&](TForm& Editor) {
            EXPECT_EQ(SaleOf(Editor).Customer.Name(), "Неда Иванова Колева");
            EXPECT_EQ(SaleOf(Editor).Doctor.SpecialtyID(), 1);
            EXPECT_EQ(SaleOf(Editor).PrescriptionDate(), QDate::currentDate().addDays(-1));
            EXPECT_THAT(Confirmed(),
                        Says("Успешна регистрация на отпускане на е-рецепта в НЗИС.\nНРН предписване: " +
                             NRN + "\nНРН отпускане: 26001D000001"));
        });
        EXPECT_EQ(Find<TGrid>(Lookup, "dgrPrescriptions")->DataSet()->Value(0, "STATUS"),
                  "частично изпълнена");
    });
    const int First = LastSale();
    EXPECT_EQ(Left(FirstLot), 20);
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(0, 1));
    EXPECT_EQ(DispensationsOfLastSale(), "26001D000001");

    Dispense(NRN, [&](TForm& Editor) {
        EXPECT_EQ(SaleOf(Editor).Lines().size(), 1);
        Told([] { Scan(AspirinCode); }); // sold besides the prescription
        Press(Qt::Key_Return);
        EXPECT_EQ(SaleOf(Editor).Lines().size(), 2);
        Confirmed();
    });
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(0, 0));
    EXPECT_EQ(Desk.Receipts().size(), 2);
    EXPECT_EQ(There("SELECT COUNT(*) FROM DOCTOR WHERE UIN = '0100019999'"), 1);
    EXPECT_EQ(There("SELECT COUNT(*) FROM PATIENT WHERE EGN = '" + EGN + "'"), 1);

    // When sales are merged, the dispensation of the one that disappears goes to the other. The prescription
    // isn't offered again.
    MergeSales({First, LastSale()});
    LookUp(EGN, [&](TForm&) { EXPECT_THAT(Confirmed(), Says("е изпълнена")); });
}

TEST_F(WhiteEPrescription, ARefusalIsNoSuccessAndIsSentAgainOnlyWhenThePharmacistStays)
{
    Dispense(EGN, [&](TForm&) {
        Scan(SyrupCode); // one more than prescribed
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrCancel), Says("Сироп надвишава оставащото"));
        EXPECT_EQ(NewSales(), 0);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrNo), Says("Желаете ли да останете"));
    });
    EXPECT_EQ(Sent("P005"), 2);
    EXPECT_EQ(NewSales(), 1);
    EXPECT_THAT(Told([] { AnnulSaleDispensation(LastSale()); }),
                Says("Не са открити данни за НРН-отпускане"));
    EXPECT_THAT(Told([&] { AnnulSaleDispensation(LastOldSale); }),
                Says("Не са открити данни за НРН-предписване"));

    // The health system doesn't know of the dispensation, so it would allow another one.
    LookUp(EGN, [&](TForm&) {
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrCancel), Says("не е регистрирана в НЗИС"));
    });
}

TEST_F(WhiteEPrescription, WhateverBecomesOfTheReplyItIsDispensedOnce)
{
    int Serial = 0;
    for (const EFault Fault : {EFault::Cut, EFault::Dead, EFault::NoXML, EFault::Empty, EFault::Silent}) {
        SCOPED_TRACE(int(Fault));
        const QString Own = QString("26001B00000%1").arg(++Serial);
        Gateway.Health.Prescribe({Own, "T1", {{"501", "Аспирин", 1}, {"502", "Сироп", 1}}});
        Dispense(Own, [&](TForm& Editor) {
            Remove(Editor, Syrup, Answers);
            Gateway.OnlyFor = "P005";
            Gateway.Fault = Fault;
            QTimer Impatient;
            QObject::connect(&Impatient, &QTimer::timeout, [] {
                if (QApplication::activeModalWidget()->inherits("TDVExecWaitForm"))
                    Press(Qt::Key_Escape);
            });
            Impatient.start(50);
            EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrYes), Says("Възникнаха следните грешки"));
            Impatient.stop();
            Gateway.Fault = EFault::None;
            EXPECT_THAT(Confirmed(),
                        Says(Fault == EFault::Cut ? "номера му не е получен" : "Успешна регистрация"));
        });
        EXPECT_THAT(Gateway.Health.Remaining(Own), ElementsAre(0, 1));
        EXPECT_EQ(Sent("P005"), Serial);
        EXPECT_EQ(NewSales(), Serial);
    }
}

TEST_F(WhiteEPrescription, WhatAnotherTillHasDispensedDoesntPassForALostRequest)
{
    Dispense(EGN, [&](TForm&) {
        RegisterAndDie({{Aspirin, 40}, {Syrup, 1}}); // at another workstation
        Change("UPDATE NHIS_SALE SET SALE_ID = (SELECT MAX(SALE_ID) FROM SALE_ITEM)");
        Gateway.OnlyFor = "P005";
        Gateway.Fault = EFault::Dead;
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrYes), Says("Възникнаха следните грешки"));
        Gateway.Fault = EFault::None;
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrYes), Says("вече е изпълнена"));
        Answers.Click("No", "запазите промените?");
        Answers.Click("OK");
        Press(Qt::Key_Escape);
    });
    EXPECT_EQ(NewSales(), 0);
}

TEST_F(WhiteEPrescription, ARequestThatIsRepeatedKeepsItsNumber)
{
    const TNHISPharmacist Pharmacist = EnsureNHISPharmacistData();
    const int SaleID = NextID("SALE_ID");
    TNHISDispensation Dispensation(SearchNHISPrescriptions(SearchByNRN, NRN, Pharmacist.UIN).front());
    Gateway.OnlyFor = "P005";
    Gateway.Fault = EFault::Dead;
    for (const int Aspirins : {20, 40})
        EXPECT_REFUSAL(Dispensation.Register(SaleID, {{Aspirin, Aspirins}}, Pharmacist),
                       "преди да отговори докрай");
    Gateway.Fault = EFault::None;
    Dispensation.Register(SaleID, {{Aspirin, 40}}, Pharmacist);
    QStringList Numbers;
    for (const QString& Request : FillStringsFromQuery(
             "SELECT P005_XML FROM NHIS_SALE WHERE SALE_ID = :ID ORDER BY ID", "P005_XML", {{"ID", SaleID}}))
        Numbers += ReadDispensationLrn(TNHISXml::LoadFromString(Request));
    ASSERT_EQ(Numbers.size(), 3);
    EXPECT_EQ(Numbers[1], Numbers[2]);
    EXPECT_NE(Numbers[0], Numbers[1]) << "other lines";
}

TEST_F(WhiteEPrescription, KilledBetweenTheRegistrationAndTheSaveItIsSoldAsRegistered)
{
    EXPECT_REFUSAL(RegisterAndDie({}),
                   "В продажбата няма лекарство"); // without a prescribed medicine nothing is sent
    RegisterAndDie({{Aspirin, 30}, {Syrup, 1}});
    Dispense(EGN, [&](TForm&) { EXPECT_THAT(Confirmed(), Says("26001D000001")); });
    EXPECT_EQ(Sent("P005"), 1);
    EXPECT_EQ(Left(FirstLot), 30);
    EXPECT_EQ(DispensationsOfLastSale(), "26001D000001");
    EXPECT_FALSE(FindUnsoldDispensation(NRN));
}

TEST_F(WhiteEPrescription, LinesThatChangeAfterTheRegistrationReplaceIt)
{
    RegisterAndDie({{Aspirin, 40}, {Syrup, 1}});
    Dispense(EGN, [&](TForm& Editor) {
        Remove(Editor, Syrup, Answers);
        Confirmed();
    });
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(0, 1));
    EXPECT_EQ(DispensationsOfLastSale(), "26001D000002");
}

TEST_F(WhiteEPrescription, AReplacementThatFailedIsNoSuccess)
{
    RegisterAndDie({{Aspirin, 40}, {Syrup, 1}});
    Dispense(EGN, [&](TForm& Editor) {
        Remove(Editor, Syrup, Answers);
        Gateway.Fault = EFault::Refuses;
        Answers.Click("No");
        Confirmed();
        EXPECT_THAT(Answers.Seen().last(), Says("различно от продаденото"));
        Gateway.Fault = EFault::None;
    });
    EXPECT_EQ(DispensationsOfLastSale(), "26001D000001");
}

TEST_F(WhiteEPrescription, WhatAnotherWorkstationHasSoldMeanwhileIsNotAnnulled)
{
    RegisterAndDie({{Aspirin, 40}, {Syrup, 1}});
    Dispense(EGN, [&](TForm& Editor) {
        Change("UPDATE NHIS_SALE SET SALE_ID = (SELECT MAX(SALE_ID) FROM SALE_ITEM)");
        Remove(Editor, Syrup, Answers);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrYes), Says("от друго работно място"));
        Answers.Click("No", "запазите промените?");
        Answers.Click("OK");
        Press(Qt::Key_Escape);
    });
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(0, 0));
}

TEST_F(WhiteEPrescription, LinesThatTheSaveHasCutAreRegisteredAnew)
{
    struct TShortLot : TSaleAddOn {
        explicit TShortLot(TSale& Sale) : Sale(Sale) {}
        bool BeforeSave() override
        {
            if (Sale.Items.Count() > 1)
                Sale.Items.Delete(0); // removes the syrup
            return true;
        }
        TSale& Sale;
    };
    SaleAddOns.push_back(
        [](TSaleHost& Host) { return std::make_unique<TShortLot>(dynamic_cast<TSale&>(Host.Document())); });
    Dispense(EGN, [&](TForm& Editor) {
        EXPECT_THAT(Confirmed(), Says("не са тези, които са регистрирани"));
        Return(Editor);
        EXPECT_THAT(Confirmed(), Says("26001D000002"));
    });
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(0, 1));
}

// A resumed sale wouldn't be told to the health system, so the prescription could be dispensed again.
TEST_F(WhiteEPrescription, ItsSaleLeavesNoRecoveryFile)
{
    N18Mode = false; // since under the Ordinance no sale is kept for later
    AppOptions->SetSaleAutoSaveIntervalInSeconds(1);
    Dispense(EGN, [&](TForm&) {
        QTest::qWait(1200);
        KeepOpenWork(); // as it happens when the connection is lost
        EXPECT_FALSE(QFile::exists(RecoveryFile(RetailRecoveryFileName)));
        Confirmed();
    });
}

TEST_F(WhiteEPrescription, IsShownByAKeyThatNoCardHas)
{
    GeneralOptions->SetHasPfizerContractNew(true);
    SaleAddOns.insert(SaleAddOns.begin(), MakeCardsAddOn);
    Dispense(EGN, [&](TForm& Editor) {
        EXPECT_NE(Find<TAction>(Editor, "acPreviewNHISEPrescription")->shortcut(),
                  Find<TAction>(Editor, "acPfizerCard")->shortcut());
        Confirmed();
    });
}

TEST_F(WhiteEPrescription, ALineFindsItsMedicinesByTheirCodeAndFillsThemInTurn)
{
    Gateway.Health.Prescribe({"26001B000001", "T1", {{"501", "Аспирин", 1}, {"501", "Аспирин", 2}}});
    const TNHISPharmacist Pharmacist = EnsureNHISPharmacistData();
    TNHISPrescription Found = SearchNHISPrescriptions(SearchByNRN, "26001B000001", Pharmacist.UIN).front();
    Found.Medications[1].IsSelected = true;
    GiveCode(Syrup, "501");
    TNHISDispensation(Found).Register(NextID("SALE_ID"), {{Syrup, 2}}, Pharmacist);
    EXPECT_THAT(Gateway.Health.Remaining("26001B000001"), ElementsAre(0, 1));
}

TEST_F(WhiteEPrescription, LessThanThePharmacyCanSellIsToldAndNotRoundedUp)
{
    Gateway.Health.Prescribe({"26001B000001", "T1", {{"502", "Сироп", 0.5}, {"501", "Аспирин", 1}}});
    Dispense(
        "26001B000001",
        [&](TForm&) {
            EXPECT_THAT(ToldAtOpening, Says("Сироп: остават 0.5 оп."));
            Confirmed();
        },
        1);
    EXPECT_THAT(Gateway.Health.Remaining("26001B000001"), ElementsAre(0.5, 0));
}

TEST_F(WhiteEPrescription, AFailedSaveRegistersNoSecondTimeAndGivingUpOffersTheAnnulment)
{
    struct TFullDisk : TSaleAddOn {
        void Store() override { throw EError("Дискът е пълен."); }
    };
    SaleAddOns.push_back([](TSaleHost&) { return std::make_unique<TFullDisk>(); });
    Dispense(EGN, [&](TForm&) {
        for (int Try = 0; Try < 2; ++Try)
            EXPECT_THAT(Confirmed(), Says("Дискът е пълен"));
        EXPECT_EQ(Sent("P005"), 1);

        Answers.Click("No", "запазите промените?");
        Answers.Click("OK");
        Answers.Click("Yes");
        AnswerReason();
        Answers.CloseWith(mrOk);
        Press(Qt::Key_Escape);
    });
    EXPECT_EQ(NewSales(), 0);
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(2, 1));
    EXPECT_FALSE(FindUnsoldDispensation(NRN));
}

TEST_F(WhiteEPrescription, AnAnnulledDispensationCanBeDispensedAgain)
{
    Dispense(EGN, [&](TForm&) { Confirmed(); });
    for (const EFault Fault : {EFault::Refuses, EFault::None}) {
        EXPECT_EQ(DispensationsOfLastSale(), "26001D000001");
        Gateway.Fault = Fault;
        Answers.Click("Yes");
        AnswerReason();
        Answers.CloseWith(mrOk);
        SalesListHooks.AnnulDispense(LastSale());
        EXPECT_THAT(Answers.Seen().last(),
                    Says(Fault == EFault::None ? "е анулирано" : "Услугата не отговаря"));
    }
    EXPECT_EQ(DispensationsOfLastSale(), "");

    LookUp(EGN, [&](TForm&) {
        Answers.Click("Yes"); // confirms that the patient still has the goods
        Open([&](TForm&) { EXPECT_THAT(Confirmed(), Says("26001D000002")); });
    });
}

TEST_F(WhiteEPrescription, AnAnnulmentWhoseAnswerWasLostLeavesNothingToBeSoldAsRegistered)
{
    RegisterAndDie({{Aspirin, 40}, {Syrup, 1}});
    LookUp(EGN, [&](TForm&) {
        Gateway.OnlyFor = "P011";
        Gateway.Fault = EFault::Cut;
        Answers.Click("Yes");
        AnswerReason();
        Told([] { Press(Qt::Key_F8); });
        EXPECT_THAT(Answers.Seen().last(), Says("грешки при анулирането"));
        Gateway.Fault = EFault::None;
        Open([&](TForm&) { EXPECT_THAT(Confirmed(), Says("26001D000002")); });
    });
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(0, 0));
}

TEST_F(WhiteEPrescription, DeletingTheSaleOffersTheAnnulment)
{
    Dispense(EGN, [&](TForm&) { Confirmed(); });
    Change("UPDATE SALE SET IS_TICKET_PRINTED = 'F' WHERE ID = :ID", {{"ID", LastSale()}});
    const QScopedValueRollback Unregulated(N18Mode, false);
    const std::unique_ptr<TForm> List(NewSalesForm());
    List->show();
    ASSERT_TRUE(List->findChild<TGrid*>()->DataSet()->Locate("SALE_ID", LastSale()));
    Answers.Click("Yes");
    Answers.Click("Yes");
    AnswerReason();
    Told([&] { Find<TAction>(*List, "acDelete")->Execute(); });
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(2, 1));
}

TEST_F(WhiteEPrescription, WhatComesBackIsFreeAgainAndWhatThePatientKeepsStaysDispensed)
{
    Dispense(EGN, [&](TForm&) { Confirmed(); });
    PrepareStorno(Aspirin, "-2", {"Yes", "OK"});
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(2, 0));

    PrepareStorno(Syrup, "-1", {"Yes"});
    AnswerReason();
    Answers.CloseWith(mrOk);
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(2, 1));
}

TEST_F(WhiteEPrescription, WhatWasBoughtBesideItComesBackWithoutAWord)
{
    Gateway.Health.Prescribe({"26001B000001", "T1", {{"502", "Сироп", 1}}});
    Dispense("26001B000001", [&](TForm&) {
        Told([] { Scan(AspirinCode); });
        Press(Qt::Key_Return);
        Confirmed();
    });
    PrepareStorno(Aspirin, "-1", {});
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    EXPECT_THAT(Gateway.Health.Remaining("26001B000001"), ElementsAre(0));
}

TEST_F(WhiteEPrescription, WhoKeepsOnlyWhatWasBoughtBesideItGetsItAgain)
{
    Gateway.Health.Prescribe({"26001B000001", "T1", {{"502", "Сироп", 1}}});
    Dispense("26001B000001", [&](TForm&) {
        Told([] { Scan(AspirinCode); });
        Press(Qt::Key_Return);
        Confirmed();
    });
    PrepareStorno(Syrup, "-1", {"Yes"});
    AnswerReason();
    Answers.CloseWith(mrOk);
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    Dispense("26001B000001", [&](TForm&) { EXPECT_THAT(Confirmed(), Says("Успешна регистрация")); });
}

TEST_F(WhiteEPrescription, WhatWasBoughtBesideItIsNeverOfferedForRegistration)
{
    Gateway.Health.Prescribe({"26001B000001", "T1", {{"502", "Сироп", 1}}});
    Dispense("26001B000001", [&](TForm&) {
        Told([] { Scan(AspirinCode); });
        Press(Qt::Key_Return);
        Gateway.Fault = EFault::Refuses;
        Told([] { Press(Qt::Key_F3); }, mrNo);
        Gateway.Fault = EFault::None;
    });
    PrepareStorno(Syrup, "-1", {});
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    EXPECT_THAT(Told([] { AnnulSaleDispensation(LastSale()); }),
                Says("Не са открити данни за НРН-отпускане"));
}

TEST_F(WhiteEPrescription, WhatThePatientKeepsIsNotDispensedAgainWhateverGetsLost)
{
    const auto ExpectWarning = [&](const char* Words) {
        LookUp(EGN, [&](TForm&) { EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrCancel), Says(Words)); });
    };
    Dispense(EGN, [&](TForm&) { Confirmed(); });
    Gateway.Fault = EFault::Dead; // annulling fails, and the menu offers it again later
    PrepareStorno(Aspirin, "-2", {"Yes", "OK"});
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(0, 0));

    Gateway.OnlyFor = "P005"; // the annulment succeeds, but not the new registration
    Answers.Click("Yes");
    Answers.Click("OK");
    AnnulSaleDispensation(LastSale());
    Gateway.Fault = EFault::None;
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(2, 1));
    ExpectWarning("не е регистрирана в НЗИС");

    PrepareStorno(Syrup, "-1", {});
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    Dispense(EGN, [&](TForm&) { EXPECT_THAT(Confirmed(), Says("Успешна регистрация")); });
}

TEST_F(WhiteEPrescription, WhatThePatientKeepsCanBeRegisteredLaterWhenOnlyTheAnnulmentGotThrough)
{
    Dispense(EGN, [&](TForm&) { Confirmed(); });
    Gateway.OnlyFor = "P005";
    Gateway.Fault = EFault::Dead;
    PrepareStorno(Aspirin, "-2", {"Yes", "OK"});
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    EXPECT_THAT(Answers.Seen().last(), Says("За да опитате отново"));
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(2, 1));

    Gateway.Fault = EFault::None;
    Answers.Click("Yes", "да го регистрирате");
    Answers.Click("OK", "които пациентът задържа");
    AnnulSaleDispensation(LastSale());
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(2, 0));
}

TEST_F(WhiteEPrescription, WhoTriesAgainLearnsThatWhatThePatientKeepsIsRegistered)
{
    Dispense(EGN, [&](TForm&) { Confirmed(); });
    Gateway.OnlyFor = "P005";
    Gateway.Fault = EFault::Cut; // only the answer gets lost
    PrepareStorno(Aspirin, "-2", {"Yes", "OK"});
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    EXPECT_THAT(Answers.Seen().last(), Says("За да опитате отново"));
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(2, 0));

    Gateway.Fault = EFault::None;
    EXPECT_THAT(Told([] { AnnulSaleDispensation(LastSale()); }), Says("които пациентът задържа"));
}

TEST_F(WhiteEPrescription, OfTwoInOneSaleTheOneThatCameBackIsAnnulled)
{
    const QString Other = "26001B000001";
    Gateway.Health.Prescribe({Other, "T1", {{"502", "Сироп", 1}}, {1, EGN, "Неда Иванова Колева"}});
    Dispense(NRN, [&](TForm& Editor) {
        Remove(Editor, Syrup, Answers);
        Confirmed();
    });
    const int First = LastSale();
    Dispense(Other, [&](TForm&) { Confirmed(); });
    MergeSales({First, LastSale()});
    PrepareStorno(Aspirin, "-2", {"Yes"});
    AnswerReason();
    Answers.CloseWith(mrOk);
    EXPECT_TRUE(OpenStornoOfSale(There("SELECT MAX(SALE_ID) FROM SALE_ITEM").toInt()));
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(2, 1));
    EXPECT_THAT(Gateway.Health.Remaining(Other), ElementsAre(0));
}

TEST_F(WhiteEPrescription, AnOldRequestWithoutAnswerIsToldAtTheReturn)
{
    Dispense(EGN, [&](TForm&) { Confirmed(); });
    Change(
        "UPDATE NHIS_SALE SET IS_DISPENSED = NULL, DISPENSATION_DATE = DATEADD(-3 DAY TO DISPENSATION_DATE)");
    EXPECT_THAT(Told([&] { OfferToAnnulDispensation(LastSale()); }), Says("остана без отговор"));
}

TEST_F(WhiteEPrescription, TabletsAreAnnulledAlsoAfterTheirPackHasChanged)
{
    const QString Own = "26001B000001";
    Gateway.Health.Prescribe(
        {Own, "T1", {{.Code = "501", .Name = "Аспирин", .Quantity = 40, .IsByForm = true}}});
    Dispense(Own, [&](TForm&) { Confirmed(); });
    EXPECT_THAT(Gateway.Health.Remaining(Own), ElementsAre(0));
    Change("EXECUTE PROCEDURE SP_CHANGE_ATOMIC_FACTOR(:ID, 20, 18)", {{"ID", Aspirin}});
    Change("UPDATE MEASURE SET FACTOR = 18 WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'", {{"ID", Aspirin}});

    Answers.Click("Yes", "анулирате отпускането?");
    AnswerReason();
    Answers.CloseWith(mrOk);
    AnnulSaleDispensation(LastSale());
    EXPECT_THAT(Gateway.Health.Remaining(Own), ElementsAre(40));
}

TEST_F(WhiteEPrescription, AfterThePatientWasErasedTheWholeDispensationCanBeAnnulled)
{
    Dispense(EGN, [&](TForm&) { Confirmed(); });
    EraseCustomer(There("SELECT CUSTOMER_ID FROM SALE WHERE ID = (SELECT MAX(ID) FROM SALE)").toInt());
    PrepareStorno(Aspirin, "-2", {"Yes"});
    AnswerReason();
    Answers.CloseWith(mrOk);
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    EXPECT_THAT(Gateway.Health.Remaining(NRN), ElementsAre(2, 1));
}

TEST_F(WhiteEPrescription, WhereItsNumberNeverCameTheAnnulmentMustBeAskedFor)
{
    Dispense(EGN, [&](TForm&) { Confirmed(); });
    Change("UPDATE NHIS_SALE SET NRN_DISPENSATION = NULL");
    PrepareStorno(Aspirin, "-2", {"OK"});
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    EXPECT_THAT(Answers.Seen().last(), Says("Поискайте анулирането от НЗИС"));
    EXPECT_THAT(Told([] { AnnulSaleDispensation(LastSale()); }), Says("Поискайте анулирането от НЗИС"));
}

TEST_F(WhiteEPrescription, AnUnknownMedicineIsToldAndMayBeReplaced)
{
    Gateway.Health.Prescribe({"26001B000001", "T1", {{"501", "Аспирин", 1}, {"999", "Непознатин", 1}}});
    Dispense(
        "26001B000001",
        [&](TForm& Editor) {
            EXPECT_THAT(ToldAtOpening, Says("Непознатин (код 999)"));
            Scan(SyrupCode);
            Answers.Do([](TForm& Dialog) {
                EnterText(Find<QLineEdit>(Dialog, "Reason"), "Липсва");
                Find<TAction>(Dialog, "acConfirm")->Execute();
            });
            Press(Qt::Key_F12, Qt::ControlModifier);
            Return(Editor);
            Confirmed();
        },
        1);
    EXPECT_THAT(Gateway.Health.Received("P005").last(), Says("medicationCode value=\"502\""));
    EXPECT_THAT(Gateway.Health.Remaining("26001B000001"), ElementsAre(0, 0));
    EXPECT_EQ(
        There("SELECT SEQUENCE_ID || SUBSTITUTION_TYPE || SUBSTITUTION_REASON FROM SALE_ITEM_SUBSTITUTION"),
        "2GЛипсва");
}

TEST_F(WhiteEPrescription, ThePreviewShowsOutsideTextAsTextAndATestDispensesNothing)
{
    const QString Name = "<img src='file:///etc/passwd'><b>Müsli";
    Gateway.Health.Prescribe({"26001B000001", "T1", {{"502", Name, 1}}});
    const auto ExpectPreview = [&](const QString& InCaption) {
        Answers.Do([=](TForm& Preview) {
            EXPECT_THAT(Find<QTextEdit>(Preview, "memPreview")->toPlainText(), Says(Name));
            EXPECT_THAT(Preview.windowTitle(), Says(InCaption));
            Preview.CloseWith(mrCancel);
        });
        Press(Qt::Key_F11, Qt::ControlModifier);
    };
    Dispense("26001B000001", [&](TForm& Editor) {
        ExpectPreview("Е-рецепта (НЗИС)");
        Return(Editor);
        Told([] { Press(Qt::Key_F11, Qt::ControlModifier | Qt::ShiftModifier | Qt::AltModifier); });
        EXPECT_EQ(Sent("echo_P005"), 1);
        EXPECT_EQ(There("SELECT FIRST 1 EVENT_ID FROM NHIS_LOG ORDER BY ID DESC"), NHISEventID("echo_P006"));
        EXPECT_THAT(Gateway.Health.Remaining("26001B000001"), ElementsAre(1));
        Confirmed();
    });
    Sell([&](TForm&) { ExpectPreview("26001D000001"); }, LastSale());
}

TEST_F(WhiteEPrescription, TheLookupRefusesWhatItCannotSellAndForgetsThePatientBefore)
{
    Gateway.Health.Prescribe({"26001B000001", "T6", {{"502", "Сироп", 1}}});
    LookUp("26001B000001", [&](TForm& Lookup) {
        EXPECT_THAT(Confirmed(), Says("от вид \"зелена\""));
        auto* Number = Find<QLineEdit>(Lookup, "edIdentifier");
        Number->setFocus();
        Number->clear();
        EXPECT_THAT(Told([] { Scan("7523169264"); }), Says("валидно ЕГН"));
        EXPECT_TRUE(Find<TGrid>(Lookup, "dgrMedications")->DataSet()->IsEmpty());

        QKeyEvent KeyOfA(QEvent::KeyPress, 0, Qt::NoModifier, 38, 0, 0, "ь"); // A, under the Bulgarian layout
        QCoreApplication::sendEvent(Number, &KeyOfA);
        EXPECT_EQ(Number->text(), "A");
    });
    EXPECT_EQ(Sent("P003"), 1);

    const QScopedValueRollback Auditing(IsN18AuditorLoggedIn, true);
    LookUp(EGN, [&](TForm&) { EXPECT_THAT(Confirmed(), Says("Нямате право")); });
}

TEST_F(WhiteEPrescription, TheNextCustomerIsFoundThoughTheOneBeforeHasSomethingLeft)
{
    Gateway.Health.Prescribe({"26001B000002", "T1", {{"502", "Сироп", 1}}});
    LookUp(NRN, [&](TForm& Lookup) {
        Type("б"); // finds a row
        EXPECT_EQ(Find<QLineEdit>(Lookup, "edIdentifier")->text(), NRN);
        Scan("26001B000002");
        EXPECT_EQ(Find<TGrid>(Lookup, "dgrPrescriptions")->DataSet()->Value(0, "NRN"), "26001B000002");
    });
}

TEST_F(WhiteEPrescription, AScanDuringItsLastMessageBeginsTheNextSale)
{
    Dispense(NRN, [&](TForm&) {
        Rest();
        Answers.Do([&](TForm& Registered) {
            ScanAt(Registered, SyrupCode);
            EXPECT_TRUE(Registered.isVisible());
            Answers.Do([](TForm&) {
                Rest();
                Press(Qt::Key_F3);
            });
            Registered.CloseWith(mrOk);
        });
        Press(Qt::Key_F3);
    });
    ASSERT_EQ(Desk.Receipts().size(), 2);
    EXPECT_EQ(Desk.Receipts().back().Total, Currency(7.5));
}

#include "Tests/Src/add-ons/EPrescriptionTest.h"

#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Tests/Peers/gateway/OtherServices.h"

#include <QJsonDocument>

class FundEPrescription : public TEPrescriptionTest {
protected:
    FundEPrescription()
    {
        ConnectNZOKDialogs();
        General.SetPRESCR_DEF_PRICE_FROM_DELS(false);
    }

    static TPrescription& BlankOf(TForm& Editor)
    {
        return dynamic_cast<TPrescription&>(dynamic_cast<TSaleHost&>(Editor).Document());
    }

    static void Finish() { Press(Qt::Key_Return, Qt::ControlModifier); }

    std::string StoredLines()
    {
        return There(QString(R"(SELECT LIST(N.NZOK_CODE || ' ' || P.MKB || ' ' || I.GIVEN_QUANTITY)
                                FROM SALE_ITEM I
                                JOIN PRESCRIPTION_ITEM P ON P.ID = I.ID
                                JOIN ARTICLE_NZOK N ON N.ID = I.ARTICLE_ID
                                WHERE I.SALE_ID = %1)")
                         .arg(LastSale()))
            .toString()
            .toStdString();
    }
};

TEST_F(FundEPrescription, TheSamplesIsStoredRegisteredAndPrintedWithoutAnotherKey)
{
    Change("UPDATE CUSTOMER SET BARCODE = '7700000025' WHERE ID = 25");
    Dispense(THealthSystem::FundNRN, [&](TForm& Editor) {
        EXPECT_TRUE(BlankOf(Editor).IsHeaderPreset);
        EXPECT_EQ(BlankOf(Editor).Customer.ID(), 25);
        BlankOf(Editor).SetPatientBookletNoVisual("7654321");
        Scan("7700000025");
        EXPECT_EQ(BlankOf(Editor).PatientBookletNo(), "7654321") << "her own card changes nothing";
        EXPECT_THAT(Told([] { Scan("7700000012"); }), Says("е на друг клиент")) << "her son has a card, too";
        EXPECT_EQ(BlankOf(Editor).Customer.ID(), 25);
        Return(Editor);
        TSaleReceiver& Son = BlankOf(Editor).Receiver;
        Son.SetIsSameAsCustomer(false);
        Son.SetIdentifier("8306159464");
        EXPECT_THAT(Told(Finish), Says("Успешна регистрация"));
    });
    EXPECT_THAT(Gateway.Health.Received("P005").last(), Says("identifier value=\"8306159464\""));
    EXPECT_EQ(StoredLines(), "CF110 I10 28,CF121 I10 30");
    EXPECT_THAT(Gateway.Health.Remaining(THealthSystem::FundNRN), testing::ElementsAre(0, 0));
    EXPECT_EQ(There("SELECT MAX(SALE_ID) FROM NHIS_SALE").toInt(), LastSale());
    EXPECT_EQ(Desk.Receipts().size(), 1);

    Answers.Do([](TForm& Lookup) {
        QCoreApplication::processEvents();
        EXPECT_EQ(Find<TGrid>(Lookup, "dgrPrescriptions")->DataSet()->Field("NRN").AsString(),
                  THealthSystem::FundNRN);
        Lookup.CloseWith(mrCancel);
    });
    EXPECT_TRUE(OpenNextChronicPart(LastSale())) << "it would hear nothing of that part";
}

TEST_F(FundEPrescription, TheNextPartOfAChronicOneIsOfferedAndWhatIsMissingIsToldOnce)
{
    const auto Part = [](const QString& Group, double Dispensed) {
        return THealthSystem::TMedication{.Code = "10203",
                                          .Name = "Еналвиста",
                                          .Quantity = 1,
                                          .NhifCode = "CF110",
                                          .MKB = "I10",
                                          .Group = Group,
                                          .Dispensed = Dispensed};
    };
    Gateway.Health.Prescribe(
        {"26001B000001",
         "T3",
         {Part("A", 1),
          Part("B", 0),
          {.Code = "9", .Name = "Непознатин", .Quantity = 1, .NhifCode = "ZZ999", .Group = "B"},
          {.Code = "10202",
           .Name = "Много",
           .Quantity = 900,
           .NhifCode = "CF121",
           .MKB = "I10",
           .Group = "B"},
          Part("C", 0)}});
    Change(R"(INSERT INTO NHIS_SALE (ID, SALE_ID, NRN_PRESCRIPTION, IS_DISPENSED)
              VALUES (NEXT VALUE FOR NHIS_SALE_ID, :ID, '26001B000001', 'T'))",
           {{"ID", LastOldSale}});
    const QDate PartA = There("SELECT SALE_DATE FROM SALE ORDER BY ID DESC ROWS 1").toDate();
    Dispense(
        "26001B000001",
        [&](TForm& Editor) {
            EXPECT_THAT(ToldAtOpening, testing::AllOf(Says("Непознатин"), Says("от предписаните 27000")));
            EXPECT_EQ(BlankOf(Editor).PartID(), 2);
            EXPECT_EQ(BlankOf(Editor).DispDatePrevPart(), PartA);
            EXPECT_EQ(BlankOf(Editor).Items().size(), 2);
            Answers.Click("No", "запазите промените?");
            Answers.Click("OK");
            Press(Qt::Key_Escape);
        },
        1);
    EXPECT_EQ(Sent("P005"), 0);
}

TEST_F(FundEPrescription, TheHubsIsStoredWithWhatWasGivenAndIsNotSoldTwiceUnasked)
{
    const auto AnswerBarcode = [&](const QString& Barcode) { Answers.Do([=](TForm&) { Scan(Barcode); }); };
    AnswerBarcode("1");
    EXPECT_REFUSAL(SellEPrescriptionFromHub(), "Няма рецепта с такъв баркод");

    AnswerBarcode(SampleHubBarcode);
    ExpectEditor([](TForm&) { Finish(); });
    ASSERT_TRUE(SellEPrescriptionFromHub());
    EXPECT_EQ(StoredLines(), "CF141 E78.0 30");
    const auto Stored = LoadPrescription(LastSale());
    const QJsonDocument Message = QJsonDocument::fromJson(Stored->EPrescriptionRawData().toUtf8());
    EXPECT_EQ(Message["PrescriptionRows"][0]["DispensionQuantity"].toInt(), 30);
    EXPECT_EQ(Message["Pharmacist"]["Name"].toString(), "Мария Петрова");

    AnswerBarcode(SampleHubBarcode);
    Answers.CloseWith(mrCancel);
    EXPECT_FALSE(SellEPrescriptionFromHub());
    EXPECT_THAT(Answers.Seen().last(), Says("вече е изпълнена"));
}

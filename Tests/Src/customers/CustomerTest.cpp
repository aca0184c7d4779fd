#include "Src/customers/record/Customer.h"
#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Platform/values/CodePages.h"
#include "Src/core/workstation/AppAdvancedOptions.h"
#include "Src/customers/record/SaleReceiver.h"
#include "Tests/Peers/chain/ChainFixture.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <gmock/gmock-matchers.h>
#include <QMetaProperty>

using testing::HasSubstr;

class Customers : public TOpenPharmacyTest {
protected:
    // Gives every text, number and date another value than a new customer has.
    static void FillEverything(TCustomer& Customer)
    {
        const QMetaObject& Class = TCustomer::staticMetaObject;
        for (int At = Class.propertyOffset(); At < Class.propertyCount(); ++At) {
            const QMetaProperty Property = Class.property(At);
            if (!Property.isWritable() ||
                QStringList{"PID", "IID", "EUIID", "InvoiceNoVatReason"}.contains(Property.name()))
                continue;
            const QDate Day = QDate(2020, 1, 1).addDays(At);
            const QMap<int, QVariant> ByType{{QMetaType::QString, QString("О'Х%1").arg(At)},
                                             {QMetaType::Int, At},
                                             {QMetaType::Double, At + 0.25},
                                             {QMetaType::Bool, true},
                                             {QMetaType::QDate, Day},
                                             {QMetaType::QDateTime, QDateTime(Day, QTime(10, 30))}};
            Property.write(&Customer, ByType[Property.typeId()]);
        }
        Customer.SetVeteranGroupID(2);
    }

    static void ExpectSame(const TCustomer& Found, const TCustomer& Expected)
    {
        const QMetaObject& Class = TCustomer::staticMetaObject;
        for (int At = 0; At < Class.propertyCount(); ++At)
            if (const QMetaProperty Property = Class.property(At); Property.isWritable()) {
                EXPECT_EQ(Property.read(&Found).toString(), Property.read(&Expected).toString())
                    << Property.name();
            }
    }

    QString TablesOf(int ID)
    {
        QStringList Tables;
        for (const QString Table : {"CUSTOMER", "PATIENT", "PATIENT_EU_INFO", "INVOICE", "CUSTOMER_ADD"})
            if (!There(QString("SELECT ID FROM %1 WHERE ID = %2").arg(Table).arg(ID)).isNull())
                Tables += Table;
        return Tables.join(' ');
    }

    TCustomer Customer;
};

TEST_F(Customers, ComeBackWholeFromTheDatabaseAndFromAStream)
{
    FillEverything(Customer);
    Customer.Insert();
    TCustomer Loaded;
    ASSERT_TRUE(Loaded.Load(Customer.ID()));
    ExpectSame(Loaded, Customer);
    EXPECT_FALSE(Loaded.IsModified());

    Customer.SetAddress("друг адрес");
    QBuffer Stream;
    Stream.open(QIODevice::ReadWrite);
    TDVBinWriter Writer(&Stream);
    Customer.WriteToStream(Writer);
    Loaded.SetName("Друго име"); // another workstation changes him while the stream lies in a file
    Loaded.SetTel("02 999");
    Loaded.Update();
    Stream.seek(0);
    TDVBinReader Reader(&Stream);
    TCustomer Recovered, Both;
    Recovered.ReadFromStream(Reader);
    Recovered.Update();
    Both.Load(Customer.ID());
    Loaded.SetAddress("друг адрес");
    ExpectSame(Both, Loaded);
    Both.SetVeteranGroupID(77);
    EXPECT_REFUSAL(Both.Update(), "violation of FOREIGN KEY constraint")
        << "the state pays nothing for who is in a group that was deleted";

    Customer.SetID(-1); // a customer who isn't stored has only what the stream holds
    Customer.SetVetCertificateNo({});
    Customer.SetVetCertificateDate({});
    Customer.SetSespaPostCode({});
    Stream.seek(0);
    Customer.WriteToStream(Writer);
    Stream.seek(0);
    Recovered.ReadFromStream(Reader);
    ExpectSame(Recovered, Customer);

    Stream.buffer().truncate(Stream.data().indexOf(ToWin1251(Customer.VeteranBookletNo())));
    Stream.seek(0);
    Recovered.ReadFromStream(Reader);
    EXPECT_EQ(Recovered.LastName(), Customer.LastName());
    EXPECT_FALSE(Recovered.IsVeteran());
    EXPECT_EQ(Recovered.VeteranDiscount(), 0);
}

// Behind the customer a sale's recovery file goes on: a longer one couldn't read what the release before has
// left.
TEST_F(Customers, TakeTheSameRoomInRecoveryFilesAsEver)
{
    QBuffer Stream;
    Stream.open(QIODevice::ReadWrite);
    TDVBinWriter Writer(&Stream);
    Customer.WriteToStream(Writer);
    EXPECT_EQ(Stream.size(), 217);
}

TEST_F(Customers, HaveARowForEachRoleThatTheyHaveDataOf)
{
    Customer.SetName("Ханс");
    Customer.SetPatientEGN(ForeignPatientEGN);
    Customer.SetFirstName("Hans");
    Customer.SetBulstat("999900155");
    Customer.Insert();
    EXPECT_EQ(TablesOf(Customer.ID()), "CUSTOMER PATIENT PATIENT_EU_INFO INVOICE CUSTOMER_ADD");
    EXPECT_TRUE(There(QString("SELECT BARCODE FROM CUSTOMER WHERE ID = %1").arg(Customer.ID())).isNull());

    Customer.SetPatientEGN({});
    Customer.SetFirstName({});
    EXPECT_EQ(Customer.Validate(), "");
    Customer.Update();
    EXPECT_EQ(TablesOf(Customer.ID()), "CUSTOMER INVOICE CUSTOMER_ADD");

    Customer.SetPatientEGN("8001010008");
    Customer.SetBulstat({});
    Customer.Update();
    EXPECT_EQ(TablesOf(Customer.ID()), "CUSTOMER PATIENT CUSTOMER_ADD");

    const int ID = Customer.ID();
    Customer.Delete();
    EXPECT_EQ(TablesOf(ID), "");
    Customer.SetName("Късно");
    EXPECT_THROW(Customer.Update(), ECustomerDeleted);
    EXPECT_TRUE(Customer.IsModified());
}

TEST_F(Customers, KeepWhatOthersChangedAndWhatDocumentsNeed)
{
    TCustomer Other;
    Customer.Load(3);
    Other.Load(3);
    Other.SetDiscount(9);
    Other.Update();
    Customer.SetAddress("Пловдив");
    Customer.Update();
    const char Stored[] = "SELECT ADDRESS || CAST(DISCOUNT AS INTEGER) FROM CUSTOMER WHERE ID = 3";
    EXPECT_EQ(There(Stored), "Пловдив9");

    Customer.Load(3);
    Other.Load(3);
    Other.SetAddress("Русе");
    Other.Update();
    Customer.SetAddress("Варна");
    Customer.SetDiscount(7);
    try {
        Customer.Update();
        ADD_FAILURE() << "the other address is lost in silence";
    } catch (const EError& Error) {
        EXPECT_TRUE(Error.Message().contains("„Русе“")) << qPrintable(Error.Message());
    }
    EXPECT_EQ(There(Stored), "Русе9");
    Customer.Update(); // confirmed again, after the message
    EXPECT_EQ(There(Stored), "Варна7");

    Change("UPDATE SALE SET CUSTOMER_ID = 3 WHERE ID = (SELECT MIN(ID) FROM SALE)");
    EXPECT_REFUSAL(Customer.Delete(), "Невъзможно е деактивирането на клиента");

    Customer.Load(DefaultCustomerID);
    Customer.SetName("Някой");
    Customer.Update();
    EXPECT_EQ(There("SELECT NAME FROM CUSTOMER WHERE ID = 1"), "Клиент");
}

TEST_F(Customers, SettleBetweenTwoWorkstationsWhateverTheirRowsHeld)
{
    Customer.SetName("Мария");
    Customer.Insert();
    const int ID = Customer.ID();
    Change("UPDATE CUSTOMER SET BARCODE = '' WHERE ID = :ID", {{"ID", ID}}); // as older programs store it
    Change("UPDATE CUSTOMER_ADD SET VETERAN_DISCOUNT = 0, VETERAN_BOOKLET_NO = '' WHERE ID = :ID",
           {{"ID", ID}});
    TCustomer Other;
    Customer.Load(ID);
    Other.Load(ID);
    Other.SetAddress("Русе");
    Other.SetPatientEGN("8001010008");
    Other.SetCustomerRemark("сутрин");
    Other.Update();
    Customer.SetTel("02 999"); // the row exists since the other one was stored
    Customer.SetBarcode("7700000012");
    Customer.SetIsVeteran(true);
    Customer.SetVeteranDiscount(50);
    Customer.SetVeteranBookletNo("17");
    Customer.Update();
    Other.Load(ID);
    ExpectSame(Customer, Other);
    EXPECT_EQ((QStringList{Other.Address(), Other.PatientEGN(), Other.Tel(), Other.Barcode(),
                           Other.VeteranBookletNo(), Other.CustomerRemark()}),
              (QStringList{"Русе", "8001010008", "02 999", "7700000012", "17", "сутрин"}));

    Other.SetAddress("Видин");
    Other.SetTel("094 1");
    Other.SetDescription("с куче");
    Other.Update();
    Customer.SetAddress("Варна");
    Customer.SetTel("052 1");
    EXPECT_REFUSAL(Customer.Update(), "„Видин“, „094 1“") << "both tables are told at once";
    Customer.Update();
    Other.Load(ID);
    EXPECT_EQ((QStringList{Other.Address(), Other.Tel(), Other.Description()}),
              (QStringList{"Варна", "052 1", "с куче"}));
}

TEST_F(Customers, CountAsSavedOnlyWhenTheUnitThatSavedThemIsCommitted)
{
    General.WorkingMode.SetUseVirelan(true);
    General.SetLoyaltyProgramIsActive(true);
    General.SetLoyaltyProgramSynchCustomers(true);
    QStringList Sent;
    TTestChain Chain;
    Chain.OnAsked = [&] {
        Sent += There(QString("SELECT BARCODE FROM CUSTOMER WHERE ID = %1").arg(Customer.ID())).toString();
    };
    const auto SaveInVain = [&] {
        EXPECT_THROW(ChangeDatabase({}, [&] { Customer.Save(), throw EAbort(); }), EAbort);
    };
    Customer.SetPatientEGN("8001010008");
    Customer.SetBarcode("111");
    SaveInVain();
    EXPECT_EQ((QList{Customer.ID(), Customer.PID()}), (QList{-1, -1}));
    ChangeDatabase({}, [&] { Customer.Save(); });

    Customer.SetBarcode("222");
    SaveInVain();
    Customer.Save();
    EXPECT_EQ(Sent, (QStringList{"111", "222"}));
}

TEST_F(Customers, KeepTheirPointsWhenTheirCardIsReplacedWhileTheChainIsAway)
{
    General.WorkingMode.SetUseVirelan(true);
    General.SetLoyaltyProgramIsActive(true);
    General.SetLoyaltyProgramSynchCustomers(true);
    TTestChain Chain;
    Customer.SetBarcode("7700000012"); // this card has 120 points
    Customer.Save();
    Chain.Fault = TSimulatedChain::EFault::Dead;
    for (const char* Card : {"7700000101", "7700000102"}) {
        Customer.SetBarcode(Card);
        Answers.Click("OK");
        Customer.Save();
    }
    Chain.Fault = TSimulatedChain::EFault::None;
    Customer.TellChainOfNewCard();
    EXPECT_EQ(Chain.Look([](auto& Server) { return Server.Cards["7700000102"].Points; }), 120);
    EXPECT_EQ(RowsOf("LOYALTY_CHANGED_CARD"), 0);
}

TEST_F(Customers, AreFoundByWhateverIsTypedOrScanned)
{
    Change("UPDATE CUSTOMER SET NAME = 'Шон О''Хара', BARCODE = '-123' WHERE ID = 4");
    Change("UPDATE CUSTOMER SET BARCODE = '12 34 56' WHERE ID = 5");
    Change("UPDATE CUSTOMER SET BARCODE = '0000008' WHERE ID = 7");
    Change("UPDATE CUSTOMER SET BARCODE = '12345678' WHERE ID = 1");
    Change("UPDATE PATIENT SET BARCODE_BOOK = '2800000000011' WHERE ID = 10");
    const struct {
        QString Key;
        bool WithSettings;
        int AtTheCounter, WithEGN, Scanned; // IDs of the customers that are found; 0: nobody
    } Cases[] = {
        {"", false, 1, 1, 0},
        {"0000008", false, 8, 8, 7},
        {"0000008", true, 8, 8, 8},
        {"7700000006", false, 6, 6, 6},
        {"4803149910", false, 0, 2, 2},
        {"0000000000", false, 0, 0, 0},
        {"2800000000011", false, 0, 0, 10},
        {"12345678", false, 1, 1, 0},
        {"-123", false, 4, 4, 4},
        {"1-2", true, 0, 0, 0},
        {"12 34 56", false, 0, 0, 0},
        {"12 34 56", true, 5, 5, 0},
        {"шон о'хара", false, 4, 4, 0},
        {"Шон", false, 0, 0, 0},
        {QString(150, '7'), false, 0, 0, 0},
        {QString(300, u'я'), false, 0, 0, 0},
    };
    for (const auto& Case : Cases) {
        SCOPED_TRACE(Case.Key.toStdString());
        General.SetAllowToUseCustomerBarcodeWithSpaces(Case.WithSettings);
        General.SetSearchCustomerByIdSaleNZOK(Case.WithSettings);
        EXPECT_EQ(Customer.LoadByIDBarcodeOrName(Case.Key) ? Customer.ID() : 0, Case.AtTheCounter);
        EXPECT_EQ(Customer.LoadByIDEGNBarcodeOrName(Case.Key) ? Customer.ID() : 0, Case.WithEGN);
        EXPECT_EQ(Customer.LoadByCode(Case.Key, true) ? Customer.ID() : 0, Case.Scanned);
    }
}

TEST_F(Customers, AreChosenWhereSeveralHaveTheNameOrTheNumber)
{
    Change("UPDATE CUSTOMER SET NAME = 'Иван Петров' WHERE ID IN (4, 5)");
    Change("UPDATE PATIENT SET EGN = '0000000000' WHERE ID IN (5, 10)");
    const auto Choose = [this](int Wanted) {
        Answers.Do([=](TForm& Form) {
            TDataSet& Rows = GridRows(Form);
            EXPECT_EQ(Rows.RowCount(), 2);
            EXPECT_TRUE(Rows.Locate("ID", Wanted));
            QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        });
    };
    Choose(5);
    EXPECT_TRUE(Customer.LoadByIDBarcodeOrName("иван петров"));
    EXPECT_EQ(Customer.ID(), 5);
    Choose(10);
    EXPECT_TRUE(Customer.LoadByCode(ForeignPatientEGN, true));
    EXPECT_EQ(Customer.ID(), 10);
    Answers.Do([](TForm& Form) { Form.close(); });
    EXPECT_THROW(Customer.LoadByIDBarcodeOrName("иван петров"), EAbort);
    EXPECT_EQ(Customer.ID(), 10);

    Change("UPDATE PATIENT SET EGN = '5504129518' WHERE ID = 5");
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(GridRows(Form).RowCount(), 1);
        Form.close();
    });
    EXPECT_FALSE(Customer.LoadByCode(ForeignPatientEGN, true)) << "the second foreigner isn't the first";
}

TEST_F(Customers, AreCheckedBeforeTheyAreSaved)
{
    Change("UPDATE SALE SET CUSTOMER_ID = 2, SALE_TYPE_ID = 2 WHERE ID = (SELECT MIN(ID) FROM SALE)");
    Change("UPDATE SALE SET CUSTOMER_ID = 22, INVOICE_NO = 987654 WHERE ID = (SELECT MAX(ID) FROM SALE)");
    Change("UPDATE PATIENT SET BARCODE_BOOK = '2800000000011' WHERE ID = 10");
    Change("UPDATE PATIENT SET TEL = '0888 000 105' WHERE ID = 5");
    const QDate Today = QDate::currentDate();
    const QVariantMap Foreigner{
        {"PatientEGN", ForeignPatientEGN}, {"CountryCode", "DE"}, {"CountryIDNo", "7"}};
    const auto With = [](QVariantMap Values, const QVariantMap& More) { return Values.insert(More), Values; };
    const QVariantMap Certified =
        With(Foreigner, {{"CertificateType", "S1"}, {"ValidFromDate", Today}, {"ValidToDate", Today}});
    const struct {
        int ID;
        QVariantMap Changes;
        QString Answer, Said, Faulty;
    } Cases[] = {
        {3, {}, "", "", ""},
        {2, {{"Barcode", "7700000003"}}, "OK", "\"Борис Ангелов Тодоров\"", "Barcode"},
        {2, {{"PatientEGN", ""}}, "OK", "има изписани рецепти", "PatientEGN"},
        {22, {{"Bulstat", ""}}, "OK", "издадени фактури", "TaxNo"},
        {2, {{"Name", ""}}, "OK", "Въведете име", "Name"},
        {2, {{"PatientEGN", "48031 9910"}}, "OK", "10 цифри", "PatientEGN"},
        {2, {{"PatientEGN", "4803149911"}}, "Yes", "Невалидно ЕГН!", "PatientEGN"},
        {2, {{"PatientEGN", "4803149911"}}, "No", "Невалидно ЕГН!", ""},
        {2, {{"PatientEGN", "4111029882"}}, "OK", "Повтарящ се ЕГН", "PatientEGN"},
        {2, {{"PatientEGN", ForeignPatientEGN}}, "OK", "само за чужденци", "FirstName"},
        {2, {{"LastName", "Meier"}}, "OK", "ЕГН трябва да е 0000000000", "PatientEGN"},
        {2, Foreigner, "No", "вид удостоверителен", "CertificateType"},
        {2, With(Foreigner, {{"CertificateType", "S1"}}), "No", "от кога важи", "ValidFromDate"},
        {2, With(Certified, {}), "", "", ""},
        {2, With(Certified, {{"IssueDate", Today.addDays(-1)}, {"DateOfBirth", Today}}), "No", "преди датата",
         "IssueDate"},
        {2,
         {{"ValidFromDate", Today}, {"ValidToDate", Today.addDays(-1)}},
         "OK",
         "Периодът",
         "ValidFromDate"},
        {2, {{"BarcodeBook", "2800000000011"}}, "OK", "Повтарящ се баркод", "BarcodeBook"},
        {2, {{"BookLetNo", "12А"}}, "No", "само цифри", "BookLetNo"},
        {2, {{"Bulstat", "12345678"}}, "No", "булстат", "Bulstat"},
        {2, {{"VatID", "BG1"}, {"RecipientEGN", "1"}}, "No", "Невалиден ЕГН", "RecipientEGN"},
        {3, {{"VetCertificateDate", QDate()}}, "OK", "дата на издаване на удост.", "VetCertificateDate"},
        {3, {{"TelkResolutionNo", ""}}, "OK", "номер на решение на ТЕЛК", "TelkResolutionNo"},
        {3, {{"TelkResolutionNo", ""}, {"VeteranGroupID", 1}}, "", "", ""},
        {3, {{"VeteranGroupID", 3}}, "Yes", "ВОЕННОИНВАЛИД", "VeteranGroupID"},
        {3, {{"VeteranGroupID", 0}}, "OK", "без група", ""},
    };
    for (const auto& Case : Cases) {
        SCOPED_TRACE(Case.Said.toStdString());
        Customer.Load(Case.ID);
        for (const auto& [Name, Value] : Case.Changes.asKeyValueRange())
            Customer.setProperty(Name.toLatin1(), Value);
        if (!Case.Answer.isEmpty())
            Answers.Click(Case.Answer);
        EXPECT_EQ(Customer.ValidatePatient(), Case.Faulty);
        EXPECT_THAT(Answers.Seen().value(Answers.Seen().size() - 1).toStdString(),
                    HasSubstr(Case.Said.toStdString()));
    }

    Customer.Update(); // a veteran can be without a group
    EXPECT_EQ(There("SELECT COUNT(VETERAN_GROUP_ID) FROM CUSTOMER_ADD WHERE ID = 3"), 0);

    Customer.Load(5);
    Answers.Click("No");
    Answers.Click("OK");
    EXPECT_EQ(Customer.Validate(), "GDPRAgreement");
    EXPECT_TRUE(Answers.Seen().last().contains("телефон")) << "what he has to do without a consent";
    Answers.Click("Yes"); // stores the consent that he gives now
    EXPECT_EQ(Customer.Validate(), "");
    Customer.Update();
    EXPECT_EQ(There("SELECT GDPR_MODIFIER FROM CUSTOMER_ADD WHERE ID = 5").toInt(), GetCurrentUserID());
}

TEST_F(Customers, TellTheirAgeAndRegion)
{
    const QScopedValueRollback Clock(ProgramClock, std::function([] {
                                         return QDateTime({2026, 1, 10}, {});
                                     }));
    Customer.Load(2); // he was born in March 1948
    EXPECT_DOUBLE_EQ(Customer.GetPatientAge(), 77.83);
    EXPECT_EQ(Customer.CustomerRegionVisual(), "Изток / София");
    Customer.SetPatientEGN("0147079674");
    EXPECT_DOUBLE_EQ(Customer.GetPatientAge(), 24.5);
    Customer.SetPatientEGN("0147079675");
    EXPECT_EQ(Customer.GetPatientAge(), 0);
    Customer.SetLastName("Meier");
    Customer.SetDateOfBirth({2000, 2, 1});
    EXPECT_EQ(Customer.GetPatientAge(), 25);
}

TEST_F(Customers, TellWhatTheyBought)
{
    AppOptions->AdvancedOptions()->SetShowCustomerSalesTotal(true);
    Customer.SetName("Нов");
    Customer.Insert();
    EXPECT_EQ(Customer.GetPurchaseStatisticsText(),
              "Последно посещение: \nБрой посещения за последните 30 дни: 0\n"
              "Общо своб.: 0,00 лв. НЗОК: 0,00 лв.\n");

    const QVariantList Line = GetQueryValue(R"(SELECT FIRST 1 SI.SALE_ID, SI.ID, SI.GIVEN_QUANTITY / M.FACTOR
                                               FROM SALE_ITEM SI
                                               JOIN MEASURE M ON M.ARTICLE_ID = SI.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                                               WHERE SI.GIVEN_QUANTITY = M.FACTOR)")
                                  .toList();
    Change(
        "UPDATE SALE_ITEM SET UNIT_SALE_PRICE = IIF(ID = :LINE, 110, 0), DISCOUNT = 10 WHERE SALE_ID = :SALE",
        {{"SALE", Line[0]}, {"LINE", Line[1]}});
    for (const auto& [Method, Total] : {std::pair(0, "своб.: 80,00 лв."), std::pair(1, "своб.: 74,25 лв.")}) {
        Change(R"(UPDATE SALE
                  SET CUSTOMER_ID = :CUSTOMER, SALE_TYPE_ID = 1, SALE_DATE = 'NOW', DISCOUNT = 25, DISCOUNT_METHOD = :METHOD
                  WHERE ID = :SALE)",
               {{"CUSTOMER", Customer.ID()}, {"METHOD", Method}, {"SALE", Line[0]}});
        EXPECT_THAT(Customer.GetPurchaseStatisticsText().toStdString(),
                    AllOf(HasSubstr("30 дни: 1\n"), HasSubstr(" |1,00  |Своб\n"), HasSubstr(Total)));
    }

    const TParams Thirds{{"SALE", GetQueryValue(R"(SELECT FIRST 1 SALE_ID
                                                   FROM SALE_ITEM
                                                   GROUP BY SALE_ID
                                                   HAVING COUNT(*) = 2 AND COUNT(DISTINCT ARTICLE_ID) = 2)")}};
    Change("UPDATE SALE SET CUSTOMER_ID = 1 WHERE CUSTOMER_ID = :ID", {{"ID", Customer.ID()}});
    Change(
        "UPDATE SALE SET CUSTOMER_ID = :ID, SALE_TYPE_ID = 1, SALE_DATE = 'NOW', DISCOUNT = 0 WHERE ID = :SALE",
        Thirds + TParams{{"ID", Customer.ID()}});
    Change("UPDATE SALE_ITEM SET UNIT_SALE_PRICE = 1, DISCOUNT = 0 WHERE SALE_ID = :SALE", Thirds);
    Change(R"(MERGE INTO MEASURE M
              USING SALE_ITEM I ON I.SALE_ID = :SALE AND M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
              WHEN MATCHED THEN UPDATE SET FACTOR = 3 * I.GIVEN_QUANTITY)",
           Thirds);
    EXPECT_THAT(Customer.GetPurchaseStatisticsText().toStdString(), HasSubstr("своб.: 0,67 лв."))
        << "two thirds of a lev are rounded together";
}

TEST_F(Customers, MaySendSomebodyElseForTheMedicines)
{
    const int SaleID = There("SELECT MIN(ID) FROM SALE").toInt();
    TSaleReceiver Receiver, Loaded;
    Receiver.SetID(SaleID);
    Receiver.SetIsSameAsCustomer(false);
    Receiver.SetIdentifierType(0);
    ChangeDatabase({}, [&] { Receiver.Save(); });
    Receiver.SetIdentifier(QString(300, '1'));
    ChangeDatabase({}, [&] { Receiver.Save(); });

    Loaded.Load(SaleID);
    EXPECT_FALSE(Loaded.IsSameAsCustomer() || Loaded.IsModified());
    EXPECT_EQ(Loaded.Identifier().size(), 255);
    EXPECT_EQ(Loaded.IdentifierType(), 1);
    EXPECT_EQ(Loaded.GetDialogControls()[2].Items.front().Text, "ЕГН");
    Loaded.Load(SaleID + 1);
    EXPECT_TRUE(Loaded.IsSameAsCustomer());
}

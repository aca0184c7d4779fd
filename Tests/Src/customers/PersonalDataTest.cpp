#include "Src/customers/privacy/PersonalData.h"
#include "Platform/files/Files.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/customers/privacy/ConsentForm.h"
#include "Src/customers/privacy/GDPRDataCleanupForm.h"
#include "Src/customers/record/Customer.h"
#include "Tests/Peers/http/HttpServer.h"
#include "Tests/Src/customers/Using.h"

#include <QMetaProperty>

#include <QTcpSocket>

class PersonalData : public TOpenPharmacyTest {
protected:
    // All columns of the database that contain the text.
    QString ColumnsWith(const QString& Text)
    {
        const auto Columns = OpenQuery(R"(
            SELECT TRIM(C.RDB$RELATION_NAME) TABLE_NAME, TRIM(C.RDB$FIELD_NAME) COLUMN_NAME
            FROM RDB$RELATION_FIELDS C
            JOIN RDB$RELATIONS R ON R.RDB$RELATION_NAME = C.RDB$RELATION_NAME
            JOIN RDB$FIELDS F ON F.RDB$FIELD_NAME = C.RDB$FIELD_SOURCE
            WHERE R.RDB$SYSTEM_FLAG = 0 AND R.RDB$VIEW_BLR IS NULL
              AND (F.RDB$FIELD_TYPE IN (14, 37) AND F.RDB$FIELD_LENGTH >= 10 OR F.RDB$FIELD_TYPE = 261 AND F.RDB$FIELD_SUB_TYPE = 1)
            ORDER BY 1, 2)");
        QStringList Found;
        for (TDataSet& Column = *Columns; !Column.IsEof(); Column.Next()) {
            const QString Table = Column["TABLE_NAME"].AsString(), Name = Column["COLUMN_NAME"].AsString();
            if (QueryHasRows(
                    QString(R"(SELECT FIRST 1 1 FROM "%1" WHERE "%2" CONTAINING CAST(:TEXT AS VARCHAR(50)))")
                        .arg(Table, Name),
                    {{"TEXT", Text}}))
                Found += Table + "." + Name;
        }
        return Found.join(' ');
    }

    // a customer with sales and without a consent
    const int Georgi = 5;
    const int SaleID = There("SELECT MIN(ID) FROM SALE").toInt();

    void SetUp() override
    {
        Change("UPDATE PATIENT SET TEL = '0888 000 ' || (100 + ID) WHERE ID IN (5, 10, 15, 20)");
        Change("UPDATE SALE SET CUSTOMER_ID = 5 WHERE ID = :ID", {{"ID", SaleID}});
        Change("INSERT INTO CUSTOMER_FILES (ID, CUSTOMER_ID, NAME) VALUES (99, 5, 'Георги Недялков Попов')");
    }
};

TEST_F(PersonalData, OfAnErasedCustomerStandInNoTable)
{
    for (
        const char* Sql : {
            "INSERT INTO SALE_RECEIVER (ID, IDENTIFIER, FIRST_NAME) VALUES (:ID + 1, '6201309841', 'Георги Недялков')",
            "INSERT INTO NHIS_SALE (ID, SALE_ID, P004_XML) VALUES (999, :ID, '<p>Георги Недялков</p>')",
            "INSERT INTO NHIS_SALE (ID, SALE_ID, P004_XML) VALUES (998, 9999999, '<p>6201309841</p>')",
            "INSERT INTO NHIS_LOG (ID, EVENT_XML) VALUES (:ID, '<p>6201309841</p>')",
            "INSERT INTO VOID_PATIENTS (EGN) VALUES ('6201309841')",
            "UPDATE OR INSERT INTO PRESCRIPTION_SALE (ID, REMARK) VALUES (:ID, 'за Георги Недялков')",
            "UPDATE OR INSERT INTO PRESCRIPTION_ADD (ID, REMARK) VALUES (:ID, 'за Георги Недялков')",
            "INSERT INTO SESPA_CUSTOMER (ID, POST_CODE) VALUES (5, '1000')",
            "UPDATE INVOICE SET RECIPIENT_EGN = '6201309841', RECIPIENT_NAME = 'Георги Недялков', RECIPIENT_PASSPORT_NO = '641234567', BULSTAT = '' WHERE ID = 22",
        })
        Change(QString(Sql).replace(":ID", QString::number(SaleID)));
    const QStringList Traces{"Георги Недялков", "6201309841", "641234567", "бул. Речен 24", "0888 000 105"};
    for (const QString& Trace : Traces)
        EXPECT_NE(ColumnsWith(Trace), "");

    TGDPRDataCleanupForm Form;
    Form.ChooseCustomers(false);
    Form.acRefresh->Execute();
    EXPECT_EQ(GridRows(Form).RowCount(), 4) << "those with a consent aren't listed";
    EXPECT_FALSE(IsEnabled(Form, "acCustomerDataCleanup"));
    const auto Erase = [&] {
        emit Form.findChild<TGrid*>()->DoubleClicked("CUSTOMER_NAME");
        ASSERT_EQ(Form.MarkedIDs(), QList{Georgi});
        Answers.Click("Yes");
        Answers.Click("OK");
        Form.acCustomerDataCleanup->Execute();
    };
    Erase();
    EXPECT_TRUE(Answers.Seen().last().contains("още не са отчетени")) << Answers.Last();
    Change(R"(UPDATE SALE
              SET SALE_DATE = DATEADD(-60 DAY TO SALE_DATE), PAYMENT_DATE = DATEADD(-60 DAY TO PAYMENT_DATE)
              WHERE CUSTOMER_ID = 5)");
    Form.acRefresh->Execute();
    Erase();

    for (const QString& Trace : Traces)
        EXPECT_EQ(ColumnsWith(Trace), "");
    EXPECT_EQ(There(QString("SELECT CUSTOMER_ID FROM SALE WHERE ID = %1").arg(SaleID)), -10);
    EXPECT_EQ(There("SELECT ACTION_TYPE FROM GDPR_EVENT WHERE CUSTOMER_ID = 5"), 3);
    EXPECT_EQ(There("SELECT COUNT(*) FROM SESPA_CUSTOMER WHERE ID = 5"), 0);
}

TEST_F(PersonalData, OfWhoBuysMeanwhileOrOwesMoneyStay)
{
    const auto GiveSale = [&](const char* Which, int CustomerID, int DaysToPay) {
        Change(
            QString(
                "UPDATE SALE SET CUSTOMER_ID = :CUSTOMER, PAYMENT_DATE = CAST(SALE_DATE AS DATE) + CAST(:DAYS AS INTEGER) "
                "WHERE ID = (SELECT %1(SALE_ID) FROM SALE_ITEM I JOIN SALE S ON S.ID = I.SALE_ID "
                "WHERE S.SALE_TYPE_ID = 1)")
                .arg(Which),
            {{"CUSTOMER", CustomerID}, {"DAYS", DaysToPay}});
    };
    Change("UPDATE SALE SET CUSTOMER_ID = 1 WHERE CUSTOMER_ID IN (5, 10, 15, 20)");
    GiveSale("MIN", 10, 30);
    TGDPRDataCleanupForm Form;
    Form.ChooseCustomers(false);
    Form.acRefresh->Execute();
    RunAction(Form, "acSelectAll");
    ASSERT_EQ(Form.MarkedIDs(), (QList{5, 10, 15, 20}));
    GiveSale("MAX", 15, 0);
    Answers.Click("Yes");
    Answers.Click("OK");
    Answers.Click("OK");
    Form.acCustomerDataCleanup->Execute();
    EXPECT_EQ(There("SELECT LIST(ID) FROM (SELECT ID FROM CUSTOMER WHERE ID IN (5, 10, 15, 20) ORDER BY ID)")
                  .toString(),
              "10,15");
}

TEST_F(PersonalData, OfWhoWasLookedUpAndBoughtNothingLeaveTheLogToo)
{
    Change("UPDATE SALE SET CUSTOMER_ID = 1 WHERE CUSTOMER_ID = 5");
    Change("INSERT INTO NHIS_LOG (ID, EVENT_XML) VALUES (999, '<p>6201309841</p>')");
    EraseCustomer(Georgi);
    EXPECT_EQ(ColumnsWith("6201309841"), "");
}

TEST_F(PersonalData, ThatNeedAConsentAreErasedByTheWizardAndNothingElse)
{
    TCustomer Customer;
    Customer.Load(Georgi);
    for (const char* Kind : {"EmailAccount", "SocialStatus", "NumberOfChildren", "Diagnosis", "RecipientName",
                             "RecipientEGN", "ShipmentAddress", "Description", "Bulstat"})
        Customer.setProperty(Kind, "нещо");
    Customer.Update();
    Change("UPDATE SALE SET CUSTOMER_ID = 1 WHERE CUSTOMER_ID IN (5, 10, 15, 20)");
    Change("UPDATE SALE SET CUSTOMER_ID = 10, SALE_DATE = 'NOW' WHERE ID = :ID", {{"ID", SaleID}});

    TGDPRDataCleanupForm Form;
    Answers.Do([&](TForm& Wizard) {
        Find<QComboBox>(Wizard, "cbCase")->setCurrentIndex(2);
        RunAction(Wizard, "acCheck");
        EXPECT_EQ(Form.MarkedIDs(), (QList{5, 15, 20})) << "who still buys is left alone";
        Answers.Click("Yes");
        Answers.Click("OK");
        RunAction(Wizard, "acCleanup");
        Wizard.close();
    });
    Form.show();
    QCoreApplication::processEvents();

    Customer.Load(Georgi);
    EXPECT_FALSE(Customer.HasPersonalData());
    EXPECT_EQ(Customer.PatientEGN() + Customer.Description() + Customer.Bulstat() + Customer.Address(),
              "6201309841нещонещоСофия, бул. Речен 24");
    EXPECT_REFUSAL(CleanupGDPRData(999), "Опреснете списъка и повторете");
    EXPECT_EQ(There("SELECT COUNT(*) FROM GDPR_EVENT"), 3);
}

// Whoever gives customers a new value decides here whether it goes with the others.
TEST_F(PersonalData, EveryTextIsErasedOrHasAReasonToStay)
{
    TCustomer Customer;
    Customer.Load(Georgi);
    const QMetaObject& Class = TCustomer::staticMetaObject;
    for (int At = Class.propertyOffset(); At < Class.propertyCount(); ++At)
        if (Class.property(At).typeId() == QMetaType::QString && Class.property(At).isWritable())
            Class.property(At).write(&Customer, QString("7%1").arg(At));
    Customer.SetIsVeteran(true);
    Customer.Update();
    CleanupGDPRData(Georgi);
    Customer.Load(Georgi);
    QStringList Staying;
    for (int At = Class.propertyOffset(); At < Class.propertyCount(); ++At)
        if (Class.property(At).typeId() == QMetaType::QString && Class.property(At).isWritable() &&
            Class.property(At).read(&Customer) == QString("7%1").arg(At))
            Staying += Class.property(At).name();
    EXPECT_EQ(
        Staying.join(' '),
        "Name Address Barcode Description PatientEGN BarcodeBook BookLetNo CompanyName CompanyAddress TaxNo Bulstat "
        "RecipientPassportNo VatID MOL CountryCode CountryIDNo CertificateType CertificateNumber PersonalIDNo FirstName "
        "MiddleName LastName VeteranBookletNo TelkResolutionNo VetCertificateNo CustomerRemark SespaPostCode");
}

TEST_F(PersonalData, OfTwoCustomersAreMergedWhollyOrNotAtAll)
{
    const auto Owned = [&](int ID) {
        return There(QString(R"(SELECT (SELECT COUNT(*) FROM SALE WHERE CUSTOMER_ID = %1)
                                     + (SELECT COUNT(*) FROM PATIENT_BOOKLET WHERE PATIENT_ID = %1)
                                     + (SELECT COUNT(*) FROM CUSTOMER_FILES WHERE CUSTOMER_ID = %1)
                                FROM CUSTOMER WHERE ID = %1)")
                         .arg(ID))
            .toInt();
    };
    const int His = Owned(Georgi), Hers = Owned(2);
    // Makes the last step fail.
    Change("INSERT INTO GDPR_EVENT (ID) VALUES (GEN_ID(GDPR_EVENT_ID, 0) + 1)");
    EXPECT_REFUSAL(MergeCustomerInto(Georgi, 2), "Вече има запис със същия код или номер");
    EXPECT_EQ(Owned(Georgi), His);
    EXPECT_EQ(Owned(2), Hers);

    MergeCustomerInto(Georgi, 2);
    EXPECT_EQ(Owned(2), His + Hers);
    EXPECT_FALSE(TCustomer().Load(Georgi));
}

TEST_F(PersonalData, WithoutConsentAreWarnedOfOnceInTheInterval)
{
    QDateTime Now({2090, 1, 1}, {});
    const QScopedValueRollback Clock(ProgramClock, std::function([&Now] { return Now; }));
    General.SetEnableGDPRDataCheck(true);
    Answers.Click("acClose");
    EXPECT_FALSE(CheckGDPRData());
    Now = Now.addSecs(General.GDPRDataCheckIntervalInSec() - 1);
    EXPECT_TRUE(CheckGDPRData());
    Now = Now.addSecs(1);
    CleanupGDPRData(Georgi);
    Answers.Click("acClose");
    EXPECT_FALSE(CheckGDPRData());
    EXPECT_EQ(There("SELECT LIST(INFO) FROM GDPR_POPUP").toString(), "4,3");
}

TEST_F(PersonalData, FormOfConsentIsRenewedWithoutLosingThePharmacysOwn)
{
    std::atomic<int> Asked = 0;
    const THTTPServer Chain([&](const THTTPRequest& Request, QTcpSocket& Socket) {
        Socket.write(++Asked < 3 ? THTTPServer::Reply(Request.Path + QByteArray::number(Asked.load()))
                                 : THTTPServer::Reply({}, "404 Not Found"));
    });
    ChangeDatabase({}, [&] { GetChainHttpFolderURL.Write(Chain.Address()); });
    const QString Name = QString("Consent%1").arg(QCoreApplication::applicationPid());
    General.SetGDPRAgreementFileName(Name + ".rtf");
    DownloadGDPRAgreement({});
    DownloadGDPRAgreement({});
    EXPECT_THROW(DownloadGDPRAgreement("Няма я."), EError);

    QStringList Copies;
    for (const QFileInfo& File : QDir(TAppOptions::ProgramFolder()).entryInfoList({Name + "*"})) {
        Copies += QString(File.fileName() + " " + ReadFile(File.filePath())).remove(Name);
        QFile::remove(File.filePath());
    }
    Copies.sort();
    EXPECT_EQ(Copies, (QStringList{"(1).rtf /x/gdpr/.rtf1", ".rtf /x/gdpr/.rtf2"}));
}

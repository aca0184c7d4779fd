#include "Platform/files/Files.h"
#include "Src/customers/Customers.h"
#include "Src/customers/documents/CustomerFilesForm.h"
#include "Src/customers/patients/PatientDiseaseForm.h"
#include "Src/customers/patients/PatientProtocol.h"
#include "Src/customers/patients/PatientProtocolsForm.h"
#include "Src/customers/record/Customer.h"
#include "Src/customers/windows/CustomerRegionSelectForm.h"
#include "Src/customers/windows/CustomersPatientsInvoicesNomForm.h"
#include "Src/nomenclatures/articles/FundCodeMapping.h"
#include "Tests/Src/customers/Using.h"

using CustomerWindows = TOpenPharmacyTest;

TEST_F(CustomerWindows, AddAPatientAndLeadToWhatIsWrong)
{
    TCustomersPatientsInvoicesNomForm List;
    List.show();
    Answers.Do([&](TForm& Form) {
        EXPECT_FALSE(IsEnabled(Form, "acGenerateBarcode") || IsEnabled(Form, "acDocuments"));
        Answers.Do([](TForm& Day) {
            QTest::keyClicks(Find<QWidget>(Day, "dtpDocDate"), "3.5.40");
            RunAction(Day, "acConfirm");
        });
        RunAction(Form, "acBirthDate");
        EXPECT_TRUE(Find<QLineEdit>(Form, "edEGN")->text().startsWith("400503")) << "born in 1940";
        Fill(Form, "edName", "Шон О'Хара");
        Fill(Form, "edEGN", "4803149910");
        Fill(Form, "edCompanyName", "Фирма");
        Answers.Click("Yes"); // leaves the firm out, since its number is missing
        Answers.Click("OK");
        RunAction(Form, "acConfirm");
        EXPECT_EQ(Form.focusWidget()->objectName(), "edEGN");
        EXPECT_TRUE(Form.focusWidget()->isVisible());

        Fill(Form, "edEGN", ForeignPatientEGN);
        Fill(Form, "edCountry", "de");
        Fill(Form, "edInsurerNo", "77");
        Fill(Form, "edCertificateType", "s1");
        Fill(Form, "edLastName", "O'Hara");
        Find<QCheckBox>(Form, "cbHasEndDate")->click();
        Answers.Click("Yes"); // leaves the first day of validity empty
        Answers.Click("Yes");
        RunAction(Form, "acConfirm");
    });
    List.acAdd->Execute();
    EXPECT_EQ(
        There(R"(SELECT C.NAME || EU.COUNTRY_CODE || EU.CERTIFICATE_TYPE || EU.VALID_TO_DATE || G.ACTION_TYPE
                       FROM CUSTOMER C JOIN PATIENT_EU_INFO EU ON EU.ID = C.ID JOIN GDPR_EVENT G ON G.CUSTOMER_ID = C.ID)"),
        "Шон О'ХараDES12200-12-311");

    Answers.Click("Yes"); // deletes the selected customer
    List.acDelete->Execute();
    EXPECT_EQ(There("SELECT COUNT(*) FROM PATIENT_EU_INFO WHERE LAST_NAME = 'O''Hara'"), 0);

    Find<QComboBox>(List, "cbGroup")->setCurrentText("Пенсионери");
    EXPECT_EQ(GridRows(List).RowCount(),
              There("SELECT COUNT(*) FROM CUSTOMER_ADD WHERE CUSTOMER_GROUP_ID = 2").toInt());
}

TEST_F(CustomerWindows, ChangeNothingUnlessSomethingIsConfirmed)
{
    TCustomer Customer;
    Customer.Load(3);
    Answers.Click("acConfirm"); // confirming without a change doesn't record who noted the consent either
    EXPECT_FALSE(Customer.EditWithDialog());
    Answers.Do([](TForm& Form) {
        Fill(Form, "edName", "Друг");
        Fill(Form, "edTel", "1");
        RunAction(Form, "acCancel");
    });
    Answers.Click("Yes"); // gives up what was entered
    EXPECT_FALSE(Customer.EditPatientData());
    EXPECT_FALSE(Customer.IsModified());

    Answers.Do([](TForm& Form) {
        EXPECT_FALSE(Find<QWidget>(Form, "edName")->isEnabled());
        EXPECT_EQ(Form.focusWidget()->objectName(), "edCompanyName");
        Fill(Form, "edBulstat", "999900155");
        RunAction(Form, "acConfirm");
    });
    EXPECT_TRUE(Customer.EditPatientData(cpInvoice, true));
    EXPECT_EQ(There("SELECT BULSTAT FROM INVOICE WHERE ID = 3"), "999900155");
}

TEST_F(CustomerWindows, AskBeforeTheFirmOfAnInvoicedCustomerChanges)
{
    TCustomer Firm;
    Firm.Load(GetQueryValue("SELECT MIN(CUSTOMER_ID) FROM SALE WHERE INVOICE_NO > 0").toInt());
    Answers.Do([&](TForm& Form) {
        Fill(Form, "edCompanyName", "Друга фирма");
        Answers.Click("No");
        RunAction(Form, "acConfirm");
        EXPECT_TRUE(Answers.Seen().last().contains("издадени фактури"));
        Answers.Click("Yes"); // gives up what was entered
        RunAction(Form, "acCancel");
    });
    EXPECT_FALSE(Firm.EditWithDialog());
}

TEST_F(CustomerWindows, LeaveAPatientWithPrescriptionsHisEGNAndTakeNoMoreThanFits)
{
    Change("UPDATE SALE SET CUSTOMER_ID = 2, SALE_TYPE_ID = 2 WHERE ID = (SELECT MIN(ID) FROM SALE)");
    TCustomer Customer;
    Customer.Load(2);
    Answers.Do([&](TForm& Form) {
        Fill(Form, "edEGN", "");
        Fill(Form, "edTel", QString(60, '8'));
        Answers.Click("OK");
        Fill(Form, "edDiscountNZOK", "-100");
        TypeText(Form.focusWidget(), "5"); // replaces the refused value
        Answers.Click("OK");
        RunAction(Form, "acConfirm");
        EXPECT_EQ(Form.focusWidget()->objectName(), "edEGN");
        Fill(Form, "edEGN", "4803149910");
        RunAction(Form, "acConfirm");
    });
    EXPECT_TRUE(Customer.EditPatientData());
    EXPECT_EQ(There("SELECT CHAR_LENGTH(TEL) + DISCOUNT_NZOK FROM PATIENT WHERE ID = 2").toInt(), 55);
}

TEST_F(CustomerWindows, KeepWhatWasTypedForACustomerDeletedMeanwhile)
{
    TCustomer Customer;
    Customer.SetName("Нов");
    Customer.Insert();
    const int OldID = Customer.ID();
    Answers.Do([&](TForm& Form) {
        Fill(Form, "edAddress", "Варна");
        Change("DELETE FROM CUSTOMER WHERE ID = :ID", {{"ID", OldID}});
        Answers.Click("No", "изтрит от друго работно място");
        RunAction(Form, "acConfirm");
        EXPECT_TRUE(Form.isVisible());
        EXPECT_EQ(Customer.Address(), "");
        Answers.Click("Yes");
        RunAction(Form, "acConfirm");
    });
    EXPECT_TRUE(Customer.EditWithDialog());
    EXPECT_GT(Customer.ID(), OldID);
    EXPECT_EQ(There("SELECT NAME FROM CUSTOMER WHERE ADDRESS = 'Варна'"), "Нов");
}

TEST_F(CustomerWindows, TellOnceOfWhatSomebodyElseHasWrittenInTheSameField)
{
    TCustomer Customer, Other;
    Customer.Load(3);
    Other.Load(3);
    Answers.Do([&](TForm& Form) {
        Fill(Form, "edTel", "1");
        Other.SetTel("2");
        Other.Update();
        Answers.Click("OK");
        RunAction(Form, "acConfirm");
        EXPECT_TRUE(Answers.Seen().last().contains("„2“")) << Answers.Last();
        RunAction(Form, "acConfirm");
    });
    EXPECT_TRUE(Customer.EditPatientData());
    EXPECT_EQ(There("SELECT TEL FROM PATIENT WHERE ID = 3"), "1");
}

TEST_F(CustomerWindows, GuardTheDataOfAVeteran)
{
    Change(R"(UPDATE CUSTOMER_ADD
              SET VETERAN_GROUP_ID = 3, VETERAN_DISCOUNT = 50, VET_CERTIFICATE_DATE = CURRENT_DATE
              WHERE ID = 3)");
    TCustomer Customer;
    Customer.Load(3);
    const QDate Until = QDate::currentDate().addDays(200);
    Answers.Do([&](TForm& Form) {
        Fill(Form, "edTelkNo", "");
        Fill(Form, "edDisabPercent", "71");
        FocusDataProperty(Form, "VetCertificateDate");
        QTest::keyClicks(Form.focusWidget(), Until.toString("dd.MM"));
        Answers.Click("Yes"); // makes him a war invalid
        RunAction(Form, "acConfirm");
        EXPECT_EQ(Find<QComboBox>(Form, "cbVeteranGroup")->currentText(), "Военноинвалид");
        RunAction(Form, "acConfirm");
    });
    EXPECT_TRUE(Customer.EditWithDialog());
    EXPECT_EQ(Customer.VeteranDiscount(), 100);
    EXPECT_EQ(Customer.TelkResolutionNo(), "1187");
    EXPECT_EQ(Customer.VetCertificateDate(), Until);
}

TEST_F(CustomerWindows, OfferTheCustomersThatTheCallerWants)
{
    const auto Offered = [&](const std::function<bool(int&)>& Select) {
        int Count = 0, ID = -1;
        Answers.Do([&](TForm& Form) { Count = GridRows(Form).RowCount(), Form.close(); });
        EXPECT_FALSE(Select(ID));
        return Count;
    };
    EXPECT_EQ(Offered([](int& ID) { return SelectClient(ID); }),
              There("SELECT COUNT(*) FROM CUSTOMER WHERE ID > 0"));
    EXPECT_EQ(Offered([](int& ID) { return SelectClientByEGN(ID, true, "4"); }), 3);
    EXPECT_EQ(Offered([](int& ID) { return SelectClientWithVeteranBooklet(ID, true, "де"); }), 2);
    General.SetHideBarcodeCustomersInF1DirectSale(true);
    EXPECT_EQ(Offered([](int& ID) { return SelectWholesaleClient(ID, true); }),
              There("SELECT COUNT(*) FROM CUSTOMER WHERE ID > 1 AND BARCODE IS NULL"));
    EXPECT_EQ(Offered([](int& ID) { return SelectPatientBooklet(2, ID); }), 1);

    int Region = 3;
    Answers.Do([](TForm& Form) {
        QTest::keyClick(Find<QWidget>(Form, "trvRegions"), Qt::Key_Up);
        RunAction(Form, "acOK");
    });
    EXPECT_TRUE(TCustomerRegionSelectForm::SelectCustomerRegion(Region, nullptr));
    EXPECT_EQ(Region, 2);

    Answers.Do([&](TForm& Form) {
        const auto Name = [](const QString& Text) {
            return [Text](TForm& Question) {
                Find<QLineEdit>(Question, "edValue")->setText(Text);
                RunAction(Question, "acConfirm");
            };
        };
        Answers.Do(Name("Студентски"));
        RunAction(Form, "acAdd");
        Answers.Do(Name("Студентски град"));
        RunAction(Form, "acRename");
        RunAction(Form, "acOK");
    });
    EXPECT_TRUE(TCustomerRegionSelectForm::SelectCustomerRegion(Region, nullptr));
    EXPECT_EQ(There("SELECT NAME || GROUP_ID FROM CUSTOMER_REGION WHERE ID > 3"), "Студентски град2");
    Answers.Do([&](TForm& Form) {
        Answers.Click("Yes");
        RunAction(Form, "acDelete");
        RunAction(Form, "acCancel");
    });
    TCustomerRegionSelectForm::SelectCustomerRegion(Region, nullptr);
    EXPECT_EQ(There("SELECT COUNT(*) FROM CUSTOMER_REGION"), 3);
}

TEST_F(CustomerWindows, SaveEachProtocolWhenItsRowIsFinished)
{
    TPatientProtocolsDetailsForm Form(2, {}, nullptr);
    Form.show();
    TDataSet& Rows = GridRows(Form);
    Rows.Append();
    Rows["BEGIN_DATE"] = QDate(2026, 3, 1);
    Rows["PROTOCOL_PERIOD_IN_MONTHS"] = 0.75;
    EXPECT_EQ(Rows["PROTOCOL_PERIOD_IN_DAYS"].AsInteger(), 22);
    Rows["PROTOCOL_PERIOD_IN_DAYS"] = 90;
    Answers.Click("OK");
    Rows["PROTOCOL_PERIOD_IN_DAYS"] = -1;
    Answers.Click("OK"); // the protocol has no number
    EXPECT_THROW(Rows.Post(), EAbort);
    Rows["PROTOCOL_NO"] = "p-12";
    RunAction(Form, "acOK");

    TPatientProtocol Stored, Second;
    ASSERT_TRUE(Stored.FindByNumber(2, "P-12", false));
    EXPECT_EQ(Stored.EndDate(), QDate(2026, 5, 30));
    Change("UPDATE PATIENT_PROTOCOL SET ALLOWED_QUANTITY = 6");
    EnterCell(Rows, Rows.Row(), "PROTOCOL_PERIOD_IN_DAYS", 91);
    Stored.LoadByID(Stored.ID());
    EXPECT_EQ(Stored.ProtocolPeriodInDays(), 91);
    EXPECT_EQ(Stored.AllowedQuantity(), 6) << "the grid has put its old quantity back";

    Second.SetPatientID(2);
    Answers.Do([&](TForm& Editor) {
        Fill(Editor, "edProtocolNo", "P-12");
        Fill(Editor, "edProtocolPeriodInMonths", "0,25");
        Answers.Click("Yes"); // uses the same number again
        RunAction(Editor, "acOk");
    });
    ASSERT_TRUE(EditPatientProtocol(nullptr, Second));
    EXPECT_EQ(Second.ProtocolPeriodInDays(), 8);
    Second.Save();
    Answers.Do([](TForm& Chooser) { Chooser.close(); });
    EXPECT_FALSE(Second.FindByNumber(2, "P-12", false));
    EXPECT_TRUE(Second.IsNew());

    Rows.Edit();
    Rows["PROTOCOL_NO"] = "77";
    Rows.Post();
    EXPECT_TRUE(Second.FindByNumber(2, "77", true));
    Answers.Click("No", "изтриете протокол „77“?");
    RunAction(Form, "acDelete");
    EXPECT_TRUE(Second.LoadByID(Stored.ID()));
    Answers.Click("Yes");
    RunAction(Form, "acDelete");
    EXPECT_FALSE(Second.LoadByID(Stored.ID()));
}

TEST_F(CustomerWindows, KeepEachDiagnosisOnce)
{
    const QString Code = There("SELECT MIN(MKB) FROM DISEASE").toString();
    TPatientDiseaseForm Form(2, nullptr);
    Form.show();
    for (TAction* Action : {Form.acAdd, Form.acEdit, Form.acAdd}) {
        Answers.Do(Entering(Code.toLower()));
        if (Action == Form.acAdd && !GridRows(Form).IsEmpty())
            Answers.Click("OK");
        Action->Execute();
    }
    EXPECT_EQ(There("SELECT LIST(MKB) FROM PATIENT_DISEASE WHERE PATIENT_ID = 2").toString(), Code);
    EXPECT_NE(GridRows(Form)["NAME"].AsString(), "");

    Change("INSERT INTO DISEASE (ID, MKB) VALUES (9001, 'R50')");
    Answers.Do(Entering("р50")); // types R50 on a Bulgarian keyboard
    Form.acAdd->Execute();
    EXPECT_EQ(There("SELECT COUNT(*) FROM PATIENT_DISEASE WHERE PATIENT_ID = 2 AND MKB = 'R50'"), 1);
}

TEST_F(CustomerWindows, KeepDocumentsUpToTheirSizeAndStartNoPrograms)
{
    const QTemporaryDir Folder;
    const auto FileOf = [&](const QString& Name, const QByteArray& Content) {
        WriteFile(Folder.filePath(Name), [&](QIODevice& File) { WriteAll(File, Content); });
        return Folder.filePath(Name);
    };
    General.SetClientFilesMaxSize(1);
    const QByteArray Largest(1024 * 1024, '\xFE');
    TCustomerFilesForm Form("Анна", 2, nullptr);
    Form.show();
    Answers.Do([&](TForm& Dialog) {
        Answers.Choose({FileOf("скан.exe", Largest)});
        RunAction(Dialog, "acChooseFile");
        Answers.Choose({FileOf("голям.pdf", Largest + "1")});
        Answers.Click("OK");
        RunAction(Dialog, "acChooseFile");
        RunAction(Dialog, "acConfirm");
    });
    Form.acAdd->Execute();
    EXPECT_EQ(There("SELECT NAME || ' ' || FILE_SIZE FROM CUSTOMER_FILES WHERE CUSTOMER_ID = 2"),
              "скан.exe 1,00MB");

    Answers.Click("OK");
    Form.acEdit->Execute();
    EXPECT_TRUE(Answers.Seen().last().contains("не се отварят"));

    Answers.Choose({Folder.filePath("копие")});
    Answers.Click("OK");
    RunAction(Form, "acDownloadFile");
    EXPECT_TRUE(ReadFile(Folder.filePath("копие")) == Largest);
}

TEST_F(CustomerWindows, KnowWhichCodesOfTheFundReplaceEachOther)
{
    const QVariantList Article =
        GetQueryValue("SELECT FIRST 1 ID, NZOK_CODE FROM ARTICLE_NZOK WHERE IS_ACTIVE = 'T'").toList();
    Change("DELETE FROM NHIF_MAPPING");
    for (const QString& Code : {Article[1].toString(), QString("ZZ001")})
        Change("INSERT INTO NHIF_MAPPING (NZOK_CODE, CPR_CODE) VALUES (:CODE, '77')", {{"CODE", Code}});
    EXPECT_EQ(GetCPRCode(Article[1].toString()), "77");
    EXPECT_EQ(GetCPRCode("ZZ002"), "");
    EXPECT_EQ(GetMappedNZOKArticleIDs("77"), QList{Article[0].toInt()});
}

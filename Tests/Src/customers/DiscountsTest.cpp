#include "Platform/files/Files.h"
#include "Src/customers/Customers.h"
#include "Src/customers/discounts/CardTypes.h"
#include "Src/customers/discounts/ClientsPromDialogForm.h"
#include "Src/customers/discounts/CustomerCardTypesForm.h"
#include "Src/customers/discounts/CustomerGroupsNomForm.h"
#include "Src/customers/discounts/PrescriptionPosDiscountsNZOKForm.h"
#include "Src/nomenclatures/groups/GroupNomForm.h"
#include "Src/settings/SettingsPages.h"
#include "Tests/Src/customers/Using.h"

using CustomerDiscounts = TOpenPharmacyTest;

TEST(CustomerTiers, StayInRisingOrder)
{
    const struct {
        std::array<Currency, 3> Before;
        int Tier;
        Currency Value;
        std::array<Currency, 3> After;
    } Cases[] = {
        {{7, 9, 12}, tiRegular, 5, {4, 5, 12}}, {{7, 9, 12}, tiGood, 11, {11, 12, 13}},
        {{7, 9, 0}, tiGood, 9, {9, 10, 0}},     {{7, 9, 12}, tiGood, 0, {0, 0, 0}},
        {{7, 9, 12}, tiRegular, 0, {7, 0, 0}},  {{7, 9, 12}, tiVIP, 0, {7, 9, 0}},
        {{7, 9, 12}, tiVIP, 3, {1, 2, 3}},      {{7, 9, 12}, tiVIP, 2, {0, 0, 0}},
    };
    for (const auto& Case : Cases) {
        TTiers Tiers{1, Case.Before};
        Tiers.SetThreshold(Case.Tier, Case.Value);
        EXPECT_TRUE(Tiers.Thresholds == Case.After) << "case " << &Case - Cases;
    }
}

TEST_F(CustomerDiscounts, OfTiersReachOnlyTheListedAndCanBeTakenBack)
{
    const QTemporaryDir Folder;
    AppOptions->SetBackupDir(Folder.filePath("нова"));
    Change("UPDATE SALE SET CUSTOMER_ID = 1");
    for (const auto& [Customer, Visits] : {std::pair(2, 1), {4, 2}, {5, 3}, {6, 5}, {22, 2}})
        Change("UPDATE SALE SET CUSTOMER_ID = :ID, SALE_DATE = 'NOW' WHERE CUSTOMER_ID = 1 ROWS :VISITS",
               {{"ID", Customer}, {"VISITS", Visits}});
    const auto Discounts = [&] {
        return There(
                   "SELECT LIST(ID || ':' || CAST(DISCOUNT AS INTEGER), ' ') FROM CUSTOMER WHERE ID IN (1, 2, 4, 5, 6, 22)")
            .toString();
    };
    const QString Before = Discounts();

    TAppGeneralOptionsClientsPromDialogForm Dialog;
    Dialog.show();
    Fill(Dialog, "edGoodVisits", "2");
    Fill(Dialog, "edGoodVisitsDiscount", "4");
    Fill(Dialog, "edRegularVisits", "5");
    Fill(Dialog, "edRegularVisitsDiscount", "8");
    Find<QComboBox>(Dialog, "cbSaleType")->setCurrentIndex(1);
    EXPECT_EQ(Find<QLineEdit>(Dialog, "edGoodVisits")->text(), "0");
    Find<QComboBox>(Dialog, "cbSaleType")->setCurrentIndex(0);
    Answers.Do([&](TForm& List) {
        EXPECT_TRUE(GridRows(List).Locate("ID", 5));
        RunAction(List, "acDelete");
        Answers.Click("Yes");
        RunAction(List, "acOK");
    });
    RunAction(Dialog, "acOK");
    EXPECT_EQ(Discounts(), "1:0 2:0 4:4 5:0 6:8 22:4");

    const QFileInfoList Scripts = QDir(AppOptions->BackupFolder()).entryInfoList(QDir::Files);
    ASSERT_EQ(Scripts.size(), 2);
    ChangeDatabase(
        {}, [&] { ExecuteSQLScript(QString(ReadFile(Scripts[0].filePath())).remove("COMMIT WORK;")); });
    EXPECT_EQ(Discounts(), Before);

    const QDate Today = QDate::currentDate();
    const auto Patients =
        OpenTierCustomers({true, true, Today, Today, {{}, {Currency(0.01), 100000}, {2, 9}}});
    EXPECT_EQ(Patients->RowCount(), 4) << "the firm is no patient";
    EXPECT_EQ(Patients->Field("DISCOUNT").AsInteger(), 2);
}

TEST_F(CustomerDiscounts, OfAGroupAreReplacedForTheChosenArticlesOnly)
{
    General.SetUseCustomerGroupArticlesPricing(true);
    TCustomerGroupsNomForm Groups;
    Groups.show();
    Answers.Click("Yes");
    Answers.Click("OK"); // refused, since the group has customers
    Groups.acDelete->Execute();
    Answers.Do(Entering("Майки"));
    Groups.acAdd->Execute();

    const auto Apply = [&](TForm& Form, int Group, const QString& Discount) {
        Answers.Do([=](TForm& Dialog) {
            auto* Choice = Find<QComboBox>(Dialog, "GroupID");
            Choice->setCurrentIndex(Choice->findData(Group));
            Fill(Dialog, "Discount", Discount);
            RunAction(Dialog, "acConfirm");
        });
        if (Group == -1)
            Answers.Click("Yes");
        RunAction(Form, "acAddGroup");
    };
    Answers.Do([&](TForm& Form) {
        Apply(Form, -1, "2");
        Apply(Form, 3, "7,5");
        EXPECT_TRUE(GridRows(Form).Locate("DISCOUNT", 2.0));
        GridRows(Form).Edit();
        GridRows(Form)["DISCOUNT"] = 11;
        RunAction(Form, "acClose");
        RunAction(Form, "acClose");
    });
    RunAction(Groups, "acArticles");
    EXPECT_EQ(There(R"(SELECT COUNT(*) FROM ARTICLE A
                       LEFT JOIN CUST_GROUP_ARTICLE D ON D.ARTICLE_ID = A.ID AND D.CUSTOMER_GROUP_ID = 3
                       WHERE D.DISCOUNT IS DISTINCT FROM IIF(A.GROUP_ID = 3, 7.5, 2))"),
              1);
    EXPECT_EQ(There("SELECT COUNT(*) FROM CUST_GROUP_ARTICLE WHERE DISCOUNT = 11"), 1);
}

TEST_F(CustomerDiscounts, OfACardFollowFromItsPrefixAndTheGroupOfTheArticle)
{
    TCustomerCardTypesForm Types;
    Types.show();
    TDataSet& Rows = GridRows(Types);
    Rows.Append();
    Rows["BARCODE_PREFIX"] = "77";
    EXPECT_REFUSAL(Rows.Post(), "Префиксът вече се използва");
    Rows["BARCODE_PREFIX"] = "7";
    RunAction(Types, "acOk");
    EXPECT_EQ(FindCardTypeByBarcode("7700"), 1);
    EXPECT_EQ(FindCardTypeByBarcode("7800"), 2);
    EXPECT_EQ(FindCardTypeByBarcode("8"), 0);

    TGroupNomForm Groups;
    Groups.show();
    Groups.ShowRecord(3);
    Answers.Do([](TForm& Form) {
        Fill(Form, "edCardType2", "4,5");
        RunAction(Form, "acConfirm");
    });
    Groups.acEdit->Execute();
    EXPECT_EQ(GetCardTypeGroupDiscount(2, 3), 4.5);
    EXPECT_EQ(GridRows(Groups)["CARD_1"].AsFloat(), 7);

    const QList<TCustomerCardType> Loaded = LoadCardTypes();
    Change("INSERT INTO CUSTOMER_CARD_TYPE (ID, BARCODE_PREFIX) VALUES (9, '99')"); // at another workstation
    SaveCardTypes(Loaded, {{2, "7", "Нова"}});
    EXPECT_EQ(There("SELECT LIST(CARD_TYPE_ID) FROM CUST_CARD_GROUP_DISCOUNT").toString(), "2");
    EXPECT_EQ(FindCardTypeByBarcode("99"), 9);
}

TEST_F(CustomerDiscounts, OfTheFundsArticlesAreSavedAsTheyAreTyped)
{
    Change("UPDATE ARTICLE_NZOK SET MAX_PRICE = 10, REINBURSEMENT = 4, DEFAULT_DISCOUNT_NZOK = NULL");
    TPrescriptionPosDiscountsNZOKForm Form;
    Form.show();
    TDataSet& Rows = GridRows(Form);
    for (const auto& [Method, Prices] : {std::pair(1, "9.5 5.7"), std::pair(0, "9.52 5.71")}) {
        General.SetSALE_DISCOUNT_METHOD(Method);
        Rows.Edit();
        Rows["DEFAULT_DISCOUNT_NZOK"] = 5;
        Rows.Post();
        EXPECT_EQ(Rows["MAX_PRICE_WITH_DISCOUNT"].AsCurrency().ToString() + " " +
                      Rows["PATIENT_PRICE_WITH_DISCOUNT"].AsCurrency().ToString(),
                  Prices);
    }
    RunAction(Form, "acRefresh");
    EXPECT_EQ(There("SELECT COUNT(DEFAULT_DISCOUNT_NZOK) FROM ARTICLE_NZOK"), 1);
    EXPECT_EQ(Rows["DEFAULT_DISCOUNT_NZOK"].AsFloat(), 5);

    Form.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
    Rows.First();
    for (const char* Percent : {"6", "7"}) {
        TypeText(Form.focusWidget(), Percent);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return); // leads to the next article
    }
    EXPECT_EQ(There("SELECT COUNT(*) FROM ARTICLE_NZOK WHERE DEFAULT_DISCOUNT_NZOK IN (6, 7)"), 2);
}

TEST_F(CustomerDiscounts, AreSetUpTogetherAndGiveEveryThirdSaleAGift)
{
    EXPECT_FALSE(CheckPromotionGift(1));
    TSettingsPages Pages({&General});
    Answers.Do([](TForm& Form) {
        Fill(Form, "edStandardSaleDiscount", "-250");
        Fill(Form, "edGiftDirectSales", "-3");
        Fill(Form, "edAdditionalDiscountNZOK", "2,6");
        RunAction(Form, "acOK");
    });
    EditPromotionSettings(Pages);
    Pages.Apply();
    General.Save();
    EXPECT_EQ(General.SALE_STANDARD_DISCOUNT(), 100);
    EXPECT_EQ(General.AdditionalDiscountNZOK(), 3);

    for (int Sale = 1; Sale <= 6; ++Sale) {
        if (Sale % 3 == 0)
            Answers.Do([](TForm& Gift) { Gift.close(); });
        EXPECT_EQ(CheckPromotionGift(1), Sale % 3 == 0);
        EXPECT_FALSE(CheckPromotionGift(2));
    }
}

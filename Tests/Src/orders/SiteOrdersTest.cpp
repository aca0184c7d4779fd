#include "Platform/files/Files.h"
#include "Src/core/CommandLine.h"
#include "Src/orders/chain/ChainAddOns.h"
#include "Src/orders/chain/OrderForSite.h"
#include "Src/orders/chain/OrderSitesForm.h"
#include "Src/orders/chain/SiteLogins.h"
#include "Src/orders/internet/InternetOrderForm.h"
#include "Src/orders/services/ServiceSettings.h"
#include "Src/orders/window/OrderForm.h"
#include "Tests/Peers/orders/OrderingService.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/OrdersFolder.h"
#include "Tests/Support/SettingsFolder.h"
#include "Tests/Support/ShownForms.h"
#include "Tests/Support/Windows.h"

namespace {

constexpr int Supplier = 4;
const char Site[] = "Аптека Тавория 2";

// The office of a chain, which orders for the chain's sites.
class SiteOrders : public TOpenPharmacyTest {
protected:
    SiteOrders()
    {
        AppOptions->SetBackupDir(Folder.path());
        GeneralOptions->SetOrderChainObjectExportEnabled(true);
        GeneralOptions->SetOrderChainObjectImportEnabled(true);
        GeneralOptions->SetOrderChainObjectName(Site);
        Login.LoadFor(FindOrderSite(Site)->ID, Supplier);
        Login.SetSupplierID(Supplier);
        Login.SetUserName("site2");
        Login.SetPwd("тайна 2");
        Login.SetCustomerCode("4712");
        Login.Save();
    }
    ~SiteOrders() override
    {
        OrderAddOns.clear();
        EXPECT_EQ(Remembered.Told.join('\n'), "");
    }

    const QString SupplierName =
        There(QString("SELECT NAME FROM SUPPLIER WHERE ID = %1").arg(Supplier)).toString();
    TWSOrderChainObjectSettings Login;
    TSettingsFolder Remembered;
    const TOrdersFolder Alone;
    const QTemporaryDir Folder;
};

TEST_F(SiteOrders, AFileFromASiteIsOrderedInItsName)
{
    TOrderingService Service(TOrderingService::EDialect::Plain);
    Service.Sites = {{"site2", "тайна 2", "4712"}};
    Service.Goods[0].Code = "L-5";
    TWSOrderSettings Settings;
    Settings.LoadForSupplier(Supplier);
    Settings.SetServerURL1(Service.Address());
    Settings.Save();
    const QString FileName = Folder.filePath("ORDER_202612270905_" + SupplierName + ".XML");
    const auto WriteFor = [&](const QString& Site) {
        WriteFile(FileName, [&](QIODevice& File) {
            WriteAll(
                File,
                QString(
                    "<Document-Order><Order-Header><Remarks>%1</Remarks><OrderNZOK>0</OrderNZOK></Order-Header>"
                    "<Order-Parties><DeliveryPoint><ILN>99</ILN></DeliveryPoint></Order-Parties><Order-Lines>"
                    "<Line><Line-Item><EAN>L-5</EAN><ItemDescription>Мед & Ко</ItemDescription>"
                    "<OrderedQuantity>3.000</OrderedQuantity></Line-Item></Line></Order-Lines></Document-Order>")
                    .arg(Site)
                    .toUtf8());
        });
    };
    WriteFor(Site);
    TShownForms Shown;
    Answers.Choose({FileName});
    ImportOrderFromXML();
    ASSERT_EQ(Shown.Forms.size(), 1U);
    auto& Order = dynamic_cast<TInternetOrderForm&>(*Shown.Forms[0]);
    EXPECT_TRUE(Order.windowTitle().contains(Site));
    ASSERT_EQ(Order.Lines().Count(), 1);
    EXPECT_EQ(Order.Lines()[0].Ordered, 3);

    // The next file for this supplier is from another site, so it can't be added to this order.
    TWSOrderChainObjectSettings Other;
    Other.LoadFor(FindOrderSite("Аптека Тавория 3")->ID, Supplier);
    Other.SetSupplierID(Supplier);
    Other.SetUserName("site3");
    Other.Save();
    WriteFor("Аптека Тавория 3");
    Answers.Choose({FileName});
    EXPECT_REFUSAL(ImportOrderFromXML(), "Съществува започната заявка към доставчик");

    Answers.CloseWith(mrOk); // closes the supplier's answer
    RunAction(Order, "acSendOrder");
    ASSERT_EQ(Service.Orders().size(), 1);
    EXPECT_EQ(Service.Orders().first().Customer, "4712");
    EXPECT_EQ(Service.Complaints(), QStringList());
}

TEST_F(SiteOrders, KeepWhatTwoPeopleSetOfOneLogin)
{
    TWSOrderChainObjectSettings Here, Elsewhere, Late;
    for (TWSOrderChainObjectSettings* Open : {&Here, &Elsewhere, &Late})
        ASSERT_TRUE(Open->LoadFor(Login.SiteID(), Supplier));
    Elsewhere.SetPwd("нова");
    Elsewhere.Save();
    Here.SetStoreCode("7");
    Here.Save();
    EXPECT_EQ(std::pair(Here.Pwd(), Here.StoreCode()), std::pair(QString("нова"), QString("7")));
    Late.SetPwd("друга");
    EXPECT_REFUSAL(Late.Save(), "Друго работно място междувременно промени");
}

TEST_F(SiteOrders, TheSitesPasswordIsNoArgument)
{
    const QStringList Arguments = ArgumentsForSite(Login, "/orders/Заявка на \"2\".XML", dkNZOK);
    EXPECT_EQ(WordAfter(Arguments, "-o2"), "/orders/Заявка на \"2\".XML");
    EXPECT_EQ(WordAfter(Arguments, "-lid"), "site2");
    EXPECT_FALSE(Arguments.join('|').contains("тайна"));
    EXPECT_FALSE(HasSwitch(Arguments, "-lpass"));
    SetPasswordForStart(Login.Pwd());
    EXPECT_EQ(TStartValues::Read(Arguments).SitePassword, "тайна 2");
    SetPasswordForStart({});
    EXPECT_EQ(TStartValues::Read(Arguments).SitePassword, "");
    EXPECT_EQ(TStartValues::Read({"-lpass", "друга"}).SitePassword, "друга"); // as other programs call it
    EXPECT_FALSE(
        There("SELECT PWD FROM WS_ORDER_CO_SETTINGS WHERE USER_NAME = 'site2'").toString().contains("тайна"));
}

TEST_F(SiteOrders, AnOrderTravelsToTheOffice)
{
    OrderAddOns = ChainOrderAddOns();
    Change("UPDATE ARTICLE SET CYR_NAME = 'Мед & <Ко>' WHERE ID = 2");
    const auto Open = [this] {
        Answers.CloseWith(mrOk);
        Answers.Do([](TForm& Params) { RunAction(Params, "acOk"); });
        auto Form = std::make_unique<TOrderForm>();
        EXPECT_TRUE(Form->OpenOrder());
        return Form;
    };
    std::vector<TWanted> Wanted;
    for (int ID = 2; ID < 12; ++ID)
        Wanted.push_back({.ArticleID = ID, .Quantity = ID});
    const QString FileName = Folder.filePath("order.fdox");
    const auto Here = Open();
    Here->Add(Wanted, ERepeated::Refuse);
    Answers.Choose({FileName});
    Answers.Click("OK");
    RunAction(*Here, "acExportFromChainObject");
    Answers.Click("Yes");
    RunAction(*Here, "acCancel");

    const auto Office = Open();
    Office->Add({{.ArticleID = 11, .Quantity = 1}}, ERepeated::Refuse);
    Answers.Choose({FileName});
    Answers.Click("OK"); // one article was in the order already
    RunAction(*Office, "acImportFromChainObject");
    EXPECT_EQ(Office->Lines().Count(), 10);
    EXPECT_EQ(Office->Lines().FindArticle(2)->Ordered, 2);
    EXPECT_EQ(Office->Lines().FindArticle(11)->Ordered, 12);
    EXPECT_EQ(OrderSiteOf(*Office), Site);
    Answers.Click("Yes"); // orders in the site's name
    EXPECT_EQ(ChooseOrderSite(*Office, "Склад", false)->Name, Site);
    Answers.Click("Yes");
    RunAction(*Office, "acCancel");
}

TEST_F(SiteOrders, EachSiteHasItsNameAndOneLoginAtASupplier)
{
    TWSOrderChainObjectsForm Form;
    const auto Name = [this](const QString& Text) {
        Answers.Do([=](TForm& Question) {
            Find<QLineEdit>(Question, "edValue")->setText(Text);
            QTest::keyClick(Find<QLineEdit>(Question, "edValue"), Qt::Key_Return);
        });
    };
    Name(Site);
    RunAction(Form, "acAddObject");
    EXPECT_EQ(Remembered.Told.takeLast(), "Вече съществува обект с това име!");
    Name("Аптека Тавория 4");
    RunAction(Form, "acAddObject");
    EXPECT_EQ(GridRows(Form, "dgrObjects").KnownRows(), 4);
    EXPECT_EQ(GridRows(Form, "dgrSuppliers").KnownRows(), 0);
    GridRows(Form, "dgrObjects").Locate("NAME", Site);
    const int Logins = GridRows(Form, "dgrSuppliers").KnownRows();
    EXPECT_GT(Logins, 0);
    Answers.Do([this](TForm& Dialog) {
        Find<QComboBox>(Dialog, "SupplierID")->setCurrentText(SupplierName);
        RunAction(Dialog, "acConfirm");
        EXPECT_EQ(Remembered.Told.takeLast(), "Вече съществуват данни за този обект и избрания доставчик!");
        RunAction(Dialog, "acCancel");
    });
    RunAction(Form, "acAddSupplier");
    Answers.Do([](TForm& Dialog) { RunAction(Dialog, "acConfirm"); }); // the entry may keep its own supplier
    GridRows(Form, "dgrSuppliers").Locate("SUPPLIER_ID", Supplier);
    RunAction(Form, "acEditSupplier");
    EXPECT_EQ(GridRows(Form, "dgrSuppliers").KnownRows(), Logins);
    Answers.Click("Yes");
    RunAction(Form, "acDeleteObject");
    EXPECT_EQ(RowsOf("WS_ORDER_CO_SETTINGS WHERE USER_NAME = 'site2'"), 0);
}

} // namespace

#include "Src/settings/SettingsWindows.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/DisplaySettings.h"
#include "Src/settings/AppGeneralOptionsDialogForm.h"
#include "Src/settings/AppOptionsDialog.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Pharmacy.h"
#include "Tests/Support/SettingsFolder.h"

#include <QScrollArea>
#include <QTest>

namespace {

class SettingsWindows : public TPharmacyTest {
protected:
    SettingsWindows()
    {
        ConnectSettings();
        SetCurrentUser(There("SELECT ID FROM APP_USER WHERE NAME = 'Мария Петрова'").toInt());
    }
    ~SettingsWindows() override { SetCurrentUser(-1); }

    static void ShowPageOf(TForm& Form, const QString& Setting)
    {
        auto* Stack = Form.findChild<QStackedWidget*>();
        for (int At = 0; At < Stack->count(); ++At)
            if (Stack->widget(At)->findChild<QWidget*>(Setting))
                Find<QListWidget>(Form, "lstPages")->setCurrentRow(At);
    }

    static void Enter(TForm& Form, const QString& Setting, const QString& Text)
    {
        ShowPageOf(Form, Setting);
        EnterText(Find<QWidget>(Form, Setting), Text);
    }

    // Each page must fit into a window on the smallest screen.
    static void ExpectToFit(TForm& Form)
    {
        Form.resize(1024 - 16, 768 - 60);
        QCoreApplication::processEvents();
        EXPECT_LE(Form.width(), 1024);
        EXPECT_LE(Form.height(), 768);
        auto* Pages = Find<QListWidget>(Form, "lstPages");
        auto* Stack = Form.findChild<QStackedWidget*>();
        for (int At = 0; At < Pages->count(); ++At) {
            Pages->setCurrentRow(At);
            QCoreApplication::processEvents();
            const auto* Area = static_cast<QScrollArea*>(Stack->widget(At));
            EXPECT_LE(Area->widget()->minimumSizeHint().width(), Area->viewport()->width())
                << qPrintable(Form.windowTitle() + ": " + Pages->item(At)->text());
        }
        Form.CloseWith(mrCancel);
    }

    TSettingsFolder Folder;
};

} // namespace

TEST_F(SettingsWindows, FitTheSmallestScreenAlsoWithLargerLetters)
{
    TAppGeneralOptions General;
    for (const double Scale : {1.0, 1.3}) {
        ApplyDisplaySettings(Scale);
        for (int Window = 0; Window < 3; ++Window)
            Answers.Do(ExpectToFit);
        Options->Execute();
        General.Execute();
        TAppGeneralOptionsAdvDialogForm(General).ShowModal();
    }
    ApplyDisplaySettings(1);
}

TEST_F(SettingsWindows, ChangeTheWorkstationWhenConfirmed)
{
    Options->SetEMVSClientSecret(TSecret("тайна"));
    Answers.Do([&](TForm& Form) {
        Enter(Form, "N18FDComPort", "5");
        Form.CloseWith(mrCancel);
    });
    EXPECT_FALSE(Options->Execute());
    EXPECT_EQ(Options->N18FDComPort(), 1);

    Answers.Do([&](TForm& Form) {
        Enter(Form, "N18FDComPort", "5");
        ShowPageOf(Form, "DoLocalBackupCopy");
        QTest::keyClick(Find<QWidget>(Form, "DoLocalBackupCopy"), Qt::Key_Space);
        for (const auto* Edit : Form.findChildren<QLineEdit*>())
            EXPECT_FALSE(Edit->text().contains("тайна")) << qPrintable(Edit->objectName());
        Find<QAction>(Form, "acConfirm")->trigger();
    });
    EXPECT_TRUE(Options->Execute());
    EXPECT_EQ(Options->N18FDComPort(), 5);
    EXPECT_TRUE(Options->AdvancedOptions()->DoLocalBackupCopy());
    EXPECT_EQ(Options->EMVSClientSecret().Reveal(), "тайна");
    EXPECT_TRUE(Folder.Read("Tavorin/backup_settings.lcfg").contains("N18FDComPort=5"));
}

TEST_F(SettingsWindows, RefuseNumbersBeyondTheirLimits)
{
    Answers.Do([&](TForm& Form) {
        Enter(Form, "N18FDComPort", "300");
        Find<QAction>(Form, "acConfirm")->trigger();
        EXPECT_TRUE(Form.isVisible());
        Find<QAction>(Form, "acCancel")->trigger();
    });
    Options->Execute();
    ASSERT_EQ(Folder.Told.size(), 1);
    EXPECT_EQ(Folder.Told[0], "Въведете число от 1 до 255.");
}

TEST_F(SettingsWindows, TestTheConnectionThatIsEntered)
{
    Answers.Do([&](TForm& Form) {
        Enter(Form, "DatabaseFolder", Pharmacy.Path().section('/', 0, -2));
        Find<TDVCheck>(Form, "UseLocalIfServer")->SetValue(true);
        Answers.Click("OK");
        Find<QAction>(Form, "acTestConnection")->trigger();
        EXPECT_EQ(Answers.Seen().last(), "Връзката е успешна.\nАптека: Аптека Тавория");
        Enter(Form, "DatabaseFolder", "/none");
        Answers.Click("OK");
        Find<QAction>(Form, "acTestConnection")->trigger();
        Form.CloseWith(mrCancel);
    });
    Options->Execute();
    EXPECT_TRUE(Answers.Seen().last().contains("/none"));
    EXPECT_TRUE(Folder.Told.empty()) << "the connection with which the program works is well";
    EXPECT_EQ(Options->DatabaseFolder(), "");
}

TEST_F(SettingsWindows, AreSearchedByWords)
{
    Answers.Do([&](TForm& Form) {
        TypeText(Find<QLineEdit>(Form, "edSearch"), "порт фискално");
        auto* Pages = Find<QListWidget>(Form, "lstPages");
        EXPECT_EQ(Pages->currentItem()->text(), "Фискално устройство");
        EXPECT_TRUE(Find<QWidget>(Form, "N18FDComPort")->isVisible());
        EXPECT_FALSE(Find<QWidget>(Form, "N18FDCOMBaudRate")->isVisible());
        EXPECT_TRUE(Pages->item(0)->isHidden());
        Find<QLineEdit>(Form, "edSearch")->setText("N18FDCOMBaudRate"); // messages name settings in this way
        EXPECT_TRUE(Find<QWidget>(Form, "N18FDCOMBaudRate")->isVisible());
        EXPECT_FALSE(Find<QWidget>(Form, "N18FDComPort")->isVisible());
        Find<QLineEdit>(Form, "edSearch")->clear();
        EXPECT_TRUE(Find<QWidget>(Form, "N18FDCOMBaudRate")->isVisible());
        Form.CloseWith(mrCancel);
    });
    Options->Execute();
}

TEST_F(SettingsWindows, ScrollToTheFieldThatTheKeyboardEnters)
{
    Answers.Do([&](TForm& Form) {
        ShowPageOf(Form, "EnableNZOKToFreeSaleTransfer");
        Find<QLineEdit>(Form, "edSearch")->setFocus();
        for (int Times = 0; Times < 3; ++Times) // moves past the buttons to the page's last field
            QTest::keyClick(Form.focusWidget(), Qt::Key_Backtab);
        EXPECT_TRUE(Form.findChild<QStackedWidget*>()->isAncestorOf(Form.focusWidget()));
        EXPECT_FALSE(Form.focusWidget()->visibleRegion().isEmpty())
            << qPrintable(Form.focusWidget()->objectName());
        Form.CloseWith(mrCancel);
    });
    Options->Execute();
}

TEST_F(SettingsWindows, LookInTheOtherWindowForWhatThisOneLacks)
{
    TAppGeneralOptions General;
    Answers.Do([&](TForm& Form) {
        auto* Pages = Find<QListWidget>(Form, "lstPages");
        Find<QLineEdit>(Form, "edSearch")->setText("шлюз порт");
        EXPECT_FALSE(Pages->currentItem() && !Pages->currentItem()->isHidden());
        Answers.Do([](TForm& Expert) {
            EXPECT_TRUE(Find<QWidget>(Expert, "TVNConnectServicePort")->isVisible());
            Expert.CloseWith(mrCancel);
        });
        Find<TAction>(Form, "acExpert")->Execute();
        Form.CloseWith(mrCancel);
    });
    General.Execute();
}

TEST_F(SettingsWindows, SaveThePharmacysOnlyWhereTheyWereChanged)
{
    TAppGeneralOptions General;
    Answers.Do([&](TForm& Form) {
        Change("UPDATE COMPANY_DATA SET TEL = '0888', MOL = 'друг'");
        Change("UPDATE TVN_ENV_VARS SET VAR_VALUE = '45' WHERE VAR_NAME = 'NZOKChecksPeriod'");
        Enter(Form, "MOL", "Иван Иванов");
        ShowPageOf(Form, "IS_TAX_REGISTERED");
        auto* Levels = Find<TGrid>(Form, "dgrVATLevels")->DataSet();
        Levels->Edit();
        Levels->Field("DESCRIPTION") = "Без ДДС";
        Find<QAction>(Form, "acConfirm")->trigger();
    });
    EXPECT_TRUE(General.Execute());
    EXPECT_EQ(There("SELECT TEL || ' ' || MOL FROM COMPANY_DATA"), "0888 Иван Иванов");
    EXPECT_EQ(GetNZOKChecksPeriod(), 45);
    EXPECT_EQ(General.TEL(), "0888");
    EXPECT_EQ(General.VATLevels[0].Description(), "Без ДДС");
}

TEST_F(SettingsWindows, SaveNothingForWhomWasDismissedMeanwhile)
{
    TAppGeneralOptions General;
    const QString Before = General.MOL();
    Answers.Do([&](TForm& Form) {
        Enter(Form, "MOL", "друг");
        Change("UPDATE LICENCE SET IS_GRANTED = 'F' WHERE OBJECT_ID = 2570");
        Find<QAction>(Form, "acConfirm")->trigger();
        EXPECT_TRUE(Form.isVisible());
        Form.CloseWith(mrCancel);
    });
    EXPECT_FALSE(General.Execute());
    EXPECT_EQ(There("SELECT MOL FROM COMPANY_DATA"), Before);
    EXPECT_EQ(Folder.Told, QStringList("Вече нямате право да променяте общите настройки."));
}

TEST_F(SettingsWindows, RefuseWhatThePharmacyCannotUse)
{
    TAppGeneralOptions General;
    const auto Try = [&](const QString& Setting, const QString& Text) {
        Answers.Do([=](TForm& Form) {
            Enter(Form, Setting, Text);
            if (Text.isEmpty())
                QTest::keyClick(Find<QWidget>(Form, Setting), Qt::Key_Delete);
            Find<QAction>(Form, "acConfirm")->trigger();
            EXPECT_TRUE(Form.isVisible());
            Form.CloseWith(mrCancel);
        });
    };
    Try("NZOKReportNoGenStartDate", "");
    General.Execute();
    Try("IgnoringSaleDiscountBeforeTime", "");
    TAppGeneralOptionsAdvDialogForm(General).ShowModal();
    Try("FreeSalePricingPriorityList", "9/x");
    TAppGeneralOptionsAdvDialogForm(General).ShowModal();
    ASSERT_EQ(Folder.Told.size(), 3);
    EXPECT_EQ(Folder.Told[0], "Въведете стойност за „Номерацията започва от“.");
    EXPECT_EQ(Folder.Told[1], "Въведете стойност за „Отстъпката важи от“.");
    EXPECT_TRUE(Folder.Told[2].contains("1/2/3"));
}

TEST_F(SettingsWindows, AskForTheNumberThatInvoicesNeed)
{
    TAppGeneralOptions General;
    Answers.Do([this](TForm& Form) {
        Enter(Form, "VAT_ID", "");
        QTest::keyClick(Find<QWidget>(Form, "VAT_ID"), Qt::Key_Delete);
        ShowPageOf(Form, "BULSTAT");
        Answers.Click("Yes");
        Find<QAction>(Form, "acConfirm")->trigger();
        EXPECT_THAT(Answers.Last(), testing::HasSubstr("няма въведен номер по ДДС"));
        EXPECT_EQ(Form.focusWidget()->objectName(), "VAT_ID");
        TypeText(Form.focusWidget(), "BG115000000");
        Find<QAction>(Form, "acConfirm")->trigger();
    });
    EXPECT_TRUE(General.Execute());
    EXPECT_EQ(General.VAT_ID(), "BG115000000");
}

TEST_F(SettingsWindows, ANewRateOfALevelGoesToItsGoods)
{
    TAppGeneralOptions General;
    Change("UPDATE ARTICLE SET VAT = 9 WHERE ID = 1");
    Answers.Do([&](TForm& Form) {
        ShowPageOf(Form, "IS_TAX_REGISTERED");
        auto* Levels = Find<TGrid>(Form, "dgrVATLevels")->DataSet();
        ASSERT_TRUE(Levels->Locate("VAT", 9.0));
        Levels->Edit();
        Levels->Field("VAT") = 10;
        TDatabase Other;
        Other.Connect(Pharmacy.Path());
        TTransaction Locking(Other);
        CallProcedure(Locking, "SP_LOCK_RESOURCE", {{"ARESOURCE_ID", lkArticles}});
        Locking.Commit();
        Answers.Click("Yes");
        Find<QAction>(Form, "acConfirm")->trigger();
        EXPECT_TRUE(Form.isVisible()) << "somebody is just changing articles";
        CallProcedure(Locking, "SP_UNLOCK_RESOURCE", {{"ARESOURCE_ID", lkArticles}});
        Locking.Commit();
        Answers.Click("Yes");
        Find<QAction>(Form, "acConfirm")->trigger();
    });
    EXPECT_TRUE(General.Execute());
    EXPECT_EQ(There("SELECT VAT FROM ARTICLE WHERE ID = 1"), 10);
    EXPECT_EQ(There("SELECT COUNT(*) FROM ARTICLE WHERE VAT = 9"), 0);
}

// The cash register has one VAT rate for each of its groups.
TEST_F(SettingsWindows, GoodsGoToTheLevelThatHasTheirNewRateAlready)
{
    TAppGeneralOptions General;
    const QVariant Levels = There("SELECT LIST(VAT || ' ' || FD_TAX_GROUP) FROM VAT_LEVEL");
    Answers.Do([&](TForm& Form) {
        ShowPageOf(Form, "IS_TAX_REGISTERED");
        auto* Levels = Find<TGrid>(Form, "dgrVATLevels")->DataSet();
        ASSERT_TRUE(Levels->Locate("VAT", 20.0));
        Levels->Edit();
        Levels->Field("VAT") = 9;
        Answers.Click("Yes");
        Find<QAction>(Form, "acConfirm")->trigger();
        EXPECT_THAT(Answers.Last(), testing::HasSubstr("група Г на фискалното устройство"));
    });
    EXPECT_TRUE(General.Execute());
    EXPECT_EQ(There("SELECT COUNT(*) FROM ARTICLE WHERE VAT = 20"), 0);
    EXPECT_EQ(There("SELECT LIST(VAT || ' ' || FD_TAX_GROUP) FROM VAT_LEVEL"), Levels);
}

TEST_F(SettingsWindows, StayOpenWhenAnotherWorkstationIsSaving)
{
    TAppGeneralOptions General;
    TDatabase Other;
    Other.Connect(Pharmacy.Path());
    TTransaction Locking(Other);
    CallProcedure(Locking, "SP_LOCK_RESOURCE", {{"ARESOURCE_ID", lkSettings}});
    Locking.Commit();
    Answers.Do([&](TForm& Form) {
        Enter(Form, "MOL", "Иван Иванов");
        Find<QAction>(Form, "acConfirm")->trigger();
        EXPECT_TRUE(Form.isVisible());
        EXPECT_EQ(General.MOL(), "Мария Петрова");
        CallProcedure(Locking, "SP_UNLOCK_RESOURCE", {{"ARESOURCE_ID", lkSettings}});
        Locking.Commit();
        Find<QAction>(Form, "acConfirm")->trigger();
    });
    EXPECT_TRUE(General.Execute());
    EXPECT_EQ(Folder.Told.size(), 1);
    EXPECT_EQ(There("SELECT MOL FROM COMPANY_DATA"), "Иван Иванов");
}

TEST_F(SettingsWindows, OpenThoseOfOtherSubsystemsOnceTheyAreThere)
{
    int Opened = 0;
    const auto Look = [&](TForm& Form) {
        auto* Formula = Find<TAction>(Form, "acRecipesFormula");
        Formula->Execute();
        EXPECT_EQ(Formula->isEnabled(), Opened == 1);
        Form.CloseWith(mrCancel);
    };
    TAppGeneralOptions General;
    Answers.Do(Look);
    TAppGeneralOptionsAdvDialogForm(General).ShowModal();
    ::SettingsWindows.RecipesFormula = [&](const TSettingsPages&) { ++Opened; };
    Answers.Do(Look);
    TAppGeneralOptionsAdvDialogForm(General).ShowModal();
    ::SettingsWindows.RecipesFormula = {};
    EXPECT_EQ(Opened, 1);
}

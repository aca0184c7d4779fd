#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/ValueControls.h"
#include "Src/core/users/Scramble.h"
#include "Src/core/users/UserRights.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/documents/FiscalWords.h"
#include "Src/fiscal/Fiscal.h"
#include "Src/fiscal/receipts/PaymentMapping.h"
#include "Src/fiscal/records/Workplaces.h"
#include "Src/fiscal/users/AdminPassword.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/fiscal/WorkstationSettings.h"
#include "Src/settings/SettingsWindows.h"
#include "Tests/Src/fiscal/receipts/Counter.h"

#include <QTest>

using testing::HasSubstr;

namespace {

class FiscalWindows : public TCounterTest {
protected:
    FiscalWindows() { InstallRights(); }
    ~FiscalWindows() override { TAction::IsAllowed = FAllowed; }

    void AnswerWith(const QString& Text)
    {
        Answers.Do([Text](TForm& Form) {
            Form.findChild<QLineEdit*>()->setText(Text);
            Find<TAction>(Form, "acConfirm")->Execute();
        });
    }

    TCashDesk Desk;

private:
    const std::function<bool(int)> FAllowed = TAction::IsAllowed;
};

QString Split(const TSaleMixedPaymentsInfo& Info)
{
    QStringList Parts;
    for (const auto& [Type, Amount] : Info.Payments())
        Parts += QString("%1:%2").arg(int(Type)).arg(Amount.ToString());
    return Parts.join(' ');
}

} // namespace

TEST(MixedPayments, StayBalanced)
{
    const std::pair<double, const char*> Totals[] = {
        {60, "1:40 2:20"}, {40, "1:20 2:20"}, {10, "1:10 2:0"}, {50.004, "1:30 2:20"}, {0, "1:0 2:0"}};
    TSaleMixedPaymentsInfo Info;
    Info.SetSaleTotalPrice(50);
    Info.SetPayment(ptCard, 20);
    for (const auto& [Total, Expected] : Totals) {
        TSaleMixedPaymentsInfo Changed = Info;
        Changed.SetSaleTotalPrice(Lv(Total));
        EXPECT_EQ(Split(Changed), Expected);
    }
    Info.SetPayment(ptCard, 70);
    EXPECT_EQ(Split(Info), "1:0 2:50");
}

TEST_F(FiscalWindows, EitherAmountOfAMixedPaymentLeavesTheRestToTheOther)
{
    TSaleMixedPaymentsInfo Info;
    Info.SetSaleTotalPrice(50);
    Info.RemoveZeroPayments(); // loading a sale does this, too
    const auto Enter = [&](const char* Edit, const char* Amount, const char* Action) {
        Answers.Do([=](TForm& Form) {
            Find<TDVObjectComboBox>(Form, "cbxOtherType")->SetKeyValue(int(ptVoucher));
            auto* Entry = Find<QLineEdit>(Form, Edit);
            Form.activateWindow();
            Entry->setFocus();
            QApplication::processEvents();
            Entry->selectAll();
            QTest::keyClicks(Entry, Amount);
            Find<TAction>(Form, Action)->Execute();
        });
        Info.ExecuteDialog(false);
        return Split(Info);
    };
    EXPECT_EQ(Enter("edCash", "30", "acConfirm"), "1:30 13:20");
    EXPECT_EQ(Enter("edOther", "5", "acCancel"), "1:30 13:20");
    EXPECT_EQ(Enter("edOther", "70", "acConfirm"), "1:0 13:50");

    Answers.Do([](TForm& Form) {
        Form.activateWindow();
        QApplication::processEvents();
        for (const Qt::Key Digit : {Qt::Key_1, Qt::Key_5}) // wherever the focus stands
            QTest::keyClick(Form.focusWidget(), Digit);
        Find<TAction>(Form, "acConfirm")->Execute();
    });
    Info.ExecuteDialog(false);
    EXPECT_EQ(Split(Info), "1:35 13:15");
}

TEST_F(FiscalWindows, TheDeviceReportsAndMovesCashOnlyAfterAYes)
{
    TTill& Till = Desk.Device->Till;
    Answers.Do([&](TForm& Form) {
        const auto Run = [&](const char* Action, const QStringList& Clicks) {
            for (const QString& Click : Clicks)
                Answers.Click(Click);
            Find<TAction>(Form, Action)->Execute();
            return Till.Cash();
        };
        AnswerWith("12,50");
        EXPECT_EQ(Run("acServiceAmounts", {"OK", "OK"}), Lv(12.5));
        AnswerWith("-5");
        EXPECT_EQ(Run("acServiceAmounts", {"Cancel"}), Lv(12.5));
        EXPECT_THAT(Answers.Last(), HasSubstr("ИЗВЕЖДАНЕ на стойност 5"));
        AnswerWith("пет");
        Run("acServiceAmounts", {"OK"});
        EXPECT_THAT(Answers.Last(), HasSubstr("Некоректно въведена стойност"));
        EXPECT_EQ(Run("acXReport", {"OK"}), Lv(12.5));
        EXPECT_EQ(Run("acZReport", {"Cancel"}), Lv(12.5));
        EXPECT_EQ(Run("acZReport", {"OK", "OK"}), 0);
        Form.CloseWith(mrOk);
    });
    OpenN18FDOperations();
    EXPECT_EQ(Desk.Paper.filter("ДНЕВЕН ОТЧЕТ").size(), 2);

    EXPECT_REFUSAL(PrintLastTicketDuplicate(), "Изпълнението на командата не е позволено")
        << "there is no receipt yet";
    Print();
    Answers.Click("OK");
    PrintLastTicketDuplicate();
    EXPECT_TRUE(Desk.Paper.last().startsWith("ДУБЛИКАТ"));
}

TEST_F(FiscalWindows, AJournalThatIsNearlyFullStopsTheSalesButNotTheDaysReport)
{
    Desk.Device->IsJournalEnding = true;
    Answers.Click("OK");
    EXPECT_FALSE(CheckN18DeviceBeforeSale());
    Answers.Click("OK");
    Answers.Do([&](TForm& Form) {
        for (int Click = 0; Click < 3; ++Click)
            Answers.Click("OK");
        Find<TAction>(Form, "acZReport")->Execute();
        Form.CloseWith(mrOk);
    });
    OpenN18FDOperations();
    for (const int Message : {0, 1})
        EXPECT_THAT(Answers.Seen()[Message].toStdString(), HasSubstr("се обадете на сервиза"));
    EXPECT_THAT(Answers.Last(), HasSubstr("Устройството съобщава: Край на КЛЕН"));
    EXPECT_EQ(Desk.Paper.filter("ДНЕВЕН ОТЧЕТ").size(), 1);
}

TEST_F(FiscalWindows, ADeviceThatLostItsClockGetsItBackBeforeTheDaysReport)
{
    Desk.Device->IsClockSet = false;
    Answers.Click("OK");
    Answers.Click("OK");
    Answers.Do([](TForm& Form) { Form.CloseWith(mrOk); });
    OpenN18FDOperations();
    EXPECT_TRUE(Desk.Device->IsClockSet);
}

TEST_F(FiscalWindows, TheReasonOfAStornoFitsTheCreditNoteAndWarnsOfWhatItTakes)
{
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    const struct {
        TStornoCase Case;
        TFDStornoType Expected;
        const char* Warning;
    } Cases[] = {
        {{"DT000001-0001-0000001"}, stOperatorError, nullptr},
        {{"DT000002-0001-0000001"}, stOperatorError, "генериран от текущото"},
        {{.ReturnsGoods = true}, stReturn, "наличната сума"},
        {{.LowersPrices = true, .ReturnsGoods = true}, stTaxBaseReduction, "ФАКТУРА"},
        {{.LowersPrices = true, .HasInvoice = true}, stTaxBaseReduction, nullptr},
    };
    for (const auto& [Case, Expected, Warning] : Cases) {
        Answers.Click("acOk");
        if (Warning)
            Answers.Click("OK");
        TFDStornoType Type = stReturn;
        EXPECT_TRUE(SelectN18StornoType(Case, Type));
        EXPECT_EQ(Type, Expected);
        EXPECT_THAT(Answers.Last(), HasSubstr(Warning ? Warning : "Причина"));
    }
}

TEST_F(FiscalWindows, TheSettingsRegisterANewDeviceAndOfferItsPayments)
{
    InstallFiscalSettings();
    Change("DELETE FROM N18_FISCAL_DEVICE");
    ConnectSettings();
    AppOptions->SetOverrideZekaCardPaymentNum(3);
    AppOptions->SetVaucherTickerPaymentType(77);
    Answers.Do([&](TForm& Form) {
        EXPECT_EQ(Find<TDVCombo>(Form, "N18WorkStationID")->currentText(), "Каса 1");
        EXPECT_EQ(Find<TDVCombo>(Form, "OverrideZekaCardPaymentNum")->currentText(), "3 - карта");
        EXPECT_EQ(Find<TDVCombo>(Form, "VaucherTickerPaymentType")->KeyValue(), 77)
            << "though it has no name";
        Answers.Click("OK");
        Find<TAction>(Form, "acCheckFiscalDevice")->Execute();
        EXPECT_THAT(Answers.Last(), HasSubstr("е регистрирано"));
        EXPECT_TRUE(Find<QLabel>(Form, "lblFiscalDevice")
                        ->text()
                        .contains(N18Date().toString("'ФУ дата и час:' dd.MM.yyyy")));

        Answers.Do([](TForm& Device) {
            Find<TAction>(Device, "acGetDefault")->Execute();
            Find<TAction>(Device, "acConfirm")->Execute();
        });
        Find<TAction>(Form, "acFiscalDeviceSettings")->Execute();

        auto* FundPayment = Find<TDVCombo>(Form, "N18FDCashRegisterNZOKPaymentType");
        FundPayment->setCurrentIndex(5);
        Find<TDVCombo>(Form, "N18FDDeviceType")->SetValue(4);
        EXPECT_EQ(FundPayment->currentText(), "плащане 1 (плащане НЗОК)") << "its fifth is cash here";
        Answers.Do([](TForm& Mapping) {
            Find<QComboBox>(Mapping, "cbxPayment7")->setCurrentIndex(6);
            Find<QLineEdit>(Mapping, "edText7")->setText("И;НЕТ");
            Find<TAction>(Mapping, "acConfirm")->Execute();
        });
        Find<TAction>(Form, "acPaymentMapping")->Execute();
        Form.CloseWith(mrCancel);
    });
    Options->Execute();
    EXPECT_EQ(TPaymentMappings::Load().GetDevicePaymentIndex(3, TPaymentType(7)), 5);
    EXPECT_EQ(TPaymentMappings::Load().GetDevicePaymentText("", 6, TPaymentType(7)), "ИНЕТ");
    Desk.Device->Password = "7316";
    EXPECT_EQ(Print(), EReceipt::Printed) << "with the factory's operator";
}

TEST_F(FiscalWindows, AWorkstationThatHasSoldStaysAndAPositionOnlyBecomesInactive)
{
    TN18WorkStation Station;
    EXPECT_THROW(Station.Validate(), EInvalidProperty);
    Station.SetName("Каса 3");
    Station.Save();
    EXPECT_EQ(GetQueryValue("SELECT WORKSTATION_NUMBER FROM N18_WORKSTATION WHERE NAME = 'Каса 3'"), 3);
    EXPECT_REFUSAL(Station.Delete(1), "Работното място не може да бъде изтрито");
    Station.Delete(2);
    EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM N18_WORKSTATION"), 2);

    TN18EmployeePosition Position;
    Position.SetName("Стажант");
    Position.Save();
    EXPECT_REFUSAL(Position.Delete(1), "Позицията не може да бъде деактивирана");
    Position.Delete(Position.ID());
    Position.Load(Position.ID());
    EXPECT_EQ(Position.Name() + (Position.IsActive() ? "+" : "-"), "Стажант-");
}

TEST_F(FiscalWindows, TheAuditorGetsBackHisRightsAndHisPassword)
{
    EnsureN18AuditorUser();
    const int Auditor = GetQueryValue("SELECT ID FROM APP_USER WHERE NAME = 'Одитор (Н18)'").toInt();
    const int Report = GetQueryValue("SELECT MAX(ID) FROM OBJECT WHERE PARENT_ID = 2370").toInt();
    Change("UPDATE LICENCE SET IS_GRANTED = 'F' WHERE USER_ID = :ID AND OBJECT_ID = 2201", {{"ID", Auditor}});
    const QVariant Grants = GetQueryValue("SELECT COUNT(*) FROM LICENCE");
    General.SetN18AuditorPassword(TSecret("ревизия"));

    EnsureN18AuditorUser();

    EXPECT_TRUE(UserHasRight(Auditor, 2201) && UserHasRight(Auditor, Report));
    EXPECT_FALSE(UserHasRight(Auditor, 2203));
    EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM LICENCE"), Grants);
    EXPECT_TRUE(CheckRightsIntegrity());
    EXPECT_EQ(UnscrambleText(
                  GetQueryValue("SELECT PWD FROM APP_USER WHERE ID = :ID", {{"ID", Auditor}}).toByteArray()),
              "ревизия");
    Change("UPDATE APP_USER SET PWD = :PWD WHERE ID = :ID", {{"ID", Auditor}, {"PWD", ScrambleText("моя")}});
    EnsureN18AuditorUser();
    EXPECT_EQ(UnscrambleText(
                  GetQueryValue("SELECT PWD FROM APP_USER WHERE ID = :ID", {{"ID", Auditor}}).toByteArray()),
              "моя")
        << "what an administrator has set stays";
    for (const char* Next : {"ревизия2026", "ревизия20"}) {
        General.SetN18AuditorPassword(TSecret(Next));
        EnsureN18AuditorUser();
        EXPECT_EQ(
            UnscrambleText(
                GetQueryValue("SELECT PWD FROM APP_USER WHERE ID = :ID", {{"ID", Auditor}}).toByteArray()),
            Next);
    }
    SetN18AuditorFlag(Auditor);
    EXPECT_TRUE(IsN18AuditorLoggedIn);
    SetN18AuditorFlag(GetCurrentUserID());
    EXPECT_FALSE(IsN18AuditorLoggedIn);
}

TEST_F(FiscalWindows, TheAdministratorsPasswordIsThePharmacysOwn)
{
    General.SetAdminPassword(TSecret("Ключ"));
    AnswerWith("ключ");
    Answers.Click("OK");
    EXPECT_FALSE(CheckAdminPassword());
    EXPECT_EQ(Answers.Last(), "Неправилна парола!");
    AnswerWith("Ключ");
    EXPECT_TRUE(CheckAdminPassword());
}

TEST(FiscalWords, AreMaskedHoweverTheyAreSpelt)
{
    EXPECT_EQ(MaskFiscalWords("ФИСКАЛЕН БОН, фискализация, Ф и с к а л н а, Фиcкално, фикус"),
              "******** БОН, ****ализация, * * * * * * * *, ********, фикус");
}

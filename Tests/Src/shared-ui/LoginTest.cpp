#include "Src/core/users/FirstPassword.h"
#include "Src/core/users/LoginRecords.h"
#include "Src/core/users/Scramble.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/shared-ui/login/LoginForm.h"
#include "Src/shared-ui/login/LoginStatsDialog.h"
#include "Src/shared-ui/messages/VersionCheck.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Pharmacy.h"
#include "Tests/Support/SettingsFolder.h"

#include <QTest>

namespace {

class Login : public TPharmacyTest {
protected:
    TSettingsFolder Settings;
};

const char WrongPassword[] = "Неправилна парола! Моля опитайте отново.";

} // namespace

TEST_F(Login, ByTheCommandLineNeedsNoWindow)
{
    TLoginForm Form;
    EXPECT_TRUE(Form.Execute({"Tavorin", "-USER", "Мария Петрова", "-password", "maria"}));
    EXPECT_EQ(Form.UserID(), 11);
    EXPECT_EQ(Form.GroupID(), 1);
    EXPECT_EQ(AppOptions->LastLoginName(), "") << "she only allowed something";
    EXPECT_TRUE(TLoginForm().Execute({"Tavorin", "-pas", "ivan", "-user", "Иван Георгиев"}));
}

TEST_F(Login, AWrongPasswordOpensTheWindow)
{
    Answers.Do([&](TForm& Form) {
        EXPECT_EQ(Settings.Told, QStringList{WrongPassword});
        auto* Password = Find<QLineEdit>(Form, "edPassword");
        EXPECT_EQ(Password->text(), "");
        EnterText(Password, "MARIA");
        QTest::keyClick(Password, Qt::Key_Return);
        EXPECT_EQ(Settings.Told.size(), 2);
        EXPECT_TRUE(Form.isVisible());
        EXPECT_EQ(Form.focusWidget(), Password) << "it is typed again";
        EnterText(Password, "maria");
        QTest::keyClick(Password, Qt::Key_Return);
        EXPECT_FALSE(Form.isVisible());
    });
    EXPECT_TRUE(TLoginForm().Execute({"Tavorin", "-user", "Мария Петрова", "-pas", "x"}));
    Answers.Click("acCancel");
    EXPECT_FALSE(TLoginForm().Execute({"Tavorin", "-user", "Няма Такъв", "-pas", "maria"}));
}

TEST_F(Login, OffersWhoMayComeAndTheLastOneFirst)
{
    Change("UPDATE APP_USER SET GROUP_ID = 5 WHERE ID = 12"); // has left the pharmacy
    AppOptions->SetLastLoginName("Стефан Колев");
    const TLogin Login;
    QStringList Names;
    for (const TKeyItem& User : Login.Users())
        Names += User.Text;
    EXPECT_EQ(Names, QStringList({"Администратор", "Мария Петрова", "Елена Димитрова", "Стефан Колев"}));
    EXPECT_EQ(Login.UserID(), 14);
    AppOptions->SetLastLoginName("Иван Георгиев");
    EXPECT_EQ(TLogin().UserID(), 2);
}

TEST_F(Login, NobodyComesInWithoutAPassword)
{
    for (const QByteArray& Stored : {QByteArray(""), QByteArray("AB"), QByteArray("ABCD")}) {
        Change("UPDATE APP_USER SET PWD = :PWD WHERE ID = 11", {{"PWD", Stored}});
        TLogin Login;
        Login.SetUserID(11);
        EXPECT_REFUSAL(Login.CheckPassword(), "Моля опитайте отново") << Stored.constData();
    }
}

TEST_F(Login, TakesPasswordsInCyrillic)
{
    const QString Password = "Ягодова парола";
    Change("UPDATE APP_USER SET PWD = :PWD WHERE ID = 11", {{"PWD", ScrambleText(Password)}});
    TLogin Login;
    Login.SetUserID(11);
    Login.SetLoginPassword(Password);
    EXPECT_NO_THROW(Login.CheckPassword());
}

TEST_F(Login, IsNotedWithItsEnd)
{
    const QString Stats =
        "SELECT COUNT(LOGIN_TIME) || '/' || COUNT(LOGOUT_TIME) FROM LOGIN_STATS WHERE RN = 'ED''1'";
    AppOptions->SetCashRegisterSN1("ED'1");
    SetCurrentUser(11);
    EXPECT_EQ(AppOptions->LastLoginName(), "Мария Петрова");
    EXPECT_TRUE(HasRight(2570));
    RecordLoginStats();
    EXPECT_EQ(There(Stats), "1/0");
    RecordLogoutStats();
    EXPECT_EQ(There(Stats), "1/1");
    RecordLoginStats();
    EXPECT_EQ(There(Stats), "1/0");
    EXPECT_EQ(There("SELECT COUNT(*) FROM LOGIN_INFO WHERE USER_ID = 11 AND LOGIN_TIME <= LOGOUT_TIME"), 1);
    SetCurrentUser(-1);
    EXPECT_FALSE(HasRight(2570));
}

TEST(Scramble, CanBeReadBack)
{
    const QByteArray Stored = ScrambleText("abc");
    ASSERT_EQ(Stored.size(), 9);
    EXPECT_EQ(Stored[0], 'c' + 3);
    EXPECT_EQ(Stored[2], 'b' + 2);
    EXPECT_EQ(Stored[4], 'a' + 1);
    for (const QString& Text : {QString(""), QString("Парола №1"), QString(300, u'я')})
        EXPECT_EQ(UnscrambleText(ScrambleText(Text)), Text);
    for (const QString& Text : {QString("сѝла"), QString("Müller")}) // nobody could log in with it
        EXPECT_THROW(ScrambleText(Text), EError);
}

TEST_F(Login, OfANewPharmacyBeginsWithTheChoiceOfAPassword)
{
    EXPECT_TRUE(EnsureFirstPassword()) << "somebody has one";
    Change("UPDATE APP_USER SET PWD = NULL");
    Answers.Click("acCancel");
    EXPECT_FALSE(EnsureFirstPassword());

    Answers.Do([&](TForm& Form) {
        const auto Choose = [&](const QString& Password, const QString& Again) {
            EnterText(Find<QLineEdit>(Form, "Password"), Password);
            EnterText(Find<QLineEdit>(Form, "Again"), Again);
            Find<TAction>(Form, "acConfirm")->Execute();
        };
        for (const auto& [Password, Again] : {std::pair("", ""), {"тайна", "тайни"}}) {
            Settings.Told.clear();
            Choose(Password, Again);
            EXPECT_EQ(Settings.Told.size(), 1) << Password;
        }
        Choose("тайна", "тайна");
    });
    EXPECT_TRUE(EnsureFirstPassword());
    TLoginForm Form;
    EXPECT_TRUE(Form.Execute({"Tavorin", "-user", "Администратор", "-password", "тайна"}));
    EXPECT_EQ(TLogin().Users().size(), 1);
}

TEST_F(Login, StatisticsBeginAtThisWorkstation)
{
    for (const char* Serial : {"ED100", "ED200", "ED300"})
        Change("INSERT INTO LOGIN_STATS VALUES (:RN, CURRENT_TIMESTAMP, NULL)", {{"RN", Serial}});
    AppOptions->SetCashRegisterSN1("ED200");
    TLoginStatsDialog Dialog;
    Dialog.show();
    auto* Grid = Find<TGrid>(Dialog, "dgrStats");
    EXPECT_EQ(Grid->DataSet()->Row(), 1);
    EXPECT_EQ(Grid->Cell(1, 0).Background, QColor(210, 255, 210));
    Grid->SortBy("RN desc");
    EXPECT_EQ(Grid->DataSet()->Value(0, "RN"), "ED300");
}

TEST_F(Login, ComparesTheVersionWithTheDatabase)
{
    const QString Before = QCoreApplication::applicationVersion();
    Change("UPDATE COMPANY_DATA SET VER_MAJOR = 2, VER_MINOR = 4, VER_RELEASE = 17, VER_BUILD = 250");
    for (const auto& [Version, Differs] :
         {std::pair("2.4.17.300", false), {"2.4.18.250", true}, {"3.4.17", true}}) {
        QCoreApplication::setApplicationVersion(Version);
        EXPECT_EQ(CheckExeVersion(false), Differs) << Version;
    }
    Answers.Click("OK");
    CheckExeVersion(true);
    EXPECT_TRUE(Answers.Seen().last().startsWith("Открита е разлика между версията"));
    QCoreApplication::setApplicationVersion(Before);
}

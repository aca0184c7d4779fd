#include "Platform/files/Files.h"
#include "Src/back-office/BackOffice.h"
#include "Src/back-office/DBClearOptionsForm.h"
#include "Src/back-office/users/AppUser.h"
#include "Src/core/users/Login.h"
#include "Src/core/users/Scramble.h"
#include "Src/core/users/UserRights.h"
#include "Src/deliveries/document/Delivery.h"
#include "Tests/Folders.h"
#include "Tests/Src/sale/model/OwnGoods.h"

#include <QProcess>

namespace {

constexpr int Administrators = 1, FirstAdministrator = 2, Pharmacists = 3, Staff = 4, FormerStaff = 5,
              Manager = 11;
constexpr int ToSell = 2200, ToEditUsers = 2520;

class Administration : public TOwnGoodsTest {
protected:
    static void Tell(int UserID, int Right, TGrant::EState State, QDate LastDay = {})
    {
        TGrant Grant;
        Grant.LoadFor(UserID, Right);
        Grant.SetState(State);
        Grant.SetHasPeriod(LastDay.isValid());
        Grant.SetFirstDay(N18Date().addDays(-5));
        Grant.SetLastDay(LastDay);
        Grant.Save();
    }

    static void MoveTo(int UserID, int GroupID)
    {
        TAppUser User;
        User.Load(UserID);
        User.SetGROUP_ID(GroupID);
        User.Save();
    }

    static bool LogsIn(const QString& Name, const QString& Password)
    try {
        TLogin Login;
        return Login.Read({"-user", Name, "-password", Password}) && (Login.CheckPassword(), true);
    } catch (const EError&) {
        return false;
    }
};

} // namespace

TEST_F(Administration, ANewUserLogsInWithTheRightsHeIsGiven)
{
    TAppUser User;
    User.SetNAME("мария петрова");
    User.SetGROUP_ID(Pharmacists);
    User.SetNewPassword("тайна'1");
    User.SetNewPasswordAgain("тайна'1");
    EXPECT_THROW(User.Validate(), EInvalidProperty);
    User.SetNAME("Нора О'Нийл");
    User.Validate();
    User.Save();
    MoveTo(User.ID(), Staff);
    EXPECT_TRUE(LogsIn("Нора О'Нийл", "тайна'1"));
    EXPECT_FALSE(LogsIn("Нора О'Нийл", ""));

    EXPECT_TRUE(UserHasRight(User.ID(), ToSell));
    Tell(User.ID(), ToSell, TGrant::Denied);
    EXPECT_FALSE(UserHasRight(User.ID(), ToSell));
    Tell(User.ID(), ToSell, TGrant::Inherited);
    EXPECT_TRUE(UserHasRight(User.ID(), ToSell));
    Tell(User.ID(), ToEditUsers, TGrant::Granted, N18Date());
    EXPECT_TRUE(UserHasRight(User.ID(), ToEditUsers));
    Tell(User.ID(), ToEditUsers, TGrant::Granted, N18Date().addDays(-1));
    EXPECT_FALSE(UserHasRight(User.ID(), ToEditUsers));
    EXPECT_TRUE(CheckRightsIntegrity());

    for (const int Kept : {12, Staff, FormerStaff, Manager})
        EXPECT_THROW(User.Delete(Kept), EError) << Kept;
    User.Delete(User.ID());
    EXPECT_FALSE(LogsIn("Нора О'Нийл", "тайна'1"));
}

TEST_F(Administration, TheLastAdministratorKeepsHisRight)
{
    MoveTo(FirstAdministrator, FormerStaff);
    EXPECT_REFUSAL(MoveTo(Manager, FormerStaff), "Така никой няма да има безсрочно право");
    EXPECT_REFUSAL(MoveTo(Manager, Staff), "Така никой няма да има безсрочно право");
    EXPECT_REFUSAL(Tell(Manager, ToEditUsers, TGrant::Denied), "Така никой няма да има безсрочно право");
    EXPECT_REFUSAL(Tell(Administrators, 200, TGrant::Inherited), "Така никой няма да има безсрочно право");
    EXPECT_REFUSAL(Tell(Administrators, ToEditUsers, TGrant::Granted, N18Date().addDays(1)),
                   "Така никой няма да има безсрочно право");
    EXPECT_TRUE(UserHasRight(Manager, ToEditUsers));
    Tell(12, ToEditUsers, TGrant::Granted);
    MoveTo(Manager, Staff);
}

TEST_F(Administration, AnEmptyPharmacyIsMadeWithItsFirstPassword)
{
    const QString File = Pharmacy.Path() + ".empty";
    const auto Create = [&](const QString& Password) {
        return QProcess::execute("sh", {"-c", R"(ADMIN_PASSWORD=$0 "$1" "$2" </dev/null 2>&1)", Password,
                                        SourcePath("Database/create"), File});
    };
    EXPECT_NE(Create(""), 0);
    ASSERT_EQ(Create("Пар0ла 'я'"), 0);
    TDatabase Empty;
    Empty.Connect(File);
    TTransaction Reading(Empty);
    EXPECT_EQ(
        UnscrambleText(FirstValue(Reading, "SELECT PWD FROM APP_USER WHERE PWD IS NOT NULL").toByteArray()),
        "Пар0ла 'я'");
}

TEST_F(Administration, AfterAResetWithEveryOptionGoodsComeAndGoAtOnce)
{
    AppOptions->SetDatabaseFolder(QFileInfo(Pharmacy.Path()).path());
    AppOptions->SetUseLocalIfServer(true);
    General.SetSpecCity("София");
    General.Save();
    Answers.Click("Yes");
    Answers.Click("Yes");
    Answers.Choose({Pharmacy.Path() + ".gbk"});
    Answers.Click("Yes");
    Answers.Do([](TForm& Options) {
        Find<TAction>(Options, "acAll")->Execute();
        Find<TAction>(Options, "acConfirm")->Execute();
    });
    Answers.Click("OK");
    Pharmacy.Database().Disconnect();
    ClearDatabase();
    Pharmacy.Database().Connect(Pharmacy.Path());
    EXPECT_EQ(Answers.Seen().last().count("\n> "), 16);
    EXPECT_EQ(General.SpecCity() + General.PHARMACY_NAME(), "");
    EXPECT_EQ(RowsOf("CUSTOMER WHERE ID > 1") + RowsOf("SHELF WHERE ID > 1") +
                  RowsOf("ARTICLE_STOCK WHERE FREE_LEFT > 0"),
              0);

    TArticle Article;
    Article.Load(2);
    TDelivery Delivery(dkFreeSale);
    Delivery.SetSUPPLIER_ID(2);
    TDeliveryItem& Lot = Delivery.AddItem(Article, 3);
    Lot.BUY_PRICE = Lot.SUPPLIER_UNIT_PRICE = 4;
    Lot.SALE_PRICE = 5;
    Delivery.Save();
    const auto Sale = NewSale();
    Sell(*Sale, Article.ID());
    Sale->Save();
    EXPECT_EQ(There("SELECT DOCUMENT_NO FROM SALE"), 1);
    EXPECT_EQ(There("SELECT QUANTITY_LEFT FROM DELIVERY_ITEM"), 2);
}

TEST_F(Administration, TheResetKnowsEveryTableThatNamesADocument)
{
    EXPECT_EQ(There(R"(SELECT COALESCE(LIST(TRIM(RDB$RELATION_NAME)), '')
                       FROM RDB$RELATION_FIELDS
                       JOIN RDB$RELATIONS R USING (RDB$RELATION_NAME)
                       WHERE R.RDB$VIEW_BLR IS NULL
                         AND TRIM(RDB$FIELD_NAME) SIMILAR TO '%(SALE|DELIVERY|COR|ORDER|PARCEL|PRESCRIPTION|DOC|DOCUMENT)(_ITEM)?_ID'
                         AND RDB$RELATION_NAME NOT IN (SELECT RDB$DEPENDED_ON_NAME
                                                       FROM RDB$DEPENDENCIES
                                                       WHERE RDB$DEPENDENT_NAME = 'SP_CLEANUP_DB'))")
                  .toString()
                  ,
              "");
}

// Simulated programs beside that of the test write down how they were called.
TEST_F(Administration, CompanionProgramsRunWhereTheyAreInstalled)
{
    const QDir Folder(TAppOptions::ProgramFolder());
    const auto Install = [&](const QString& Name, const QByteArray& Text) {
        WriteFile(Folder.filePath(Name), [&](QIODevice& File) { WriteAll(File, Text); });
        QFile::setPermissions(Folder.filePath(Name), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    };
    const auto Uninstall = qScopeGuard([&] {
        OfferDeliveryFiles = {};
        for (const char* Name : {"Tervik", "Tervik.ini", "AutoDelCheckResult.txt"})
            QFile::remove(Folder.filePath(Name));
    });
    EXPECT_THROW(StartAJURExport(), EError);

    QStringList Offered;
    OfferDeliveryFiles = [&](int SupplierID, const QStringList& Names, const QString&) {
        Offered = Names + QStringList(QString::number(SupplierID));
    };
    Install("Tervik.ini", "[global]\nSupplierID=3\n");
    Install("Tervik", "#!/bin/sh\n[ $1 = /a ] && printf 'a.AVD\\r\\nb.AVD\\r\\n' > \"$2\"");
    CheckWarehouseDeliveries();
    EXPECT_EQ(std::exchange(Offered, {}), QStringList({"a.AVD", "b.AVD", "3"}));
    Install("Tervik", "#!/bin/sh\nexit 0");
    CheckWarehouseDeliveries();
    Install("Tervik", "#!/bin/sh\nprintf '#error#\\nno line' > \"$2\"");
    EXPECT_THROW(CheckWarehouseDeliveries(), EError);
    EXPECT_EQ(Offered, QStringList());
}

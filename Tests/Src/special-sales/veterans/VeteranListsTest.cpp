#include "Src/special-sales/veterans/VeteranGenericaNomForm.h"
#include "Src/special-sales/veterans/VeteranGroupNomForm.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QLineEdit>
#include <QTest>

using VeteranLists = TOpenPharmacyTest;

TEST_F(VeteranLists, AGroupsMembersFollowOnlyWhatIsStored)
{
    TVeteranGroupNomForm Groups;
    TDataSet& Rows = *Find<TGrid>(Groups, "dgrGroups")->DataSet();
    const auto Store = [&](const QString& Name, double Discount) {
        Rows["NAME"] = Name;
        Rows["DEFAULT_DISCOUNT"] = Discount;
        Rows.Post();
    };
    const auto OfMember = [&] {
        return There("SELECT VETERAN_DISCOUNT FROM CUSTOMER_ADD WHERE ID = 3").toDouble();
    };

    ASSERT_TRUE(Rows.Locate("ID", 2));
    Rows.Edit();
    EXPECT_REFUSAL(Store("ВЕТЕРАН", 60), "Група ветерани с това име вече");
    EXPECT_REFUSAL(Store(" ", 60), "Не е въведено наименование на група");
    EXPECT_REFUSAL(Store("Инвалиди", 101), "Въведете я отново");
    Answers.Click("No");
    Store("Инвалиди", 60);
    EXPECT_EQ(There("SELECT DEFAULT_DISCOUNT FROM VETERAN_GROUP WHERE NAME = 'Инвалиди'").toDouble(), 60);
    EXPECT_EQ(OfMember(), 100);

    Rows.Edit();
    Answers.Click("Yes");
    Store("Инвалиди", 70);
    EXPECT_EQ(OfMember(), 70);
    EXPECT_EQ(There("SELECT VETERAN_DISCOUNT FROM CUSTOMER_ADD WHERE ID = 16").toDouble(), 100);

    Change("UPDATE VETERAN_GROUP SET DEFAULT_DISCOUNT = 80 WHERE ID = 2"); // changed at another workstation
    Rows.Edit();
    Answers.Click("No");
    Store("Военноинвалиди", 70);
    EXPECT_EQ(
        There("SELECT NAME || ' ' || CAST(DEFAULT_DISCOUNT AS INTEGER) FROM VETERAN_GROUP WHERE ID = 2"),
        "Военноинвалиди 80");
    Rows.Edit();
    Answers.Click("No");
    EXPECT_REFUSAL(Store("Военноинвалиди", 90), "Друго работно място междувременно промени")
        << "of two different changes";
    Rows.Cancel();

    Answers.Click("Yes");
    Answers.CloseWith(mrOk);
    Find<TAction>(Groups, "acDelete")->Execute();
    EXPECT_TRUE(Answers.Seen().last().contains("Съществуват клиенти"));

    Rows.Append();
    Store("Нова", 10);
    EXPECT_EQ(There("SELECT COUNT(*) FROM VETERAN_GROUP").toInt(), 4);
    Answers.Click("Yes");
    Find<TAction>(Groups, "acDelete")->Execute();
    EXPECT_EQ(There("SELECT COUNT(*) FROM VETERAN_GROUP").toInt(), 3);
}

TEST_F(VeteranLists, AGenericNameStandsOnce)
{
    Change("DELETE FROM VETERAN_GENERICA");
    TVeteranGenericaNomForm Names;
    const auto Enter = [&](TAction* Action, const QString& Name, bool IsRefused = false) {
        Answers.Do([&](TForm& Box) {
            EnterText(Box.findChild<QLineEdit*>(), Name);
            Box.CloseWith(mrOk);
        });
        if (IsRefused)
            Answers.CloseWith(mrOk);
        Action->Execute();
    };
    Enter(Names.acAdd, "варфарин");
    Enter(Names.acAdd, "варфарин", true);
    Enter(Names.acAdd, "Варфарин");
    Enter(Names.acEdit, "варфарин", true);
    EXPECT_EQ(Answers.Seen().last(), "Генеричното наименование вече присъства в списъка!");
    Enter(Names.acEdit, "дигоксин");
    EXPECT_EQ(There("SELECT COUNT(*) FROM VETERAN_GENERICA").toInt(), 2);
    Answers.Click("Yes");
    Names.acDelete->Execute();
    EXPECT_EQ(There("SELECT MAX(GENERICA) FROM VETERAN_GENERICA").toString(), "варфарин");
}

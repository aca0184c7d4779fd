#include "Platform/files/Files.h"
#include "Src/core/DailyLog.h"
#include "Src/core/database/DatabaseSchema.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/SalesTotalInfo.h"
#include "Src/core/TextRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/Users.h"
#include "Tests/Support/Pharmacy.h"

#include <QFile>

namespace {

using Services = TPharmacyTest;

} // namespace

TEST_F(Services, KnowTheSchema)
{
    EXPECT_TRUE(TableExists("SALE"));
    EXPECT_FALSE(TableExists("sale"));
    EXPECT_TRUE(FieldExists("SALE", "payment_type_id"));
    EXPECT_FALSE(FieldExists("SALE", "PAYMENT"));
    EXPECT_EQ(GetTableFieldNames("LOGIN_STATS"), QStringList({"RN", "LOGIN_TIME", "LOGOUT_TIME"}));
}

TEST_F(Services, ReadLinesOfTextColumns)
{
    const auto Rows = OpenQuery(R"(SELECT NAME
                                   FROM (SELECT 1 N, 'а' || ASCII_CHAR(13) || ASCII_CHAR(10) || 'б' NAME
                                     FROM DUMMY UNION SELECT 2, 'в' FROM DUMMY UNION SELECT 3, NULL FROM DUMMY)
                                   ORDER BY N)");
    Rows->Next();
    QStringList Lines;
    AddFieldLinesToStrings(*Rows, "NAME", Lines);
    EXPECT_EQ(Lines, QStringList{"в"});
    AddFieldLinesToStrings(*Rows, "NAME", Lines, true);
    EXPECT_EQ(Lines, QStringList({"в", "а", "б", "в"}));
}

TEST_F(Services, FindPharmacists)
{
    int ID = 0;
    QString Name;
    EXPECT_TRUE(FindUserByUIN("0300010012", ID, Name));
    EXPECT_EQ(ID, 12);
    EXPECT_FALSE(FindUserByUIN("0", ID, Name));
    EXPECT_EQ(GetUserNameByUIN("0300010013", 11), "Елена Димитрова");
    EXPECT_EQ(GetUserNameByUIN("", 11), "Мария Петрова");
    Change(R"(UPDATE SALE
              SET USER_ID = 12
              WHERE ID IN (SELECT FIRST 2 ID FROM PRESCRIPTION_SALE ORDER BY ID DESC))");
    Change(R"(UPDATE PRESCRIPTION_SALE
              SET PHARMACIST_UIN = IIF(ID = (SELECT MAX(ID) FROM PRESCRIPTION_SALE), '', '07')
              WHERE ID IN (SELECT FIRST 2 ID FROM PRESCRIPTION_SALE ORDER BY ID DESC))");
    SetCurrentUser(12);
    EXPECT_EQ(GetLastPharmacistUINOfCurrentUser(), "07");
    SetCurrentUser(-1);
}

TEST(DailyLog, HasAFileForEachDay)
{
    const auto Before = ProgramClock;
    ProgramClock = [] { return QDateTime(QDate(2024, 3, 5), QTime(23, 59)); };
    QFile::remove(GetDailyLogFileName());
    WriteDailyLog("едно");
    WriteDailyLog("две");
    EXPECT_TRUE(GetDailyLogFileName().endsWith("/Logs/Test_Src_core2024-03-05.log"));
    EXPECT_EQ(ReadFile(GetDailyLogFileName()).count("\r\n"), 2);
    ProgramClock = [] { return QDateTime(QDate(2024, 3, 6), QTime(0, 0)); };
    EXPECT_FALSE(QFile::exists(GetDailyLogFileName()));
    ProgramClock = Before;
}

TEST_F(Services, AddUpWhatACustomerPays)
{
    TSalesTotalInfo Totals;
    const auto Sum = [&](bool OneCustomer) {
        AppOptions->AdvancedOptions()->SetClearTotalSaleValueOnClientChange(OneCustomer);
        Totals.Clear();
        Totals.AddSaleAmount(2, false, false, 10);
        Totals.AddSaleAmount(2, true, true, 5);
        Totals.AddSaleAmount(3, false, true, 1);
        return Totals.Sum();
    };
    EXPECT_EQ(Sum(false), 16);
    EXPECT_EQ(Totals.Prescription(), 5);
    EXPECT_EQ(Totals.CustomerID(), -1);
    EXPECT_FALSE(Totals.TimerLastSalesTotalInfo.isActive());
    EXPECT_EQ(Sum(true), 1);
    EXPECT_EQ(Totals.CustomerName(), There("SELECT NAME FROM CUSTOMER WHERE ID = 3"));
    EXPECT_TRUE(Totals.TimerLastSalesTotalInfo.isActive());
}

TEST(Texts, AreClassifiedAndFound)
{
    for (const auto& [Text, Class] : {std::pair("123", 1), {"12-3", 1}, {"ABC", 0}, {"A1", 2}, {"", 2}})
        EXPECT_EQ(ClassifyNumericText(Text), Class) << Text;
    for (const auto& [Address, Is] :
         {std::pair("10.0.0.5", false), {"192.168.1.10", true}, {"100.1.1.1", true}, {"", true}})
        EXPECT_EQ(IsNotNet10Address(Address), Is) << Address;
    EXPECT_EQ(IndexOfText({"x", "абв", "АБВ"}, "АБВ", false), 1);
    EXPECT_EQ(IndexOfText({"x", "абв", "АБВ"}, "АБВ", true), 2);
    EXPECT_EQ(IndexOfText({"x"}, "АБВ", false), -1);
    EXPECT_TRUE(FileNameInList("C:\\Zaqvki\\А.avd", {"/tmp/b", "/tmp/а.AVD"}));
    EXPECT_EQ(CleanCaption(" &Печат: "), "Печат");
}

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/ProgramClock.h"
#include "Src/nzok-lists/files/ApplyFundList.h"
#include "Src/nzok-lists/medicines/MedicineMerge.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QScopedValueRollback>
#include <QTemporaryDir>

namespace {

class MedicineList : public TOpenPharmacyTest {
protected:
    MedicineList() { Change("DELETE FROM NHIF_ART_NZOK_NAME_HIST"); }

    // A row of the fund's file, with the values that these tests need.
    static QString Row(const QString& Code, const QString& Name, int PerPack, const QString& Price,
                       const QString& Form = "Таблетка", const QString& CommonCode = {})
    {
        return QString("C08|амлодипин|%1|%2|Велмордис|5 мг|х %3|%3|%5||1|0|1|0| 4.20|0|1|%4|1.10|0|%6|")
            .arg(Code, Name)
            .arg(PerPack)
            .arg(Price, Form, CommonCode);
    }
    QString Apply(const QString& Name, const QStringList& Rows, TNZOKUpdateType Type = ukDrugs)
    {
        const QString FileName = Folder.filePath(Name);
        WriteFile(FileName,
                  [&](QIODevice& File) { WriteAll(File, ToWin1251(Rows.join("\r\n") + "\r\nEOF")); });
        return ApplyFundList(Type, FileName).join('\n');
    }
    QString Of(const char* Columns, const QString& Code)
    {
        return There(
                   QString(
                       "SELECT %1 FROM ARTICLE_NZOK N JOIN ARTICLE A ON A.ID = N.ID WHERE N.NZOK_CODE = '%2'")
                       .arg(Columns, Code))
            .toString();
    }
    int InPeriod(const QString& Where)
    {
        return RowsOf("NHIF_ART_NZOK_HIST H JOIN NHIF_PERIOD P ON P.ID = H.NHIF_PERIOD_ID "
                      "WHERE P.START_DATE = '2031-03-01' AND " +
                      Where);
    }

    const QTemporaryDir Folder;
};

} // namespace

TEST_F(MedicineList, ChangesPricesAndActivityAndLeavesThePharmacysOwnColumns)
{
    Change("UPDATE ARTICLE SET DEFAULT_DISCOUNT = 3, SHELF_ID = 4 WHERE ID = 29");
    Change("INSERT INTO NZOK_INACTIVE_AFTER_DATE VALUES ('CF101')");
    const QString OldPrice = Of("MAX_PRICE", "CF101");
    const int Known = RowsOf("ARTICLE_NZOK");
    EXPECT_TRUE(Apply("DrugsNew-01-03-2031.ndu", {Row("CF101", "Корвизанта", 30, "7.10"), "EOF|"})
                    .contains("1 записа"));

    EXPECT_EQ(Of("MAX_PRICE || ' ' || REINBURSEMENT || ' ' || IS_DIVISIBLE", "CF101"), "7.1000 4.2000 T");
    EXPECT_EQ(Of("MAX_PRICE_OLD", "CF101"), OldPrice);
    EXPECT_EQ(Of("A.CYR_NAME || ' ' || CAST(A.DEFAULT_DISCOUNT AS INTEGER) || ' ' || A.SHELF_ID", "CF101"),
              "КОРВИЗАНТА ТАБЛЕТКА 5 МГ Х 30 3 4");
    EXPECT_EQ(Of("IS_ACTIVE", "CF102"), "F");
    EXPECT_EQ(RowsOf("ARTICLE_NZOK WHERE IS_ACTIVE = 'T'"), 1);
    EXPECT_EQ(InPeriod("IS_ACTIVE = 'T' AND NZOK_CODE = 'CF101' AND MAX_PRICE = 7.1"), 1);
    EXPECT_EQ(InPeriod("IS_ACTIVE = 'F'"), Known - 1);
    EXPECT_EQ(RowsOf("NZOK_INACTIVE_AFTER_DATE"), 0);
    EXPECT_EQ(There("SELECT FULL_NAME FROM NHIF_ART_NZOK_NAME_HIST").toString(),
              "Корвизанта 5 мг х 30 Таблетка");

    // There is a second list for the same half-month.
    KeepsArticleNames.Write(true);
    Apply("DrugsNew-02-03-2031.ndu", {Row("CF102", "Друго име", 30, "9.90", "Таблетка", "3311")});
    EXPECT_EQ(Of("A.CYR_NAME", "CF102"), "Корвизанта 10 мг табл. х 30");
    EXPECT_EQ(InPeriod("IS_ACTIVE = 'T' AND NZOK_CODE = 'CF102' AND MAX_PRICE = 9.9"), 1);
    EXPECT_EQ(InPeriod("IS_ACTIVE = 'F' AND NZOK_CODE = 'CF101'"), 1);
    EXPECT_EQ(InPeriod("TRUE"), Known);
    EXPECT_EQ(RowsOf("NHIF_MAPPING WHERE NZOK_CODE = 'CF102' AND CPR_CODE = '3311'"), 1);
    EXPECT_EQ(There("SELECT LIST(NZOK_CODE) FROM NHIF_ART_NZOK_NAME_HIST").toString(), "CF102");
}

TEST_F(MedicineList, BringsNewMedicinesAndNewPacksAndNamesThoseThatCannotBe)
{
    const QScopedValueRollback Today(ProgramClock,
                                     std::function([] { return QDateTime(QDate(2031, 3, 1), QTime(8, 0)); }));
    // Seven tablets can't be divided into the three blisters that the article has in a pack.
    const QString Lines = Apply(
        "DrugsNew-01-03-2031.ndu",
        {Row("ZZ001", "Нововелда", 14, "5.00", "Дъвчаща таблетка"), Row("CF101", "Корвизанта", 60, "7.10"),
         Row("CF102", "Корвизанта", 7, "8.00"), Row("CF110", "Еналвиста", 28, "4.70", "Филмирана таблетка")});
    EXPECT_TRUE(Lines.startsWith("CF102 КОРВИЗАНТА ТАБЛЕТКА 5 МГ Х 7: Въведените")) << Lines.toStdString();
    const auto Measures = [&](const char* Code) {
        return There(
                   QString(
                       "SELECT LIST(MN.NAME || ' ' || M.FACTOR, ', ') FROM MEASURE M "
                       "JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID "
                       "JOIN ARTICLE_NZOK N ON N.ID = M.ARTICLE_ID WHERE N.NZOK_CODE = '%1' AND M.IS_ATOMIC = 'T'")
                       .arg(Code))
            .toString()
            .toStdString();
    };
    EXPECT_EQ(Measures("ZZ001"), "Дъвчаща таблетка 14");
    EXPECT_EQ(Of("IS_ACTIVE || A.IS_SALABLE || A.IS_MEDICINE || A.WITH_PRESCRIPTION_ONLY", "ZZ001"), "TTTT");
    EXPECT_EQ(Measures("CF101"), "Таблетка 60");
    EXPECT_EQ(Measures("CF110"), "Филмирана таблетка 28");
    EXPECT_EQ(Measures("CF102"), "Таблетка 30");
    EXPECT_EQ(Of("IS_ACTIVE", "CF102"), "F"); // not sold until the pharmacy has settled its stock
    EXPECT_EQ(InPeriod("NZOK_CODE = 'ZZ001' AND IS_ACTIVE = 'T'"), 1);
}

TEST_F(MedicineList, GivesAHalfMonthItsNamesAlone)
{
    const QString Price = Of("MAX_PRICE", "CF101");
    Apply("DrugsNew-01-03-2031.ndu", {Row("CF101", "Корвизанта", 30, "7.10")}, ukDrugNames);
    EXPECT_EQ(RowsOf("NHIF_ART_NZOK_NAME_HIST WHERE TRADE_NAME = 'Корвизанта'"), 1);
    EXPECT_EQ(Of("MAX_PRICE", "CF101"), Price);
    EXPECT_FALSE(General.NZOKLastUpdateDrugs().isValid());
}

#pragma once

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/Books.h"
#include "Tests/Support/TestDatabase.h"

#include <gtest/gtest.h>

// Base of tests for the program's windows and records. The data module works on a copy of the sample
// pharmacy, Answers answers modal windows, and Pharmacy.Transaction() is another workstation's. At its end
// each test checks that the books balance.
class TPharmacyTest : public testing::Test {
protected:
    TPharmacyTest()
    {
        Module.MainDatabase.PatienceSeconds = 1;
        Module.Connect(Pharmacy.Path(), "SYSDBA", {});
        InstallMessages();
    }

    ~TPharmacyTest() override { EXPECT_EQ(FaultsInBooks(Pharmacy.Database()).join('\n'), ""); }

    QVariant There(const QString& Sql) { return FirstValue(Pharmacy.Transaction(), Sql); }
    int RowsOf(const QString& From) { return There("SELECT COUNT(*) FROM " + From).toInt(); }
    int Left(int LotID)
    {
        return There(QString("SELECT QUANTITY_LEFT FROM DELIVERY_ITEM WHERE ID = %1").arg(LotID)).toInt();
    }
    static void Change(const QString& Sql, const TParams& Params = {})
    {
        ChangeDatabase({}, [&] { ExecSQL(Sql, Params); });
    }
    // Leaves so many units in the chosen lots (L), as if the delivery had brought more or less.
    static void LeaveInLots(int Units, const QString& Where, TParams Params = {})
    {
        Params.append({"LEFT", Units});
        Change(
            "UPDATE DELIVERY_ITEM L SET QUANTITY = QUANTITY - QUANTITY_LEFT + :LEFT, QUANTITY_LEFT = :LEFT WHERE " +
                Where,
            Params);
    }

    TTestDatabase Pharmacy;
    const TAppOptionsOwner Options = OpenAppOptions(Pharmacy.Path() + ".ini");
    TDM Module;
    TAnswers Answers;
};

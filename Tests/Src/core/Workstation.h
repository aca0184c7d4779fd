#pragma once

#include "Src/core/ChangeDatabase.h"
#include "Src/core/DatabaseRoutines.h"
#include "Src/core/DataModule.h"
#include "Tests/Support/TestDatabase.h"

#include <gtest/gtest.h>

// A workstation on its own copy of the sample pharmacy. "There" is another one.
class TWorkstationTest : public testing::Test {
protected:
    TWorkstationTest()
    {
        LockPauseMs = 1;
        Module.Connect(Pharmacy.Path(), "SYSDBA", {});
    }

    QVariant There(const QString& Sql) { return FirstValue(Pharmacy.Transaction(), Sql); }
    static void Change(const QString& Sql, const TParams& Params = {})
    {
        ChangeDatabase({}, [&] { ExecSQL(Sql, Params); });
    }

    TTestDatabase Pharmacy;
    TDM Module;
};

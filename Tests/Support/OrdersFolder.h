#pragma once

#include "Src/core/workstation/AppOptions.h"

#include <QDir>
#include <QLockFile>

// Reserves the folder of orders for a test, finds it empty and leaves it so. It lies beside the program, so
// all test programs share it.
class TOrdersFolder {
public:
    TOrdersFolder() : FAlone(TAppOptions::OrdersFolder() + ".lock")
    {
        FAlone.setStaleLockTime(0); // other tests wait, however long this one takes
        FAlone.lock();
        Clear();
    }
    ~TOrdersFolder() { Clear(); }

private:
    static void Clear() { QDir(TAppOptions::OrdersFolder()).removeRecursively(); }

    QLockFile FAlone;
};

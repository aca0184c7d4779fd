#pragma once

#include "Src/core/workstation/AppOptions.h"

#include <QDir>
#include <QLockFile>

// The folder of orders lies beside the program, so all test programs share it. Whoever has this works there
// alone, finds it empty and leaves it so.
class TOrdersFolder {
public:
    TOrdersFolder() : FAlone(TAppOptions::OrdersFolder() + ".lock")
    {
        FAlone.setStaleLockTime(0); // however long a test takes, nobody else comes in
        FAlone.lock();
        Clear();
    }
    ~TOrdersFolder() { Clear(); }

private:
    static void Clear() { QDir(TAppOptions::OrdersFolder()).removeRecursively(); }

    QLockFile FAlone;
};

#include "Tests/Support/TestDatabase.h"

#include "Platform/values/Errors.h"

#include <QFile>

TTestDatabase::TTestDatabase()
{
    Check(QFile::copy(TAVORIN_BUILD_DIR "/sample.fdb", FPath), "The sample pharmacy can't be copied");
    FDatabase.Connect(FPath);
}

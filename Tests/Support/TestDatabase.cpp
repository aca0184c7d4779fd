#include "Tests/Support/TestDatabase.h"

#include "Platform/values/Errors.h"
#include "Tests/Folders.h"

#include <QFile>

TTestDatabase::TTestDatabase()
{
    Check(QFile::copy(BuildPath("sample.fdb"), FPath), "The sample pharmacy can't be copied");
    FDatabase.Connect(FPath);
}

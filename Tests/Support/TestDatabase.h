#pragma once

#include "Platform/db/Database.h"

#include <QTemporaryDir>

// A copy of the sample pharmacy for one test, made in
// milliseconds. A second workstation is a second connection:
//
//     TTestDatabase Pharmacy;
//     TDatabase Second;
//     Second.Connect(Pharmacy.Path());
class TTestDatabase {
public:
    TTestDatabase();

    const QString& Path() const { return FPath; }
    TDatabase& Database() { return FDatabase; }
    TTransaction& Transaction() { return FTransaction; }

private:
    QTemporaryDir FFolder;
    QString FPath = FFolder.filePath("TAVORIN.GDB");
    TDatabase FDatabase;
    TTransaction FTransaction{FDatabase};
};

#include "Platform/db/DatabaseError.h"
#include "Platform/grid/Grid.h"
#include "Src/core/database/BackupTasks.h"
#include "Tests/Support/Pharmacy.h"

#include <QFileInfo>

using DataModule = TPharmacyTest;

TEST_F(DataModule, GivesEveryInvoiceItsOwnNumber)
{
    const qint64 First = Module.GetNextInvoiceNo();
    Module.RollbackRetaining(); // the sale came to nothing, the number is gone
    EXPECT_EQ(Module.GetNextInvoiceNo(), First + 1);
    EXPECT_EQ(There("SELECT INVOICE_NO FROM SP_GET_NEXT_INVOICE_NO"), First + 2);
    EXPECT_THROW(Module.GetNextInvoiceNo(), EDatabaseError) << "another workstation never ends its drawing";
    Pharmacy.Transaction().Commit();
    EXPECT_EQ(Module.GetNextInvoiceNo(), First + 3);
}

TEST_F(DataModule, ExportsAGridInTheFormatOfTheFileName)
{
    const auto Rows = OpenQuery("SELECT ID, NAME FROM ARTICLE_GROUP");
    TGrid Grid({{"NAME", "Наименование", 20}});
    Grid.SetDataSet(Rows.get());
    const QString Base = Pharmacy.Path();
    Answers.Choose({});
    EXPECT_FALSE(Module.ExportGridToFile(Grid));
    for (const auto& [Asked, Written] : {std::pair(".csv", ".csv"), {".HTM", ".HTM"}, {"", ".xls"}}) {
        Answers.Choose({Base + "x" + Asked});
        EXPECT_TRUE(Module.ExportGridToFile(Grid));
        EXPECT_GT(QFileInfo(Base + "x" + Written).size(), 0) << Written;
    }
}

TEST_F(DataModule, BackupsOfTheStationsFollowEachOther)
{
    EXPECT_EQ(GetBackupTaskID("A"), -1);
    for (const auto& [Station, Time] :
         {std::pair("A", QTime(10, 0)), {"B", QTime(10, 15)}, {"C", QTime(10, 30)}}) {
        int ID = 0;
        ChangeDatabase({},
                       [&] { ID = InsertBackupTask(Station, "D:\\Backup\\", GetNextDefaultBackupTime()); });
        EXPECT_EQ(GetBackupTaskTime(ID), Time);
        EXPECT_EQ(GetBackupTaskID(Station), ID);
    }
    Change("UPDATE BACKUP_TASK SET BACKUP_TIME = '23:50' WHERE STATION_ID = 'A'");
    EXPECT_EQ(GetNextDefaultBackupTime(), QTime(0, 5));

    ExecSQL("UPDATE ARTICLE_GROUP SET NAME = 'още не' WHERE ID = 1");
    RecordBackupResult(GetBackupTaskID("B"), Pharmacy.Path());
    Module.RollbackRetaining();
    EXPECT_EQ(There("SELECT LAST_BACKUP_INFO FROM BACKUP_TASK WHERE STATION_ID = 'B'").toLongLong(),
              QFileInfo(Pharmacy.Path()).size());
    EXPECT_NE(There("SELECT NAME FROM ARTICLE_GROUP WHERE ID = 1"), "още не");
    RecordBackupResult(-1, QString(600, 'x')); // whatever goes wrong there, the backup is made
    EXPECT_FALSE(GetStationID().isEmpty());
    EXPECT_EQ(GetStationID(), GetStationID());
}

#include "Library/system/Computer.h"
#include "Platform/grid/Grid.h"
#include "Src/core/database/BackupTasks.h"
#include "Tests/Support/Pharmacy.h"

#include <QFileInfo>

using DataModule = TPharmacyTest;

TEST_F(DataModule, GivesEveryInvoiceItsOwnNumber)
{
    const qint64 First = Module.GetNextInvoiceNo();
    const auto FailedInvoice = [&] {
        EXPECT_EQ(Module.GetNextInvoiceNo(), First + 1);
        throw EError("не");
    };
    EXPECT_THROW(ChangeDatabase({}, FailedInvoice), EError);
    EXPECT_EQ(There("SELECT INVOICE_NO FROM SP_GET_NEXT_INVOICE_NO"), First + 1) << "a gap in the numbers";
    EXPECT_THROW(Module.GetNextInvoiceNo(), ELocked) << "another workstation never ends its drawing";
    Pharmacy.Transaction().Commit();
    EXPECT_EQ(Module.GetNextInvoiceNo(), First + 2);
}

TEST_F(DataModule, ExportsAGridInTheFormatOfTheFileName)
{
    const auto Rows = OpenQuery("SELECT ID, NAME FROM ARTICLE_GROUP");
    TGrid Grid({{"NAME", "Наименование", 20}});
    Grid.SetDataSet(Rows.get());
    const QString Base = Pharmacy.Path();
    Answers.Choose({});
    EXPECT_FALSE(Module.ExportGridToFile(Grid));
    const struct {
        const char *Asked, *Written, *Holds;
    } Cases[] = {{".csv", ".csv", "\r\n"},
                 {".HTM", ".HTM", "<table"},
                 {".rtf", ".rtf", "{\\rtf"},
                 {"", ".xls", "\xD0\xCF\x11\xE0"}};
    for (const auto& Case : Cases) {
        Answers.Choose({Base + "x" + Case.Asked});
        EXPECT_TRUE(Module.ExportGridToFile(Grid));
        QFile File(Base + "x" + Case.Written);
        ASSERT_TRUE(File.open(QIODevice::ReadOnly)) << Case.Written;
        const QByteArray Bytes = File.readAll();
        EXPECT_TRUE(Bytes.contains(Case.Holds)) << Case.Written;
        for (const auto& Other : std::span(Cases).subspan(1))
            EXPECT_EQ(Bytes.contains(Other.Holds), &Other == &Case)
                << Case.Written << " as " << Other.Written;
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

    const auto FailedUnit = [&] {
        ExecSQL("UPDATE ARTICLE_GROUP SET NAME = 'още не' WHERE ID = 1");
        RecordBackupResult(GetBackupTaskID("B"), Pharmacy.Path());
        throw EError("не");
    };
    EXPECT_THROW(ChangeDatabase({}, FailedUnit), EError);
    EXPECT_EQ(There("SELECT LAST_BACKUP_INFO FROM BACKUP_TASK WHERE STATION_ID = 'B'").toLongLong(),
              QFileInfo(Pharmacy.Path()).size());
    EXPECT_NE(There("SELECT NAME FROM ARTICLE_GROUP WHERE ID = 1"), "още не");
    RecordBackupResult(-1, QString(600, 'x')); // must not raise, since the backup itself is made
    EXPECT_TRUE(GetStationID().startsWith(GetComputerNameText()));
    EXPECT_TRUE(GetStationID().endsWith(QSysInfo::machineUniqueId())) << "computers may share a name";
}

#include "Library/exchange/DatasetXML.h"
#include "Platform/data/MemTable.h"
#include "Platform/files/Files.h"

#include <QDir>
#include <QTemporaryDir>

#include <gtest/gtest.h>

TEST(DatasetXML, WritesFieldsThatHoldSomething)
{
    TMemTable Sales({{"NAME", TFieldType::Memo},
                     {"PRICE", TFieldType::Currency},
                     {"EMPTY", TFieldType::String, 10},
                     {"MISSING", TFieldType::Integer},
                     {"SOLD", TFieldType::DateTime}});
    Sales.Open();
    Sales.AppendRow({"Аспирин\r\n<C>\nтабл.", Currency(12.5), "", QVariant(),
                     QDateTime(QDate(2024, 3, 5), QTime(14, 7, 9))});
    Sales.Close();
    EXPECT_EQ(DatasetToXMLText(Sales),
              "<?xml version=1.0 encoding=win1251>\r\n<Document>\r\n<ROW> <NAME>Аспирин <C> табл.</NAME> "
              "<PRICE>12.5</PRICE> <SOLD>05.03.2024 14:07</SOLD></ROW>\r\n</Document>\r\n");
}

TEST(DatasetXML, SplitsLongListsIntoNumberedFiles)
{
    TMemTable List({{"NO", TFieldType::Integer}});
    List.Open();
    for (int No = 1; No <= 5; ++No)
        List.AppendRow({No});
    for (const auto& [RecordsPerFile, Sizes] : {std::pair(2, QList{2, 2, 1}), {5, {5}}, {0, {5}}}) {
        QTemporaryDir Folder;
        int Counter = 3;
        DatasetToXMLFiles(List, Folder.filePath("list.xml"), RecordsPerFile, Counter);
        EXPECT_EQ(Counter, 3 + Sizes.size());
        EXPECT_EQ(QDir(Folder.path()).entryList(QDir::Files).size(), Sizes.size());
        for (int At = 0; At < Sizes.size(); ++At)
            EXPECT_EQ(ReadFile(Folder.filePath(QString("list(%1).xml").arg(3 + At))).count("<ROW>"),
                      Sizes[At]);
    }
}

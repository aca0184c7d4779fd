#include "Src/core/files/ExcelExport.h"
#include "Platform/files/Files.h"
#include "Tests/Support/Pharmacy.h"
#include "Tests/Support/Workbook.h"

#include <QBuffer>

using ExcelExport = TPharmacyTest;

TEST_F(ExcelExport, AQueryGoesAsTextsUnderItsFieldNames)
{
    const auto Rows = OpenQuery("SELECT ID, '0123' CODE, NAME FROM SHELF WHERE ID = 1");
    const QString File = Pharmacy.Path() + ".xls";
    EXPECT_FALSE(ExportQueryToExcel(*Rows, {}, File, {"ID", "CODE", "NAME"}));
    EXPECT_FALSE(QFile::exists(File));
    ASSERT_TRUE(ExportQueryToExcel(*Rows, {}, File, {"ID"}));
    EXPECT_EQ(TWorkbook(ReadFile(File)).Cells.values(), QVariantList({"CODE", "NAME", "0123", "Общ"}));
}

TEST_F(ExcelExport, ABareSheetByteForByte)
{
    QBuffer Sheet;
    Sheet.open(QIODevice::WriteOnly);
    WriteXLSBegin(Sheet, 7);
    WriteXLSNumber(Sheet, 1, 2, 1.5);
    WriteXLSText(Sheet, 3, 4, "Яa");
    EXPECT_REFUSAL(WriteXLSText(Sheet, 0, 0, QString(70000, 'x')),
                   "Текстът е твърде дълъг за клетка на Excel");
    WriteXLSEnd(Sheet);
    EXPECT_EQ(Sheet.data(), QByteArray::fromHex("0908 0800 0000 1000 0700 0000"
                                                "0302 0e00 0200 0100 0000 000000000000f83f"
                                                "0402 0a00 0400 0300 0000 0200 df61"
                                                "0a00 0000"));
}

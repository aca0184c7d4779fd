#include "Src/core/files/RowFile.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Published.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/files/RowReaders.h"
#include "Tests/Support/Pharmacy.h"

#include <QTemporaryDir>

class TNamedUnit : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(QString, NAME)
    PUBLISHED(QString, SHORT_NAME)
};

namespace {

class RowFiles : public TPharmacyTest {
protected:
    QString Written(const QString& Text)
    {
        const QString FileName = Folder.filePath("rows.txt");
        WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, ToWin1251(Text)); });
        return FileName;
    }

    const QTemporaryDir Folder;
};

QString Shown(const QVariant& Value)
{
    if (Value.isNull() || (Value.typeId() == QMetaType::QDate && !Value.toDate().isValid()))
        return "null";
    return Value.typeId() == qMetaTypeId<Currency>() ? Value.value<Currency>().ToString() : Value.toString();
}

// The values of all good rows, and the numbers of the bad ones, each after a "!".
std::string Read(TRowReader& Reader, std::vector<TRowValue> Values, int MinEntries = 0)
{
    QStringList Rows;
    TRowFile File{"rows.txt", "", std::move(Values), [&](TRow& Row) {
                      QStringList Texts;
                      for (const QVariant& Value : Row.Values())
                          Texts += Shown(Value);
                      Rows += Texts.join(',');
                  }};
    File.MinEntries = MinEntries;
    const TRowFaults Checked = CheckRows(Reader, File);
    EXPECT_TRUE(Rows.isEmpty());
    const TRowFaults Taken = TakeRows(Reader, File);
    EXPECT_EQ(Taken.ToText(), Checked.ToText());
    EXPECT_EQ(Taken.Rows, Rows.size());
    for (const TRowFault& Fault : Taken.List)
        Rows += '!' + QString::number(Fault.RowNo);
    return Rows.join(' ').toStdString();
}

} // namespace

TEST_F(RowFiles, AreReadAsEachProgramWritesThem)
{
    TTaggedRows Tagged(Written("<?xml?><DATA>\r\n<ROW><N>7</N><name>x</name><NAME>АСПИРИН \"C\"</NAME>\r\n"
                               "<D>31.12.2026</D><F>True</F></ROW>\r\n<ROW><NAME></NAME><F>fa</F></ROW>\r\n"
                               "<ROW><N>7a</N></ROW><ROW><D>30.02.2026</D></ROW></DATA>"));
    EXPECT_EQ(Read(Tagged, {{"#", "NO"},
                            {"N", "N", vkInteger},
                            {"NAME", "NAME", vkText, 9},
                            {"D", "D", vkDate},
                            {"F", "F", vkFlag}}),
              "1,7,АСПИРИН \",2026-12-31,true 2,null,null,null,false !5 !5");

    TTaggedRows Codes(Written("<A>AF1</A> <A></A><A>AF2</A>"), "A");
    EXPECT_EQ(Read(Codes, {{".", "CODE"}}), "AF1 null AF2");

    TTaggedLines Framed(
        Written("<?XML version=1.0 encoding=win1251>\r\n<Document>\r\n<ID>3</ID><P>1.5</P>\r\n"
                "<ID>4</ID>\r\n</Document>\r\n"));
    EXPECT_EQ(Read(Framed, {{"ID", "", vkInteger}, {"P", "", vkMoney}}), "3,1.5 4,null");

    // Files that were cut off between two rows.
    TTaggedRows CutRows(Written("<DATA><ROW><N>7</N></ROW>"));
    EXPECT_EQ(Read(CutRows, {{"N", "N", vkInteger}}), "7 !1");
    TTaggedLines CutLines(Written("<?XML version=1.0 encoding=win1251>\r\n<Document>\r\n<ID>3</ID>\r\n"));
    EXPECT_EQ(Read(CutLines, {{"ID", "", vkInteger}}), "3 !3");

    TSeparatedLines Separated(
        Written("A10|\"a|\"\"b\"\"\"|12.30|1|\r\nA11|c|x|0\r\n\r\nA12|d||1\r\nA13|e|2\r\n"
                "A14|f|3|0|\r\nEOF|\r\n"),
        '|');
    EXPECT_EQ(Read(Separated, {{"1", ""}, {"2", ""}, {"3", "", vkMoney}, {"4", "", vkFlag}}, 4),
              "A10,a|\"b\",12.3,true A14,f,3,false !2 !4 !5");

    TTabbedLines Tabbed(
        Written("EOF\r\nID\tNAME\tDATE\r\n1\t a \t20261231\r\n2\tb\t20261331\t\r\n3\r\n\tc\t\r\neof"));
    EXPECT_EQ(Read(Tabbed, {{"0", "", vkInteger}, {"1", "", vkTrimmed}, {"2", "", vkDate}}, 4),
              "1,a,2026-12-31 2,b,null !5 !6");

    TXMLRows Attributes(
        Written("<?xml version='1.0' encoding='windows-1251'?><DATA><A ID='1' N='А&amp;Б' P='2,5'/>"
                "<A ID='' N='x' P='1'/><B ID='3'/></DATA>"));
    EXPECT_EQ(Read(Attributes, {{"ID", "", vkInteger}, {"N", ""}, {"P", "", vkNumber, 0, 0}}),
              "1,А&Б,2.5 3,,0 !2");
}

TEST_F(RowFiles, GoIntoATableOrIntoRecordsAsOneUnitOfWork)
{
    TSeparatedLines Rows(Written("1001|флакон\r\n0|без номер\r\n1002|спринцовка\r\n"), '|');
    TRowFile File{"rows.txt",
                  "мерки",
                  {{"1", "ID", vkInteger}, {"2", "NAME"}, {"", "SHORT_NAME"}},
                  IntoTable("MEASURE_NAME"),
                  [](TRow& Row) {
                      Row["SHORT_NAME"] = Row["NAME"].toString().left(3);
                      return Row["ID"].toInt() > 0;
                  }};
    qint64 LastDone = 0;
    ChangeDatabase({}, [&] {
        EXPECT_EQ(TakeRows(Rows, File,
                           [&](qint64 Done, qint64 Total) {
                               EXPECT_LE(Done, Total + 1);
                               LastDone = Done;
                           })
                      .Rows,
                  2);
    });
    EXPECT_GT(LastDone, 0);
    EXPECT_EQ(There("SELECT LIST(SHORT_NAME, ' ') FROM MEASURE_NAME WHERE ID > 1000").toString(), "фла спр");

    // When the database refuses a row, the file isn't to blame: nothing is taken from it.
    EXPECT_THROW(ChangeDatabase({},
                                [&] {
                                    ExecSQL("DELETE FROM MEASURE_NAME WHERE ID = 1001");
                                    TakeRows(Rows, File);
                                }),
                 EError);
    EXPECT_EQ(RowsOf("MEASURE_NAME WHERE ID > 1000"), 2);

    File.Values = {{"2", "NAME"}, {"2", "SHORT_NAME", vkText, 2}};
    File.Rule = {};
    File.Store = AsRecord<TNamedUnit>([](TNamedUnit& Unit) {
        if (Unit.NAME() == "флакон")
            throw ERowFault("вече я има");
        TRecordTable("MEASURE_NAME", {"ID", "NAME", "SHORT_NAME"}).Store(Unit);
    });
    TRowFaults Faults;
    ChangeDatabase({}, [&] { Faults = TakeRows(Rows, File); });
    EXPECT_EQ(RowsOf("MEASURE_NAME WHERE SHORT_NAME IN ('сп', 'бе')"), 2);
    EXPECT_REFUSAL(Faults.Refuse(), "Грешка на ред");
    EXPECT_EQ(Faults.ToText(), "Грешка на ред 1 във файл \"rows.txt\":\r\nвече я има");
}

TEST_F(RowFiles, ThatAreCutOffAreFaulty)
{
    TTaggedRows Rows(Written("<ROW><ID>1</ID></ROW>\r\n<ROW><ID>2</ID"));
    EXPECT_EQ(Read(Rows, {{"ID", "", vkInteger}}), "1 !2");
}

#include "RowFileTest.moc"

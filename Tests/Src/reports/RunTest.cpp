#include "Platform/grid/Grid.h"
#include "Platform/grid/GridFilter.h"
#include "Platform/reports/ReportFiles.h"
#include "Platform/values/CodePages.h"
#include "Src/reports/NomenclatureReport.h"
#include "Tests/Folders.h"
#include "Tests/Src/reports/Catalogue.h"

#include <QDir>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>

namespace {

QString PdfText(const QString& Path)
{
    QProcess Reader;
    Reader.start("pdftotext", {"-layout", Path, "-"});
    EXPECT_TRUE(Reader.waitForFinished()) << qPrintable(Reader.errorString());
    return QString::fromUtf8(Reader.readAllStandardOutput());
}

QString MessageOf(const std::function<void()>& Work)
{
    try {
        Work();
    } catch (const EError& Error) {
        return Error.Message();
    }
    return {};
}

} // namespace

TEST_F(Reports, TheArticleListGoesToAPdfAsTheQueryHasIt)
{
    const QTemporaryDir Folder;
    for (const bool NZOKOnly : {false, true}) {
        Answers.Do([](TForm& Preview) {
            Find<TAction>(Preview, "btnpdf")->Execute();
            Find<TAction>(Preview, "acClose")->Execute();
        });
        Answers.Choose({Folder.filePath("Стоки")});
        TNomenclatureReportContext List(TNomenclatureReportContext::Articles);
        List.NZOKOnly = NZOKOnly;
        PreviewReport("Номенклатура на стоките", &List);
        EXPECT_FALSE(Controller->Context);

        QStringList Printed, Stored;
        static const QRegularExpression Row("(\\d{13}) +([\\d,]+)\n");
        for (auto At = Row.globalMatch(PdfText(Folder.filePath("Стоки.pdf"))); At.hasNext();) {
            const auto Found = At.next();
            Printed += Found.captured(1) + ' ' + Found.captured(2);
        }
        const auto Goods = OpenQuery(QString(R"(SELECT BARCODE1, LAST_DELIVERY_ITEM_SALE_PRICE
                                                FROM ARTICLE A
                                                WHERE (1 = %1 OR EXISTS (SELECT 1 FROM ARTICLE_NZOK N WHERE N.ID = A.ID))
                                                  AND LAST_DELIVERY_ITEM_SALE_PRICE IS NOT NULL
                                                ORDER BY CYR_NAME)")
                                         .arg(NZOKOnly ? 0 : 1));
        for (; !Goods->IsEof(); Goods->Next())
            Stored +=
                Goods->Field(0).AsString() + ' ' + FormatFloat("#,##0.00", Goods->Field(1).AsCurrency());
        EXPECT_GT(Stored.size(), NZOKOnly ? 5 : 100);
        EXPECT_EQ(Printed, Stored);
    }
}

TEST_F(Reports, CancelInTheParametersEndsTheRunWithNothingLeft)
{
    Answers.Click("acCancel");
    EXPECT_THROW(PreviewReport("Стоки от група"), EAbort);
    EXPECT_EQ(TGroupGoodsTempData::Living, 0);

    AppOptions->AdvancedOptions()->SetAutoShowReportParamDialog(true);
    Answers.Click("acConfirm");
    Answers.Do([](TForm& Preview) { EXPECT_GT(Find<TPageView>(Preview, "pvPages")->Pages()->Count(), 0); });
    Answers.Click("acCancel"); // after the preview the parameters are asked for again
    EXPECT_THROW(PreviewReport("Стоки от група"), EAbort);
    EXPECT_EQ(TGroupGoodsTempData::Living, 0);
}

TEST_F(Reports, WhatCantRunSaysWhy)
{
    const int Position = Controller->IndexOfReportName("Оборотна ведомост");
    SetCurrentUser(Stefan);
    EXPECT_EQ(MessageOf([&] { Controller->PreviewReport(Position, false); }),
              "Нямате право на достъп до справка:\r\n\"Оборотна ведомост\"\r\nОбърнете се към вашия "
              "управител, за да "
              "ви даде право.");
    EXPECT_TRUE(MessageOf([&] { Controller->DeleteReport(Position); }).startsWith("Нямате право"));
    EXPECT_TRUE(MessageOf([&] {
                    Controller->AddReport({}, "Друга", {}, false, "Друга", "Ценоразпис");
                }).startsWith("Нямате право"))
        << "the same data under another name";
    SetCurrentUser(Manager);
    EXPECT_TRUE(MessageOf([&] {
                    Controller->PreviewReport(Position, false);
                }).startsWith("Несъществуващ източник на данни \"Оборотна ведомост\""));
    EXPECT_TRUE(
        MessageOf([&] { Controller->PreviewReport(5000, false); }).startsWith("Не съществува справка"));
    EXPECT_EQ(Controller->IndexOfReportName("оборотна ведомост"), -1);

    Change("UPDATE REPORT SET TEMPLATE = 'lits Group' WHERE REPORT_NAME = 'Групи стоки'");
    EXPECT_TRUE(MessageOf([] { PreviewReport("Групи стоки"); }).contains("Ред 1 на бланката"));

    Change(R"(UPDATE REPORT SET TEMPLATE = '"{OldName}"' WHERE REPORT_NAME = 'Номенклатура на стоките')");
    Answers.Click("OK");
    Answers.Click("acClose");
    TNomenclatureReportContext List(TNomenclatureReportContext::Articles);
    PreviewReport("Номенклатура на стоките", &List);
    EXPECT_TRUE(Answers.Seen().first().contains("OldName")) << "else an empty sheet would look like no data";
}

TEST_F(Reports, AMatrixPrinterTakesThePlaceOfTheScreen)
{
    const QTemporaryDir Folder; // has a simulated spooler, which keeps what is printed
    QFile Spooler(Folder.filePath("lp"));
    ASSERT_TRUE(Spooler.open(QIODevice::WriteOnly));
    Spooler.write("#!/bin/sh\necho \"$@\" > $0.words; cat > $0.text\n");
    Spooler.close();
    Spooler.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    const QByteArray Path = qgetenv("PATH");
    qputenv("PATH", Folder.path().toUtf8() + ':' + Path);
    AppOptions->SetPrintToMatrixPrinter(true);
    Controller->PrinterName = "LX-300";
    const auto Groups = OpenQuery("SELECT * FROM ARTICLE_GROUP");
    TNomenclatureReportContext List(TNomenclatureReportContext::Groups, Groups.get());
    PreviewReport("Групи стоки", &List);
    qputenv("PATH", Path);

    QFile Text(Folder.filePath("lp.text")), Words(Folder.filePath("lp.words"));
    ASSERT_TRUE(Text.open(QIODevice::ReadOnly) && Words.open(QIODevice::ReadOnly));
    const QByteArray Printed = Text.readAll();
    EXPECT_TRUE(FromWin1251(Printed).contains("Лекарства без рецепта"));
    EXPECT_TRUE(Printed.startsWith('\x0F') && Printed.endsWith('\x12')) << "in narrow letters";
    EXPECT_TRUE(Words.readAll().contains("-d LX-300"));
}

TEST_F(Reports, APartOfAListSaysWhichItIs)
{
    const auto Rows = OpenQuery("SELECT * FROM SHELF");
    TGrid Shelves({{"NAME", "Рафт", 20}});
    Shelves.SetDataSet(Rows.get());
    Shelves.Filter().SetText("NAME", "ампули");
    Answers.Do([](TForm& Preview) {
        EXPECT_THAT(MatrixText(*Find<TPageView>(Preview, "pvPages")->Pages()).toStdString(),
                    testing::HasSubstr("Рафт: ампули"));
    });
    PreviewList("Рафтове", TNomenclatureReportContext::Shelves, Shelves);
}

// The default layouts find their fields in every list that a window prints.
TEST_F(Reports, TheDefaultLayoutsFitTheirLists)
{
    using TList = TNomenclatureReportContext;
    const struct {
        const char* Name;
        int Kind;
        const char* Sql;
    } Cases[] = {
        {"Номенклатура на стоките", TList::Articles, ""},
        {"Номенклатура на стоките на КВАРНЕЛ Фарма", TList::ArticlesOrvel, "SELECT * FROM ARTICLE_ORVEL"},
        {"Групи стоки", TList::Groups, "SELECT * FROM ARTICLE_GROUP"},
        {"Мерни единици", TList::Measures, "SELECT * FROM MEASURE_NAME"},
        {"Партиди", TList::Parcels,
         "SELECT P.*, A.CYR_NAME FROM PARCEL P INNER JOIN ARTICLE A ON A.ID = P.ARTICLE_ID"},
        {"Рафтове", TList::Shelves, "SELECT * FROM SHELF"},
        {"Доставчици", TList::Suppliers, "SELECT * FROM SUPPLIER"},
        {"Производители", TList::Producers, "SELECT * FROM PRODUCER"},
        {"Клиенти", TList::Customers, "SELECT * FROM CUSTOMER"},
        {"Лекари", TList::Doctors, "SELECT * FROM DOCTOR"},
        {"Списък на видимите разходи", TList::Expenses,
         "SELECT E.*, ET.NAME, E.AMOUNT WITH_VAT FROM EXPENSE E INNER JOIN EXPENSE_TYPE ET ON ET.ID = E.EXPENSE_TYPE_ID"},
    };
    QDir().mkpath(BuildPath("printed"));
    for (const auto& [Name, Kind, Sql] : Cases) {
        const auto Rows = CreateQuery(Sql);
        TList List(Kind, Rows.get());
        Answers.Do([Name = Name](TForm& Preview) {
            TReportPages& Pages = *Find<TPageView>(Preview, "pvPages")->Pages();
            EXPECT_GT(Pages.Count(), 0);
            EXPECT_EQ(Pages.Missing().join(", "), "") << Name;
            SavePdf(Pages, BuildPath("printed") + '/' + Name + ".pdf"); // kept, to be looked at
        });
        PreviewReport(Name, &List);
    }
}

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Platform/files/Files.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/upkeep/ReportEditForm.h"
#include "Src/reports/catalogue/GridReports.h"
#include "Src/reports/catalogue/ReportsMenu.h"
#include "Src/reports/catalogue/ReportTransfer.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Support/ImpatientUser.h"

#include <QApplication>
#include <QMenu>
#include <QPlainTextEdit>
#include <QScopedValueRollback>
#include <QScopeGuard>
#include <QTemporaryDir>

namespace {

struct Catalogue : TOpenPharmacyTest {
    Catalogue()
    {
        InstallReports();
        RegisterReportCatalogue();
    }

    static void Change(const QString& Script)
    {
        ChangeDatabase({}, [&] { ExecuteSQLScript(Script); });
    }

    // The items of a menu as a text: "Group{First,Second(off)},-".
    static QString Outline(const QMenu& Menu)
    {
        QStringList Lines;
        for (const QAction* Action : Menu.actions())
            Lines += (Action->isSeparator() ? "-" : Action->text()) + (Action->isEnabled() ? "" : "(off)") +
                     (Action->menu() ? '{' + Outline(*Action->menu()) + '}' : "");
        return Lines.join(',');
    }

    TReportController Controller{nullptr};
    QTemporaryDir Folder;
};

class TTwiceReadReport : public TAskingReport<TDVRptDialog> {
    void Prepare(const TDVRptDialog&) override
    {
        for (const char* Name : {"First", "Second"})
            AddQuery(Name, "SELECT QUANTITY_LEFT LEFT_OVER FROM DELIVERY_ITEM WHERE ID = 1");
    }
};

class TEndlessReport : public TAskingReport<TDVRptDialog> {
    void Prepare(const TDVRptDialog&) override
    {
        AddQuery("Rows",
                 "SELECT COUNT(*) FROM RDB$TYPES A, RDB$TYPES B, RDB$TYPES C, RDB$TYPES D, RDB$TYPES E");
    }
};

} // namespace

TEST_F(Catalogue, TheMenuFollowsTheTables)
{
    Change(R"(
        DELETE FROM REPORT WHERE IS_STATIC = 'F';
        INSERT INTO REPORT (ID, SORT_NO, MENU_ITEM_NAME) VALUES (901, 1, 'Група');
        INSERT INTO REPORT VALUES (902, 'F', 'Втора', 2, 'Група', 'Няма такъв', 'B', NULL, NULL, 'F');
        INSERT INTO REPORT VALUES (903, 'F', 'Първа', 1, 'Група', 'Номенклатури', 'A', NULL, NULL, 'F');
        INSERT INTO REPORT VALUES (904, 'F', 'Сирак', 0, 'Никоя', 'Изписване', 'C', NULL, NULL, 'F');
        INSERT INTO GR_REPORT VALUES (20001, 'Одит', NULL, NULL, NULL, 'n18_audit');
        INSERT INTO GR_REPORT VALUES (1, 'А', 'Склад', NULL, NULL, 'a');
        INSERT INTO GR_REPORT VALUES (2, 'Б', 'СКЛАД', '', 'Скрита', 'b');
        INSERT INTO N_REPORT_CATEGORY VALUES (2, 'Списъци', 0);
        INSERT INTO REPORT_CATEGORY VALUES ('Номенклатури', 'Списъци');)");
    QMenu Menu;
    Menu.addAction("Редакция");
    FillReportsMenu(Menu);
    Controller.LoadReports();
    const QString Rest =
        ",-,Справки в табличен вид{Склад{А,Б},Общ баланс},-,Редакция,-,СУПТО (Наредба Н18){Одит}";
    EXPECT_EQ(Outline(Menu), "Сирак,Група{Първа,Втора(off)}" + Rest);
    EXPECT_TRUE(Menu.findChild<TAction*>("acReport903")) << "the name under which a favourite is kept";

    AppOptions->AdvancedOptions()->SetOrganizeReportsByCategory(true);
    Controller.LoadReports();
    EXPECT_EQ(Outline(Menu), "Списъци{Група{Първа,Втора(off)}},Други{Сирак}" + Rest);

    const QScopedValueRollback Rights(TAction::IsAllowed, std::function<bool(int)>(HasRight));
    LogIn("Стефан Колев");
    Controller.LoadReports();
    EXPECT_TRUE(Outline(Menu).contains("Общ баланс(off)")) << "he sells, and sees no reports";
}

TEST_F(Catalogue, AReportShowsOneMomentAndThenLetsGoOfIt)
{
    const QString Snapshots = "SELECT COUNT(*) FROM MON$TRANSACTIONS WHERE MON$ISOLATION_MODE = 1";
    RegisterAskingReport<TTwiceReadReport>("Два пъти");
    Answers.Click("acConfirm");
    const auto Data = Controller.CreateReportDataModule("Два пъти", "Два пъти");
    TDataSet &First = *Data->Report.Pipelines()[0].second, &Second = *Data->Report.Pipelines()[1].second;
    First.Open();
    const int Left = First["LEFT_OVER"].AsInteger();
    Change(
        "UPDATE DELIVERY_ITEM SET QUANTITY = QUANTITY + 1, QUANTITY_LEFT = QUANTITY_LEFT + 1 WHERE ID = 1;");

    Data->OpenQueries();
    EXPECT_EQ(Second["LEFT_OVER"].AsInteger(), Left);
    EXPECT_EQ(There(Snapshots), 0);
}

TEST_F(Catalogue, BehindThePreviewTheDialogComesAgainAsItWasLeft)
{
    const QString Name = "Дневник на покупките - счетоводен";
    AppOptions->AdvancedOptions()->SetAutoShowReportParamDialog(true);
    Choose(Answers, {{"dpStartDate", QDate(2026, 3, 2)}, {"dpEndDate", QDate(2026, 3, 9)}});
    Answers.Click("acClose"); // closes the preview
    Answers.Do([](TForm& Dialog) {
        EXPECT_EQ(Find<TDVObjectDateTimePicker>(Dialog, "dpStartDate")->date(), QDate(2026, 3, 2));
        EXPECT_EQ(Find<TDVObjectDateTimePicker>(Dialog, "dpEndDate")->date(), QDate(2026, 3, 9));
        EXPECT_TRUE(Dialog.findChild<QCheckBox*>("IncludeSalePriceChanges"));
        Find<TAction>(Dialog, "acCancel")->Execute();
    });
    EXPECT_THROW(PreviewReport(Name), EAbort);
}

TEST_F(Catalogue, ALongReportCanBeGivenUp)
{
    RegisterAskingReport<TEndlessReport>("Безкрайна");
    Answers.Click("acConfirm");
    const auto Data = Controller.CreateReportDataModule("Безкрайна", "Безкрайна");
    const TImpatientUser User;
    EXPECT_THROW(Data->OpenQueries(), EAbort);
    EXPECT_TRUE(QueryHasRows("SELECT ID FROM REPORT"));
}

// A file of the report on doctors, as another pharmacy may send it.
struct ReportFiles : Catalogue {
    ReportFiles()
    {
        Change("UPDATE REPORT SET IS_STATIC = 'F' WHERE REPORT_NAME = 'Лекари';");
        Before = Stored();
        ExportReportToFile(Before[0].toInt(), File);
    }

    static QVariantList Stored()
    {
        return GetQueryValue(R"(SELECT ID, OBJECT_ID, TEMPLATE, PARENT_MENU_ITEM_NAME, IS_MODIFIED
                                FROM REPORT WHERE REPORT_NAME = 'Лекари')")
            .toList();
    }
    static void GiveOwnLayout()
    {
        Change("UPDATE REPORT SET TEMPLATE = 'x', IS_MODIFIED = 'T' WHERE REPORT_NAME = 'Лекари';");
    }

    const QString File = Folder.filePath("a.RDX"), Damaged = Folder.filePath("b.RDX");
    QVariantList Before;
};

TEST_F(ReportFiles, ReplaceAnOwnLayoutOnlyWhenAsked)
{
    EXPECT_TRUE(ReadFile(File).startsWith("\x06\x01"
                                          "F"
                                          "\x06\x06\xCB\xE5\xEA\xE0\xF0\xE8\x02"));
    GiveOwnLayout();
    Answers.Click("No", "замените с тези от файловете?");
    EXPECT_THROW(ImportReportFiles({File}), EAbort);
    EXPECT_EQ(Stored()[2].toByteArray(), "x");
    Answers.Click("Yes");
    ImportReportFiles({File});
    Before[4] = "T";
    EXPECT_EQ(Stored(), Before);
}

TEST_F(ReportFiles, OfAPatchLeaveTheOwnLayoutInAFolder)
{
    GiveOwnLayout();
    const QStringList Saved = QDir(ReportsFolder()).entryList();
    ImportReportFilesOfPatch({File});
    EXPECT_EQ(Stored(), Before);
    QStringList Own = QDir(ReportsFolder()).entryList();
    Own.removeIf([&](const QString& Name) { return Saved.contains(Name); });
    ASSERT_EQ(Own.size(), 1);
    EXPECT_TRUE(Own[0].startsWith("Лекари "));
    QFile::remove(ReportsFolder() + '/' + Own[0]);
}

TEST_F(ReportFiles, NeedTheRightToTheReport)
{
    SetCurrentUser(14); // he may load files, but not see the profit
    const QString Profit = Folder.filePath("profit.RDX");
    ExportReportToFile(Controller.GetReportID("Рекапитулация"), Profit);
    Change(
        "UPDATE REPORT SET REPORT_NAME = 'Друга', MENU_ITEM_NAME = 'Друга' WHERE REPORT_NAME = 'Рекапитулация'");
    Controller.LoadReports();
    EXPECT_REFUSAL(ImportReportFiles({Profit}), "Нямате право на достъп до справка");
}

TEST_F(ReportFiles, ThatAreDamagedSpoilNothing)
{
    Change("UPDATE REPORT SET TEMPLATE = 'x' WHERE REPORT_NAME = 'Лекари';");
    const QString Count = "SELECT COUNT(*) || '/' || (SELECT COUNT(*) FROM OBJECT) FROM REPORT";
    const QVariant CountBefore = There(Count);
    const QByteArray Right = ReadFile(File);
    for (const auto& [What, Content, Told] :
         {std::tuple("a lost end", Right.chopped(1), "е повреден или не съдържа справка"),
          {"no report", QByteArray("Това не е справка"), "повреден"},
          {"a length beyond the end", QByteArray(Right).replace("\x06\x06", "\x0C\xFF\xFF\xFF\x7F"),
           "повреден"},
          {"no name",
           QByteArray(Right).replace("\x06\x06\xCB\xE5\xEA\xE0\xF0\xE8", "\x06" + QByteArray(1, 0)),
           "повреден"},
          {"another program's layout",
           QByteArray(Right).replace(Right.lastIndexOf("\xCB\xE5\xEA\xE0\xF0\xE8") + 6, Right.size(),
                                     QByteArray("\x06\x05TPF0\0", 7)),
           "за друга програма"},
          {"another's place in the menu",
           QByteArray(Right).replace(Right.lastIndexOf("\xCB\xE5\xEA\xE0\xF0\xE8"), 1, "\xC1"),
           "друга вече се казва „Лекари“"}}) {
        SCOPED_TRACE(What);
        WriteFile(Damaged, [&, Content = Content](QIODevice& Out) { WriteAll(Out, Content); });
        EXPECT_REFUSAL(ImportReportFiles({File, Damaged}), Told);
        EXPECT_EQ(There(Count), CountBefore);
        EXPECT_EQ(Stored()[2].toByteArray(), "x") << "the sound file beside it waits, too";
    }
}

TEST_F(ReportFiles, BringBackADeletedReportWithARightOfItsOwn)
{
    const QScopedValueRollback Ordinance(N18Mode, true);
    EXPECT_FALSE([] {
        TReportEditForm Locked;
        Locked.acDelete->Renew();
        return Locked.acDelete->isEnabled();
    }());
    N18Mode = false;
    TReportEditForm Form;
    Form.ShowRecord(Before[0].toInt());
    Answers.Click("Yes");
    Form.acDelete->Execute();
    ASSERT_LT(Controller.IndexOfReportName("Лекари"), 0);
    Answers.Choose({File});
    Find<TAction>(Form, "acLoadFromFile")->Execute();
    EXPECT_GE(Controller.IndexOfReportName("Лекари"), 0);
    EXPECT_FALSE(Stored()[1].isNull());
    EXPECT_EQ(Stored()[2], Before[2]);
}

TEST_F(Catalogue, ACopyHasTheLayoutAndARightOfItsOwn)
{
    const QScopedValueRollback Ordinance(N18Mode, false);
    const auto Stored = [](const QString& Name) {
        return GetQueryValue(
                   "SELECT DATACLASS, TEMPLATE, PARENT_MENU_ITEM_NAME FROM REPORT WHERE REPORT_NAME = :NAME",
                   {{"NAME", Name}})
            .toList();
    };
    TReportEditForm Form;
    Form.ShowRecord(Controller.GetReportID("Ценоразпис"));
    Answers.Do([&](TForm& Dialog) {
        Answers.Click("OK"); // the names are missing
        Find<TAction>(Dialog, "acConfirm")->Execute();
        for (const char* Name : {"edMenuName", "edReportName"})
            Find<TDVEdit>(Dialog, Name)->SetValue("Копие");
        Find<TAction>(Dialog, "acConfirm")->Execute();
        Answers.Click("acConfirm"); // confirms the report's parameters
        Answers.CloseWith(mrCancel);
    });
    Find<TAction>(Form, "acCopy")->Execute();
    EXPECT_EQ(Stored("Копие"), Stored("Ценоразпис"));
    EXPECT_FALSE(Controller.GetReport(Controller.IndexOfReportName("Копие")).ObjectID.isNull());
}

TEST_F(Catalogue, ThePaperOfADocumentIsDesignedWithoutTheDocument)
{
    const QString Name = "Директна продажба - данъчна фактура";
    Answers.Do([](TForm& Designer) {
        auto* Layout = Find<QPlainTextEdit>(Designer, "edLayout");
        EXPECT_TRUE(Layout->toPlainText().contains("ФАКТУРА"));
        Layout->selectAll();
        Layout->insertPlainText("\"{InvoiceNo}\"");
        Find<TAction>(Designer, "acSave")->Execute();
        Designer.close();
    });
    Controller.EditReport(Controller.IndexOfReportName(Name));
    EXPECT_EQ(GetQueryValue("SELECT TEMPLATE FROM REPORT WHERE REPORT_NAME = :NAME", {{"NAME", Name}})
                  .toByteArray(),
              "\"{InvoiceNo}\"");
    EXPECT_THROW(PreviewReport(Name), ENoDocument);
}

TEST_F(Catalogue, ANewReportStaysOnlyWithALayout)
{
    const QScopedValueRollback Ordinance(N18Mode, false);
    TReportEditForm Form;
    for (const bool Saves : {false, true}) {
        Answers.Do([&](TForm& Dialog) {
            for (const char* Name : {"edMenuName", "edReportName"})
                Find<TDVEdit>(Dialog, Name)->SetValue("Нова");
            Find<QComboBox>(Dialog, "cbxDataClass")->setCurrentText("Ценор");
            Answers.Click("OK"); // this class doesn't exist
            Find<TAction>(Dialog, "acConfirm")->Execute();
            Find<QComboBox>(Dialog, "cbxDataClass")->setCurrentText("ценоразпис");
            Answers.Click("acConfirm"); // confirms the report's parameters
            Answers.Click("acClose");   // closes the designer
            Answers.Click(Saves ? "Yes" : "No");
            Find<TAction>(Dialog, "acConfirm")->Execute();
        });
        Form.acAdd->Execute();
        EXPECT_EQ(Controller.IndexOfReportName("Нова") >= 0, Saves);
    }
    const QVariant Layout = GetQueryValue("SELECT TEMPLATE FROM REPORT WHERE REPORT_NAME = 'Нова'");
    EXPECT_TRUE(Layout.toByteArray().contains("list DBCenorazpis"));
}

TEST_F(Catalogue, TheGridProgramGetsTheNameWholeAndNoPasswordInItsWords)
{
    Change(R"(INSERT INTO GR_REPORT VALUES (20001, 'Одит', NULL, NULL, NULL, 'a" -e 1');)");
    EXPECT_REFUSAL(RunGridReport(20001), "Модулът за справки в табличен вид") << "it isn't installed";

    QFile Program(QCoreApplication::applicationDirPath() + "/Tvn2DynamicReports.exe");
    const auto Remove = qScopeGuard([&] { Program.remove(); });
    const QString Heard = Folder.filePath("heard");
    WriteFile(Program.fileName(), [&](QIODevice& Out) {
        WriteAll(Out, "#!/bin/sh\nprintf '%s|' \"$@\" \"$ISC_PASSWORD\" > " + Heard.toUtf8());
    });
    Program.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    RunGridReport(20001);
    EXPECT_THAT(
        ReadFile(Heard).toStdString(),
        testing::EndsWith(QString(R"([;]pass:|-dstbl|GR_DATASOURCE|-rpttbl|GR_REPORT|-u|%1|-pr|a" -e 1|%2|)")
                              .arg(GetCurrentUserID())
                              .arg(AppOptions->DatabasePassword().Reveal())
                              .toStdString()));
    LogIn("Стефан Колев");
    EXPECT_REFUSAL(RunGridReport(20001), "Нямате право да използвате справките") << "he lacks the right";
    EXPECT_REFUSAL(EditGridReports(), "Нямате право да използвате справките")
        << "nor may he see them where they are made";
}

#include "Tests/Src/reports/Catalogue.h"

#include <QTemporaryDir>

namespace {

void Write(QPlainTextEdit* Layout, const QString& Text)
{
    Layout->selectAll();
    Layout->insertPlainText(Text);
}

} // namespace

TEST_F(Reports, ANewReportStaysOnlyWhenItsLayoutIsSaved)
{
    const auto Add = [&](const QString& Name) {
        Controller->AddReport("Справки за продажби", Name, {}, false, Name, "Номенклатури");
    };
    const int Count = Controller->ReportCount();
    const QString Rights = "SELECT COUNT(*) FROM OBJECT WHERE NAME STARTING 'Таворин - Справка: '";
    const QVariant RightsBefore = There(Rights);
    Answers.Do([&](TForm& Designer) {
        EXPECT_FALSE(Find<QLabel>(Designer, "lblState")->text().startsWith("Ред")) << "its name has quotes";
        SetCurrentUser(Stefan); // as at another workstation
        EXPECT_REFUSAL(PreviewReport("Все още \"празна\""), "Нямате право на достъп до справка");
        SetCurrentUser(Manager);
        Designer.close();
    });
    Answers.Click("No", "Да се запишат ли промените?"); // gives up the changes
    Add("Все още \"празна\"");
    EXPECT_EQ(Controller->ReportCount(), Count);
    EXPECT_TRUE(There("SELECT ID FROM REPORT WHERE REPORT_NAME CONTAINING 'празна'").isNull());
    EXPECT_EQ(There(Rights), RightsBefore);

    Answers.Do([](TForm& Designer) {
        auto* Layout = Find<QPlainTextEdit>(Designer, "edLayout");
        Write(Layout, "\"Здравей\"\nlits Goods");
        Find<TAction>(Designer, "acSave")->Execute();
        EXPECT_TRUE(Find<QLabel>(Designer, "lblState")->text().startsWith("Ред 2"));
        Write(Layout, "\"Здравей\"");
        Find<TAction>(Designer, "acSave")->Execute();
    });
    Answers.Click("OK"); // says that the layout is damaged, and doesn't save it
    Add("Нова");
    const int Position = Controller->IndexOfReportName("Нова");
    ASSERT_GE(Position, 0);
    EXPECT_EQ(There("SELECT TEMPLATE FROM REPORT WHERE REPORT_NAME = 'Нова'").toByteArray(), "\"Здравей\"");
    EXPECT_FALSE(There(R"(SELECT O.ID
                          FROM OBJECT O
                          JOIN REPORT R ON R.OBJECT_ID = O.ID
                          WHERE O.NAME = 'Таворин - Справка: Нова')")
                     .isNull());

    for (const auto& [Name, IsTaken] : {std::pair(QString("Нова"), true), {QString(300, 'A'), false}})
        try {
            Add(Name);
            ADD_FAILURE() << qPrintable(Name);
        } catch (const EError& Error) {
            EXPECT_EQ(Error.Message().contains("не е уникално"), IsTaken) << qPrintable(Error.Message());
        }
    Controller->DeleteReport(Position);
    EXPECT_TRUE(There("SELECT ID FROM OBJECT WHERE NAME = 'Таворин - Справка: Нова'").isNull());
}

TEST_F(Reports, ACopyThatIsGivenUpIsNotThere)
{
    Answers.Click("acCancel"); // cancels the report's parameters, before the designer opens
    EXPECT_THROW(Controller->AddReport("Справки за продажби", "Копие", QByteArray("\"Здравей\""), false,
                                       "Копие", "Стоки от група"),
                 EAbort);
    EXPECT_LT(Controller->IndexOfReportName("Копие"), 0);
    EXPECT_TRUE(There("SELECT ID FROM REPORT WHERE REPORT_NAME = 'Копие'").isNull());
}

TEST_F(Reports, DeletingOneMovesTheOthersUp)
{
    const auto Places = [&] {
        return There(R"(SELECT LIST(SORT_NO || ':' || ID)
                        FROM (SELECT SORT_NO, ID FROM REPORT WHERE PARENT_MENU_ITEM_NAME = 'Стоки и наличности'
                          AND ID <= 6 ORDER BY SORT_NO))")
            .toString()
            .toStdString();
    };
    EXPECT_EQ(Places(), "0:2,1:3,2:4,3:5,4:6");
    Controller->DeleteReport(Controller->IndexOfReportID(4));
    EXPECT_EQ(Places(), "0:2,1:3,2:5,3:6");
}

TEST_F(Reports, TheDesignerKeepsADamagedLayoutFromTheRow)
{
    const int Position = Controller->IndexOfReportName("Стоки от група");
    Answers.Click("acConfirm");
    Answers.Do([](TForm& Designer) {
        auto* Layout = Find<QPlainTextEdit>(Designer, "edLayout");
        EXPECT_EQ(Layout->toPlainText(), "list Goods\n CYR_NAME \"Име\"\n");
        Write(Layout, "list Goods\n NO_SUCH_FIELD \"Име\"\n");
        Find<TAction>(Designer, "acSave")->Execute();
        EXPECT_TRUE(Find<QLabel>(Designer, "lblState")->text().contains("NO_SUCH_FIELD"));
        Write(Layout, "list Goods\n");
        Find<TAction>(Designer, "acSave")->Execute();
    });
    Answers.Click("OK");
    Controller->EditReport(Position);
    EXPECT_EQ(There("SELECT TEMPLATE FROM REPORT WHERE ID = 1000").toByteArray(),
              "list Goods\n NO_SUCH_FIELD \"Име\"\n");
    EXPECT_EQ(There("SELECT IS_MODIFIED FROM REPORT WHERE ID = 1000"), "T");
}

TEST_F(Reports, OnlyASavedLayoutIsThePharmacysOwnAndNoneIsWrittenOverAnothers)
{
    const int Position = Controller->IndexOfReportName("Стоки от група");
    const QString Stored = "SELECT TEMPLATE FROM REPORT WHERE ID = 1000";
    Answers.Click("acConfirm");
    Answers.CloseWith(mrCancel); // closes the designer without a change
    Controller->EditReport(Position);
    EXPECT_TRUE(There("SELECT IS_MODIFIED FROM REPORT WHERE ID = 1000").isNull());

    Answers.Click("acConfirm");
    Answers.Do([](TForm& Designer) {
        Change("UPDATE REPORT SET TEMPLATE = '\"theirs\"' WHERE ID = 1000"); // another user saves his changes
        Write(Find<QPlainTextEdit>(Designer, "edLayout"), "list Goods\n");
        Find<TAction>(Designer, "acSave")->Execute();
    });
    Answers.Click("OK"); // says that the layout wasn't saved
    Controller->EditReport(Position);
    EXPECT_EQ(There(Stored).toByteArray(), "\"theirs\"");
}

TEST_F(Reports, AnOutsideProgramServesItsOwnClasses)
{
    const QTemporaryDir Folder;
    QFile Program(Folder.filePath("reports.exe"));
    ASSERT_TRUE(Program.open(QIODevice::WriteOnly));
    Program.write("#!/bin/sh\nfor word; do echo \"$word\"; done > $0.words\n");
    Program.close();
    Program.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);

    const int Position = Controller->IndexOfReportName("Единично изписване - по партиди");
    ASSERT_GE(Position, 0);
    Answers.Click("No");
    Controller->PreviewReport(Position, true);
    EXPECT_TRUE(Answers.Seen().last().contains("TVN2ReportController.exe"));

    Answers.Click("Yes");
    Answers.Choose({Program.fileName()});
    Controller->PreviewReportWithText(Position, true, "от \"вчера\"");
    QFile Words(Program.fileName() + ".words");
    ASSERT_TRUE(Words.open(QIODevice::ReadOnly));
    EXPECT_EQ(QString::fromUtf8(Words.readAll()),
              QString("-ProduceReport\n11\n%1\nScreen\nT\n%2\n1\n0\nF\nF\nот \"вчера\"\n")
                  .arg(Position)
                  .arg(Module.MainDatabase.Path()));
}

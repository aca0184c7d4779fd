#include "Src/nzok-prescriptions/blanks/Blanks.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/nzok-prescriptions/blanks/NZOKBlanks.h"
#include "Tests/Src/nzok-prescriptions/rules/ValidPrescription.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Windows.h"

#include <QComboBox>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QRadioButton>
#include <QTemporaryDir>
#include <QTest>

using testing::AllOf;
using testing::HasSubstr;

namespace {

const QString UsualBlank = "Рецептурна бланка";

// A pharmacy with a matrix printer, whose spooler keeps all that is printed.
class FundBlanks : public TValidPrescriptionTest {
protected:
    FundBlanks()
    {
        InstallReports();
        RegisterReportCatalogue();
        WriteFile(Folder.filePath("lp"),
                  [](QIODevice& File) { File.write("#!/bin/sh\n(echo \"$@\"; cat) >> $0.text\n"); });
        QFile::setPermissions(Folder.filePath("lp"), QFile::ReadOwner | QFile::ExeOwner);
        qputenv("PATH", Folder.path().toUtf8() + ':' + Path);
        AppOptions->SetPrintToMatrixPrinter(true);
        AppOptions->SetPrescriptionPrinterName("LX-300");
    }
    ~FundBlanks() override { qputenv("PATH", Path); }

    QString Paper() const
    {
        const QString Spooled = Folder.filePath("lp.text");
        return QFile::exists(Spooled) ? FromWin1251(ReadFile(Spooled)).simplified() : QString();
    }

    // Enters the EGN of the person who takes the medicines; an empty one leaves the proposed one.
    void Recipient(const QString& EGN)
    {
        Answers.Do([EGN](TForm& Form) {
            if (!EGN.isEmpty())
                EnterText(Find<QLineEdit>(Form, "edValue"), EGN);
            QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        });
    }

    static TNZOKBlanksList Stored()
    {
        TNZOKBlanksList Templates;
        Templates.Load();
        return Templates;
    }
    void Refused(QWidget& Part, const char* Action, const QString& Why)
    {
        Answers.Click("OK");
        RunAction(Part, Action);
        EXPECT_THAT(Answers.Last(), HasSubstr(Why.toStdString()));
        Part.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&Part));
    }

    const QTemporaryDir Folder;
    const QByteArray Path = qgetenv("PATH");
};

} // namespace

TEST_F(FundBlanks, ShowEachLinesSharesAndTheTotals)
{
    Rp.SetDiscount(10);
    Rp.Recalculate();
    Rp.Save();
    EXPECT_THAT(Printed(UsualBlank, &Rp),
                AllOf(HasSubstr("Стефка Маринова Велева"), HasSubstr("0100010001"),
                      HasSubstr("28 4,80 3,60 1,20"), HasSubstr("30 11,60 5,80 5,80"),
                      HasSubstr("НЗОК: 9,40"), HasSubstr("без отстъпки: 7,00"),
                      HasSubstr("пациентът: 6,30")));

    // A later list makes the pack larger.
    Change("EXECUTE PROCEDURE SP_ADD_NHIF_ARTICLES(:PERIOD)", {{"PERIOD", GenerateNHIFPeriod(Today, Today)}});
    const QVariant Article = Rp.GetItem(0).Article.ID();
    Change("EXECUTE PROCEDURE SP_CHANGE_ATOMIC_FACTOR(:ID, 28, 56)", {{"ID", Article}});
    Change("UPDATE MEASURE SET FACTOR = 56 WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'", {{"ID", Article}});
    Change("UPDATE ARTICLE_NZOK SET QUANTITY_PER_PACK = 56 WHERE ID = :ID", {{"ID", Article}});
    const auto Again = LoadPrescription(Rp.ID());
    EXPECT_EQ(Again->GetItem(0).GivenQuantity(), 56);
    EXPECT_THAT(Printed(UsualBlank, Again.get()), HasSubstr("28 4,80 3,60 1,20"));
}

TEST_F(FundBlanks, ComeOutInTheChosenOrderOnceForEachSheet)
{
    const TReportController Controller(nullptr);
    TNZOKBlanksList({{"Един лист", 1, UsualBlank}, {"Три листа", 3, UsualBlank}}).SaveAll(Stored());
    AppOptions->SetPrescriptionPrinterType(1);
    Rp.Save();

    Recipient({});
    Answers.Do([](TForm& Form) {
        for (const Qt::Key Key : {Qt::Key_Up, Qt::Key_Down, Qt::Key_Down})
            QTest::keyClick(Form.focusWidget(), Key);
        RunAction(Form, "acMoveAnItemDown");
        RunAction(Form, "acMoveAnItemDown");
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
    });
    Answers.Click("OK");
    Answers.Click("OK");
    PrintBlank(Rp);

    EXPECT_TRUE(Answers.Seen().last().contains("екземпляр 2,"));
    EXPECT_EQ(Paper().count("-d LX-300"), 3);
    EXPECT_EQ(Paper().count(QRegularExpression("1 CF141 .*? 2 - 3 CF110 .*?ЕГН 5504129518")), 3)
        << qPrintable(Paper());
    EXPECT_EQ(Controller.PrinterName, "");
    EXPECT_EQ(Controller.DataStrings, nullptr);

    Recipient({});
    Answers.Do([](TForm& Form) {
        EXPECT_TRUE(Find<QRadioButton>(Form, "RadioButton2")->isChecked()) << "as last time";
        RunAction(Form, "acCancel");
    });
    PrintBlank(Rp);
    EXPECT_EQ(Paper().count("-d LX-300"), 3);
}

TEST_F(FundBlanks, GoToAnAdultOrToWhomThePharmacistInsistsOn)
{
    const TReportController Controller(nullptr);
    Rp.Save();
    Recipient("1650209520");
    Answers.Click("OK"); // refuses the EGN of a child
    Recipient("123");
    Answers.Click("Yes"); // agrees to correct the number
    Recipient("AB3456789012");
    Answers.Click("No", "коригирате въведеното ЕГН?");
    Answers.Click("acConfirm");
    PrintBlank(Rp);
    EXPECT_THAT(Paper().toStdString(), HasSubstr("ЕГН AB34567890"));
    EXPECT_EQ(There(QString("SELECT BLANK_RECIPIENT_EGN FROM PRESCRIPTION WHERE ID = %1").arg(Rp.ID())),
              "AB34567890");
    EXPECT_FALSE(Rp.IsModified());
}

TEST_F(FundBlanks, TemplatesAreStoredOnlyWhenEachIsComplete)
{
    AppOptions->SetPrescriptionPrinterType(1);
    Answers.Do([&](TForm& Form) {
        RunAction(Form, "acAddBlankFrame");
        QWidget& Added = *Find<QWidget>(Form, "Frm1");
        Refused(Form, "acConfirm", "Не е въведено наименование");
        EnterText(Find<QWidget>(Added, "edBlankDisplayName"), " рецептурна БЛАНКА");
        Refused(Form, "acConfirm", "същото наименование");
        EnterText(Find<QWidget>(Added, "edBlankDisplayName"), "Тройна");
        Refused(Form, "acConfirm", "име на справката");
        Find<QComboBox>(Added, "cbBlankReportName")->setCurrentIndex(1);
        EnterText(Find<QWidget>(Added, "edSheetCount"), "0");
        Refused(Form, "acConfirm", "Невалиден брой страници");
        EnterText(Find<QWidget>(Added, "edSheetCount"), "3");
        Answers.Click("Yes");
        RunAction(*Find<QWidget>(Form, "Frm0"), "acRemoveBlank");
        RunAction(Form, "acConfirm");
    });
    EditBlankTemplates(nullptr);
    EXPECT_EQ(Stored(), TNZOKBlanksList({{"Тройна", 3, UsualBlank}}));
    EXPECT_EQ(RowsOf("NZOK_BLANKS WHERE ID = 1 AND BLANK_NUMBER = 1"), 1);

    Answers.Do([&](TForm& Form) {
        Answers.Click("Yes");
        RunAction(Form, "acRemoveBlank");
        Refused(Form, "acConfirm", "поне 1");
        RunAction(Form, "acCancel");
    });
    EditBlankTemplates(nullptr);

    Answers.Do([&](TForm& Form) {
        TNZOKBlanksList({{"Двойна", 2, UsualBlank}}).SaveAll(Stored()); // as another workstation would
        Refused(Form, "acConfirm", "от друго работно място");
        RunAction(Form, "acCancel");
    });
    EditBlankTemplates(nullptr);
    EXPECT_EQ(Stored().size(), 1);
}

TEST_F(FundBlanks, ATemplateTravelsWithItsReportAndADamagedOneChangesNothing)
{
    const std::string Before = Printed(UsualBlank, &Rp);
    const TNZOKBlankItem Exported{"Тройна", 3, UsualBlank}, Own{"Наша", 1, "Друга"};
    const QString File = Folder.filePath("blank.anb"), Cut = Folder.filePath("cut.anb");
    Exported.SaveToFile(File);
    WriteFile(Cut, [&](QIODevice& Part) { Part.write(ReadFile(File).chopped(9)); });
    Change("DELETE FROM REPORT WHERE REPORT_NAME = :NAME", {{"NAME", UsualBlank}});

    TNZOKBlankItem Imported = Own;
    EXPECT_REFUSAL(Imported.LoadFromFile(Cut), "е повреден или не съдържа шаблон");
    EXPECT_EQ(Imported, Own);

    LogIn("Стефан Колев");
    Answers.Click("OK"); // he isn't allowed to change reports
    Imported.LoadFromFile(File);
    EXPECT_EQ(Imported, Exported);
    EXPECT_EQ(RowsOf("REPORT WHERE DATACLASS = 'Бланки'"), 0);

    LogIn("Мария Петрова");
    Answers.Click("Yes");
    Imported.LoadFromFile(File);
    EXPECT_EQ(Printed(UsualBlank, &Rp), Before);
}

TEST_F(FundBlanks, AFrameMakesDesignsExportsAndImportsItsReport)
{
    std::optional<TReportController> Controller(std::in_place, nullptr);
    const QString File = Folder.filePath("наша"), Layout = "\"Код {ArticleNZOKCode2}\"";
    Answers.Do([&](TForm& Form) {
        Answers.Choose({File});
        RunAction(Form, "acSaveToFile");

        Answers.Do([](TForm& New) {
            EnterText(Find<QWidget>(New, "edMenuName"), "Своя");
            EnterText(Find<QWidget>(New, "edReportName"), "Своя бланка");
            RunAction(New, "acConfirm");
        });
        Answers.Do([&](TForm& Designer) {
            auto& Text = *Find<QPlainTextEdit>(Designer, "edLayout");
            Text.selectAll();
            Text.insertPlainText(Layout);
            RunAction(Designer, "acSave");
            Designer.close();
        });
        RunAction(Form, "acNewReport");
        EXPECT_EQ(Find<QComboBox>(Form, "cbBlankReportName")->currentText(), "Своя бланка");
        Answers.Do([&](TForm& Designer) {
            EXPECT_EQ(Find<QPlainTextEdit>(Designer, "edLayout")->toPlainText(), Layout);
            Designer.close();
        });
        RunAction(Form, "acEditReport");

        Answers.Choose({File + ".anb"});
        Answers.Click("No", "презапишете с тази от файла?"); // keeps the blank's present report
        RunAction(Form, "acLoadFromFile");
        EXPECT_EQ(Find<QComboBox>(Form, "cbBlankReportName")->currentText(), UsualBlank);
        RunAction(Form, "acCancel");
    });
    EditBlankTemplates(nullptr);
    Controller.reset();
    EXPECT_EQ(Printed("Своя бланка", &Rp), "Код CF141");
}

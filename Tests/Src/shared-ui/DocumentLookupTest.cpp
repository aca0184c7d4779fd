#include "Src/shared-ui/choosing/DocumentLookup.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/GridFilter.h"
#include "Src/shared-ui/choosing/DocumentNo.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Pharmacy.h"

#include <QLineEdit>
#include <QSpinBox>
#include <QTest>

namespace {

class DocumentLookup : public TPharmacyTest {
protected:
    DocumentLookup()
    {
        Change("DELETE FROM DOCTOR");
        const std::pair<QString, QString> Doctors[] = {{"Иванова, д-р Ана", "0100000001"},
                                                       {"О'Хара, д-р Шон", "0200000002"},
                                                       {"Петров, д-р Иван", "0300000003"}};
        for (int ID = 1; const auto& [Name, UIN] : Doctors)
            Change("INSERT INTO DOCTOR (ID, NAME, UIN) VALUES (:ID, :NAME, :UIN)",
                   {{"ID", ID++}, {"NAME", Name}, {"UIN", UIN}});
    }

    const TDocumentLookup Doctors = {
        .Caption = "Лекари / стоматолози...",
        .Key = "DoctorSelect",
        .Sql = "SELECT ID, NAME, UIN FROM DOCTOR WHERE (ID = 1) OR (ID > 1) ORDER BY NAME",
        .Columns = {{"ID", "Код", 8}, {"NAME", "Име", 40}, {"UIN", "УИН", 12}},
    };

    static void Press(TForm& Form, Qt::Key Key) { QTest::keyClick(Form.focusWidget(), Key); }
    static QString Current(TForm& Form)
    {
        return Find<TGrid>(Form, "dgrRecords")->DataSet()->Field("NAME").AsString();
    }
};

} // namespace

TEST_F(DocumentLookup, OpensOnTheCurrentRecordAndAnswersTheChosenOne)
{
    TDocumentLookup Lookup = Doctors;
    Lookup.Current = 2;
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(Current(Form), "О'Хара, д-р Шон");
        Press(Form, Qt::Key_Down);
        Press(Form, Qt::Key_Return);
    });
    const TPickedRow Doctor = ExecuteDocumentLookup(Lookup);
    ASSERT_TRUE(Doctor);
    EXPECT_EQ(Doctor["ID"], 3);
    EXPECT_EQ(Doctor["UIN"], "0300000003");

    Answers.Do([](TForm& Form) { Press(Form, Qt::Key_Escape); });
    EXPECT_EQ(ExecuteDocumentLookup(Lookup).Outcome(), ELookupOutcome::Cancelled);
}

TEST_F(DocumentLookup, NarrowsToTheWordsInAnyColumn)
{
    Answers.Do([](TForm& Form) {
        TDataSet& Rows = *Find<TGrid>(Form, "dgrRecords")->DataSet();
        TypeText(Form.focusWidget(), "ива д-р");
        EXPECT_EQ(Rows.RowCount(), 3) << "typing doesn't wait for the database";
        EXPECT_TRUE(QTest::qWaitFor([&] { return Rows.RowCount() == 2; }));
        QTest::keyClick(Form.focusWidget(), Qt::Key_A, Qt::ControlModifier);
        TypeText(Form.focusWidget(), "о'хара");
        Press(Form, Qt::Key_Return); // searches at once, and takes the only row found
    });
    EXPECT_EQ(ExecuteDocumentLookup(Doctors)["ID"], 2);

    Answers.Do([](TForm& Form) {
        TypeText(Form.focusWidget(), "ИВА");
        Press(Form, Qt::Key_Return);
        EXPECT_TRUE(Form.isVisible()) << "two of them, not seen yet";
        Press(Form, Qt::Key_Return);
    });
    EXPECT_EQ(ExecuteDocumentLookup(Doctors)["ID"], 1);
}

TEST_F(DocumentLookup, WhenQuietAsksOnlyAboutSeveral)
{
    TDocumentLookup Lookup = Doctors;
    Lookup.Quiet = true;
    Lookup.Search = "няма такъв";
    EXPECT_EQ(ExecuteDocumentLookup(Lookup).Outcome(), ELookupOutcome::NothingFound);
    for (const auto& [Words, ID] : {std::pair<QString, int>{"иван", 1}, {"хара", 2}}) {
        Lookup.Search = Words;
        Answers.Click("acConfirm");
        EXPECT_EQ(ExecuteDocumentLookup(Lookup)["ID"], ID) << "words may find something else than was meant";
    }
    Lookup.Search.clear();
    Lookup.Sql = "SELECT ID, NAME, UIN FROM DOCTOR WHERE UIN = '0300000003'";
    EXPECT_EQ(ExecuteDocumentLookup(Lookup)["ID"], 3);
}

TEST_F(DocumentLookup, TheNextCodeReplacesOneThatWasNotFound)
{
    Answers.Do([](TForm& Form) {
        for (const char* Code : {"0999999999", "0200000002"}) {
            TypeText(Form.focusWidget(), Code);
            Press(Form, Qt::Key_Return);
        }
    });
    EXPECT_EQ(ExecuteDocumentLookup(Doctors)["ID"], 2);
}

TEST_F(DocumentLookup, TheFilterRowLeavesTheWordsAlone)
{
    TDocumentLookup Lookup = Doctors;
    Lookup.Sql = "SELECT ID, NAME, UIN, CAST(ID * 2.5 AS NUMERIC(18, 4)) PRICE FROM DOCTOR ORDER BY NAME";
    Lookup.Columns.push_back({"PRICE", "Цена", 10, "0.00"});
    Lookup.Search = "д-р иван";
    Answers.Do([](TForm& Form) {
        TGrid& Grid = *Find<TGrid>(Form, "dgrRecords");
        EXPECT_EQ(Grid.DataSet()->RowCount(), 2);
        Grid.Filter().SetText("UIN", "03");
        Grid.Filter().Apply();
        EXPECT_EQ(Grid.DataSet()->RowCount(), 1);
        Find<TAction>(Form, "acFilter")->Execute();
        EXPECT_EQ(Grid.DataSet()->RowCount(), 2);
        EnterText(Find<QLineEdit>(Form, "edSearch"), "500"); // isn't found in the price 2.5000
        Grid.Filter().Apply();
        EXPECT_EQ(Grid.DataSet()->RowCount(), 0);
        Press(Form, Qt::Key_Escape);
    });
    ExecuteDocumentLookup(Lookup);
}

TEST_F(DocumentLookup, TheFilterRowBeginsInTheName)
{
    Answers.Do([](TForm& Form) {
        Find<TAction>(Form, "acFilter")->Execute();
        TypeText(Form.focusWidget(), "шон");
        Find<TGrid>(Form, "dgrRecords")->Filter().Apply();
        EXPECT_EQ(Current(Form), "О'Хара, д-р Шон");
        Find<TAction>(Form, "acCancel")->Execute();
    });
    ExecuteDocumentLookup(Doctors);
}

TEST_F(DocumentLookup, TheNextDocumentNumberIsProposed)
{
    TDocumentLookup Documents = Doctors; // their numbers are 1 to 3
    Answers.Click("acConfirm");
    auto Chosen = SelectDocumentNo(Documents);
    EXPECT_EQ(Chosen->No, 4);
    EXPECT_TRUE(Chosen->IsNew);

    Answers.Do([](TForm& Form) {
        EnterText(Form.focusWidget(), "2");
        Press(Form, Qt::Key_Return);
    });
    Chosen = SelectDocumentNo(Documents);
    EXPECT_EQ(Chosen->No, 2);
    EXPECT_FALSE(Chosen->IsNew);

    Answers.Do([&](TForm& Form) { // the first pack was scanned already
        Answers.Click("OK");
        Form.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
        ScanAt(Form, "3809990000086");
        EXPECT_EQ(Find<QSpinBox>(Form, "edDocumentNo")->value(), 4);
        RunAction(Form, "acCancel");
    });
    EXPECT_FALSE(SelectDocumentNo(Documents));
}

TEST_F(DocumentLookup, ADocumentIsNewOrNotAsTheUserHasReadIt)
{
    const auto Elsewhere = [this](const char* Sql) {
        Execute(Pharmacy.Transaction(), Sql);
        Pharmacy.Transaction().Commit();
    };
    Answers.Do([&](TForm& Form) {
        Elsewhere("INSERT INTO DOCTOR (ID, NAME) VALUES (4, 'Новак, д-р Ян')");
        Press(Form, Qt::Key_Return);
    });
    auto Chosen = SelectDocumentNo(Doctors);
    EXPECT_EQ(Chosen->No, 5);
    EXPECT_TRUE(Chosen->IsNew) << "not the other workstation's document";

    Answers.Do([&](TForm& Form) {
        EnterText(Form.focusWidget(), "4");
        Elsewhere("DELETE FROM DOCTOR WHERE ID = 4");
        Answers.Click("OK");
        Press(Form, Qt::Key_Return);
        Form.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&Form));
        EXPECT_TRUE(Answers.Seen().last().contains("изтрит"));

        DM->Reconnect();
        Find<QSpinBox>(Form, "edDocumentNo")->setValue(2);
        Press(Form, Qt::Key_Return);
    });
    Chosen = SelectDocumentNo(Doctors);
    EXPECT_EQ(Chosen->No, 2);
    EXPECT_FALSE(Chosen->IsNew) << "also after the connection was lost";
}

#include "Platform/grid/Grid.h"
#include "Tests/Src/nzok-prescriptions/rules/ValidPrescription.h"
#include "Tests/Support/Keys.h"

#include <QTest>

namespace {

// The fund pays 32 leva for each pack of a pump's consumables. Nine packs are 29 leva above its limit.
class ReimbursationLimit : public TValidPrescriptionTest {
protected:
    ReimbursationLimit()
    {
        SetFund("AF901", "MEDICAL_ARTICLE_TYPE_ID = 5");
        Only("AF901", "E10.9");
        Units(0, 9 * 50);
    }

    void InTheEditor(const std::function<void(TForm& Form)>& Work)
    {
        Answers.Click("Yes");
        Answers.Do(Work);
        QString Field;
        int Index = -1;
        EXPECT_FALSE(Validate(Rp, Field, Index));
    }

    static void Enter(TForm& Form, const QString& Field, const QString& Amount)
    {
        Form.activateWindow(); // a message has taken the focus
        EXPECT_TRUE(QTest::qWaitForWindowActive(&Form));
        auto* Grid = Find<TGrid>(Form, "dgrPrescriptionItems");
        if (!Field.isEmpty())
            Grid->SetCurrentField(Field);
        for (const QChar Letter : Amount)
            TypeText(Form.focusWidget(), Letter); // the first key opens the cell
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        QCoreApplication::processEvents();
    }

    static std::string Figure(TForm& Form, const QString& Name)
    {
        return Find<QLabel>(Form, Name)->text().toStdString();
    }
};

} // namespace

TEST_F(ReimbursationLimit, ALoweredShareIsThePatientsAndPassesTheNextTime)
{
    InTheEditor([&](TForm& Form) {
        EXPECT_EQ(Figure(Form, "lblExcess"), "29,00 лв.");
        Enter(Form, {}, "252");
        EXPECT_EQ(Figure(Form, "lblExcess"), "0,00 лв.");
        EXPECT_EQ(Figure(Form, "lblRemaining"), "7,00 лв.");
        Find<TAction>(Form, "acOk")->Execute();
    });
    EXPECT_EQ(Line(0).UnitReimbursationPrice(), 28);
    EXPECT_EQ(Rp.ReimbursationTotal(), 252);
    EXPECT_EQ(Rp.PatientTotal(), 36);
    EXPECT_TRUE(Answering("Yes").IsValid);
}

TEST_F(ReimbursationLimit, ImpossiblePricesAreReplacedAndGivingUpPutsAllBack)
{
    InTheEditor([&](TForm& Form) {
        Answers.Click("OK");
        Enter(Form, "UNIT_REIMB_PRICE", "-1");
        EXPECT_EQ(Rp.ReimbursationTotal(), 0);
        Answers.Click("OK");
        Enter(Form, "UNIT_REIMB_PRICE", "40");
        EXPECT_TRUE(Answers.Seen().last().contains("( 32,00 лв. )"));
        EXPECT_EQ(Line(0).UnitReimbursationPrice(), 32);
        Enter(Form, "UNIT_SALE_PRICE", "20");
        EXPECT_EQ(Rp.ReimbursationTotal(), 180) << "the fund pays no more than the price";
        Find<TAction>(Form, "acCancel")->Execute();
    });
    EXPECT_EQ(Line(0).UnitSalePrice(), 32);
    EXPECT_EQ(Rp.ReimbursationTotal(), 288);
}

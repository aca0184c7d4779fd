#include "Tests/Src/nzok-calculators/AtTheCalculator.h"
#include "Tests/Support/WeakLine.h"

// The connection breaks somewhere during each scan. Afterwards the medicine is on its line, or its code is
// still in the field and Enter takes it.
class CalculatorsBehindAWeakLine : public Calculators {
protected:
    void SetUp() override
    {
        if (!TTestServer::IsAvailable())
            GTEST_SKIP() << "no database server";
        Line.emplace(Pharmacy.Path(), Answers);
    }

    template <typename TWindow>
    void ScanAtEachStep(const std::function<QWidget*(TForm& Window)>& Quantity, const char* Expected,
                        int Messages)
    {
        Calculate<TWindow>([&](TForm& Window) {
            int Steps = 0;
            const auto PressAndRead = [&](Qt::Key Key) {
                for (int Message = 0; Message < Messages; ++Message)
                    Answers.Click("OK");
                Press(Key);
            };
            Line->BreakAtEachStepOf([] { Scan("ZT001"); },
                                    [&] {
                                        if (auto* Field = qobject_cast<QLineEdit*>(Window.focusWidget());
                                            Field && Field->isModified() && Field->text() == "ZT001")
                                            Press(Qt::Key_Return);
                                        ++Steps;
                                        EXPECT_EQ(static_cast<QLineEdit*>(Quantity(Window))->text(),
                                                  Expected);
                                        PressAndRead(Qt::Key_F8);
                                        Return(Window);
                                    });
            EXPECT_GT(Steps, 5);
            Answers.Click("OK");
            Press(Qt::Key_Escape);
        });
    }

    std::optional<TBehindAWeakLine> Line;
};

TEST_F(CalculatorsBehindAWeakLine, AScannedMedicineIsOnItsLineOrInTheField)
{
    ScanAtEachStep<TPrescriptionCalcForm>(
        [](TForm& Window) { return Find<QWidget>(*Find<QWidget>(Window, "Line1"), "edPrescribedQnt"); }, "30",
        1);
    ScanAtEachStep<TPrescriptionPriceCalcDlgForm>(
        [](TForm& Window) { return Find<QWidget>(Window, "edArticleQuantity"); }, "1", 0);
}

// The second scan comes while the quantity of the first one is being entered.
TEST_F(CalculatorsBehindAWeakLine, NeitherOfTwoScansIsLost)
{
    for (const auto& [ID, Barcode] : {std::pair(Tablets, "3800000000301"), {Syrup, "3800000000302"}}) {
        TArticle Medicine;
        Medicine.Load(ID);
        Medicine.SetBARCODE1(Barcode);
        Medicine.Save(false);
    }
    const auto ScanSyrupAtEachStep = [&](TForm& Window, const std::function<void()>& Expect) {
        Scan("3800000000301");
        Line->BreakAtEachStepOf([] { Scan("3800000000302"); },
                                [&] {
                                    if (auto* Field = qobject_cast<QLineEdit*>(Window.focusWidget());
                                        Field && Field->isModified() && Field->text() == "3800000000302")
                                        Press(Qt::Key_Return);
                                    Expect();
                                });
    };
    Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm& Window) {
        int Bottles = 0;
        ScanSyrupAtEachStep(Window, [&] {
            EXPECT_EQ(Find<QLineEdit>(Window, "edArticleCode")->text(), "ZS001");
            EXPECT_EQ(Find<QLineEdit>(Window, "edArticleQuantity")->text(), QString::number(++Bottles));
            Scan("3800000000301");
        });
        EXPECT_GT(Bottles, 5);
        Answers.Click("Yes");
        Answers.Click("OK");
        Window.close();
    });
    Calculate<TPrescriptionCalcForm>([&](TForm& Window) {
        int Steps = 0;
        ScanSyrupAtEachStep(Window, [&] {
            ++Steps;
            EXPECT_EQ(Find<QLineEdit>(*Find<QWidget>(Window, "Line2"), "edPrescribedQnt")->text(), "1");
            Answers.Click("OK");
            Press(Qt::Key_F8);
            Return(Window);
            Find<QWidget>(*Find<QWidget>(Window, "Line1"), "edPrescribedQnt")->setFocus();
        });
        EXPECT_GT(Steps, 5);
        Answers.Click("OK");
        Window.close();
    });
}

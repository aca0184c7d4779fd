#include "Tests/Src/nzok-calculators/AtTheCalculator.h"
#include "Tests/Support/WeakLine.h"

// Each scan meets a break of the connection somewhere on its way. Afterwards the medicine is on its line, or
// its code stands in the field and Enter takes it.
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

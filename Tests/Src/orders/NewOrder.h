#pragma once

#include "Library/Controls/ValueControls.h"
#include "Src/orders/window/OrderForm.h"
#include "Tests/Support/Windows.h"

// Opens a new order that doesn't ask how to add articles.
inline std::unique_ptr<TOrderForm> OpenNewOrder(TAnswers& Answers, EDemand Demand = edByHand)
{
    Answers.CloseWith(mrOk);
    Answers.Do([=](TForm& Params) {
        Find<TDVCombo>(Params, "cbxGenType")->SetKeyValue(Demand);
        RunAction(Params, "acOk");
    });
    auto Form = std::make_unique<TOrderForm>();
    EXPECT_TRUE(Form->OpenOrder());
    return Form;
}

#pragma once

#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>

class TPrescription;

// A patient's prescriptions of one day at buy prices: what they cost beyond the fund's share, and that share.
// The prescription that is being edited stands last.
class TSaleNZOKCustomerBuyPriceTotalsForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLabel, lblPatientData);
    CONTROL(QLabel, lblSaleDateData);
    CONTROL(TGrid, dgrdSaleNZOKCustomerTotals,
            {
                {"PRESCRIPTION_NO", "Рецепта No.", 12},
                {"TOTAL_BUY_PRICE", "Сума пок. цени", 16, "0.00", Sum(R"(0.00 "лв.")")},
                {"TOTAL_REIMB_PRICE", "Сума от НЗОК", 16, "0.00", Sum(R"(0.00 "лв.")")},
            });
    CONTROL(QLabel, lblTotalData);
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TSaleNZOKCustomerBuyPriceTotalsForm(const TPrescription& Prescription, QWidget* Owner = nullptr);

private:
    void acCloseExecute() { CloseWith(mrCancel); }
};

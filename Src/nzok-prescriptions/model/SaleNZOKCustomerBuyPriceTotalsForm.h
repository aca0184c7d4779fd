#pragma once

#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>

class TPrescription;

// What a patient's prescriptions of one day come to at buy prices: above the fund's share, and that share.
// The prescription at hand stands last, as it is in the editor.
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

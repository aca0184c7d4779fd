#pragma once

#include "Src/counter/closing/Placard.h"

#include <QLabel>

// What the customer at the counter owes for all his sales and prescriptions together.
class TSaleTotalDialogForm : public TPlacardForm {
    Q_OBJECT
    CONTROL(QLabel, lblCustomerName);
    CONTROL(QLabel, lblDirectSaleTotal);
    CONTROL(QLabel, lblSaleNZOKTotal);
    CONTROL(QLabel, lblTotal);
    ACTION(acClear, "нулирай", "F8");
    ACTION(acClose, "&Затвори", "Return");

public:
    explicit TSaleTotalDialogForm(QWidget* Owner = nullptr);

protected:
    void mousePressEvent(QMouseEvent* Event) override;
    void mouseReleaseEvent(QMouseEvent* Event) override;

private:
    void ShowTotals();
    void acClearExecute();
    void acCloseExecute() { CloseWith(mrOk); }

    QPoint FPlaceAtPress;
};

#pragma once

#include "Src/counter/closing/Placard.h"
#include "Src/nomenclatures/lookups/StrayScans.h"

#include <QLabel>
#include <QLineEdit>

// Works out the change while the cashier types what the customer hands over. Ends with mrOk when he goes
// straight on to the receipt with F3; the window names that key while the sale is open. What the customer
// remembers meanwhile is scanned into the sale.
class TSaleRestoDialog : public TPlacardForm {
    Q_OBJECT
    CONTROL(QLabel, lblTotal);
    CONTROL(QLineEdit, edGiven);
    CONTROL(QLabel, lblResto);
    CONTROL(QLabel, lblAdvice);
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TSaleRestoDialog(Currency Total, QWidget* Owner = nullptr, bool IsSaleOpen = false);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void ShowChange();
    void acCloseExecute() { CloseWith(mrCancel); }

    const Currency FTotal;
    const QString FNextStep;
    TStrayScans FStray;
};

// An amount that no sale reaches: it is a barcode that was scanned into the field.
constexpr Currency ImplausibleAmount = 100000;

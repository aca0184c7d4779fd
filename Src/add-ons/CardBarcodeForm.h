#pragma once

#include "Src/counter/closing/Placard.h"
#include "Src/partners/cards/CardProgramme.h"

#include <QLabel>
#include <QLineEdit>

// Asks for the customer's card of a programme, in the programme's colour.
class TCardBarcodeForm : public TPlacardForm {
    Q_OBJECT
    CONTROL(QLabel, lblCardBarcode);
    ACTION(acOk, "&Потвърди", "Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    CONTROL(QLineEdit, edCardBarcode);

    explicit TCardBarcodeForm(TCardProgramme Programme, QWidget* Owner = nullptr);

private:
    void acOkExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};

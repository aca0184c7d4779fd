#pragma once

#include "Src/sale/corrections/CorrectionLinesForm.h"

#include <QLabel>

// The storno of a sale of any kind. The user changes quantities only; a prescription of the fund is returned
// whole. A stored storno can only be read.
class TN18StornoSaleForm : public TCorrectionLinesForm {
    Q_OBJECT
    CONTROL(QLabel, lblStornoSaleDescription);
    ACTION(acStornAll, "Сторнирай всички", "Shift+Return");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TN18StornoSaleForm(TSaleCorrection& Note, QWidget* Owner = nullptr);

private:
    QString Description() const;
    TProductCheck ProductCheck(int ArticleID) const override;
    bool CloseQuery(int& Result) override;

    void acStornAllExecute();
    void acOkExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};

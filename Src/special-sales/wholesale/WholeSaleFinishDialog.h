#pragma once

#include "Platform/forms/Form.h"
#include "Src/nomenclatures/lookups/StrayScans.h"

#include <QLabel>

class TSale;

// The last steps of a stored wholesale: its invoice, and the file from which the buyer makes his delivery.
// The sums of the invoice stand beside them.
class TWholeSaleFinishDialog : public TForm {
    Q_OBJECT
    CONTROL(QLabel, lblNet);
    CONTROL(QLabel, lblDiscount);
    CONTROL(QLabel, lblTaxBase);
    CONTROL(QLabel, lblVAT);
    CONTROL(QLabel, lblTotal);
    CONTROL(QLabel, lblPaymentType);
    CONTROL(QLabel, lblPaymentDate);

    ACTION(acInvoice, "Издаване", "");
    ACTION(acPrintPreview, "&На екран", "");
    ACTION(acExportToFile, "&Експорт", "");
    ACTION(acSend, "&Изпрати", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TWholeSaleFinishDialog(TSale& Sale, QWidget* Owner = nullptr);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void ShowInvoiceNo();
    void acInvoiceExecute();
    void acPrintPreviewExecute();
    void acExportToFileExecute();
    void acSendExecute();
    void acOkExecute() { CloseWith(mrOk); }
    void acCloseExecute() { CloseWith(mrCancel); }

    TSale& FSale;
    TStrayScans FStray;
};

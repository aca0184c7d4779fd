#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Src/nzok-reporting/documents/CorrectionInvoice.h"
#include "Src/shared-ui/choosing/LookupField.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QRadioButton>

// Asks which document a note corrects, and for the note's number and date.
class TNZOKCorrectionInvoiceParamsDlgForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edDocumentNo, "DOCUMENT_NO");
    CONTROL(TDVObjectDateTimePicker, dtpDocumentDate, "DOCUMENT_DATE");
    CONTROL(TLookupField, edRzokInvoiceNo);
    CONTROL(TDVObjectEdit, edInvoiceNo, "INVOICE_NO", "", NotNegative);
    CONTROL(TDVObjectDateTimePicker, dtpInvoiceDate, "INVOICE_DATE");
    CONTROL(TDVObjectMemo, memRemark, "REMARK");
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TNZOKCorrectionInvoiceParamsDlgForm(TNZOKCorrectionInvoice& Note, QWidget* Owner = nullptr);

private:
    TLookupField::TFound Pick(int CurrentNo);
    void acOKExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TNZOKCorrectionInvoice& FNote;
};

// Edits how much a credit note takes off an invoice.
class TNZOKCorrectionInvoiceEditForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edType1Quantity, "TYPE1_QUANTITY", "", NotNegative);
    CONTROL(TDVObjectEdit, edType1Price, "TYPE1_PRICE", "0.00");
    CONTROL(TDVObjectEdit, edType2Quantity, "TYPE2_QUANTITY", "", NotNegative);
    CONTROL(TDVObjectEdit, edType2Price, "TYPE2_PRICE", "0.00");
    CONTROL(TDVObjectEdit, edType3Quantity, "TYPE3_QUANTITY", "", NotNegative);
    CONTROL(TDVObjectEdit, edType3Price, "TYPE3_PRICE", "0.00");
    CONTROL(TDVObjectEdit, edTotalPrice, "TOTAL_PRICE", "0.00");
    CONTROL(TDVObjectEdit, edTotalPriceVat, "TOTAL_PRICE_VAT", "0.00");
    CONTROL(QLabel, lblGrandTotal);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TNZOKCorrectionInvoiceEditForm(TNZOKCorrectionInvoice& Note, QWidget* Owner = nullptr);

private:
    void TotalChanged();
    void ShowGrandTotal();
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    TNZOKCorrectionInvoice& FNote;
};

// The amounts by which a financial report was too high or too low: the items of its form, without their sign.
class TReportItems : public TFormPart {
public:
    // The prefix distinguishes the fields when there are several such parts.
    TReportItems(const QString& Prefix, bool HasPatientsShare,
                 const std::function<void(bool IsNegative)>& Changed);

    struct TAmounts {
        Currency Patient, Fund, Fees;
        TAmounts operator+(const TAmounts& Other) const
        {
            return {Patient + Other.Patient, Fund + Other.Fund, Fees + Other.Fees};
        }
        Currency Owed() const { return Fund + Fees; }
    };
    void Show(const TAmounts& Amounts);
    const TAmounts& Amounts() const { return FAmounts; }

private:
    CONTROL(TDVEdit, edType2Price, etFloat, "0.00"); // item 1.1 of the form
    CONTROL(TDVEdit, edType1Price, etFloat, "0.00"); // item 2 of the form
    CONTROL(TDVEdit, edType3Price, etFloat, "0.00"); // item 3 of the form
    CONTROL(QLabel, lblTochka1);
    CONTROL(QLabel, lblTotalValue);

    TAmounts FAmounts;
};

class TNZOKCorrectionFinReportEditForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QRadioButton, rbCredit, "Кредитно");
    CONTROL(QRadioButton, rbDebit, "Дебитно");
    ACTION(acCalculateData, "Изчисли", "F5");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TNZOKCorrectionFinReportEditForm(TNZOKCorrectionInvoice& Note, QWidget* Owner = nullptr);

private:
    void acCalculateDataExecute(); // takes the amounts from what the fund has refused of the period
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TNZOKCorrectionInvoice& FNote;
    const TNZOKCorrectionInvoice::TCorrected FCorrected;
    const bool FIsInParts;
    std::vector<TReportItems*> FItems; // one for the whole report, or one for each part
};

bool EditNoteAmounts(TNZOKCorrectionInvoice& Note); // opens the window for this kind of note

#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVExpiryDateEdit.h"
#include "Library/Controls/ValueControls.h"
#include "Src/deliveries/price-changes/LotPrices.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Changes the sale price of one lot, its batch and its certificate.
class TChangeSalePricesEditDlgForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLabel, lblArticleName);
    CONTROL(QLabel, lblBasePrice);
    CONTROL(QLabel, lblVAT);
    CONTROL(QLabel, lblMaxSalePrice);
    CONTROL(TDVEdit, edBuyPrice, etFloat, "0.00");
    CONTROL(TDVEdit, edOverrate, etFloat, "0.00");
    CONTROL(QLabel, lblRealOverrate);
    CONTROL(TDVEdit, edSalePrice, etFloat, "0.00");
    CONTROL(TDVCombo, cbParcelNo);
    CONTROL(TDVExpiryDateEdit, edeExpiryDate);
    CONTROL(TDVEdit, edCertificateNo, etString);
    CONTROL(TDVExpiryDateEdit, edeCertificateDate, domStartOfMonth);
    ACTION(acDrugReference, "Лек. справочник F7", "F7");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    // When the user confirms, the lot is stored, and a new price is noted in the protocol.
    TChangeSalePricesEditDlgForm(int DeliveryItemID, TSalePriceCorrection& Protocol,
                                 QWidget* Owner = nullptr);

private:
    bool KeyPreview(QKeyEvent& Key) override;
    void LoadParcels();
    void ShowArticleData();
    void ShowPrices();
    void ShowExpiry(QDate Day);
    void TakeOnChange(TDVEdit* Box, const QString& IfNegative, void (TLotPrices::*Take)(double));
    void acDrugReferenceExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TLotPrices FLot;
    TSalePriceCorrection& FProtocol;
    TStrayScans FStray;

    // Keeps the day, since the box only knows months, as long as the user leaves the month alone.
    QDate FExpiry;
    QDate FCertificateDate;
};

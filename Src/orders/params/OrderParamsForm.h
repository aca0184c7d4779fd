#pragma once

#include "Library/Controls/ValueControls.h"
#include "Src/orders/params/PeriodEdit.h"
#include "Src/shared-ui/choosing/LookupField.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/stock/counting/CountingControls.h"

// The kinds of order. Each remembers its own choices.
enum class EOrderKind { Supplier, Distributor, Service };

// Asks what shall be proposed. True when the user has confirmed.
bool EditOrderParams(TOrderParams& Params, EOrderKind Kind, QWidget* Owner = nullptr);

class TOrderParamsForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVCombo, cbxDeliveryType);
    CONTROL(TDVCombo, cbxGenType);
    CONTROL(TPeriodEdit, panSalesPeriod);
    CONTROL(QCheckBox, cbWithDelOnly, "Само за стоки, по които има доставки");
    CONTROL(TKeyCheckList, lbArticleGroups);
    CONTROL(TDVCombo, cbxProducers);
    CONTROL(QCheckBox, cbArticlesFromCertainSupplerOnly, "Само за стоки от конкретен доставчик:");
    CONTROL(TLookupField, edSupplierCode, "Изберете доставчик");
    CONTROL(QCheckBox, cbBestDeliveryPrices, "Най-добри цени от доставчик за периода:");
    CONTROL(QCheckBox, cbBestBuyPrices, "Най-ниска покупна цена за периода:");
    CONTROL(TPeriodEdit, panBestDeliveryPrices);
    CONTROL(QCheckBox, cbShowInactiveArticles, "Включително неактивни стоки");
    ACTION(acOrderAutoGenSettings, "Допълнителни настройки", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TOrderParamsForm(EOrderKind Kind, QWidget* Owner = nullptr);

    TOrderParams Params() const;

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    EDemand Demand() const { return static_cast<EDemand>(cbxGenType->KeyValue()); }
    void Offer();
    void Remember(TSettings& R) const;
    void Recall(const TSettings& R);
    void DemandChosen();
    void ShowWhatCounts();
    void acOrderAutoGenSettingsExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const EOrderKind FKind;
};

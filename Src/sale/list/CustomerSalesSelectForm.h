#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

// A customer wants one invoice for several purchases that have none: the user marks them, and they become one
// sale. Sales of controlled drugs and to veterans are not offered; their registers need them as they are.
class TCustomerSalesSelectForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectComboBox, cbCustomer);
    CONTROL(TGrid, dgrCustomerSales,
            {
                {"IS_MARKED", "Маркирана", 10, CheckBox(), Editable()},
                {"DOCUMENT_NO", "Номер", 9},
                {"SALE_DATE", "Дата", 15, "dd.mm.yyyy hh:nn"},
                {"PAYMENT_TYPE_NAME", "Тип плащане", 20},
                {"CUSTOMER_TOTAL", "Сума", 11, "0.00"},
                {"IS_TICKET_PRINTED", "Фиск. бон", 9, CheckBox()},
            });
    ACTION(acSelectAll, "Маркирай всички", "");
    ACTION(acDeselectAll, "Размаркирай всички", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TCustomerSalesSelectForm(int CustomerID, const QDateTime& Start, const QDateTime& End,
                             QWidget* Owner = nullptr);

    bool Execute(); // true when sales were merged

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void LoadSales();
    std::vector<TMemTable::TRecord> MarkedSales() const;
    void ToggleMark();
    void acSelectAllExecute();
    void acDeselectAllExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const QDateTime FStart, FEnd;
    TMemTable* mtblCustomerSales = nullptr;
    int FMergedID = -1;
};

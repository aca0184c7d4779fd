#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/GridForm.h"

// The customers who have given no consent. The user marks some of them, and erases either their personal data
// or the customers themselves.
class TGDPRDataCleanupForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVObjectComboBox, cbCustomers, "", {{"Всички", 1}, {"Без продажби след дата", 2}});
    CONTROL(TDVObjectDateTimePicker, dtpSince);
    CONTROL(TGrid, dgrCustomers,
            {
                {"IS_MARKED", "Избран", 8, CheckBox(),
                 FooterBy([this] { return QString::number(MarkedIDs().size()); })},
                {"CUSTOMER_ID", "Код", 8},
                {"CUSTOMER_NAME", "Име", 27, Count("Брой: 0")},
                {"HAS_NZOK_PROPS", "НЗОК данни", 9, CheckBox()},
                {"HAS_GDPR_PROPS", "GDPR данни", 9, CheckBox()},
                {"HAS_FREE_SALES", "Своб. продажби", 10, CheckBox()},
                {"HAS_NZOK_SALES", "НЗОК рецепти", 9, CheckBox()},
                {"HAS_FREE_PRESCR", "Рецепти своб. прод.", 11, CheckBox()},
                {"GDPR_STATUS_OK", "GDPR ОК", 9, CheckBox()},
            });
    ACTION(acWizard, "&Съветник", "Ctrl+F1");
    ACTION(acSelectAll, "Маркирай всички", "");
    ACTION(acDeselectAll, "Размаркирай всички", "");
    ACTION(acMarkWithoutPapers,
           "Маркирай всички без НЗОК рецепти и Рецепти своб. прод., без издавани фактури", "");
    ACTION(acEditCustomer, "Редактирай данните на избрания клиент", "F6");
    ACTION(acClose, "&Затвори", "Esc");

public:
    ACTION(acRefresh, "&Опресни данните", "F11");
    ACTION(acMarkWithoutNZOK, "Маркирай всички, които нямат рецепти НЗОК", "");
    ACTION(acMarkWithoutSales, "Маркирай всички клиенти без продажби", "");
    ACTION(acMarkWithGDPRData, "Маркирай всички клиенти с GDPR-данни", "");
    ACTION(acGDPRDataCleanup, "Изтриване на GDPR-данни", "");
    ACTION(acCustomerDataCleanup, "Изтриване на кл. данни", "");

    explicit TGDPRDataCleanupForm(QWidget* Owner = nullptr);
    void ChooseCustomers(bool WithoutSalesForAYear); // otherwise all customers
    QList<int> MarkedIDs() const;

private:
    void DoAfterShow() override;
    void OpenRow() override; // marks the customer, or takes the mark away
    void EmptyList();
    void SetMark(bool IsMarked);
    void MarkWhere(const std::function<bool()>& Fits, bool IsMarked = true); // Fits is called on each row
    bool Has(const QString& Field) { return FRows[Field].AsBoolean(); }
    std::unique_ptr<TQuery> FindCustomers() const; // in the order and with the data of the list
    QList<int> StillMarked(bool (*Keeps)(int CustomerID), QStringList& LeftOut) const;
    void Clean(bool (*Keeps)(int CustomerID), void (*Work)(int CustomerID));

    void acWizardExecute();
    void acRefreshExecute();
    void acSelectAllExecute();
    void acDeselectAllExecute();
    void acMarkWithoutNZOKExecute();
    void acMarkWithoutSalesExecute();
    void acMarkWithGDPRDataExecute();
    void acMarkWithoutPapersExecute();
    void acEditCustomerExecute();
    void acGDPRDataCleanupExecute();
    void acCustomerDataCleanupExecute();
    void acCloseExecute() { CloseWith(mrOk); }

    TMemTable FRows{{{"IS_MARKED"},
                     {"CUSTOMER_ID", TFieldType::Integer},
                     {"CUSTOMER_NAME"},
                     {"HAS_NZOK_PROPS"},
                     {"HAS_GDPR_PROPS"},
                     {"HAS_FREE_SALES"},
                     {"HAS_NZOK_SALES"},
                     {"HAS_FREE_PRESCR"},
                     {"GDPR_STATUS_OK"}}};
};

#pragma once

#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QLineEdit>

// A supplier's despatch advice (EDI DESADV), with the
// pharmacy's names of the articles. The window writes nothing.
class TDesAdvXMLViewerForm : public TGridForm {
    Q_OBJECT
    CONTROL(QLineEdit, edDesAdvNumber);
    CONTROL(QLineEdit, edDesAdvDate);
    CONTROL(QLineEdit, edEstimatedDeliveryDate);
    CONTROL(QLineEdit, edBuyerOrderNumber);
    CONTROL(QLineEdit, edBuyerILN);
    CONTROL(QLineEdit, edSellerILN);
    CONTROL(QLineEdit, edDeliveryPointILN);
    CONTROL(QLineEdit, edUltimateConsigneeILN);
    CONTROL(TGrid, dgrOrderItems,
            {
                {"LINE_NUMBER", "Номер", 6},
                {"SupplierItemCode", "Код (доставчик)", 11},
                {"BuyerItemCode", "Код", 7},
                {"EAN", "Баркод (EAN)", 14},
                {"ARTICLE_NAME", "Наименование", 32},
                {"QUANTITY_DESPATCHED", "Количество|Доставка", 9, "0.00"},
                {"ORDERED_QUANTITY", "Количество|Поръчка", 9, "0.00"},
                {"UNIT_OF_MEASURE", "Единица мярка", 8},
                {"ITEM_TYPE", "Тип на стока", 7},
                {"PACKAGE_TYPE", "Тип на опаковка", 9},
            });
    ACTION(acBrowseXMLFile, "&Отвори XML", "F1");
    ACTION(acClear, "&Изчисти", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TDesAdvXMLViewerForm(QWidget* Owner = nullptr);

    // Shows the chosen file; false when the user gave up; raises for another kind of file.
    bool ChooseDespatchAdviceFile();

private:
    void LoadDespatchAdvice(const QString& Text);
    void AddLine(const QString& Item);
    void ShowRowOf(QLineEdit* Box, bool Shown);
    void acBrowseXMLFileExecute() { ChooseDespatchAdviceFile(); }
    void acClearExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TMemTable FItems;
};

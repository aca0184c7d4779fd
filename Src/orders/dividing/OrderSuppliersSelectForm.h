#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/orders/dividing/OrderSuppliers.h"
#include "Src/shared-ui/lists/GridForm.h"

// Edits the suppliers among whom orders are divided, the preferred one first, and their terms. The window
// works on a copy of the list, which the caller takes when the user has confirmed.
class TOrderSuppliersSelectForm : public TGridForm {
    Q_OBJECT

public:
    CONTROL(TGrid, dgrOrderSuppliers,
            {
                {"SUPPLIER_ID", "Код", 6},
                {"SUPPLIER_NAME", "Наименование", 28},
                {"CORR_COEF", "Кор. коеф.", 8, "0.##", Editable()},
                {"CORR_AMOUNT", "Кор. ст-ст", 8, "0.00", Editable()},
                {"REBATE_DISCOUNT", "% ТО (рабат)", 8, "0.##", Editable()},
                {"REBATE_DISCOUNT_NZOK", "% ТО (рабат) НЗОК", 8, "0.##", Editable()},
                {"USE_AUTO_ORDERS", "Авт. заявка", 7, CheckBox(), Editable()},
                {"USE_EDI_XML", "EDI XML", 6, CheckBox(), Editable()},
                {"GLN", "GLN", 14, Editable()},
                {"USE_XLS", "Изп. XLS", 6, CheckBox(), Editable()},
                {"AUTO_CREATE_SUPPL_CODE", "Авт. кодове", 7, CheckBox(), Editable()},
            });
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acMoveUp, "Премести на&горе", "Ctrl+Up");
    ACTION(acMoveDown, "Премести на&долу", "Ctrl+Down");
    ACTION(acChainObjects, "&Обекти", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "Откажи", "Esc");

    explicit TOrderSuppliersSelectForm(const TOrderSuppliers& Suppliers, QWidget* Owner = nullptr);

    TOrderSuppliers Suppliers() const;

private:
    void TellWrongGLNs() const;
    bool MayMoveDown() const;
    void Move(int By);
    void acAddExecute();
    void acDeleteExecute();
    void acMoveUpExecute() { Move(-1); }
    void acMoveDownExecute() { Move(1); }
    void acChainObjectsExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TObjectList<TOrderSupplier> FSuppliers;
    TObjectView& FView;
};

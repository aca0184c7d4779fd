#include "Src/sale/list/ComboBoxSelectForm.h"

bool TComboBoxSelectForm::Execute(const QString& Caption, const QString& Label, int& Key,
                                  const TKeyItems& Items)
{
    TComboBoxSelectForm Form(Caption);
    TDVObjectComboBox& Choice = *Form.cbDataItems;
    Choice.SetKeyItems(Items);
    Choice.SetKeyValue(Key);
    if (Key != -1 && Choice.currentIndex() < 0)
        Choice.setCurrentIndex(0);
    Form.acOk->OnUpdate = [&] { Form.acOk->setEnabled(Choice.currentIndex() >= 0); };
    Form.FormStore.Enabled = false;
    Form.Lay({{Label, &Choice}, {Form.acOk, Form.acCancel}});
    if (Form.ShowModal() != mrOk)
        return false;
    Key = Choice.KeyValue();
    return true;
}

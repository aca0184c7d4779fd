#pragma once

#include "Src/shared-ui/lists/ListForm.h"

// The substances that veterans may get, where the workstation checks their prescriptions for that.
class TVeteranGenericaNomForm : public TListForm {
    Q_OBJECT
    CONTROL(TGrid, dgrGenerics, {{"GENERICA", "Генерично наименование", 50}});

public:
    explicit TVeteranGenericaNomForm(QWidget* Owner = nullptr);

protected:
    int EditRecord(int ID) override;
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override;
};

#pragma once

#include "Src/shared-ui/lists/ListForm.h"

// The fund's codes of sulfonylureas. The checks of prescriptions use them.
class TSulfanylUreaProductsForm : public TListForm {
    Q_OBJECT
    CONTROL(TGrid, dgrProducts,
            {
                {"NZOK_CODE", "НЗОК код", 10, Count("0 кода|1 код")},
                {"CYR_NAME", "Наименование", 50},
            });
    ACTION(acDownload, "От &Интернет", "");

public:
    explicit TSulfanylUreaProductsForm(QWidget* Owner = nullptr);

protected:
    int EditRecord(int ID) override;
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override;

private:
    void acDownloadExecute();
};

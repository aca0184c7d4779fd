#pragma once

#include "Platform/data/MemTable.h"
#include "Src/partners/agency/AgencySettings.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QCheckBox>

// Partners who lack what the report to the drug agency must say of them, a row for each.
class TIALSespaDataCheckForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrData,
            {
                {"NOM_DESCRIPTION", "Номенклатура", 20},
                {"NOM_KEY", "Код", 9},
                {"CONTRAGENT_NAME", "Име", 36},
                {"ISSUE_DESCRIPTION", "Описание", 40},
            });
    CONTROL(QCheckBox, cbAutoRefresh, "Авт. опресняване");

public:
    ACTION(acEdit, "&Редактирай", "F6");
    ACTION(acRefresh, "&Опресни", "F11");
    ACTION(acClose, "&Затвори", "Esc");

    explicit TIALSespaDataCheckForm(const TSespaPeriod& Period, QWidget* Owner = nullptr);

    int Execute(); // answers how many are left

protected:
    void OpenRow() override { acEdit->Execute(); }

private:
    void LoadData();
    bool MayEdit();
    void acEditExecute();
    void acRefreshExecute() { LoadData(); }
    void acCloseExecute() { CloseWith(FRows.IsEmpty() ? mrOk : mrCancel); }

    const TSespaPeriod FPeriod;
    TMemTable FRows;
};

#include "Src/shared-ui/login/LoginStatsDialog.h"

#include "Src/core/workstation/AppOptions.h"

#include <QApplication>

TLoginStatsDialog::TLoginStatsDialog(QWidget* Owner)
    : TTVNForm("Статистика на работата с " + QApplication::applicationDisplayName(), Owner)
{
    FormStore.StoredProps = sfpLeft | sfpTop;
    const QString Select = "SELECT * FROM LOGIN_STATS\r\nORDER BY ";
    FStats = OpenQuery(Select + "RN");
    FStats->KeyFields = "RN";
    FStats->Locate("RN", AppOptions->CashRegisterSN1(), TDataSet::CaseInsensitive);
    dgrStats->OnSort = [this, Select](const QString& OrderBy) {
        FStats->SetSql(Select + OrderBy);
        FStats->Refresh();
    };
    dgrStats->OnCell = [](TGridCell& Cell) {
        if (Cell.Row >= 0 && Cell["RN"] == AppOptions->CashRegisterSN1())
            Cell.Background = QColor(210, 255, 210);
    };
    dgrStats->SetDataSet(FStats.get());
    Lay({{dgrStats}, {acClose}});
    resize(620, 360);
}

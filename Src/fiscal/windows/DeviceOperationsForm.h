#pragma once

#include "Platform/forms/Form.h"

// What the fiscal device does outside a sale. Each operation checks the device anew.
class TN18FiscalDeviceOperationsForm : public TForm {
    Q_OBJECT
    ACTION(acXReport, "&X - Отчет (без нулиране)", "");
    ACTION(acZReport, "&Z - Отчет (с нулиране)", "");
    ACTION(acServiceAmounts, "&Служебно въвеждане / извеждане", "");
    ACTION(acFDUserSettings, "&Настройки потребител", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TN18FiscalDeviceOperationsForm();

private:
    void acXReportExecute();
    void acZReportExecute();
    void acServiceAmountsExecute();
    void acFDUserSettingsExecute();
    void acCloseExecute() { CloseWith(mrOk); }
};

// Checks the device, prints its report and tells how that
// went. Zeroing closes the day. True when it came out.
bool PrintN18DailyReport(bool Zeroing);

#include "Src/main-window/EnvVarForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/users/Rights.h"
#include "Src/core/users/Users.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

TEnvVarForm::TEnvVarForm(const QString& Name, const QString& Value) : TTVNForm("Настройка")
{
    edName->setText(Name);
    edName->setReadOnly(true);
    edName->setMinimumWidth(edName->fontMetrics().horizontalAdvance(Name + "MM"));
    edValue->setText(Value);
    Lay({
        {"Наименование :", edName},
        {"Стойност :", edValue},
        {acConfirm, acCancel},
    });
    edValue->setFocus();
}

bool EditNamedSetting()
{
    const TPickedRow Setting = ExecuteDocumentLookup({
        .Caption = "Разширени общи настройки",
        .Key = "TvnEnvVarSelect",
        .Sql = R"(
            SELECT ID, VAR_NAME, VAR_VALUE
            FROM TVN_ENV_VARS
            WHERE COALESCE(VAR_VALUE, '') NOT STARTING WITH 'scrambled:'
            ORDER BY VAR_NAME)",
        .Columns = {{"VAR_NAME", "Наименование", 60}},
    });
    if (!Setting)
        return false;
    const QString Name = Setting["VAR_NAME"].toString();
    TEnvVarForm Form(Name, Setting["VAR_VALUE"].toString());
    if (Form.ShowModal() != mrOk)
        return false;
    ChangeDatabase({lkSettings}, [&] {
        CheckStillAllowed(raGeneralSettings, "променяте общите настройки");
        WriteEnvVar(Name, Form.Value());
    });
    return true;
}

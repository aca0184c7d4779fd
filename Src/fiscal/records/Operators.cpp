#include "Src/fiscal/records/Operators.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Scramble.h"
#include "Src/core/users/Users.h"
#include "Src/fiscal/FiscalDeviceSettings.h"

constexpr int OperatorTextSize = 20;

TDialogControls TN18Operators::WithOperators(TDialogControls Controls) const
{
    const TDialogWord Short = MaxLength(OperatorTextSize);
    Controls.insert(Controls.end(),
                    {
                        {"SaleOperatorID", "Код оператор (прод.)", Short},
                        {"SaleOperatorPassword", "Парола оператор (прод.)", Short, Password()},
                        {"SaleCorOperatorID", "Код оператор (сторно)", Short},
                        {"SaleCorOperatorPassword", "Парола оператор (сторно)", Short, Password()},
                    });
    return Controls;
}

void TN18Operators::ReadOperators(TDataSet& Row)
{
    SetSaleOperatorID(Row["SALE_OPERATOR_ID"].AsString());
    SetSaleOperatorPassword(TextToSecret(Row["SALE_OPERATOR_PASSWORD"].AsString()).Reveal());
    SetSaleCorOperatorID(Row["SALE_COR_OPERATOR_ID"].AsString());
    SetSaleCorOperatorPassword(TextToSecret(Row["SALE_COR_OPERATOR_PASSWORD"].AsString()).Reveal());
}

TParams TN18Operators::OperatorParams() const
{
    const auto Scrambled = [](const QString& Words) {
        return SecretToText(TSecret(Words.left(OperatorTextSize)));
    };
    return {{"SALE_OPERATOR_ID", SaleOperatorID().left(OperatorTextSize)},
            {"SALE_OPERATOR_PASSWORD", Scrambled(SaleOperatorPassword())},
            {"SALE_COR_OPERATOR_ID", SaleCorOperatorID().left(OperatorTextSize)},
            {"SALE_COR_OPERATOR_PASSWORD", Scrambled(SaleCorOperatorPassword())}};
}

TDialogControls TN18FiscalDevice::GetDialogControls() const
{
    return WithOperators({
        {"ID", "Код", AsLabel()},
        {"SerialNumber", "Сериен номер", AsLabel()},
        {"FMNumber", "ФМ номер", AsLabel()},
        {"SaleNo", "Номер на следваща продажба", AsLabel()},
    });
}

TDialogActions TN18FiscalDevice::GetDialogActions()
{
    return {{"acGetDefault", "Подр. F1", "F1", [this] { TakeFactoryOperators(); }}};
}

void TN18FiscalDevice::TakeFactoryOperators()
{
    SetDefaultFDOperators();
    const TFiscalDeviceComSettings& Settings = FDComSettings();
    SetSaleOperatorID(QString::number(Settings.OperatorNumber));
    SetSaleOperatorPassword(Settings.OperatorPassword);
    SetSaleCorOperatorID(QString::number(Settings.SaleCorOperatorNumber));
    SetSaleCorOperatorPassword(Settings.SaleCorOperatorPassword);
}

void TN18FiscalDevice::Load(int ID)
{
    const auto Row = OpenQuery("SELECT * FROM N18_FISCAL_DEVICE WHERE ID = :ID", {{"ID", ID}});
    SetID(ID);
    SetSerialNumber((*Row)["SERIAL_NUMBER"].AsString());
    SetFMNumber((*Row)["FM_NUMBER"].AsString());
    SetSaleNo((*Row)["SALE_NO"].AsInteger());
    ReadOperators(*Row);
    SetModified(false);
}

void TN18FiscalDevice::Save()
{
    if (!IsModified())
        return;
    ChangeDatabase({lkFiscalDevices}, [this] {
        ExecSQL(R"(UPDATE N18_FISCAL_DEVICE
                   SET SALE_OPERATOR_ID = :SALE_OPERATOR_ID, SALE_OPERATOR_PASSWORD = :SALE_OPERATOR_PASSWORD,
                       SALE_COR_OPERATOR_ID = :SALE_COR_OPERATOR_ID,
                       SALE_COR_OPERATOR_PASSWORD = :SALE_COR_OPERATOR_PASSWORD
                   WHERE ID = :ID)",
                OperatorParams() + TParams{{"ID", ID()}});
    });
    SetModified(false);
}

TDialogControls TN18FDUserSettings::GetDialogControls() const
{
    return WithOperators(
        {{"UserName", "Потребител", AsLabel()}, {"FiscalDeviceName", "Фиск. устройство", AsLabel()}});
}

void TN18FDUserSettings::LoadForUserAndDevice(int User, int Device)
{
    const auto Row =
        OpenQuery(R"(SELECT 'SN: ' || D.SERIAL_NUMBER || ' / FM: ' || D.FM_NUMBER DEVICE_NAME, U.*
                     FROM N18_FISCAL_DEVICE D
                     LEFT JOIN N18_FD_USER_SETTINGS U ON U.FISCAL_DEVICE_ID = D.ID AND U.USER_ID = :USER_ID
                     WHERE D.ID = :DEVICE)",
                  {{"USER_ID", User}, {"DEVICE", Device}});
    SetUserID(User);
    SetFiscalDeviceID(Device);
    SetUserName(GetUserName(User));
    SetFiscalDeviceName((*Row)["DEVICE_NAME"].AsString());
    ReadOperators(*Row);
    SetModified(false);
}

void TN18FDUserSettings::Save()
{
    if (!IsModified())
        return;
    ChangeDatabase({}, [this] {
        const TParams Key{{"USER_ID", UserID()}, {"DEVICE", FiscalDeviceID()}};
        const QVariant Stored = GetQueryValue(
            "SELECT ID FROM N18_FD_USER_SETTINGS WHERE USER_ID = :USER_ID AND FISCAL_DEVICE_ID = :DEVICE",
            Key);
        ExecSQL(R"(UPDATE OR INSERT INTO N18_FD_USER_SETTINGS (ID, USER_ID, FISCAL_DEVICE_ID,
                       SALE_OPERATOR_ID, SALE_OPERATOR_PASSWORD, SALE_COR_OPERATOR_ID, SALE_COR_OPERATOR_PASSWORD)
                   VALUES (:ID, :USER_ID, :DEVICE,
                       :SALE_OPERATOR_ID, :SALE_OPERATOR_PASSWORD, :SALE_COR_OPERATOR_ID, :SALE_COR_OPERATOR_PASSWORD))",
                Key + OperatorParams() +
                    TParams{{"ID", Stored.isNull() ? NextID("N18_FD_USER_SETTINGS_ID") : Stored.toInt()}});
    });
    SetModified(false);
}

bool EditN18FDUserSettings(int UserID, int DeviceID, QWidget* Owner)
{
    TN18FDUserSettings Settings;
    Settings.LoadForUserAndDevice(UserID, DeviceID);
    if (!Settings.Execute(Owner))
        return false;
    Settings.Save();
    return true;
}

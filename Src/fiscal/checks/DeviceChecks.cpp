#include "Src/fiscal/checks/DeviceChecks.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DatabaseSchema.h"
#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/communicator/DeviceClock.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/receipts/ReceiptNote.h"
#include "Src/fiscal/records/DeviceRegister.h"
#include "Src/fiscal/windows/N18Messages.h"

namespace {

QString WhereToSet(const QString& Missing, const QString& Them)
{
    return Missing + "\r\n\r\nМожете да " + Them + " укажете от \r\n" +
           "Меню -> Настройки -> Локални настройки -> Фискално устройство / Наредба Н18";
}

void ConnectWithProgress()
{
    const TN18Progress Progress("Свързване с фискалното устройство...");
    ConnectN18Device();
}

void MakeDeviceReady()
{
    try {
        ConnectWithProgress();
    } catch (const EFiscalDevice& Error) {
        if (Error.Answered && IsJournalNearlyFull(FDComSettings().DeviceType, Error.Status))
            throw EError(JournalFullText);
        if (!Error.Answered || !IsClockNotSet(FDComSettings().DeviceType, Error.Status))
            throw;
        SyncFDDateTime(); // without a clock, most devices don't even say who they are
        ConnectWithProgress();
    }
    ResolvePendingFiscalReceipt(); // first: no clock can be set while a receipt is open
    SyncFDDateTime();
    if (IsDeviceIdentified())
        GetCurrentN18FiscalDeviceID(); // registers a new device: that it has no operator is told in time
    CheckN18OperatorSettings();
}

} // namespace

bool CheckN18DeviceBeforeSale()
{
    return !N18Mode || (ShowingN18Errors(CheckN18Settings) && CheckN18DeviceConnection() &&
                        ShowingN18Errors(TellOwedReceipts));
}

bool CheckN18DeviceConnection()
{
    return !N18Mode || ShowingN18Errors(MakeDeviceReady);
}

void CheckN18Settings()
{
    if (!AppOptions->N18FiscalDeviceConnected())
        throw EError(
            WhereToSet("Не са указани настройки за свързаност на фискално устройство с програмата!", "ги"));
    if (AppOptions->N18FDDeviceType() == 0)
        throw EError(WhereToSet("Не е указан тип на фискалното устройство, свързано с програмата!", "го"));
    if (AppOptions->N18WorkStationID() != 0)
        return;
    QString Text = WhereToSet("Не са указани настройки за работно място!", "ги");
    if (!QueryHasRows("SELECT FIRST 1 ID FROM N18_WORKSTATION"))
        Text += "\r\n\r\nНе са открити данни за работни места! \r\nМожете да ги укажете от :\r\n"
                "Меню -> Настройки -> Номенклатури -> СУПТО (Н18) -> Работни места";
    throw EError(Text);
}

void ConnectN18Device()
{
    ApplyFDOptions();
    ReadFDSerialNumbers();
}

void CheckN18OperatorSettings()
{
    ApplyN18OperatorSettings(FindCurrentN18FiscalDeviceID());
    if (FDComSettings().OperatorNumber == -1 || FDComSettings().SaleCorOperatorNumber == -1)
        throw EError(WhereToSet("Не са указани настройки на оператора за фискалното устройство!", "ги") +
                     " -> Настройки на фиск. устройство");
}

bool CheckN18DatabaseSchema()
{
    if (!N18Mode || TableExists("N18_SALE"))
        return true;
    ShowN18Error(
        "Текущата база данни е с версия, по-ниска от минималната, покриваща изискванията за СУПТО!\r\n"
        "Моля, свържете се със софтуерния отдел на КВАРНЕЛ Фарма ЕООД!");
    return false;
}

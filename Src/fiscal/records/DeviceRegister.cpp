#include "Src/fiscal/records/DeviceRegister.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Scramble.h"
#include "Src/core/users/Session.h"
#include "Src/fiscal/FiscalDeviceSettings.h"

namespace {

constexpr int LastSaleNo = 9'999'999;

TParams CurrentDevice()
{
    return {{"SERIAL", FDComSettings().FPSerialNumber.left(20)},
            {"MEMORY", FDComSettings().FPFiscalModuleNumber.left(20)}};
}

int OperatorNumber(const QVariant& Text)
{
    bool IsNumber = false;
    const int Number = Text.toString().toInt(&IsNumber);
    return IsNumber ? Number : -1;
}

} // namespace

bool IsDeviceIdentified()
{
    return FDComSettings().FPSerialNumber.size() == 8 && !FDComSettings().FPFiscalModuleNumber.isEmpty();
}

int FindCurrentN18FiscalDeviceID()
{
    const QVariant ID = GetQueryValue(
        "SELECT ID FROM N18_FISCAL_DEVICE WHERE SERIAL_NUMBER = :SERIAL AND FM_NUMBER = :MEMORY",
        CurrentDevice());
    return ID.isNull() ? -1 : ID.toInt();
}

int GetCurrentN18FiscalDeviceID()
{
    if (const int Known = FindCurrentN18FiscalDeviceID(); Known >= 0)
        return Known;
    ChangeDatabase({lkFiscalDevices}, [] {
        if (FindCurrentN18FiscalDeviceID() >= 0) // another workstation was quicker
            return;
        ExecSQL(R"(INSERT INTO N18_FISCAL_DEVICE (ID, SERIAL_NUMBER, FM_NUMBER, SALE_NO, IS_COUNT_LOST)
                   SELECT NEXT VALUE FOR N18_FISCAL_DEVICE_ID, :SERIAL, :MEMORY,
                       COALESCE((SELECT FIRST 1 SALE_NO
                                 FROM N18_FISCAL_DEVICE
                                 WHERE SERIAL_NUMBER = :SERIAL
                                 ORDER BY ID DESC), 1),
                       ARE_NUMBERS_LOST
                   FROM COMPANY_DATA)",
                CurrentDevice());
    });
    return FindCurrentN18FiscalDeviceID();
}

int DrawN18SaleNo(int DeviceID)
{
    int SaleNo = 0;
    ChangeDatabase({lkFiscalDevices}, [&] {
        SaleNo =
            GetQueryValue("SELECT SALE_NO FROM N18_FISCAL_DEVICE WHERE ID = :ID", {{"ID", DeviceID}}).toInt();
        if (SaleNo < 1 || SaleNo > LastSaleNo)
            SaleNo = 1;
        ExecSQL("UPDATE N18_FISCAL_DEVICE SET SALE_NO = :NEXT_NO WHERE ID = :ID",
                {{"NEXT_NO", SaleNo + 1}, {"ID", DeviceID}});
    });
    return SaleNo;
}

bool IsN18SaleCountLost(int DeviceID)
{
    return QueryHasRows("SELECT 1 FROM N18_FISCAL_DEVICE WHERE ID = :ID AND IS_COUNT_LOST = 'T'",
                        {{"ID", DeviceID}});
}

// Leaves room in the count: sales that were given up took numbers, too, and printed nothing.
void FindN18SaleCount(int DeviceID, int LastDocumentNo)
{
    ChangeDatabase({lkFiscalDevices}, [&] {
        ExecSQL(R"(UPDATE N18_FISCAL_DEVICE D
                   SET IS_COUNT_LOST = 'F',
                       SALE_NO = SALE_NO + 100 + 2 * MAXVALUE(0, CAST(:LAST_NO AS INTEGER) - MAXVALUE(
                           COALESCE((SELECT MAX(FD_DOCUMENT_NO) FROM N18_SALE WHERE FISCAL_DEVICE_ID = D.ID), 0),
                           COALESCE((SELECT MAX(FD_DOCUMENT_NO) FROM N18_SALE_COR WHERE FISCAL_DEVICE_ID = D.ID),
                                    0)))
                   WHERE ID = :ID AND IS_COUNT_LOST = 'T')",
                {{"LAST_NO", LastDocumentNo}, {"ID", DeviceID}});
    });
}

void ApplyN18OperatorSettings(int DeviceID)
{
    const QVariantList Row =
        GetQueryValue(R"(SELECT COALESCE(NULLIF(U.SALE_OPERATOR_ID, ''), D.SALE_OPERATOR_ID),
                             COALESCE(NULLIF(U.SALE_OPERATOR_PASSWORD, ''), D.SALE_OPERATOR_PASSWORD),
                             COALESCE(NULLIF(U.SALE_COR_OPERATOR_ID, ''), D.SALE_COR_OPERATOR_ID),
                             COALESCE(NULLIF(U.SALE_COR_OPERATOR_PASSWORD, ''), D.SALE_COR_OPERATOR_PASSWORD)
                         FROM N18_FISCAL_DEVICE D
                         LEFT JOIN N18_FD_USER_SETTINGS U ON U.FISCAL_DEVICE_ID = D.ID AND U.USER_ID = :USER_ID
                         WHERE D.ID = :ID)",
                      {{"ID", DeviceID}, {"USER_ID", GetCurrentUserID()}})
            .toList();
    if (Row.isEmpty())
        return;
    TFiscalDeviceComSettings& Settings = FDComSettings();
    const bool GoesByName = Settings.DeviceType == dtEltrade;
    if (GoesByName)
        Settings.OperatorName = Row[0].toString();
    const int ByName = Settings.OperatorName.isEmpty() ? -1 : 1;
    Settings.OperatorNumber = GoesByName ? ByName : OperatorNumber(Row[0]);
    Settings.OperatorPassword = TextToSecret(Row[1].toString()).Reveal();
    Settings.SaleCorOperatorNumber = GoesByName ? ByName : OperatorNumber(Row[2]);
    Settings.SaleCorOperatorPassword = TextToSecret(Row[3].toString()).Reveal();
}

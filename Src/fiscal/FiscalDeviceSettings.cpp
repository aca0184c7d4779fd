#include "Src/fiscal/FiscalDeviceSettings.h"

#include "Platform/values/Errors.h"

#include <QCoreApplication>

namespace {

struct TDeviceModel {
    const char* Name;
    TFiscalDeviceType Family;
    bool HasKeyPad;
    const char* Password;
    int StornoOperator;
    const char* StornoPassword;
    int LineWidth; // characters on its narrowest paper
};

// N18FDDeviceType counts these models from 1. The passwords
// are those that the makers publish for a new device.
constexpr TDeviceModel Models[] = {
    {"Eltrade - касов апарат / фискален принтер", dtEltrade, false, "", 1, "", 30},
    {"Datecs - фискален принтер", dtDatecs, false, "7316", 1, "7316", 30},
    {"Datecs - касов апарат", dtDatecs, true, "1", 1, "1", 30},
    {"Daisy - касов апарат / фискален принтер", dtDaisy, false, "1", 20, "4172", 28},
    {"Tremol / Zeka - касов апарат / фискален принтер", dtTremol, false, "7316", 1, "7316", 30},
    {"Datecs X", dtDatecsX, false, "1", 1, "1", 30},
};

const TDeviceModel* ModelOf(int N18FDDeviceType)
{
    const bool IsKnown = N18FDDeviceType >= 1 && N18FDDeviceType <= static_cast<int>(std::size(Models));
    return IsKnown ? &Models[N18FDDeviceType - 1] : nullptr;
}

} // namespace

TFiscalDeviceComSettings& FDComSettings()
{
    static TFiscalDeviceComSettings Settings;
    return Settings;
}

TFiscalDeviceOptions& FDOptions()
{
    static TFiscalDeviceOptions Options;
    return Options;
}

QString FDProgramFolder()
{
    return FDOptions().ProgramFolder.isEmpty() ? QCoreApplication::applicationDirPath()
                                               : FDOptions().ProgramFolder;
}

const QStringList& N18DeviceTypeNames()
{
    static const QStringList Names = [] {
        QStringList Result;
        for (const TDeviceModel& Model : Models)
            Result += Model.Name;
        return Result;
    }();
    return Names;
}

const QStringList& StornoTypeNames()
{
    static const QStringList Names = {"Операторска грешка", "Връщане / рекламация",
                                      "Намаление на данъчната основа"};
    return Names;
}

TFiscalDeviceType N18DeviceTypeToFamily(int N18FDDeviceType, bool& IsKeyPadFiscalDevice)
{
    const TDeviceModel* Model = ModelOf(N18FDDeviceType);
    IsKeyPadFiscalDevice = Model && Model->HasKeyPad;
    return Model ? Model->Family : dtDatecs;
}

int N18DeviceLineWidth(int N18FDDeviceType)
{
    const TDeviceModel* Model = ModelOf(N18FDDeviceType);
    if (!Model)
        throw EError("Типът фискално устройство не се поддържа!");
    return Model->LineWidth;
}

void SetDefaultFDOperators()
{
    const TDeviceModel* Model = ModelOf(FDOptions().N18FDDeviceType);
    if (!Model)
        return;
    TFiscalDeviceComSettings& Settings = FDComSettings();
    Settings.OperatorNumber = 1;
    Settings.OperatorPassword = Model->Password;
    Settings.SaleCorOperatorNumber = Model->StornoOperator;
    Settings.SaleCorOperatorPassword = Model->StornoPassword;
    if (Model->Family == dtEltrade)
        Settings.OperatorName = "Оператор";
}

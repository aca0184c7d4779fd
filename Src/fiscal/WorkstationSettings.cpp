#include "Src/fiscal/WorkstationSettings.h"

#include "Library/Controls/ValueControls.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/communicator/DeviceClock.h"
#include "Src/fiscal/communicator/DevicePayments.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/devices/PaymentCodes.h"
#include "Src/fiscal/records/DeviceRegister.h"
#include "Src/fiscal/records/Operators.h"
#include "Src/fiscal/windows/PaymentMappingForm.h"
#include "Src/fiscal/wire/FiscalDevicePort.h"
#include "Src/settings/SettingsPages.h"
#include "Src/settings/SettingsWindows.h"

#include <QScopedValueRollback>

namespace {

// The settings that name a payment, with the place that it has in most families.
const std::pair<QString, int> PaymentSettings[] = {{"N18FDCashRegisterNZOKPaymentType", 4},
                                                   {"N18FDVaucherTicketPaymentType", 1}};
const QString Unchanged = "без промяна";

void TakeOver()
{
    TFiscalDeviceOptions& Options = FDOptions();
    Options.N18FDDeviceType = AppOptions->N18FDDeviceType();
    Options.N18LogFPCommands = AppOptions->N18LogFPCommands();
    Options.N18LogFPCommandsExt = AppOptions->N18LogFPCommandsExt();
    Options.N18UseDaisyDateTimeFormat2 = AppOptions->N18UseDaisyDateTimeFormat2();
    Options.N18OverrideEltradeCardPaymentNumber = AppOptions->N18OverrideEltradeCardPaymentNumber();
    Options.N18OverrideZekaCardPaymentNumber = AppOptions->N18OverrideZekaCardPaymentNumber();
}

// False at times: the local settings open also without a database.
bool HasDatabase()
{
    return DM && DM->MainDatabase.IsConnected();
}

// The devices are shared by all workstations, so nobody changes them who hasn't logged in.
bool MayChangeDevices()
{
    return HasDatabase() && (HasRight(raLocalSettings) || HasRight(raFiscalDevice));
}

void DemandRightToDevices()
{
    if (!HasDatabase())
        throw EError("Първо свържете програмата с базата данни.");
    if (!MayChangeDevices())
        throw EError(
            "Тези настройки са общи за аптеката. Променя ги само потребител, който е влязъл в програмата и "
            "има право на локални настройки или на операции с фискалното устройство.");
}

TKeyItems DeviceChoices()
{
    TKeyItems Devices{{"Изберете устройство ...", 0}};
    for (const QString& Name : N18DeviceTypeNames())
        Devices.push_back({Name, static_cast<int>(Devices.size())});
    return Devices;
}

TKeyItems WorkstationChoices()
{
    TKeyItems Items =
        HasDatabase()
            ? FillKeyedListsFromQuery("SELECT ID, NAME FROM N18_WORKSTATION ORDER BY ID", "ID", "NAME")
            : TKeyItems();
    Items.insert(Items.begin(), {"Изберете раб. място...", 0});
    return Items;
}

// The payments that the device tells apart, and the chosen one even where the device takes it for another.
TKeyItems PaymentChoices(int DeviceType, int Chosen)
{
    bool HasKeyPad = false;
    const TFiscalDeviceType Family = N18DeviceTypeToFamily(DeviceType, HasKeyPad);
    QList<int> Indexes = GetFDPaymentIndexList(Family, HasKeyPad);
    if (!Indexes.contains(Chosen))
        Indexes += Chosen;
    TKeyItems Items;
    for (const int Index : std::as_const(Indexes))
        Items.push_back({GetFDPaymentName(Index % 128, Family, HasKeyPad), Index});
    return Items;
}

// Each family numbers its payments anew. When the user chooses another device, he gets the payment of the
// same name there, or else the usual one.
void OfferPayments(const TSettingsPages& Pages)
{
    for (const auto& [Setting, Usual] : PaymentSettings) {
        auto* List = Pages.findChild<TDVCombo*>(Setting);
        const QString Name = List->currentText();
        const bool IsChosenAnew = Pages.isVisible() && !Name.isEmpty();
        const int Chosen = IsChosenAnew ? Usual : List->KeyValue();
        List->clear();
        for (const auto& [Name, Index] : PaymentChoices(Pages.Entered("N18FDDeviceType").toInt(), Chosen))
            List->AddKeyItem(Name, Index);
        const int Same = IsChosenAnew ? List->findText(Name) : -1;
        Same < 0 ? List->SetKeyValue(Chosen) : List->setCurrentIndex(Same);
    }
}

TKeyItems ProgramPayments()
{
    return HasDatabase()
               ? FillKeyedListsFromQuery("SELECT ID, NAME FROM N_PAYMENT_TYPE ORDER BY ID", "ID", "NAME")
               : TKeyItems();
}

// Shows the payments with their numbers, by which a register's manual and its service man know them.
TKeyItems NumberedPayments(const QStringList& Names)
{
    TKeyItems Items;
    for (int Number = 0; Number < Names.size(); ++Number)
        Items.push_back({QString("%1 - %2").arg(Number).arg(Names[Number]), Number});
    return Items;
}

TKeyItems OlderRegisterPayments(const QString& Zero)
{
    QStringList Names{Zero, "кредит / платежно нареждане", "чек / НЗОК", "карта"};
    Names.resize(FDPaymentIndexCount, "програмируемо");
    return NumberedPayments(Names);
}

TKeyItems FamilyPayments(TFiscalDeviceType Family)
{
    QStringList Names{Unchanged};
    for (const TPaymentCode& Payment : PaymentCodes(Family, false).subspan(1))
        Names += Payment.Name;
    return NumberedPayments(Names);
}

// A stored number that has no name stays among the choices.
void OfferNumbers(const char* Setting, const std::function<TKeyItems()>& Named)
{
    SettingChoices[Setting] = [Setting, Named] {
        TKeyItems Items = Named();
        const int Stored = AppOptions->property(Setting).toInt();
        const auto IsStored = [&](const auto& Item) {
            const auto& [Name, Number] = Item;
            return Number == Stored;
        };
        if (!Items.empty() && std::ranges::none_of(Items, IsStored))
            Items.push_back({QString::number(Stored), Stored});
        return Items;
    };
}

// Makes the device that is entered in the window the
// workstation's for as long as this lives, and asks it who it is.
class TEnteredDevice {
public:
    explicit TEnteredDevice(const TSettingsPages& Pages)
    {
        const int DeviceType = Pages.Entered("N18FDDeviceType").toInt();
        if (DeviceType == 0)
            throw EError("Изберете фискално устройство.");
        ReleaseFDComPort();
        FDOptions().N18FDDeviceType = DeviceType;
        FDOptions().N18UseDaisyDateTimeFormat2 = Pages.Entered("N18UseDaisyDateTimeFormat2").toBool();
        TFiscalDeviceComSettings& Settings = FDComSettings();
        Settings.DeviceType = N18DeviceTypeToFamily(DeviceType, Settings.IsKeyPadFiscalDevice);
        Settings.ComPort = "COM" + Pages.Entered("N18FDComPort").toString();
        Settings.BaudRate = Pages.Entered("N18FDCOMBaudRate").toInt();
        ReadFDSerialNumbers();
    }

private:
    const QScopedValueRollback<TFiscalDeviceComSettings> FSettingsInUse{FDComSettings()};
    const QScopedValueRollback<TFiscalDeviceOptions> FOptionsInUse{FDOptions()};
};

QString ClockText()
{
    const QString Shown = "dd.MM.yyyy hh:mm:ss";
    QString Device;
    try {
        Device = GetFDDateTime().toString(Shown);
    } catch (const EError& Error) {
        Device = Error.Message().simplified();
    }
    return QString("ФУ дата и час: %1\nPC/Inet дата и час: %2\nPC/Local дата и час: %3")
        .arg(Device, N18Now().toString(Shown), QDateTime::currentDateTime().toString(Shown));
}

void CheckDevice(const TSettingsPages& Pages)
{
    auto* Status = Pages.findChild<QLabel*>("lblFiscalDevice");
    Status->clear();
    const TEnteredDevice Device(Pages);
    const bool IsNew = MayChangeDevices() && FindCurrentN18FiscalDeviceID() < 0;
    if (IsNew)
        GetCurrentN18FiscalDeviceID();
    const QString Found =
        QString("SN / ФМ: %1 / %2\n%3")
            .arg(FDComSettings().FPSerialNumber, FDComSettings().FPFiscalModuleNumber, ClockText());
    Status->setText(Found);
    ShowInfo((IsNew ? "Фискалното устройство е регистрирано!\r\nСтатус: ОК!\r\n"
                    : "Статус на фиск. устройство: ОК!\r\n") +
             Found);
}

void EditDevice(const TSettingsPages& Pages)
{
    DemandRightToDevices();
    const TEnteredDevice Device(Pages);
    TN18FiscalDevice Record;
    EditFreeFormObjectByID(Record, GetCurrentN18FiscalDeviceID(), Pages.window());
}

void CompletePage(TSettingsPages& Pages)
{
    auto* Status = new QLabel;
    Status->setObjectName("lblFiscalDevice");
    auto* Mapping = new TAction(
        "acPaymentMapping", "Видове плащания в устройството", "",
        [&Pages] {
            DemandRightToDevices();
            TPaymentMappingForm(Pages.Entered("N18FDDeviceType").toInt()).ShowModal();
        },
        Pages.window());
    Pages.Add("Фискално устройство", {Mapping});
    Pages.Add("Фискално устройство", {Status});
    QObject::connect(Pages.findChild<TDVCombo*>("N18FDDeviceType"), &QComboBox::currentIndexChanged, &Pages,
                     [&Pages] { OfferPayments(Pages); });
}

} // namespace

void InstallFiscalSettings()
{
    TakeOver();
    QObject::connect(AppOptions, &TAppOptions::Changed, AppOptions, TakeOver);
    for (const char* Setting : {"CashRegNZOKPaymentTypeID", "DefaultCardPaymentIdForNewTypePayments"})
        OfferNumbers(Setting, ProgramPayments);
    for (const char* Setting : {"VaucherTickerPaymentType", "OverrideDatecsNZOKPaymentNum",
                                "OverrideZekaCardPaymentNum", "OverrideZekaNZOKPaymentNum"})
        OfferNumbers(Setting, [] { return OlderRegisterPayments(Unchanged); });
    OfferNumbers("OverrideDatecsCardPaymentNum", [] { return OlderRegisterPayments("в брой"); });
    OfferNumbers("N18OverrideEltradeCardPaymentNumber", [] { return FamilyPayments(dtEltrade); });
    OfferNumbers("N18OverrideZekaCardPaymentNumber", [] { return FamilyPayments(dtTremol); });
    SettingChoices["N18FDDeviceType"] = DeviceChoices;
    SettingChoices["N18WorkStationID"] = WorkstationChoices;
    for (const auto& [Setting, Usual] : PaymentSettings)
        SettingChoices[Setting] = [Setting] {
            return PaymentChoices(AppOptions->N18FDDeviceType(),
                                  AppOptions->property(qPrintable(Setting)).toInt());
        };
    SettingsWindows.CheckFiscalDevice = CheckDevice;
    SettingsWindows.FiscalDeviceSettings = EditDevice;
    SettingsWindows.CompleteFiscalPage = CompletePage;
}

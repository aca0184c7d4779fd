#include "Src/fiscal/windows/DeviceOperationsForm.h"

#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Rights.h"
#include "Src/core/users/Session.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/Fiscal.h"
#include "Src/fiscal/records/DeviceRegister.h"
#include "Src/fiscal/records/Operators.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

#include <QVBoxLayout>

namespace {

void TakeUpDevice()
{
    CheckN18Settings();
    ConnectN18Device();
    CheckN18OperatorSettings();
}

// Outside N-18 mode the check of a sale asks nothing, but these operations need their device all the same.
bool IsDeviceReady()
{
    return N18Mode ? ShowingN18Errors(CheckN18Settings) && CheckN18DeviceConnection()
                   : ShowingN18Errors(TakeUpDevice);
}

// A journal that is nearly full stops the sales, but the day must be closed all the same.
bool IsReadyForReports()
{
    bool IsJournalFull = false;
    const auto Connect = [&] {
        const TN18Progress Progress("Свързване с фискалното устройство...");
        try {
            TakeUpDevice();
        } catch (const EFiscalDevice& Error) {
            const auto Says = [&](auto State) {
                return Error.Answered && State(FDComSettings().DeviceType, Error.Status);
            };
            IsJournalFull = Says(IsJournalNearlyFull);
            if (!IsJournalFull && !(N18Mode && Says(IsClockNotSet))) // that check sets the clock
                throw;
        }
    };
    if (!ShowingN18Errors(Connect))
        return false;
    if (!IsJournalFull)
        return CheckN18DeviceConnection();
    ShowN18Error(JournalFullText);
    return true;
}

// The answer to an operation was lost. The number of the last document shows whether it was done. Done once
// more unasked, it could book cash twice.
void FindOutWhetherDone(const std::optional<int>& Before, const EFiscalDevice& Lost)
{
    const std::optional<int> After = FPTryGetLastDocumentNo();
    if (!Before || !After)
        throw EError(
            Lost.Message() +
            "\r\n\r\nНе е известно дали операцията е отразена. Проверете на лентата на устройството, "
            "преди да я повторите.");
    if (*After == *Before)
        throw EError(Lost.Message() + "\r\n\r\nОперацията не е отразена. Можете да я повторите.");
}

bool Operate(const std::function<QString()>& Work, const QString& Success)
{
    QString Complaint;
    const auto WithProgress = [&] {
        const TN18Progress Progress("Фискалното устройство печата...");
        const std::optional<int> Before = FPTryGetLastDocumentNo();
        try {
            Complaint = Work();
        } catch (const EFiscalDevice& Error) {
            if (Error.Answered)
                throw;
            FindOutWhetherDone(Before, Error);
        }
    };
    if (!ShowingN18Errors(WithProgress))
        return false;
    ShowN18Success(Complaint.isEmpty() ? Success : Success + "\r\n\r\nУстройството съобщава: " + Complaint);
    return true;
}

} // namespace

bool PrintN18DailyReport(bool Zeroing)
{
    return IsReadyForReports() && Operate([&] { return FPPrintReport(Zeroing); },
                                          "Успешно подаване на команда за генериране на отчет!");
}

TN18FiscalDeviceOperationsForm::TN18FiscalDeviceOperationsForm() : TForm("Фискално устройство")
{
    acXReport->Right = raXReport;
    acZReport->Right = raZReport;
    acServiceAmounts->Right = raServiceAmounts;
    auto* Operations = new QWidget;
    auto* Column = new QVBoxLayout(Operations);
    Column->setContentsMargins({});
    for (TAction* Action : {acXReport, acZReport, acServiceAmounts, acFDUserSettings}) {
        QWidget* Button = ActionButton(Action);
        Button->setMinimumSize(fontMetrics().averageCharWidth() * 42, fontMetrics().height() * 5 / 2);
        Button->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        Column->addWidget(Button);
    }
    Lay({{Operations}, {acClose}});
}

void TN18FiscalDeviceOperationsForm::acXReportExecute()
{
    PrintN18DailyReport(false);
}

void TN18FiscalDeviceOperationsForm::acZReportExecute()
{
    if (AskN18("Сигурни ли сте, че желаете да генерирате отчет с нулиране (Z-Отчет)?"))
        PrintN18DailyReport(true);
}

void TN18FiscalDeviceOperationsForm::acServiceAmountsExecute()
{
    QString Typed = "0.0";
    if (!IsDeviceReady() || !InputQueryDlg("Въвеждане / извеждане", "Сума (с минус за извеждане):", Typed))
        return;
    bool IsNumber = false;
    const Currency Amount = Currency::FromString(Typed, &IsNumber);
    if (!IsNumber)
        return ShowN18Error("Некоректно въведена стойност за сума за служебно въвеждане / извеждане!");
    const bool IsOut = Amount < 0;
    if (AskN18(Format("Сигурни ли сте, че желаете да отразите служебно %s на стойност %.2f?",
                      {IsOut ? "ИЗВЕЖДАНЕ" : "ВЪВЕЖДАНЕ", IsOut ? -Amount : Amount})))
        Operate([&] { return FPServiceAmount(Amount); },
                "Успешно подаване на команда за отразяване на служебно въвеждане/извеждане на сума!");
}

void TN18FiscalDeviceOperationsForm::acFDUserSettingsExecute()
{
    const TPickedRow Device = ExecuteDocumentLookup(
        {
            .Caption = "Изберете ФУ",
            .Key = "SelectFiscalDevice",
            .Sql = R"(SELECT NFD.ID, 'SN: ' || NFD.SERIAL_NUMBER || ' / FM: ' || NFD.FM_NUMBER FISCAL_DEVICE
                      FROM N18_FISCAL_DEVICE NFD
                      ORDER BY NFD.SERIAL_NUMBER)",
            .Columns = {{"FISCAL_DEVICE", "Фискално устройство", 40, SortedBy("NFD.SERIAL_NUMBER")}},
            .Current = FDComSettings().FPSerialNumber.isEmpty() ? -1 : GetCurrentN18FiscalDeviceID(),
        },
        this);
    if (Device)
        EditN18FDUserSettings(GetCurrentUserID(), Device["ID"].toInt(), this);
}

void OpenN18FDOperations()
{
    if (IsReadyForReports())
        TN18FiscalDeviceOperationsForm().ShowModal();
}

void PrintLastTicketDuplicate()
{
    TakeUpDevice();
    FPPrintDuplicate();
    ShowInfo("Отпечатан е дубликат на последно издадения фискален бон!");
}

#include "Src/fiscal/communicator/ScriptRunner.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/wire/FiscalDevicePort.h"
#include "Src/fiscal/wire/FiscalLogs.h"
#include "Src/fiscal/wire/ReplyFields.h"

namespace {

constexpr int PrefixSize = 16;
constexpr int DatecsNameWidth = 22;
constexpr int HeaderPrintingTime = 600; // milliseconds

class TScriptRunner {
public:
    TScriptRunner(const QStringList& Script, const QString& UNP) : FScript(Script), FUNP(UNP)
    {
        KeepFDComPortOpen(AppOptions->N18FDUseSingleComConnection());
    }

    ~TScriptRunner()
    {
        if (FDOptions().N18LogFPCommands)
            SaveCommandLog(FUNP, FLog);
        KeepFDComPortOpen(false);
        ReleaseFDComPort();
    }

    TScriptRun Run(const TFiscalDeviceStornoSettings* Storno)
    {
        TScriptRun Run;
        try {
            Open(Storno);
            for (int Line = 0; Line < FScript.size(); ++Line)
                Execute(Line);
            FIsCloseSent = true;
            Step("close fiscal", "Затваряне на фискален бон", FPCloseFiscalReceipt);
            Run.Outcome = EReceipt::Printed;
        } catch (const EError& Error) {
            Run.ErrorText = Error.Message();
            Run.MayLackReport = FMayLackReport;
            Run.Outcome = Recover(Run.ErrorText);
        }
        if (Run.Outcome == EReceipt::Printed)
            Finish(Run);
        return Run;
    }

private:
    void Step(const QString& Command, const QString& Name, const std::function<void()>& Work)
    {
        ThrottleCommands();
        try {
            Work();
            LogCommandResult(Command, true, {}, FLog);
        } catch (const EFiscalDevice& Error) {
            LogCommandResult(Command, false, Error.Message(), FLog);
            FMayLackReport = !FIsOpened && MayWaitForReport(Error);
            // A device that is still printing the header may refuse the first command after the opening: only
            // that one is tried again.
            if (std::exchange(FIsJustOpened, false) && Error.Answered) {
                PauseForDevice(HeaderPrintingTime);
                return Step(Command, Name, Work);
            }
            throw EError(Error.Message().isEmpty() ? Name : Error.Message());
        }
        FIsJustOpened = false;
    }

    void Open(const TFiscalDeviceStornoSettings* Storno)
    {
        if (Storno)
            Step("open storno", "Отваряне на сторно", [&] { FPOpenStornoReceipt(FUNP, *Storno); });
        else
            Step("open fiscal", "Отваряне на фискален бон", [&] { FPOpenFiscalReceipt(FUNP); });
        FIsOpened = FIsJustOpened = true;
    }

    void Execute(int Index)
    {
        const QString& Line = FScript[Index];
        const QString Body = Line.mid(PrefixSize);
        if (Line.isEmpty())
            Step("feed paper", "Преместване на ред", [] { FPFeedPaper(1); });
        else if (Line[0] == 'P')
            Step("print text: " + Body, "Печат на текст",
                 [&] { FPPrintText(Body.left(qMax(Body.size() - 5, 0))); });
        else if (Line[0] == 'S')
            Sell(Body);
        else if (Line[0] == 'T')
            Pay(Body);
        else
            throw EError(QString("Непозната команда на ред %1: %2").arg(Index + 1).arg(Line));
    }

    void Sell(const QString& Body)
    {
        const TReplyFields Fields(Body, ';');
        const QString Name = Fields.Text(0).isEmpty() ? "Сума" : Fields.Text(0);
        const qsizetype FirstLine = FDComSettings().DeviceType == dtDatecs ? DatecsNameWidth : Name.size();
        const TFiscalSaleLine Line{
            .Text1 = Name.left(FirstLine),
            .Text2 = Name.mid(FirstLine),
            .VatGroup = Fields.Text(5),
            .Price = Fields.Amount(1),
            .Quantity = Fields.Amount(2).ToDouble(),
            .Number = Fields.Integer(7),
        };
        Step("register sale: " + Body + " ", "Регистриране на продажба", [&] { FPRegisterSale(Line); });
        FSold += Line.Price * Line.Quantity;
    }

    void Pay(const QString& Body)
    {
        const TReplyFields Fields(Body.isEmpty() ? "0;0" : QString(Body).remove(' '), ';');
        const int Index = Fields.Integer(0);
        const Currency Amount = Fields.Amount(1);
        FIsCashPaid |= Index == 0;
        if (FIsPaymentSent && FPaid >= FSold)
            return;
        if (!FIsPaymentSent)
            CheckTotal();
        FIsPaymentSent = true;
        FPaid += Amount;
        Step("calculate total: " + Body, "Тотал",
             [&] { FPCalculateTotal(Index, IsToldAsRest() ? 0 : Amount); });
    }

    // A line whose answer arrived damaged may have been registered twice. As long as nothing is paid, the
    // receipt can be annulled.
    void CheckTotal()
    {
        std::optional<Currency> Told;
        Step("check total", "Проверка на сумата", [&] { Told = FPOpenReceiptTotal(); });
        if (Told && *Told != FSold && *Told != FSold * 100) // some devices tell it in stotinki
            throw EError(Format("Във фискалното устройство бонът е за %.2f лв., а трябва да е за %.2f лв.",
                                {*Told, FSold}));
    }

    // Some devices want their last payment without an amount.
    bool IsToldAsRest() const
    {
        const TFiscalDeviceComSettings& Device = FDComSettings();
        const auto Payments =
            std::ranges::count_if(FScript, [](const QString& Line) { return Line.startsWith("T,"); });
        return (Device.DeviceType == dtDatecsX ||
                (Device.DeviceType == dtDatecs && Device.IsKeyPadFiscalDevice)) &&
               (Payments == 1 || FPaid >= FSold);
    }

    EReceipt Recover(QString& ErrorText) const
    {
        try {
            switch (FPCloseOpenTransaction()) {
            case ELeftReceipt::Annulled:
                return EReceipt::NotPrinted;
            case ELeftReceipt::PaidAndClosed:
                ErrorText +=
                    "\r\n\r\nПлащането беше започнало, затова бонът е приключен, а неплатеният остатък е "
                    "отчетен в брой.";
                return EReceipt::Printed;
            case ELeftReceipt::None:
                if (FIsCloseSent) {
                    ErrorText.clear();
                    return EReceipt::Printed;
                }
            }
        } catch (const EError&) {
            // The first failure is the one to tell. What stays open is ended by the next check of the device.
        }
        return FIsPaymentSent ? EReceipt::Unknown
                              : EReceipt::NotPrinted; // an unpaid receipt can only be annulled
    }

    void Finish(TScriptRun& Run)
    {
        try {
            ThrottleCommands();
            Run.DocumentNo = FPGetLastDocumentNo();
            LogCommandResult(QString("getting document no: %1").arg(Run.DocumentNo), true, {}, FLog);
        } catch (const EError& Error) {
            LogCommandResult("getting document no: 0", false, Error.Message(), FLog);
            Run.ErrorText = (Run.ErrorText + "\r\n" + Error.Message()).trimmed();
        }
        if (FIsCashPaid && FDComSettings().OpenDrawerOnCashPayments) {
            ThrottleCommands();
            FPOpenDrawer();
        }
    }

    const QStringList& FScript;
    const QString FUNP;
    QStringList FLog;
    Currency FSold, FPaid;
    bool FIsOpened = false;
    bool FMayLackReport = false;
    bool FIsJustOpened = false;
    bool FIsPaymentSent = false;
    bool FIsCashPaid = false;
    bool FIsCloseSent = false;
};

} // namespace

TScriptRun RunReceiptScript(const QStringList& Script, const QString& UNP,
                            const TFiscalDeviceStornoSettings* Storno)
{
    return TScriptRunner(Script, UNP).Run(Storno);
}

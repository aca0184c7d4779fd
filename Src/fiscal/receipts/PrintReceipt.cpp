#include "Src/fiscal/receipts/PrintReceipt.h"

#include "Src/core/database/BrokenOff.h"
#include "Src/core/database/Locks.h"
#include "Src/core/Failures.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Rights.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/communicator/ScriptRunner.h"
#include "Src/fiscal/documents/Storno.h"
#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/fiscal/older-registers/RegisterFile.h"
#include "Src/fiscal/receipts/ReceiptNote.h"
#include "Src/fiscal/receipts/ReceiptScript.h"
#include "Src/fiscal/windows/DeviceOperationsForm.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Src/fiscal/wire/FiscalLogs.h"

namespace {

// Prints the receipt of one document, and keeps what is known of it whatever is raised on the way.
class TReceiptPrinting {
public:
    TReceiptPrinting(const TReceiptSource& Source, TN18Document& Document)
        : FSource(Source),
          FDocument(Document),
          FNote{.DocumentType = IsStorno() ? dtSaleCor : dtSale,
                .DocumentID = Source.DocumentID,
                .FreesPrescriptionNo = Source.Storno.FreesPrescriptionNo}
    {}

    EReceipt Print(EReceiptDevice Device)
    {
        const EReceipt Before = SettleReceipt(FNote.DocumentID, FNote.DocumentType);
        if (Before == EReceipt::Printed)
            TakeStoredNumber();
        if (Before != EReceipt::NotPrinted)
            return Before;
        if (ShowingN18Errors([&] { Run(TReceipt(FSource, Device), Device); }))
            StoreAndTell();
        return FRun.Outcome;
    }

private:
    bool IsStorno() const { return FSource.Kind == EReceiptKind::Storno; }

    void TakeStoredNumber()
    {
        TN18Document Stored;
        Stored.SetN18DocumentType(FNote.DocumentType);
        Stored.Load(FNote.DocumentID);
        FDocument.SetN18FDDocumentNo(Stored.N18FDDocumentNo());
    }

    void Run(const TReceipt& Receipt, EReceiptDevice Device)
    {
        if (Receipt.HasNothingToPay())
            FRun.Outcome = EReceipt::Printed;
        else if (Device == EReceiptDevice::N18)
            RunOnDevice(Receipt);
        else
            RunOnOlderRegister(Receipt);
    }

    void RunOnDevice(const TReceipt& Receipt)
    {
        const QStringList Script = BuildReceiptScript(Receipt);
        // A list prints without having checked the device, and its user may be another by now.
        CheckN18Settings();
        ConnectN18Device();
        CheckN18OperatorSettings();
        ResolvePendingFiscalReceipt();
        const auto Storno =
            IsStorno() ? std::optional(BuildN18StornoSettings(FSource.Storno.SaleID, FSource.Storno.Type))
                       : std::nullopt;

        const TN18Progress Progress(IsStorno() ? "Отпечатване на сторно бон..."
                                               : "Отпечатване на фискален бон...");
        if (FDOptions().N18LogFPCommands)
            SaveScriptLog(LogName(), Script);
        FNote.DeviceSerial = FDComSettings().FPSerialNumber;
        FNote.LastDocumentNo = FPTryGetLastDocumentNo();
        if (Begin())
            FRun = RunReceiptScript(Script, FDocument.N18UNP(), Storno ? &*Storno : nullptr);
    }

    void RunOnOlderRegister(const TReceipt& Receipt)
    {
        ResolveOwnReceiptNotes();
        if (!Begin())
            return;
        try {
            PrintOnOlderRegister(Receipt);
            FRun.Outcome = EReceipt::Printed;
        } catch (const EError& Error) {
            FRun.ErrorText = Error.Message();
            if (dynamic_cast<const EDriverStopped*>(&Error))
                FRun.Outcome = EReceipt::Unknown;
        }
    }

    bool Begin()
    {
        FNote.BegunAt = N18Now();
        FWasPrintedElsewhere = !FNote.Write();
        if (FWasPrintedElsewhere)
            FRun.Outcome = EReceipt::Printed;
        return !FWasPrintedElsewhere;
    }

    QString LogName() const
    {
        if (!FDocument.N18UNP().isEmpty())
            return FDocument.N18UNP();
        return QString::number(FSource.DocumentNo) + "_" + FSource.Date.toString("ddMMyyyyhhmmss");
    }

    // Tries twice: when the connection breaks just now, nobody else could tell that the receipt came out.
    void StorePrinted() const
    {
        try {
            TryToStorePrinted();
        } catch (const ELocked&) { // the user has waited for long enough
            throw;
        } catch (const EError& Failure) {
            if (IsLostConnection(Failure) && !dynamic_cast<const EBrokenOff*>(&Failure)) // else it is back
                AwaitConnection();
            TryToStorePrinted();
        }
    }

    void TryToStorePrinted() const
    {
        const bool CanReadLater = FRun.DocumentNo == 0 && FNote.LastDocumentNo;
        CanReadLater ? FNote.StorePrintedWithoutNumber() : FNote.StorePrinted(FRun.DocumentNo);
    }

    // The device's refusal doesn't tell a wrong password from a day that lasts too long. The report is
    // offered here, since whoever had to leave the document for it would have to enter that anew.
    void OfferReport() const
    {
        const QString Why = FRun.ErrorText + "\r\n\r\nБонът не е отпечатан. Възможни причини:\r\n",
                      Operator = Format(
                          "- апаратът не приема оператор %d с паролата му (Локални настройки, „Фискално "
                          "устройство“, „Настройки на фискалното устройство“).\r\n",
                          {FDComSettings().OperatorNumber});
        constexpr int JustNow = 600; // seconds
        if (FLastReport.isValid() && FLastReport.secsTo(N18Now()) < JustNow)
            return ShowN18Error(Why + Operator + "Дневният отчет вече е отпечатан.");
        const QString Both = Why + "- предишният ден не е приключен с дневен отчет (Z);\r\n" + Operator;
        if (!HasRight(raZReport))
            ShowN18Error(Both + "Отпечатайте отчета и опитайте отново.");
        else if (AskN18Warning(Both + "Да се отпечата ли отчетът сега? След него опитайте отново с бона.") &&
                 PrintN18DailyReport(true))
            FLastReport = N18Now();
    }

    // Stores first, then tells: a message may stand for minutes.
    void StoreAndTell()
    {
        if (FWasPrintedElsewhere)
            return TakeStoredNumber();
        switch (FRun.Outcome) {
        case EReceipt::Printed:
            FLastReport = {};
            FDocument.SetN18FDDocumentNo(FRun.DocumentNo);
            ShowingN18Errors(
                [this] { StorePrinted(); },
                "Бонът е отпечатан, но това не можа да се запише. Не го печатайте отново: програмата ще "
                "попита за него преди следващия бон.");
            if (!FRun.ErrorText.isEmpty())
                ShowN18Error("Бонът е отпечатан, въпреки грешката:\r\n" + FRun.ErrorText);
            break;
        case EReceipt::NotPrinted:
            ShowingN18Errors([&] { FNote.CountAsOwed(); });
            if (FRun.MayLackReport)
                return OfferReport();
            ShowN18Error(FRun.ErrorText +
                         "\r\n\r\nБонът не е отпечатан. Отстранете причината и опитайте отново.");
            break;
        case EReceipt::Unknown:
            ShowN18Error(
                FRun.ErrorText +
                "\r\n\r\nНе е известно дали бонът е отпечатан. Проверете хартията, захранването и кабела на "
                "устройството и опитайте отново: програмата първо ще провери какво е станало с него.");
        }
    }

    static inline QDateTime FLastReport; // when a report was printed after a refusal

    const TReceiptSource& FSource;
    TN18Document& FDocument;
    TReceiptNote FNote;
    TScriptRun FRun;
    bool FWasPrintedElsewhere = false;
};

} // namespace

EReceipt PrintReceipt(const TReceiptSource& Source, TN18Document& Document)
{
    if (!N18Mode && (!AppOptions->IsCashRegisterConnected() || Source.Kind == EReceiptKind::Storno))
        return EReceipt::NotPrinted;
    if (N18Mode || AppOptions->UseN18FDCommForNonSupto())
        return TReceiptPrinting(Source, Document).Print(EReceiptDevice::N18);
    if (!Source.Invoice)
        return TReceiptPrinting(Source, Document).Print(EReceiptDevice::OlderRegister);
    const auto PrintInvoice = [&] { PrintOnOlderRegister(TReceipt(Source, EReceiptDevice::OlderRegister)); };
    return ShowingN18Errors(PrintInvoice) ? EReceipt::Printed : EReceipt::NotPrinted;
}

#include "Src/fiscal/devices/FiscalPrinter.h"

#include "Src/fiscal/devices/DaisyFiscalPrinterUtils.h"
#include "Src/fiscal/devices/DatecsFiscalPrinterUtils.h"
#include "Src/fiscal/devices/DatecsXFiscalPrinterUtils.h"
#include "Src/fiscal/devices/EltradeFiscalPrinterUtils.h"
#include "Src/fiscal/devices/ZekaFiscalPrinterUtils.h"

QDateTime TFiscalPrinter::ParseDateTime(QString DateTimeText) const
{
    DateTimeText.remove(" DST", Qt::CaseInsensitive);
    for (const QString& Format : DateTimeFormats()) {
        // The toolkit would put two digits of a year into the
        // last century, which has other leap days and summers.
        const bool HasCentury = Format.contains("yyyy");
        const QDateTime Time =
            HasCentury ? QDateTime::fromString(DateTimeText.trimmed(), Format)
                       : QDateTime::fromString(DateTimeText.trimmed().insert(Format.indexOf("yy"), "20"),
                                               QString(Format).replace("yy", "yyyy"));
        if (Time.isValid())
            return Time;
    }
    return {};
}

TFiscalResult TFiscalPrinter::CloseFiscalReceipt(TReceiptNumbers& Numbers)
{
    TFiscalResult Result = SendClose(Numbers);
    if (!Result.Answered) {
        TTransactionStatus Transaction;
        const TFiscalResult Asked = GetFiscalTransactionStatus(false, Transaction);
        if (TellsClosed(Asked, Transaction))
            return {.Done = true, .Answered = true, .Status = Asked.Status};
    }
    return Result;
}

TFiscalPrinter& FiscalPrinter(TFiscalDeviceType Family)
{
    static TDatecsFiscalPrinter Datecs;
    static TEltradeFiscalPrinter Eltrade;
    static TDaisyFiscalPrinter Daisy;
    static TTremolFiscalPrinter Tremol;
    static TDatecsXFiscalPrinter DatecsX;
    switch (Family) {
    case dtDatecs:
        return Datecs;
    case dtEltrade:
        return Eltrade;
    case dtDaisy:
        return Daisy;
    case dtTremol:
        return Tremol;
    case dtDatecsX:
        return DatecsX;
    }
    throw EError("Типът фискално устройство не се поддържа!");
}

TFiscalMessageHook& FiscalMessageHook()
{
    static TFiscalMessageHook Hook;
    return Hook;
}

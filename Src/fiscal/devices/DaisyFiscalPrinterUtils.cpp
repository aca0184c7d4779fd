#include "Src/fiscal/devices/DaisyFiscalPrinterUtils.h"

#include "Src/fiscal/devices/FiscalTexts.h"

namespace {

constexpr TStatusFault DaisyFaults[] = {
    {{1, 6}, {1, 6}, "Грешна парола на оператора."},
    {{0, 5}, {0, 4}, "Грешка на печатащото устройство."},
    {{0, 5}, {0, 1}, "Невалидна команда."},
    {{0, 5}, {0, 0}, "Синтактична грешка."},
    {{0, 5}, {1, 4}, "Грешка във фискалното устройство."},
    {{0, 5}, {1, 3}, "Грешка във фискалното устройство."},
    {{0, 5}, {1, 2}, "Нулиран RAM"},
    {{0, 5}, {1, 1}, "Неразрешена команда в текущия режим."},
    {{0, 5}, {2, 0}, "Няма хартия."},
    {{4, 5}, {4, 4}, "Пълна ФП."},
    {{4, 5}, {4, 0}, "Грешка при запис във ФП."},
    {{4, 5}, {5, 2}, "Грешка във фискалното устройство."},
    {{4, 5}, {5, 0}, "Препълнена ФП."},
    {{4, 5}, {4, 5}, OtherMemoryFault},
    {{0, 2}, {0, 2}, "Не са въведени дата и час."},
    {{1, 0}, {1, 0}, "Препълване на някои полета в сумите."},
    {{2, 2}, {2, 2}, "Няма хартия (контролна лента)."},
};

QString DaisyOperatorFields(const TReceiptOpening& Opening)
{
    return QStringList{QString::number(Opening.OperatorNumber), Opening.Password, Opening.UNP}.join(',');
}

} // namespace

TDaisyFiscalPrinter::TDaisyFiscalPrinter()
    : TDatecsFamilyPrinter({.Type = dtDaisy,
                            .Faults = DaisyFaults,
                            .IsLogged = false,
                            .CancelCommand = 130,
                            .PaidCodes = " FIDRE"})
{}

QStringList TDaisyFiscalPrinter::DateTimeFormats() const
{
    return FDOptions().N18UseDaisyDateTimeFormat2 ? QStringList{"dd.MM.yy hh:mm:ss"}
                                                  : TDatecsFamilyPrinter::DateTimeFormats();
}

TFiscalResult TDaisyFiscalPrinter::OpenFiscalReceipt(const TReceiptOpening& Opening, TReceiptNumbers& Numbers)
{
    const QString Text = DaisyOperatorFields(Opening) + (Opening.IsInvoice ? "\tI" : "");
    return ExecuteReceipt({.Code = 48, .Text = Text, .Password = Opening.Password}, Required, Numbers);
}

TFiscalResult TDaisyFiscalPrinter::OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                                     const TFiscalDeviceStornoSettings& Storno,
                                                     TReceiptNumbers& Numbers)
{
    const QString Text =
        QString("%1\t%2R%3,%4,%5\t%6")
            .arg(DaisyOperatorFields(Opening), Storno.IsInvoice ? "I" : "", QString::number(StornoCode),
                 Storno.DocumentNo, DateTimeText(Storno.StDateTime), Storno.StFMin);
    return ExecuteReceipt({.Code = 48, .Text = Text, .Password = Opening.Password}, Optional, Numbers);
}

TFiscalResult TDaisyFiscalPrinter::PrintClientData(const TFiscalClientData& Client)
{
    QString Text = TruncateText(Client.Identifier, 14) + BuyerLines({{Client.BuyerText4, 14},
                                                                     {Client.BuyerText1, 26},
                                                                     {Client.BuyerText2, 26},
                                                                     {Client.BuyerText3, 26},
                                                                     {Client.BuyerText5, 28}});
    if (!Client.BuyerText5.isEmpty())
        Text += BuyerLines({{Client.BuyerText6, 34}});
    return Execute({.Code = 57, .Text = Text});
}

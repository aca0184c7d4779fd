#include "Src/fiscal/devices/DatecsFiscalPrinterUtils.h"

#include "Src/fiscal/devices/FiscalTexts.h"

namespace {

bool HasKeyPad()
{
    return FDComSettings().IsKeyPadFiscalDevice;
}

QString KeyPadStorno(const TReceiptOpening& Opening, int StornoCode,
                     const TFiscalDeviceStornoSettings& Storno)
{
    QStringList Fields = {QString::number(Opening.OperatorNumber),
                          Opening.Password,
                          Opening.UNP,
                          QString::number(Opening.WorkStationNumber),
                          QString::number(StornoCode),
                          StornoDocument(Storno.DocumentNo),
                          Storno.StDateTime.toString("ddMMyyhhmmss"),
                          StornoMemory(Storno.StFMin)};
    if (Storno.IsInvoice)
        Fields << "I" << Storno.InvoiceNo
               << (Storno.StornoReason.isEmpty() ? "КРЕДИТНО ИЗВЕСТИЕ" : Storno.StornoReason);
    return Fields.join(',');
}

QString PrinterStorno(const TReceiptOpening& Opening, int StornoCode,
                      const TFiscalDeviceStornoSettings& Storno)
{
    QStringList Fields = {QString::number(Opening.OperatorNumber), Opening.Password,
                          QString::number(Opening.WorkStationNumber)};
    if (Storno.IsInvoice)
        Fields += "I" + Storno.InvoiceNo;
    Fields << StornoUNP(Opening.UNP) << QString("ERT").mid(StornoCode, 1) + StornoDocument(Storno.DocumentNo)
           << StornoUNP(Storno.StUNP) << Storno.StDateTime.toString("ddMMyyhhmmss")
           << StornoMemory(Storno.StFMin);
    const QString Reason = TruncateText(Storno.StornoReason, 30);
    return Fields.join(',') + (Reason.isEmpty() ? "" : "#" + Reason);
}

} // namespace

std::span<const TStatusFault> DatecsFaults()
{
    static constexpr TStatusFault Faults[] = {
        {{0, 5}, {0, 4}, "Механизмът на печатащото устройство има неизправност."},
        {{0, 5}, {0, 1}, "Кодът на получената команда е невалиден."},
        {{0, 5}, {0, 0}, "Получените данни имат синтактична грешка."},
        {{0, 5}, {1, 2}, "Извършено е зануляване на оперативната памет."},
        {{0, 5}, {1, 1}, "Изпълнението на командата не е позволено в текущия фискален режим."},
        {{0, 5}, {2, 0}, "Свършила е хартията."},
        {{4, 5}, {4, 4}, "Фискалната памет е пълна."},
        {{4, 5}, {4, 0}, "Грешка при запис във фискалната памет."},
        {{4, 5}, {5, 2}, "Последният запис във фискалната памет не е успешен."},
        {{4, 5}, {5, 0}, "Фискалната памет е установена в режим READONLY (заключена)."},
        {{4, 5}, {4, 5}, OtherMemoryFault},
        {{0, 6}, {0, 6}, "Отворен е капакът на принтера."},
        {{0, 2}, {0, 2}, "Часовникът не е установен."},
        {{1, 0}, {1, 0}, "При изпълнение на командата се е получило препълване на някои полета от сумите."},
        {{2, 2}, {2, 2}, "Край на КЛЕН (по-малко от 1 MB от КЛЕН свободни)."},
        {{5, 5}, {5, 5}, "Грешка при четене от фискалната памет."},
    };
    return Faults;
}

QString PrinterClientText(const TFiscalClientData& Client, const QString& Identifier)
{
    QString Text = Identifier + BuyerLines({{Client.BuyerText1, 26},
                                            {Client.BuyerText2, 26},
                                            {Client.BuyerText3, 26},
                                            {Client.BuyerText4, 14},
                                            {Client.BuyerText5, 28}});
    if (!Client.BuyerText5.isEmpty() && !Client.BuyerText6.isEmpty())
        Text += "\n" + TruncateText(Client.BuyerText6, 34);
    return Text;
}

TDatecsFiscalPrinter::TDatecsFiscalPrinter()
    : TDatecsFamilyPrinter({.Type = dtDatecs,
                            .Faults = DatecsFaults(),
                            .ReportWait = 360,
                            .ServiceSumsDivisor = 100,
                            .NumberQueries = 11})
{}

TFiscalLinkTimes TDatecsFiscalPrinter::Times() const
{
    return HasKeyPad() ? TFiscalLinkTimes{.Silence = 17 * 30, .Pause = 30} : TFiscalLinkTimes{};
}

TFiscalResult TDatecsFiscalPrinter::OpenFiscalReceipt(const TReceiptOpening& Opening,
                                                      TReceiptNumbers& Numbers)
{
    const QString WorkStation = QString::number(Opening.WorkStationNumber);
    QStringList Fields = {QString::number(Opening.OperatorNumber), Opening.Password};
    if (HasKeyPad()) {
        if (!Opening.UNP.isEmpty())
            Fields += Opening.UNP;
        Fields += WorkStation;
        if (Opening.IsInvoice)
            Fields += "I";
    } else {
        Fields += WorkStation;
        if (Opening.IsInvoice)
            Fields += "I";
        Fields += Opening.UNP;
    }
    return ExecuteReceipt({.Code = 48, .Text = Fields.join(','), .Password = Opening.Password}, Optional,
                          Numbers);
}

TFiscalResult TDatecsFiscalPrinter::OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                                      const TFiscalDeviceStornoSettings& Storno,
                                                      TReceiptNumbers& Numbers)
{
    const QString Text = (HasKeyPad() ? KeyPadStorno : PrinterStorno)(Opening, StornoCode, Storno);
    return ExecuteReceipt({.Code = 46, .Text = Text, .Password = Opening.Password}, Required, Numbers);
}

TFiscalResult TDatecsFiscalPrinter::PrintFiscalText(const QString& Text,
                                                    const std::optional<TFiscalTextStyle>& Style)
{
    return Execute({.Code = 54, .Text = StyledText(Text, Style)});
}

TFiscalResult TDatecsFiscalPrinter::PrintClientData(const TFiscalClientData& Client)
{
    const QString Number = TruncateText(Client.Identifier, 14);
    const QString Identifier =
        HasKeyPad() ? Number + "\t" + (Client.IdFlag ? "1" : "0") : (Client.IdFlag ? "#" : "") + Number;
    return Execute({.Code = 57, .Text = PrinterClientText(Client, Identifier)});
}

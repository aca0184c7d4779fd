#include "Src/fiscal/devices/EltradeFiscalPrinterUtils.h"

#include "Src/fiscal/devices/DatecsFiscalPrinterUtils.h"
#include "Src/fiscal/devices/FiscalTexts.h"
#include "Src/fiscal/devices/PaymentCodes.h"

namespace {

constexpr int CardPayment = 7;

// The faults of the Datecs printers, but a weak battery comes before the memory that it clears.
std::span<const TStatusFault> EltradeFaults()
{
    static const std::vector<TStatusFault> Faults = [] {
        std::vector<TStatusFault> Result(DatecsFaults().begin(), DatecsFaults().end());
        Result.insert(Result.begin() + 3,
                      {{0, 5}, {1, 3}, "Слаба батерия (Часовникът за реално време е в състояние RESET)."});
        return Result;
    }();
    return Faults;
}

constexpr const char* StatusBitTexts[6][8] = {
    {"Получените данни имат синтактична грешка. (#)", "Кодът на получената команда е невалиден. (#)",
     "Часовникът не е установен.", "Не е свързан клиентски дисплей.",
     "Механизмът на печатащото устройство има неизправност. (#)",
     "Обща грешка - това е OR на всички грешки, маркирани с '#'.", "Отворен е капакът на принтера.",
     "Резервиран – винаги е 1."},
    {"При изпълнение на командата се е получило препълване на някои полета от сумите. Статус 1.1 също ще се "
     "установи и "
     "командата няма да предизвика промяна на данните в принтера.",
     "Изпълнението на командата не е позволено в текущия фискален режим. (#)",
     "Извършено е зануляване на оперативната памет. (#)",
     "Слаба батерия (Часовникът за реално време е в състояние RESET). (#)",
     "Установено е разрушаване на съдържанието на оперативната памет (RAM) след включване. (#)",
     "Отворен е служебен бон за печат на завъртян на 90 градуса текст.",
     "Вграденият данъчен терминал не отговаря.", "Резервиран – винаги е 1."},
    {"Свършила е хартията. Ако се вдигне този флаг по време на команда, свързана с печат, то командата е "
     "отхвърлена и "
     "не е променила състоянието на принтера. (#)",
     "Останала е малко хартия.", "Край на КЛЕН (по-малко от 1 MB от КЛЕН свободни).",
     "Отворен е фискален бон.", "Близък край на КЛЕН (по-малко от 10 MB от КЛЕН свободни).",
     "Отворен е служебен бон.", "Не се използва.", "Резервиран – винаги е 1."},
    {"Състояние на Sw1.", "Състояние на Sw2.", "Състояние на Sw3.", "Състояние на Sw4.", "Състояние на Sw5.",
     "Състояние на Sw6.", "Състояние на Sw7.", "Резервиран – винаги е 1."},
    {"Има грешка при запис във фискалната памет. (*)", "Зададен е ЕИК.",
     "Зададени са индивидуален номер на принтера и номер на фискалната памет.",
     "Има място за по-малко от 50 записа във ФП.", "Фискалната памет е пълна. (*)",
     "OR на всички грешки, маркирани с '*' от байтове 4 и 5.", "Не се използва.", "Резервиран – винаги е 1."},
    {"Фискалната памет е установена в режим READONLY (заключена) (*)", "Фискалната памет е форматирана.",
     "Последният запис във фискалната памет не е успешен. (*)", "Принтерът е във фискален режим.",
     "Зададени са поне веднъж данъчните ставки.", "Грешка при четене от фискалната памет.", "Не се използва.",
     "Резервиран – винаги е 1."},
};

} // namespace

TEltradeFiscalPrinter::TEltradeFiscalPrinter()
    : TDatecsFamilyPrinter({.Type = dtEltrade, .Faults = EltradeFaults()})
{}

TFiscalResult TEltradeFiscalPrinter::OpenFiscalReceipt(const TReceiptOpening& Opening,
                                                       TReceiptNumbers& Numbers)
{
    if (!Opening.UNP.isEmpty())
        return ExecuteReceipt({.Code = 144, .Text = Opening.OperatorName + "," + Opening.UNP}, Required,
                              Numbers);
    const QStringList Fields = {QString::number(Opening.OperatorNumber), Opening.Password,
                                QString::number(Opening.WorkStationNumber)};
    return ExecuteReceipt({.Code = 48, .Text = Fields.join(','), .Password = Opening.Password}, Required,
                          Numbers);
}

TFiscalResult TEltradeFiscalPrinter::OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                                       const TFiscalDeviceStornoSettings& Storno,
                                                       TReceiptNumbers& Numbers)
{
    QStringList Fields = {Opening.OperatorName,
                          StornoUNP(Opening.UNP),
                          "S",
                          StornoMemory(Storno.StFMin),
                          QString("ORT").mid(StornoCode, 1),
                          StornoDocument(Storno.DocumentNo.isEmpty() ? "0" : Storno.DocumentNo),
                          Storno.StDateTime.toString("yyyy-MM-ddThh:mm:ss")};
    if (!Storno.SaleInvoiceNo.trimmed().isEmpty())
        Fields += Storno.SaleInvoiceNo;
    return ExecuteReceipt({.Code = 144, .Text = Fields.join(',')}, Required, Numbers);
}

TFiscalResult TEltradeFiscalPrinter::PrintClientData(const TFiscalClientData& Client)
{
    const QString Identifier = (Client.IdFlag ? "#" : "") + TruncateText(Client.Identifier, 14);
    return Execute({.Code = 57, .Text = PrinterClientText(Client, Identifier)});
}

QString TEltradeFiscalPrinter::CodeOfPayment(int PaymentIndex) const
{
    const int Chosen = FDOptions().N18OverrideEltradeCardPaymentNumber;
    const bool IsChosen = PaymentIndex == CardPayment && Chosen > 0;
    return TDatecsFamilyPrinter::CodeOfPayment(IsChosen ? Chosen : PaymentIndex);
}

QString TEltradeFiscalPrinter::GetStatusBitText(int ByteIndex, int Bit)
{
    Check(ByteIndex >= 0 && ByteIndex < 6 && Bit >= 0 && Bit < 8, "No such status bit");
    return StatusBitTexts[ByteIndex][Bit];
}

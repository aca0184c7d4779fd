#include "Src/fiscal/devices/PaymentCodes.h"

#include "Platform/values/Errors.h"

namespace {

constexpr TPaymentCode DatecsCodes[] = {
    {"P", "в брой"},
    {"N", "с кредит"},
    {"C", "НЗОК"},
    {"D", "с дебитна карта"},
    {"I", "програмируем 1 (I)"},
    {"J", "програмируем 2 (J)"},
    {"K", "програмируем 3 (K)"},
    {"L", "програмируем 4 (L)"},
    {"i", "програмируем 1 (i)"},
    {"j", "програмируем 2 (j)"},
    {"k", "програмируем 3 (k)"},
    {"l", "програмируем 4 (l)"},
    {"m", "талони"},
    {"n", "външни талони"},
    {"o", "амбалаж"},
    {"p", "вътрешно обслужване"},
    {"q", "повреди"},
    {"r", "банкови трансфери"},
    {"s", "с чек (s)"},
};

constexpr TPaymentCode DatecsKeyPadCodes[] = {
    {"P", "в брой"}, {"N", "с кредит"}, {"D", "НЗОК"},     {"C", "с дебитна карта"}, {"P", "в брой"},
    {"P", "в брой"}, {"P", "в брой"},   {"P", "в брой"},   {"P", "в брой"},          {"P", "в брой"},
    {"P", "в брой"}, {"P", "в брой"},   {"I", "с ваучер"}, {"J", "с купон"},         {"P", "в брой"},
    {"P", "в брой"}, {"P", "в брой"},   {"P", "в брой"},   {"P", "в брой"},
};

constexpr TPaymentCode EltradeCodes[] = {
    {"P", "в брой"},
    {"N", "с чек"},
    {"C", "талони"},
    {"D", "външни талони"},
    {"I", "амбалаж"},
    {"J", "вътрешно обслужване"},
    {"K", "повреди"},
    {"L", "кредитни/дебитни карти"},
    {"M", "банкови трансфери"},
    {"Q", "НЗОК"},
    {"R", "резерв 2"},
};

constexpr TPaymentCode DaisyCodes[] = {
    {"P", "в брой"},        {"N", "плащане 1"},     {"C", "плащане 2"},     {"D", "плащане 3 (D)"},
    {"B", "плащане 4 (B)"}, {"U", "плащане 3 (U)"}, {"E", "плащане 4 (E)"},
};

constexpr TPaymentCode TremolCodes[] = {
    {"0", "В Брой"},  {"1", "НЗОК"},       {"2", "Талон"},     {"3", "В. Талон"},
    {"4", "Амбалаж"}, {"5", "Обслужване"}, {"6", "Повреди"},   {"7", "Карта"},
    {"8", "Банка"},   {"9", "Резерв 1"},   {"10", "Резерв 2"}, {"11", "Валута ДДС сметка"},
};

constexpr TPaymentCode DatecsXCodes[] = {
    {"0", "в брой"},          {"1", "с кредит"},        {"2", "с дебитна карта"},
    {"3", "програмируем #3"}, {"4", "програмируем #4"}, {"5", "програмируем #5"},
};

} // namespace

std::span<const TPaymentCode> PaymentCodes(TFiscalDeviceType Family, bool IsKeyPadFiscalDevice)
{
    switch (Family) {
    case dtDatecs:
        return IsKeyPadFiscalDevice ? DatecsKeyPadCodes : DatecsCodes;
    case dtEltrade:
        return EltradeCodes;
    case dtDaisy:
        return DaisyCodes;
    case dtTremol:
        return TremolCodes;
    case dtDatecsX:
        return DatecsXCodes;
    }
    return {};
}

QString PaymentCode(TFiscalDeviceType Family, int PaymentIndex)
{
    const auto Codes = PaymentCodes(Family, FDComSettings().IsKeyPadFiscalDevice);
    if (PaymentIndex < 0 || PaymentIndex >= static_cast<int>(Codes.size()))
        throw EError("Фискалното устройство не познава този вид плащане.");
    return Codes[static_cast<size_t>(PaymentIndex)].Code;
}

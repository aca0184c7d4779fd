#include "Library/texts/PersonalNumber.h"

#include "Library/texts/Texts.h"
#include "Platform/values/Errors.h"

namespace {

void CheckEGN(bool Valid)
{
    if (!Valid)
        throw EConvertError("Invalid EGN");
}

} // namespace

bool IsValidEGN(const QString& EGN)
{
    const QString Digits = EGN.left(10);
    if (Digits.size() != 10 || !IsDigitsOnly(Digits))
        return false;
    const int Month = Digits.mid(2, 2).toInt() % 20;
    const int Day = Digits.mid(4, 2).toInt();
    if (Month < 1 || Month > 12 || Digits[2] > '5' || Day < 1 || Day > 31)
        return false;
    constexpr int Weights[] = {2, 4, 8, 5, 10, 9, 7, 3, 6};
    int Sum = 0;
    for (int At = 0; At < 9; ++At)
        Sum += Digits[At].digitValue() * Weights[At];
    return Sum % 11 % 10 == Digits[9].digitValue();
}

QDate EGNToBirthDate(const QString& EGN)
{
    CheckEGN(IsValidEGN(EGN));
    const int Month = EGN.mid(2, 2).toInt();
    const int Century = Month > 40 ? 2000 : Month > 20 ? 1800 : 1900;
    const QDate Result(Century + EGN.left(2).toInt(), Month % 20, EGN.mid(4, 2).toInt());
    CheckEGN(Result.isValid());
    return Result;
}

int EGNAgeInYears(const QString& EGN, QDate Today)
{
    const QDate Born = EGNToBirthDate(EGN);
    const bool HadBirthday = std::pair(Today.month(), Today.day()) >= std::pair(Born.month(), Born.day());
    return Today.year() - Born.year() - (HadBirthday ? 0 : 1);
}

bool EGNMatchesSex(const QString& EGN, bool Male)
{
    CheckEGN(IsValidEGN(EGN));
    return (EGN[8].digitValue() % 2 == 0) == Male;
}

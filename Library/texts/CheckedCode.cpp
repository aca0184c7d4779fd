#include "Library/texts/CheckedCode.h"

#include "Platform/values/Format.h"

QString BuildCheckedCode(int Number)
{
    const QString Digits = Format("0%.6d", {Number});
    int Sum = 0;
    for (int At = 0; At < 7; ++At)
        Sum += Digits[At].digitValue() * (At % 2 == 0 ? 3 : 1);
    return Digits + QString::number((10 - Sum % 10) % 10);
}

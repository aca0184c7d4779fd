#include "Src/nzok-prescriptions/model/PriceLimits.h"

#include "Src/core/Messages.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/settings/AppGeneralOptions.h"

bool ConfirmRaiseToReimbursement()
{
    return Confirm("Продажната цена е по-ниска от реимбурсната, определена от НЗОК!\r\n"
                   "Желаете ли да повишите единичната цена до реимбурсната?");
}

bool ConfirmLowerToMaxPrice(Currency Price, Currency MaxPrice)
{
    return Confirm(Format("Продажната цена е по-висока от максималната, определена от НЗОК!\r\n"
                          "Рецептата може да бъде сторнирана от вашия РЗОК.\r\n\r\n"
                          "Желаете ли да понижите единичната цена до максималната?\r\n\r\n"
                          "Текуща цена: %.2f    Максимална цена: %.2f",
                          {ToCents(Price), ToCents(MaxPrice)}));
}

#include "Src/fiscal/users/AdminPassword.h"

#include "Src/core/Messages.h"
#include "Src/settings/AppGeneralOptions.h"

bool CheckAdminPassword()
{
    if (GeneralOptions->AdminPassword().IsEmpty())
        throw EError("Паролата за административните функции не е зададена.\n"
                     "Задайте я в Настройки > Общи настройки > Разширени настройки.");
    QString Typed;
    if (!InputQueryWithIcon("Парола", "Въведете парола :", Typed, mtConfirmation, true))
        return false;
    const bool IsRight = Typed == GeneralOptions->AdminPassword().Reveal();
    if (!IsRight)
        ShowError("Неправилна парола!");
    return IsRight;
}

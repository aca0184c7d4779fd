#include "Src/fiscal/users/AdminPassword.h"

#include "Src/core/Messages.h"
#include "Src/settings/AppGeneralOptions.h"

bool CheckAdminPassword()
{
    QString Typed;
    if (!InputQueryWithIcon("Парола", "Въведете парола :", Typed, mtConfirmation, true))
        return false;
    const bool IsRight = Typed == GeneralOptions->AdminPassword().Reveal();
    if (!IsRight)
        ShowError("Неправилна парола!");
    return IsRight;
}

#include "Src/fiscal/users/AdminPassword.h"

#include "Src/core/Messages.h"
#include "Src/settings/AppGeneralOptions.h"

bool CheckAdminPassword()
{
    QString Typed;
    return InputQueryWithIcon("Парола", "Въведете парола :", Typed, mtConfirmation, true) &&
           Typed == GeneralOptions->AdminPassword().Reveal();
}

#include "Src/core/users/Login.h"

#include "Library/texts/Texts.h"
#include "Platform/values/Errors.h"
#include "Src/core/CommandLine.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Scramble.h"
#include "Src/core/users/Users.h"
#include "Src/core/workstation/AppOptions.h"

#include <algorithm>

namespace {

const TKeyItem* Find(const TKeyItems& Users, const QString& Name)
{
    const auto User =
        std::find_if(Users.begin(), Users.end(), [&](const TKeyItem& Item) { return Item.Text == Name; });
    return User == Users.end() ? nullptr : &*User;
}

} // namespace

TLogin::TLogin() : FUsers(CurrentStaff())
{
    if (const TKeyItem* Last = Find(FUsers, AppOptions->LastLoginName()))
        SetUserID(Last->Key);
    else if (!FUsers.empty())
        SetUserID(FUsers.front().Key);
}

bool TLogin::Read(const QStringList& CommandLine)
{
    const TKeyItem* User = Find(FUsers, WordAfter(CommandLine, "-user").value_or(QString()));
    if (!User)
        return false;
    SetUserID(User->Key);
    auto Password = WordAfter(CommandLine, "-pas");
    if (!Password)
        Password = WordAfter(CommandLine, "-password");
    SetLoginPassword(Password.value_or(QString()));
    return true;
}

void TLogin::CheckPassword()
{
    const auto User = OpenQuery("SELECT GROUP_ID, PWD FROM APP_USER WHERE ID = :ID", {{"ID", UserID()}});
    if (User->IsEmpty())
        throw EError("Въведеното потребителско име не е дефинирано!");
    const QString Password = UnscrambleText(User->Field("PWD").AsBytes());
    if (Password.isNull() || Password != LoginPassword())
        throw EError(QString("Неправилна парола! Моля опитайте отново.") +
                     (ContainsCyrillic(LoginPassword()) ? "\nКлавиатурата е на кирилица." : ""));
    SetGroupID(User->Field("GROUP_ID").AsInteger());
}

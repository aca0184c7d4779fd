#include "Library/messages/BusyForm.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/DailyLog.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/LoginRecords.h"
#include "Src/core/users/Session.h"
#include "Src/main-window/MainFrm.h"
#include "Src/main-window/StatusBar.h"

#include <QApplication>

bool TMainForm::CloseQuery()
{
    CheckNothingInFront();
    if (!FClosingForUpdate && !UserWantsToLeave())
        return false;
    if (!CloseChildren())
        return false;
    if (!FClosingForUpdate && GetCurrentUserID() > 0)
        Guarded(AutoBackupDatabase);
    LogOut();
    return true;
}

void TMainForm::LogOut()
{
    if (GetCurrentUserID() <= 0)
        return;
    try {
        RecordLogoutStats();
        N18Logout();
    } catch (const EError& Error) { // he leaves all the same: a broken patch may have to be taken back
        WriteDailyLog(Error.Message());
    }
    SetCurrentUser(-1);
    stbMain->ShowUser({});
}

bool TMainForm::UserWantsToLeave() const
{
    if (IsDeliveryCheckRunning() &&
        !ConfirmWithCare("В момента сте в процес на проверка за изпълнена Интернет заявка.\r\n"
                         "Сигурни ли сте, че желаете да прекратите проверката?"))
        return false;
    const auto Question = MessageController().CreateMessageForm(
        "Желаете ли да останете и продължите работата си с " + QApplication::applicationDisplayName() + " ?",
        mtConfirmation, mbYes | mbNo);
    Question->FirstFocus = "No";          // who has asked to leave does so with Enter
    return Question->ShowModal() == mrNo; // Esc stays, too
}

// Modal windows go first, one by one: each returns to the work that has opened it.
void TMainForm::CloseForUpdate()
{
    QWidget* Modal = QApplication::activeModalWidget();
    if (qobject_cast<TBusyForm*>(Modal)) // work that is under way ends first
        return QTimer::singleShot(200, this, &TMainForm::CloseForUpdate);
    FClosingForUpdate = true;
    if ((Modal ? Modal : this)->close() && Modal)
        CallSoon(this, [this] { CloseForUpdate(); });
    FClosingForUpdate = false;
}

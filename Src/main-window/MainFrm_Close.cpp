#include "Src/main-window/MainFrm.h"

#include "Library/messages/BusyForm.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/HeldTimers.h"
#include "Platform/forms/Work.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/DailyLog.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/LoginRecords.h"
#include "Src/core/users/Session.h"
#include "Src/main-window/StatusBar.h"

#include <QApplication>
#include <QTimer>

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
    } catch (const EError& Error) { // the user leaves all the same: a broken patch may have to be taken back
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
    if (FShutdownDelay) // who switches the computer off has said so
        return true;
    const auto Question = MessageController().CreateMessageForm(
        "Желаете ли да останете и продължите работата си с " + QApplication::applicationDisplayName() + " ?",
        mtConfirmation, mbYes | mbNo);
    Question->FirstFocus = "No";          // an Enter ends the program
    return Question->ShowModal() == mrNo; // Esc means to stay
}

// Meanwhile the user sees nothing of the program, only a list of what the system waits for.
void TMainForm::LeaveWithSystem()
{
    if (FShutdownDelay) // he tries once more
        return;
    FShutdownDelay.emplace(
        *this, "Прави се архив на базата данни. Ако програмата пита нещо, натиснете „Отказ“ тук и ѝ "
               "отговорете.");
    CallSoon(this, [this] { CloseForSystem(); });
}

// Whether work has to end first. A menu that was left open only waits for its user, who may have gone.
static bool IsAtWork(const QWidget* InFront)
{
    if (QWidget* Menu = QApplication::activePopupWidget())
        Menu->close();
    return qobject_cast<const TBusyForm*>(InFront) || TWork::IsAnyWaiting();
}

// A receipt comes out first, and a begun sale asks. What stands on the screen as a question gets no answer
// from here: the system stays on until the user has given one.
void TMainForm::CloseForSystem()
{
    auto* InFront = qobject_cast<TForm*>(QApplication::activeModalWidget());
    if (IsAtWork(InFront))
        return QTimer::singleShot(200, this, &TMainForm::CloseForSystem);
    const bool IsWindow = InFront && !InFront->IsMessage;
    if (!(IsWindow ? static_cast<QWidget*>(InFront) : this)->close())
        FShutdownDelay.reset();
    else if (IsWindow)
        CallSoon(this, [this] { CloseForSystem(); });
}

// Modal windows go first, one by one: each returns to the work that has opened it.
void TMainForm::CloseForUpdate()
{
    QWidget* Modal = QApplication::activeModalWidget();
    const bool IsToolkits = Modal && !qobject_cast<TForm*>(Modal); // its dialogs only wait for the user
    if (!IsToolkits && IsAtWork(Modal))
        return QTimer::singleShot(200, this, &TMainForm::CloseForUpdate);
    FClosingForUpdate = true;
    if ((Modal ? Modal : this)->close() && Modal)
        CallSoon(this, [this] { CloseForUpdate(); });
    FClosingForUpdate = false;
}

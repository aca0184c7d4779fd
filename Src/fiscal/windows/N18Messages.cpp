#include "Src/fiscal/windows/N18Messages.h"

#include "Platform/values/Errors.h"
#include "Src/core/database/Locks.h"
#include "Src/core/Failures.h"
#include "Src/fiscal/devices/FiscalPrinter.h"

bool ShowingN18Errors(const std::function<void()>& Work, const QString& Heading)
{
    try {
        Work();
        return true;
    } catch (const EAbort&) {
        return false;
    } catch (const EError& Error) {
        const bool IsFatal = IsLostConnection(Error);
        const auto* Locked = dynamic_cast<const ELocked*>(&Error);
        const bool HasHolder = Locked && Locked->Holder;
        if (!Heading.isEmpty() || !(IsFatal || HasHolder))
            ShowN18Error(Heading.isEmpty() ? Error.Message() : Heading + "\r\n" + Error.Message());
        if (IsFatal)
            throw;
        if (HasHolder) // if that workstation is dead, nobody else could begin a sale
            OfferToDisconnect(*Locked);
        return false;
    }
}

TN18Progress::TN18Progress(const QString& Text) : TProgressMessage(Text)
{
    FiscalMessageHook() = [this](const QString& Message, const QString& Detail) {
        SetMessage(Message);
        SetDetail(Detail);
    };
}

TN18Progress::~TN18Progress()
{
    FiscalMessageHook() = {};
}

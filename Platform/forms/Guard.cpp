#include "Platform/forms/Guard.h"

#include "Platform/forms/FieldAtHand.h"
#include "Platform/values/Errors.h"

std::function<void(const EError& Error)> ShowFailure = [](const EError& Error) {
    qWarning("%s", Error.what());
};

bool Guarded(const std::function<void()>& Work, const std::function<void()>& OnFailure)
{
    const auto Fail = [&](const EError* Error) {
        if (OnFailure)
            OnFailure();
        if (Error) {
            ShowFailure(*Error);
            ++WindowsShown.Messages;
        }
        return false;
    };
    try {
        Work();
        return true;
    } catch (const EAbort&) {
        return Fail(nullptr);
    } catch (const EError& Error) {
        return Fail(&Error);
    } catch (const std::bad_alloc&) {
        const EError Error("Паметта на компютъра не стига. Затворете други програми и опитайте отново.");
        return Fail(&Error);
    } catch (const std::exception& Other) {
        const EError Error(QString::fromUtf8(Other.what()));
        return Fail(&Error);
    }
}

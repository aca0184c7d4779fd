#include "Platform/forms/Guard.h"

#include "Platform/values/Errors.h"

std::function<void(const EError& Error)> ShowFailure = [](const EError& Error) { qWarning("%s", Error.what()); };

bool Guarded(const std::function<void()>& Work)
{
    try {
        Work();
        return true;
    } catch (const EAbort&) {
    } catch (const EError& Error) {
        ShowFailure(Error);
    } catch (const std::bad_alloc&) {
        ShowFailure(EError("Паметта на компютъра не стига. Затворете други програми и опитайте отново."));
    } catch (const std::exception& Error) {
        ShowFailure(EError(QString::fromUtf8(Error.what())));
    }
    return false;
}

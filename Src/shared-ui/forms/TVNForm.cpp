#include "Src/shared-ui/forms/TVNForm.h"

#include "Platform/forms/Guard.h"
#include "Src/core/windows/FormMessage.h"

bool TTVNForm::event(QEvent* Event)
{
    if (Event->type() == DatabaseEventMessage)
        Guarded([this] { DatabaseChanged(); });
    return TForm::event(Event);
}

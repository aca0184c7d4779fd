#include "Src/shared-ui/forms/TVNForm.h"

#include "Platform/forms/Guard.h"
#include "Src/core/windows/FormMessage.h"

bool TTVNForm::event(QEvent* Event)
{
    if (Event->type() == TFormMessage::Type &&
        static_cast<TFormMessage*>(Event)->Message == DatabaseEventMessage)
        Guarded([this] { DatabaseChanged(); });
    return TForm::event(Event);
}

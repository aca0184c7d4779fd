#include "Src/fiscal/documents/TicketTexts.h"

#include "Src/core/N18Mode.h"
#include "Src/settings/AppOptions.h"

bool CanPrintTicketTexts()
{
    return !N18Mode && AppOptions->PrintTexts();
}

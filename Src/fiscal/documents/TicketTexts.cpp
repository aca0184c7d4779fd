#include "Src/fiscal/documents/TicketTexts.h"

#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"

bool CanPrintTicketTexts()
{
    return !N18Mode && AppOptions->PrintTexts();
}

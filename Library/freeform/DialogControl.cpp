#include "Library/freeform/DialogControl.h"

TDialogWord Password()
{
    return [](TDialogControl& Control) { Control.IsPassword = true; };
}

TDialogWord MaxLength(int Characters)
{
    return [=](TDialogControl& Control) { Control.MaxLength = Characters; };
}

TDialogWord ReadOnly()
{
    return [](TDialogControl& Control) { Control.IsReadOnly = true; };
}

TDialogWord Disabled()
{
    return [](TDialogControl& Control) { Control.IsEnabled = false; };
}

TDialogWord AsLabel()
{
    return [](TDialogControl& Control) { Control.IsLabel = true; };
}

TDialogWord LooksAhead()
{
    return [](TDialogControl& Control) { Control.LooksAhead = true; };
}

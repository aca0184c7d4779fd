#include "Library/settings/DVOptionsDialog.h"

void TDVOptionsDialog::SetOptions(TDVOptions& Options)
{
    FOptions = &Options;
    OptionsChanged();
}

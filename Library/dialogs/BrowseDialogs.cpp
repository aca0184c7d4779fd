#include "Library/dialogs/BrowseDialogs.h"

#include "Library/messages/InputForm.h"
#include "Platform/forms/FileDialogs.h"

bool TDVBrowseFolderDialog::Execute()
{
    const QString Chosen = AskFolder(Title, Folder);
    if (Chosen.isEmpty())
        return false;
    Folder = Chosen;
    return true;
}

bool TDVBrowseComputerDialog::Execute()
{
    return TInputForm("Избор на компютър", Caption, mtCustom, ComputerName).Ask(ComputerName);
}

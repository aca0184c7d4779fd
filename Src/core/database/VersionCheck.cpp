#include "Src/core/database/VersionCheck.h"

#include "Library/system/FileVersion.h"
#include "Platform/db/Routines.h"
#include "Src/core/database/DataModule.h"
#include "Src/shared-ui/messages/CustomMessages.h"

#include <QCoreApplication>

bool IsOfAnotherVersion(TTransaction& Reading)
{
    const QVariantList Database =
        FirstRow(Reading, "SELECT VER_MAJOR, VER_MINOR, VER_RELEASE FROM COMPANY_DATA");
    TDVFileVersion Program;
    const bool IsKnown = Program.LoadFromFile(QCoreApplication::applicationFilePath());
    return Program.Major != Database.value(0).toInt() || Program.Minor != Database.value(1).toInt() ||
           (IsKnown && Program.Release != Database.value(2).toInt());
}

bool CheckExeVersion(bool ShowMessage)
{
    const bool Differs = IsOfAnotherVersion(DM->MainTransaction);
    if (Differs && ShowMessage)
        ShowCustomMessage(
            "Открита е разлика между версията на приложението и базата данни.\r"
            "Моля, свържете се с вашия софтуерен консултант за района, за да съобщите за проблема!",
            5);
    return Differs;
}

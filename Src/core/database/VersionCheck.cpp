#include "Src/core/database/VersionCheck.h"

#include "Library/system/FileVersion.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/shared-ui/CustomMessages.h"

#include <QCoreApplication>

bool CheckExeVersion(bool ShowMessage)
{
    const auto Database = OpenQuery("SELECT VER_MAJOR, VER_MINOR, VER_RELEASE FROM COMPANY_DATA");
    TDVFileVersion Program;
    const bool IsKnown = Program.LoadFromFile(QCoreApplication::applicationFilePath());
    const bool Differs = Program.Major != Database->Field("VER_MAJOR").AsInteger() ||
                         Program.Minor != Database->Field("VER_MINOR").AsInteger() ||
                         (IsKnown && Program.Release != Database->Field("VER_RELEASE").AsInteger());
    if (Differs && ShowMessage)
        ShowCustomMessage(
            "Открита е разлика между версията на приложението и базата данни.\r"
            "Моля, свържете се с вашия софтуерен консултант за района, за да съобщите за проблема!",
            5);
    return Differs;
}

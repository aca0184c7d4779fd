#include "Platform/db/DatabaseService.h"
#include "Platform/forms/Application.h"
#include "Platform/system/Handover.h"
#include "Platform/tables/SheetReader.h"
#include "Src/core/ExactClock.h"
#include "Src/main-window/Start.h"

#include <QLocale>

int main(int Count, char** Words)
{
    if (const std::optional<int> Ended = RunAsRestorer(Count, Words))
        return *Ended;
    if (const std::optional<int> Ended = RunAsXlsReader(Count, Words))
        return *Ended;
    if (const std::optional<int> Ended = RunAsHandover(Count, Words, "Software\\Dravik\\Tavorin"))
        return *Ended;
    TApplication Application(Count, Words);
    Application.setApplicationName("Таворин");
    Application.setApplicationVersion(TAVORIN_VERSION);
    QLocale::setDefault(QLocale(QLocale::Bulgarian));
    InstallExactClock();
    return RunTavorin();
}

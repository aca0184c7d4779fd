#include "Src/core/CommandLine.h"

#include "Src/core/TextRoutines.h"

bool HasSwitch(const QStringList& CommandLine, const QString& Switch)
{
    return TextInArray(CommandLine, Switch);
}

std::optional<QString> WordAfter(const QStringList& CommandLine, const QString& Switch)
{
    const int At = IndexOfText(CommandLine, Switch, false);
    if (At < 0 || At + 1 >= CommandLine.size())
        return {};
    return CommandLine[At + 1];
}

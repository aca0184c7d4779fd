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

static const char PasswordVariable[] = "TAVORIN_SITE_PASSWORD";

void SetPasswordForStart(const QString& Password)
{
    if (Password.isEmpty())
        qunsetenv(PasswordVariable);
    else
        qputenv(PasswordVariable, Password.toUtf8().toBase64()); // whatever code page the system has
}

static QString PasswordFromStarter()
{
    return QString::fromUtf8(QByteArray::fromBase64(qgetenv(PasswordVariable)));
}

TStartValues TStartValues::Read(const QStringList& CommandLine)
{
    const auto Value = [&](const char* Switch) { return WordAfter(CommandLine, Switch).value_or(QString()); };
    const QString Settings = Value("-s");
    return {
        .SettingsFileName =
            Settings.endsWith('/') || Settings.endsWith('\\') ? Settings + "Tavorin.ini" : Settings,
        .IsOrderMode = HasSwitch(CommandLine, "-lid") || HasSwitch(CommandLine, "-lpass") ||
                       HasSwitch(CommandLine, "-lpas"),
        .SiteID = Value("-lid").toInt(),
        .SitePassword = HasSwitch(CommandLine, "-lpass")  ? Value("-lpass")
                        : HasSwitch(CommandLine, "-lpas") ? Value("-lpas")
                                                          : PasswordFromStarter(),
    };
}

#include "Src/nomenclatures/labels/LabelTool.h"

#include "Platform/files/Files.h"
#include "Platform/system/Process.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"
#include "Src/core/workstation/AppOptions.h"

#include <QStandardPaths>

QString LabelToolFolder(const QString& Tool)
{
    return TAppOptions::ProgramFolder() + "/LumethTools/apps/" + Tool;
}

bool HasLabelTool(const QString& Tool)
{
    return !QStandardPaths::findExecutable(Tool, {LabelToolFolder(Tool)}).isEmpty();
}

QString FindLabelTool(const QString& Tool)
{
    const QString Program = QStandardPaths::findExecutable(Tool, {LabelToolFolder(Tool)});
    if (Program.isEmpty())
        throw EError("Модулът за печат на етикети не е инсталиран!");
    return Program;
}

void PrintByTool(const QString& Tool, const QString& FileName, const QList<QStringList>& Labels)
{
    const QString Program = FindLabelTool(Tool);
    const QString Path = TAppOptions::ProgramFolder() + '/' + FileName;
    WriteFile(Path, [&](QIODevice& File) {
        for (QStringList Fields : Labels) {
            for (QString& Field : Fields)
                Field = Field.simplified().remove("[;]");
            WriteAll(File, ToWin1251(Fields.join("[;]") + "[;]\r\n"));
        }
    });
    TProcess Process;
    if (!Process.Start(Program, {Path}))
        throw EError("Модулът за печат на етикети не се стартира: " + Process.ErrorText());
}

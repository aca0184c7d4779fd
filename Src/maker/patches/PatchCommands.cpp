#include "Src/maker/patches/PatchCommands.h"

#include "Library/files/Folders.h"
#include "Library/processes/Running.h"
#include "Library/values/Value.h"
#include "Platform/files/Files.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/ScriptCheck.h"
#include "Src/core/files/ExcelExport.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/maker/patches/PatchFiles.h"
#include "Src/maker/patches/PatchSQL.h"
#include "Src/maker/patches/PatchXML.h"
#include "Src/reports/catalogue/ReportTransfer.h"
#include "Src/settings/SettingsNews.h"

#include <algorithm>

namespace {

QStringList TextsOf(const TXMLNode& Command, const char* Name, const TPatchVariables& Variables)
{
    QStringList Result;
    for (const TXMLNode* Child : ElementsOf(Command, Name))
        Result += Variables.Expand(Child->Text().trimmed());
    return Result;
}

// The text of the command's element with that name, the last one where several are given.
QString TextOf(const TXMLNode& Command, const char* Name, const TPatchVariables& Variables)
{
    const QStringList All = TextsOf(Command, Name, Variables);
    return All.isEmpty() ? QString() : All.last();
}

QString FolderOf(const TXMLNode& Command, const TPatchVariables& Variables)
{
    const QString Folder = LocalPath(TextOf(Command, "destination-dir", Variables));
    if (!QDir().mkpath(Folder))
        throw EError("Папката " + Folder + " не може да бъде създадена.");
    return Folder;
}

void Require(const TXMLNode& Command, const char* Name, const QString& Refusal)
{
    const auto Found = ElementsOf(Command, Name);
    if (Found.empty() || Found.back()->Text().trimmed().isEmpty())
        throw EError(Refusal);
}

void NeedsNothing(const TXMLNode&) {}

void ReadSettings(const TXMLNode& Command, TPatchRun& Patch)
{
    for (const TXMLNode* Child : ElementsOf(Command)) {
        const QString Name = Patch.Variables.Expand(AttributeOf(*Child, "name").value_or(QString()));
        const QString Default = Patch.Variables.Expand(AttributeOf(*Child, "default").value_or(QString()));
        if (!Name.isEmpty() && !TPatchVariables::IsReserved(Name))
            Patch.Variables.Set(Name, ReadEnvVar(Name, Default).toString(), true);
    }
}

void RunQueries(const TXMLNode& Command, TPatchRun& Patch)
{
    for (const TXMLNode* Query : ElementsOf(Command, "query"))
        RunStatements({Patch.Variables.ExpandSQL(Query->Text().trimmed())});
}

void RunScripts(const TXMLNode& Command, TPatchRun& Patch)
{
    for (const QString& File : TextsOf(Command, "file", Patch.Variables))
        RunStatements(ReadScript(LocalPath(File)));
}

void LoadReports(const TXMLNode& Command, TPatchRun& Patch)
{
    QStringList Files;
    for (const QString& File : TextsOf(Command, "file", Patch.Variables))
        Files += LocalPath(File);
    ImportReportFilesOfPatch(Files);
}

void CheckCopy(const TXMLNode& Command)
{
    Require(Command, "from", "Source path (<from>path</from>) not provided in <copy-files>!");
    Require(Command, "destination-dir", "Destination path (<to>path</to>) not provided in <copy-files>!");
}

void CopyFiles(const TXMLNode& Command, TPatchRun& Patch)
{
    CopyWithUndo(LocalPath(TextOf(Command, "from", Patch.Variables)), FolderOf(Command, Patch.Variables),
                 Patch);
}

void WriteSetting(const QString& Name, const QString& Type, const QString& Value)
{
    if (Type == "string")
        WriteEnvVar(Name, Value);
    else if (Type == "integer")
        WriteEnvVar(Name, int(ScriptInteger(Value)));
    else if (Type == "double")
        WriteEnvVar(Name, ScriptNumber(Value));
    else if (Type == "boolean")
        WriteEnvVar(Name, ScriptTruth(Value));
    else if (Type == "date" || Type == "datetime")
        WriteEnvVar(Name, TValue(Value).ToDate());
}

void SetSettings(const TXMLNode& Command, TPatchRun& Patch)
{
    for (const TXMLNode* Var : ElementsOf(Command, "var")) {
        const QString Name = Patch.Variables.Expand(AttributeOf(*Var, "name").value_or(QString()));
        const QString Given = AttributeOf(*Var, "value").value_or(QString());
        const QString Value = Patch.Variables.Expand(Given);
        if (Name.isEmpty())
            throw EError("Missing name attribute in <set-env-vars>!");
        Patch.Variables.Set(Name, Value, Value != Given);
        WriteSetting(Name, AttributeOf(*Var, "type").value_or("string").toLower(), Value);
    }
    PostDatabaseEvent(SettingsEvent);
}

void RunPrograms(const TXMLNode& Command, TPatchRun& Patch)
{
    for (const QString& Line : TextsOf(Command, "command", Patch.Variables)) {
        TProcess Process;
        if (!StartProcess(Line, false, Process))
            throw EError(QString("(%1) Unable to run %2").arg(Process.ErrorCode()).arg(Line));
        if (!WaitForHidden(Process, "Изпълнение на " + Line))
            throw EError("Прекъснато е изпълнението на " + Line);
    }
}

void CheckReportExport(const TXMLNode& Command)
{
    Require(Command, "destination-dir", "<destination-dir> not supplied in <export-reports>");
}

void ExportReports(const TXMLNode& Command, TPatchRun& Patch)
{
    const QDir Folder(FolderOf(Command, Patch.Variables));
    const QString Filter = TextOf(Command, "filter", Patch.Variables);
    const auto Reports = OpenQuery("SELECT ID, REPORT_NAME FROM REPORT WHERE DATACLASS IS NOT NULL " +
                                   (Filter.isEmpty() ? QString() : " AND " + Filter));
    for (; !Reports->IsEof(); Reports->Next())
        ExportReportToFile(Reports->Field("ID").AsInteger(),
                           Folder.filePath(SafeFileName(Reports->Field("REPORT_NAME").AsString()) + ".RDX"));
}

void CheckQueryExport(const TXMLNode& Command)
{
    Require(Command, "destination-file", "<destination-file> not supplied in <export-query>");
    Require(Command, "query", "<query> not supplied in <export-query>");
}

void ExportQuery(const TXMLNode& Command, TPatchRun& Patch)
{
    const QString Sheet = TextOf(Command, "sheet-name", Patch.Variables);
    const auto Queries = ElementsOf(Command, "query");
    ExportQueryToExcel(*OpenQuery(Patch.Variables.ExpandSQL(Queries.back()->Text().trimmed())),
                       Sheet.isEmpty() ? "sheet1" : Sheet,
                       LocalPath(TextOf(Command, "destination-file", Patch.Variables)));
}

constexpr TPatchCommand Commands[] = {
    {"vars", NeedsNothing, ReadSettings},
    {"sql-query", NeedsNothing, RunQueries},
    {"sql-script", NeedsNothing, RunScripts},
    {"load-rdx", NeedsNothing, LoadReports},
    {"copy-files", CheckCopy, CopyFiles},
    {"set-env-vars", NeedsNothing, SetSettings},
    {"exec", NeedsNothing, RunPrograms},
    {"export-reports", CheckReportExport, ExportReports},
    {"export-query", CheckQueryExport, ExportQuery},
};

} // namespace

const TPatchCommand& FindPatchCommand(const TXMLNode& Command)
{
    const auto* Found = std::ranges::find_if(
        Commands, [&](const TPatchCommand& Known) { return Command.Name().toLower() == Known.Name; });
    if (Found == std::end(Commands))
        RefuseNode(Command);
    return *Found;
}

bool ChangesSchema(const TXMLNode& Command, const TPatchVariables& Variables)
{
    QStringList Statements;
    if (Command.Name().toLower() == "sql-query")
        Statements = TextsOf(Command, "query", Variables);
    if (Command.Name().toLower() == "sql-script")
        for (const QString& File : TextsOf(Command, "file", Variables))
            if (!File.contains('%')) // else only a later command tells where the file is
                Statements += ReadScript(LocalPath(File));
    CheckStatements(Statements);
    return std::ranges::any_of(Statements, IsSchemaChange);
}

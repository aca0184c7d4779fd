#include "Src/nzok-prescriptions/blanks/NZOKBlanks.h"

#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Platform/files/Files.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/reports/catalogue/ReportTransfer.h"

namespace {

TNZOKBlankItem ReadTemplate(TDVReader& Reader)
{
    return {Reader.ReadString(), Reader.ReadInteger(), Reader.ReadString()};
}

// Whether a file holds a whole template with its report. That has to be the one that the template names: the
// user is only asked about this.
bool IsWholeTemplateFile(QByteArray Bytes)
{
    QBuffer File(&Bytes);
    File.open(QIODevice::ReadOnly);
    TDVBinReader Reader(&File);
    try {
        const TNZOKBlankItem Template = ReadTemplate(Reader);
        return Template.SheetsCount > 0 && ReadReportName(Reader) == Template.ExecuteReportName;
    } catch (const EInvalidValue&) {
        return false;
    }
}

bool MayImportReport(const QString& Name)
{
    const bool Exists = QueryHasRows("SELECT ID FROM REPORT WHERE REPORT_NAME = :NAME", {{"NAME", Name}});
    if (Exists && !Confirm("Вече съществува справка в програмата със същото наименование!\r\n"
                           "Желаете ли да я презапишете с тази от файла?"))
        return false;
    if (!HasRight(raEditReports)) {
        ShowError("Нямате право за редакция на справки!");
        return false;
    }
    return Exists || Confirm(Format("В базата данни не съществува справка с наименование \"%s\"!\r\n"
                                    "Сигурни ли сте, че желаете да я добавите?",
                                    {Name}));
}

} // namespace

void TNZOKBlankItem::SaveToFile(const QString& FileName) const
{
    WriteFile(FileName, [this](QIODevice& File) {
        TDVBinWriter Writer(&File);
        Writer.WriteString(DisplayName);
        Writer.WriteInteger(SheetsCount);
        Writer.WriteString(ExecuteReportName);
        ExportReportByName(ExecuteReportName, Writer);
    });
}

void TNZOKBlankItem::LoadFromFile(const QString& FileName)
{
    QBuffer File;
    File.setData(ReadFile(FileName));
    if (!IsWholeTemplateFile(File.data()))
        throw EError("Файлът „" + FileName + "“ е повреден или не съдържа шаблон на бланка.");
    File.open(QIODevice::ReadOnly);
    TDVBinReader Reader(&File);
    const TNZOKBlankItem Read = ReadTemplate(Reader);
    if (MayImportReport(Read.ExecuteReportName))
        ImportReportFromStream(Reader);
    *this = Read;
}

void TNZOKBlanksList::Load()
{
    clear();
    const auto Rows =
        OpenQuery("SELECT DISPLAY_NAME, SHEETS_COUNT, REPORT_NAME FROM NZOK_BLANKS ORDER BY BLANK_NUMBER");
    for (; !Rows->IsEof(); Rows->Next())
        append({Rows->Field(0).AsString(), Rows->Field(1).AsInteger(), Rows->Field(2).AsString()});
}

void TNZOKBlanksList::SaveAll(const TNZOKBlanksList& Loaded) const
{
    ChangeDatabase({lkBlankItems}, [&] {
        TNZOKBlanksList Stored;
        Stored.Load();
        if (Stored != Loaded)
            throw EError("Шаблоните междувременно са променени от друго работно място.\r\n"
                         "Затворете прозореца без запис и го отворете отново.");
        ExecSQL("DELETE FROM NZOK_BLANKS");
        ExecSQL("SET GENERATOR NZOK_BLANKS_ID TO 0");
        for (const TNZOKBlankItem& Template : *this)
            ExecSQL("INSERT INTO NZOK_BLANKS VALUES (:ID, :ID, :NAME, :SHEETS, :REPORT)",
                    {{"ID", NextID("NZOK_BLANKS_ID")},
                     {"NAME", Template.DisplayName},
                     {"SHEETS", Template.SheetsCount},
                     {"REPORT", Template.ExecuteReportName}});
    });
}

bool TNZOKBlanksList::IsReportUsed(const QString& ReportName)
{
    return QueryHasRows("SELECT FIRST 1 ID FROM NZOK_BLANKS WHERE REPORT_NAME = :NAME",
                        {{"NAME", ReportName}});
}

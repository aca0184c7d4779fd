#include "Src/reports/catalogue/ReportTransfer.h"

#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/files/Files.h"
#include "Platform/reports/LayoutLine.h"
#include "Platform/reports/ReportLayout.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/UserRights.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/ReportClasses.h"

#include <QCoreApplication>
#include <QDir>

namespace {

struct TTransferredReport {
    bool IsStatic;
    QString MenuItemName;
    int SortNo;
    QVariant Parent;
    QString DataClass, ReportName;
    QByteArray Template;
};

void WriteReport(const QString& KeyColumn, const QVariant& Key, TDVWriter& Writer)
{
    const QVariantList Row = GetQueryValue(R"(
        SELECT IS_STATIC, MENU_ITEM_NAME, SORT_NO, PARENT_MENU_ITEM_NAME, DATACLASS, REPORT_NAME, TEMPLATE
        FROM REPORT
        WHERE )" + KeyColumn + " = :KEY",
                                           {{"KEY", Key}})
                                 .toList();
    if (Row.isEmpty())
        throw EError("Справката не може да бъде намерена!");
    QBuffer Template;
    Template.setData(Row[6].toByteArray());
    Writer.WriteString(IsTrue(Row[0].toString()) ? "T" : "F");
    Writer.WriteString(Row[1].toString());
    Writer.WriteInteger(Row[2].toInt());
    Writer.WriteVariant(Row[3]);
    Writer.WriteString(Row[4].toString());
    Writer.WriteString(Row[5].toString());
    Writer.WriteStringStream(Template);
}

TTransferredReport ReadReport(TDVReader& Reader)
{
    const TTransferredReport Report{IsTrue(Reader.ReadString()),
                                    Reader.ReadString(),
                                    Reader.ReadInteger(),
                                    Reader.ReadVariant(),
                                    Reader.ReadString(),
                                    Reader.ReadString(),
                                    Reader.ReadStringStream()->data()};
    if (Report.ReportName.isEmpty() ||
        (!Report.Parent.isNull() && Report.Parent.typeId() != QMetaType::QString))
        throw EInvalidValue();
    return Report;
}

TTransferredReport ReadReportFile(const QString& FileName)
{
    QBuffer File;
    File.setData(ReadFile(FileName));
    File.open(QIODevice::ReadOnly);
    TDVBinReader Reader(&File);
    try {
        return ReadReport(Reader);
    } catch (const EInvalidValue&) {
        throw EError("Файлът „" + FileName + "“ е повреден или не съдържа справка.");
    }
}

// False for layouts of other programs, whose files look the same from outside.
bool CanPrint(const QByteArray& Template)
{
    if (Template.isEmpty() || Template.contains('\0'))
        return false;
    try {
        TReportLayout::Read(QString::fromUtf8(Template));
        return true;
    } catch (const ELayoutError&) {
        return false;
    }
}

enum class ESource { File, Stream, Patch };

void StoreReport(const TTransferredReport& Report, ESource Source)
{
    const bool IsFromFile = Source != ESource::Stream;
    if (ReportController && Source != ESource::Patch) // there is one as soon as somebody has logged in
        ReportController->DemandImport(Report.DataClass, Report.ReportName);
    if (!IsReportDataClassRegistered(Report.DataClass) &&
        !(IsFromFile && TReportController::IsExternalDataClass(Report.DataClass)))
        throw EError(Format("Несъществуващ източник на данни \"%s\".", {Report.DataClass}));
    // Pharmacies have this report in more than one spelling.
    const bool AnyCase = IsFromFile && Report.ReportName == "Опис на рецепти - ветерани";
    QVariant ID = GetQueryValue(AnyCase ? "SELECT ID FROM REPORT WHERE UPPER(REPORT_NAME) = :NAME"
                                        : "SELECT ID FROM REPORT WHERE REPORT_NAME = :NAME",
                                {{"NAME", AnyCase ? Report.ReportName.toUpper() : Report.ReportName}});
    const QVariant Present = GetQueryValue("SELECT TEMPLATE FROM REPORT WHERE ID = :ID", {{"ID", ID}});
    if (CanPrint(Present.toByteArray()) && !CanPrint(Report.Template))
        throw EError("Бланката на „" + Report.ReportName +
                     "“ в този файл е за друга програма. Сегашната остава и нищо не е заредено.");
    if (ID.isNull()) {
        ID = NextID("REPORT_ID");
        QVariant Right;
        if (!Report.IsStatic)
            Right = CreateReportRight(raReportCatalogue, "Таворин - Справка: " + Report.ReportName, {});
        ExecSQL("INSERT INTO REPORT (ID, REPORT_NAME, OBJECT_ID) VALUES (:ID, :NAME, :RIGHT)",
                {{"ID", ID}, {"NAME", Report.ReportName}, {"RIGHT", Right}});
    }
    ExecSQL(R"(
        UPDATE REPORT
        SET MENU_ITEM_NAME = :CAPTION, SORT_NO = :SORT_NO, PARENT_MENU_ITEM_NAME = :PARENT,
            DATACLASS = :DATACLASS, IS_STATIC = :IS_STATIC, TEMPLATE = :TEMPLATE, IS_MODIFIED = :IS_OWN
        WHERE ID = :ID)",
            {{"CAPTION", Report.MenuItemName},
             {"SORT_NO", Report.SortNo},
             {"PARENT", Report.Parent},
             {"DATACLASS", Report.DataClass},
             {"IS_STATIC", Report.IsStatic},
             {"TEMPLATE", Report.Template},
             {"IS_OWN", Source != ESource::Patch}, // the next release leaves it alone
             {"ID", ID}});
}

void StoreReports(const std::vector<TTransferredReport>& Reports, ESource Source)
{
    ChangeDatabase({}, [&] {
        for (const TTransferredReport& Report : Reports)
            try {
                StoreReport(Report, Source);
            } catch (const EDatabaseError& Error) {
                if (!Error.IsDoubleKey())
                    throw;
                throw EError("Справката „" + Report.ReportName +
                             "“ не може да се зареди: друга вече се казва „" + Report.MenuItemName +
                             "“ в менюто.");
            }
        AfterCommit([] {
            if (ReportController)
                ReportController->LoadReports();
        });
    });
}

std::vector<TTransferredReport> ReadReportFiles(const QStringList& FileNames)
{
    std::vector<TTransferredReport> Reports;
    for (const QString& FileName : FileNames)
        Reports.push_back(ReadReportFile(FileName));
    return Reports;
}

// The reports, by their IDs, whose layouts the pharmacy has changed and would lose.
QMap<int, QString> ReplacedLayouts(const std::vector<TTransferredReport>& Reports)
{
    QMap<int, QString> Replaced;
    for (const TTransferredReport& Report : Reports) {
        const QVariantList Stored =
            GetQueryValue("SELECT ID, TEMPLATE FROM REPORT WHERE IS_MODIFIED = 'T' AND REPORT_NAME = :NAME",
                          {{"NAME", Report.ReportName}})
                .toList();
        if (!Stored.isEmpty() && Stored[1].toByteArray() != Report.Template)
            Replaced[Stored[0].toInt()] = Report.ReportName;
    }
    return Replaced;
}

} // namespace

QString ReportsFolder()
{
    const QString Folder = QCoreApplication::applicationDirPath() + "/reports";
    QDir().mkpath(Folder);
    return Folder;
}

void ExportReportToFile(int ID, const QString& FileName)
{
    WriteFile(FileName, [ID](QIODevice& File) {
        TDVBinWriter Writer(&File);
        WriteReport("ID", ID, Writer);
    });
}

void ExportReportByName(const QString& ReportName, TDVWriter& Writer)
{
    WriteReport("REPORT_NAME", ReportName, Writer);
}

void ImportReportFiles(const QStringList& FileNames)
{
    const std::vector<TTransferredReport> Reports = ReadReportFiles(FileNames);
    const QStringList Replaced = ReplacedLayouts(Reports).values();
    if (!Replaced.isEmpty() &&
        !ConfirmWithCare("Аптеката е променила бланките на:\r\n" + Replaced.join("\r\n") +
                         "\r\n\r\nЖелаете ли да ги замените с тези от файловете?"))
        throw EAbort();
    StoreReports(Reports, ESource::File);
}

void ImportReportFilesOfPatch(const QStringList& FileNames)
{
    const std::vector<TTransferredReport> Reports = ReadReportFiles(FileNames);
    const QMap<int, QString> Replaced = ReplacedLayouts(Reports);
    for (auto Each = Replaced.begin(); Each != Replaced.end(); ++Each)
        ExportReportToFile(Each.key(), QDir(ReportsFolder())
                                           .filePath(SafeFileName(Each.value()) +
                                                     N18Now().toString(" yyyy-MM-dd HHmmss") + ".RDX"));
    StoreReports(Reports, ESource::Patch);
}

void ImportReportFromStream(TDVReader& Reader)
{
    StoreReports({ReadReport(Reader)}, ESource::Stream);
}

QString ReadReportName(TDVReader& Reader)
{
    return ReadReport(Reader).ReportName;
}

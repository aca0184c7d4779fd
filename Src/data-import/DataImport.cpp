#include "Src/data-import/DataImport.h"

#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/Guard.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/LongWork.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/DateDialogs.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/data-import/ExportModule.h"
#include "Src/data-import/Sources.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/choosing/SelectFromList.h"

#include <QDir>

namespace {

// A file that was found, and which of the source's files it is.
struct TInput {
    std::shared_ptr<TRowReader> Reader;
    size_t Kind; // its place among the files of the source
};
using TSource = std::vector<TImportedFile> (*)(TImported& Imported);

struct TChosenData {
    TSource Source;
    std::vector<TInput> Inputs;                 // in the order in which they are read
    QStringList Unknown;                        // files that nobody reads
    std::shared_ptr<QTemporaryDir> Folder = {}; // the files' own folder, if it is deleted after the import
};

// The database in this folder is never replaced.
bool IsInKeptFolder()
{
    const QString Folder = QString(AppOptions->DatabaseFolder()).replace('\\', '/');
    return EnsureTrailingSlash(Folder).compare("D:/2130/", Qt::CaseInsensitive) == 0;
}

bool IsAllowed()
{
    if (IsInKeptFolder())
        throw EError("Импортът не може да бъде извършен върху избраната база данни!");
    if (IsVirelanMode())
        throw EError("Аптеката работи във верига: номенклатурите ѝ са на централния сървър.");
    QString Typed;
    if (!InputQueryWithIcon("Парола", "Въведете парола :", Typed, mtConfirmation, true))
        return false;
    if (Typed.compare(DataImportCode().Reveal(), Qt::CaseInsensitive) != 0 || Typed.isEmpty())
        throw EError("Неправилна парола!");
    CheckNobodyElseWorks(DM->MainDatabase);
    return true;
}

// Leaves out the two words that may stand before a name: "X_Y_Sell_Nhif.txt" gives "Sell_Nhif".
QString CoreName(const QString& FileName)
{
    QString Name = FileName;
    for (int Word = 0; Word < 2; ++Word)
        Name.remove(0, Name.indexOf('_') + 1);
    return Name.section('.', 0, 0);
}

size_t KindOfFile(const std::vector<TImportedFile>& Kinds, const QString& Name)
{
    size_t Kind = 0;
    while (Kind < Kinds.size() && Name.compare(Kinds[Kind].Rows.Name, Qt::CaseInsensitive) != 0)
        ++Kind;
    return Kind;
}

TChosenData ChooseTexts()
{
    TChosenData Data{TextFiles, {}, {}};
    const QString Folder = AskFolder("Изберете директория");
    if (Folder.isEmpty())
        throw EError("Не посочихте директория-източник на данните!");
    TImported None;
    const std::vector<TImportedFile> Kinds = TextFiles(None);
    const QFileInfoList Files = QDir(Folder).entryInfoList({"*.txt"}, QDir::Files, QDir::Name);
    std::map<size_t, QString> Paths;
    for (const QFileInfo& File : Files) {
        const QString Name = CoreName(File.fileName());
        const size_t Kind = KindOfFile(Kinds, Name);
        const bool IsNew = Kind < Kinds.size() && Paths.try_emplace(Kind, File.filePath()).second;
        if (!IsNew && Name.compare("Nhif_Art", Qt::CaseInsensitive) != 0) // the fund's lists replace it
            Data.Unknown += File.fileName();
    }
    for (const auto& [Kind, Path] : Paths)
        Data.Inputs.push_back({std::make_shared<TTabbedLines>(Path), Kind});
    if (Data.Inputs.empty())
        throw EError("В директорията няма файлове за импорт.");
    return Data;
}

// The descriptor lists the files in the order in which they are to be read.
TChosenData ReadExported(const QString& Folder)
{
    TChosenData Data{ModuleFiles, {}, {}};
    TImported None;
    const std::vector<TImportedFile> Kinds = ModuleFiles(None);
    QFile Descriptor(Folder + "/export.desc");
    if (!Descriptor.open(QIODevice::ReadOnly))
        throw EError("Описателният файл за импорт на данните не е открит!");
    for (const QByteArray& Line : Descriptor.readAll().split('\n')) {
        const QString Name = QFileInfo(QString::fromLatin1(Line.trimmed())).completeBaseName();
        if (const size_t Kind = KindOfFile(Kinds, Name); Kind < Kinds.size())
            Data.Inputs.push_back({std::make_shared<TXMLRows>(QDir(Folder).filePath(Name + ".xdf")), Kind});
    }
    if (Data.Inputs.empty())
        throw EError("Другата програма не е предала никакви данни.");
    return Data;
}

// Checks all files before anything is changed. The user may go on without rows of a wrong length or of no
// use, and without faulty records of the export module. Any other faulty value may mean that a text has other
// columns, and a file without a good row is the wrong one: then nothing is imported.
bool IsChecked(const TChosenData& Data)
{
    TImported Said;
    const std::vector<TImportedFile> Kinds = Data.Source(Said);
    QStringList Faults;
    for (const QString& Name : Data.Unknown)
        Faults += Format("Файлът \"%s\" не е познат.", {Name});
    bool MayGoOn = true;
    for (const TInput& Input : Data.Inputs) {
        const TRowFile& Rows = Kinds[Input.Kind].Rows;
        const TRowFaults Found = CheckRows(*Input.Reader, Rows);
        for (const TRowFault& Fault : Found.List)
            MayGoOn = MayGoOn && (Data.Source == ModuleFiles || Fault.HasWrongLength || Fault.IsUnusable);
        if (Found.IsEmpty())
            continue;
        MayGoOn = MayGoOn && Found.Rows > 0;
        Faults += Rows.Label + ": " + Found.ToText();
    }
    const QString Text = Faults.join("\r\n\r\n");
    if (!MayGoOn)
        throw EError("Данните не могат да бъдат импортирани. Нищо не е променено.\r\n\r\n" + Text);
    return Text.isEmpty() || ConfirmWithCare("Тези данни ще бъдат пропуснати:\r\n\r\n" + Text +
                                             "\r\n\r\nДа се продължи ли с останалите?");
}

void ClearOldData()
{
    ExecStoredProc("SP_CLEANUP_DB");
    for (const char* Sql : {"DELETE FROM SUBSTITUDE_ARTICLE",
                            "DELETE FROM SUPPLIER_CODE",
                            "DELETE FROM MEASURE",
                            "DELETE FROM MEASURE_NAME",
                            "DELETE FROM BLOCKED_DSALE_MEASURE",
                            "DELETE FROM SUPPLIER_AUTO_DEL_MEASURE",
                            "DELETE FROM ARTICLE_SUPPLIER",
                            "DELETE FROM ARTICLE_INFO",
                            "DELETE FROM ARTICLE_CENTRAL_LOCK",
                            "DELETE FROM ARTICLE_NZOK",
                            "DELETE FROM ARTICLE",
                            "DELETE FROM ARTICLE_GROUP WHERE ID > 0",
                            "DELETE FROM PRODUCER WHERE ID > 0",
                            "DELETE FROM SUPPLIER WHERE ID > 0",
                            "DELETE FROM SHELF WHERE ID > 1",
                            "DELETE FROM DOCTOR WHERE ID > 0",
                            "DELETE FROM PATIENT_BOOKLET WHERE PATIENT_ID > 1",
                            "DELETE FROM PATIENT_DISEASE WHERE PATIENT_ID > 1",
                            "DELETE FROM PATIENT_PROTOCOL WHERE PATIENT_ID > 1",
                            "DELETE FROM SESPA_CUSTOMER WHERE ID > 1",
                            "DELETE FROM CUSTOMER WHERE ID > 1",
                            "DELETE FROM TEMP_EU_IMPORT"})
        ExecSQL(Sql);
}

// An article's settings name some of its measures, which exist only now.
void FinishArticles()
{
    ExecSQL(
        "UPDATE MEASURE_NAME SET SHORT_NAME = IIF(NAME = 'Опаковка', 'Опак.', NAME) WHERE SHORT_NAME IS NULL");
    ExecSQL(R"(
        UPDATE ARTICLE A
        SET MIN_RESERVE_MEASURE_ID = (SELECT ID FROM MEASURE WHERE ARTICLE_ID = A.ID AND IS_ATOMIC = 'T'),
            AUTO_DELIVERY_MEASURE_ID = (SELECT ID FROM MEASURE WHERE ARTICLE_ID = A.ID AND FACTOR = 1),
            SALE_DEFAULT_MEASURE_ID = (SELECT ID FROM MEASURE WHERE ARTICLE_ID = A.ID AND FACTOR = 1))");
    ExecSQL(R"(
        UPDATE ARTICLE_NZOK A
        SET MIN_RESERVE_NZOK_MEASURE_ID = (SELECT ID FROM MEASURE WHERE ARTICLE_ID = A.ID AND IS_ATOMIC = 'T'))");
}

// Replaces the old data, and answers what had to be left out.
QStringList TakeOver(const TChosenData& Data, const TProgress& Progress)
{
    ClearOldData();
    TImported Imported;
    for (const char* Table : {"CUSTOMER", "PATIENT_BOOKLET"}) // some of their rows stay
        Imported.UsedID(Table, GetQueryValue(QString("SELECT MAX(ID) FROM ") + Table).toInt());
    // The log of personal data keeps the numbers of erased customers, so nobody else may get them.
    Imported.LastOldCustomer =
        std::max(DefaultCustomerID, GetQueryValue("SELECT MAX(CUSTOMER_ID) FROM GDPR_EVENT").toInt());
    Imported.UsedID("CUSTOMER", Imported.LastOldCustomer);
    const std::vector<TImportedFile> Kinds = Data.Source(Imported);
    const int Files = static_cast<int>(Data.Inputs.size());
    QStringList LeftOut;
    for (int At = 0; At < Files; ++At) {
        const TInput& Input = Data.Inputs[At];
        const auto Show = [&](qint64 Done, qint64 Total) {
            constexpr int Whole = 100;
            Progress(At * Whole + Done * Whole / std::max<qint64>(Total, 1), Files * Whole);
        };
        const TRowFile& Rows = Kinds[Input.Kind].Rows;
        if (const TRowFaults Faults = TakeRows(*Input.Reader, Rows, Show); !Faults.IsEmpty())
            LeftOut += Rows.Label + ": " + Faults.ToText();
        if (Kinds[Input.Kind].After)
            Kinds[Input.Kind].After();
    }
    FinishArticles();
    for (const char* Repair : {"SP_FIX_GEN", "SP_FIX_QUANTITY_LEFT"})
        GetQueryValue(QString("SELECT COUNT(*) FROM ") + Repair);
    ExecStoredProc("SP_RECALC_DELIVERY_TOTALS");
    ExecStoredProc("SP_FIX_ARTICLE_DENORM_VALUES");
    return LeftOut;
}

// The user chooses a day, and the update loads the fund's lists from that half of its month on.
void OfferFundLists()
{
    if (!Confirm("Желаете ли да приложите актуализации НЗОК?"))
        return;
    const QDate Today = N18Date();
    QDate Day = QDate(Today.year(), Today.month(), 1).addMonths(-1);
    if (!SelectDate("Актуализация", "Изберете дата :", Day))
        return;
    constexpr int LastOfFirstHalf = 14;
    const QDate Before = QDate(Day.year(), Day.month(), Day.day() > LastOfFirstHalf ? 16 : 1).addDays(-1);
    ChangeDatabase({lkSettings}, [&] {
        for (const char* List :
             {"Drugs", "DrugPrescription", "DrugAge", "Stickers", "DrugDisease", "Disease"})
            WriteEnvVar(QString("NZOKLastUpdate") + List, Before.startOfDay());
    });
    GeneralOptions->ReloadNZOKUpdateDates();
    ExecuteNZOKFilesUpdater();
}

std::optional<TChosenData> ChooseData()
{
    const int Program = SelectFromList("Импортиране на данни", {"Родев", "Нарко / MCS"});
    if (Program < 0)
        return {};
    if (Program == 1)
        return ChooseTexts();
    const std::shared_ptr<QTemporaryDir> Exported = ExportFromOtherProgram();
    if (!Exported)
        return {};
    TChosenData Data = ReadExported(Exported->path());
    Data.Folder = Exported;
    return Data;
}

} // namespace

bool ImportFromOtherProgram()
{
    if (!IsAllowed())
        return false;
    const auto Data = ChooseData();
    if (!Data || !IsChecked(*Data) ||
        !ConfirmWithCare("ВНИМАНИЕ: Всички текущи данни за наличности и номенклатури ще бъдат нулирани!\r\n"
                         "Сигурни ли сте, че желаете да бъде извършен импорт на новите данни?") ||
        !BackupOrConsent("Import", "Ако продължите, ще загубите наличните данни в текущата база!",
                         "Данните не са импортирани поради отказано архивиране на данните!"))
        return false;
    CheckNobodyElseWorks(DM->MainDatabase); // somebody may have come while the user was choosing
    QStringList LeftOut;
    ChangeDatabase("Импортиране на данни...",
                   {lkSales, lkStock, lkIssueDocuments, lkArticles, lkSaleCorrections, lkInventories,
                    lkDenials, lkMoves},
                   [&](const TProgress& Progress) { LeftOut = TakeOver(*Data, Progress); });
    // A failure from here on must not hide from the caller that the data are new.
    Guarded([] { RenewStatistics(DM->MainDatabase); });
    ShowInfo("Импортирането приключи!" +
             (LeftOut.isEmpty() ? QString() : "\r\n\r\nПропуснати са:\r\n\r\n" + LeftOut.join("\r\n\r\n")));
    if (Data->Source == TextFiles)
        Guarded(OfferFundLists);
    return true;
}

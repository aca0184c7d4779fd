#include "Src/nzok-lists/windows/LastNZOKUpdateInfoForm.h"

#include "Library/messages/WaitForm.h"
#include "Src/core/files/Archives.h"
#include "Src/core/Messages.h"
#include "Src/customers/documents/OpenDocument.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nzok-lists/files/ListKinds.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/nzok-lists/server/UpdateServer.h"
#include "Src/nzok-lists/windows/ApplyProcess.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/stock/Stock.h"

#include <QDir>
#include <QLabel>

namespace {

struct TShownList {
    const char* Caption;
    TNZOKUpdateType Type;
    const char* Hint = "";
};

constexpr TShownList ShownLists[] = {
    {"Ном. на лекарствата:", ukDrugs},
    {"Връзка \"Лекарство - заболяване\":", ukDrugDisease},
    {"Ном. на заболяванията:", ukDiseases},
    {"Връзка \"Лекарство - тип рецепта\":", ukDrugPrescription},
    {"Връзка \"Лекарство - възр. на пац.\":", ukDrugAge, "Връзка \"Лекарство - възраст на пациента\":"},
    {"Ном. на дистриб. на лек. прод.:", ukNZOKSuppliers, "Ном. на дистрибуторите на лекарствени продукти:"},
};

// When a list was applied. Files of several kinds may have the same date, so it is found by its name.
QDateTime GetApplyTime(TNZOKUpdateType Type, QDate Date)
{
    const auto Applied = OpenQuery(R"(
        SELECT FILE_NAME, APPLY_DATE
        FROM NZOK_UPDATE_FIX
        WHERE FIX_INDEX = 0 AND UPDATE_DATE = :UPDATE_DATE
        ORDER BY ID)",
                                   {{"UPDATE_DATE", Date}});
    for (; !Applied->IsEof(); Applied->Next())
        if (GetNZOKUpdateFileDate((*Applied)["FILE_NAME"].AsString(), Type) == Date)
            return (*Applied)["APPLY_DATE"].Value().toDateTime();
    return {};
}

TLayoutRow RowOf(const TShownList& List)
{
    const QDate Date = AppliedDateOf(List.Type);
    const QDateTime Applied = GetApplyTime(List.Type, Date);
    auto* When = new QLabel(Date.isValid() ? FormatDateTime("dd.mm.yyyy", Date) : QString());
    When->setToolTip(List.Hint);
    return {List.Caption, When,
            Applied.isValid() ? "приложена на " + FormatDateTime("dd.mm.yyyy hh:nn", Applied) : QString()};
}

TLayoutRows RowsOfLists()
{
    TLayoutRows Rows;
    for (const TShownList& List : ShownLists)
        Rows.push_back(RowOf(List));
    return Rows;
}

} // namespace

TLastNZOKUpdateInfoForm::TLastNZOKUpdateInfoForm(QWidget* Owner)
    : TGridForm("Данни за последни приложени актуализации на НЗОК", Owner), FLinks(OpenQuery(R"(
        SELECT A.NAME AS ARTICLE_NAME, A.CYR_NAME AS ARTICLE_CYR_NAME, AN.NZOK_CODE, DD.MKB
        FROM DRUG_DISEASE DD
        INNER JOIN ARTICLE_NZOK AN ON AN.NZOK_CODE = DD.NZOK_CODE
        INNER JOIN ARTICLE A ON A.ID = AN.ID
        ORDER BY AN.NZOK_CODE)"))
{
    dgrDrugDisease->SetDataSet(FLinks.get());
    ServeGrid(dgrDrugDisease);
    EnableWhen({acEditArticle}, [this] { return !FLinks->IsEmpty(); });
    EnableWhen({acNZOKHistoryManager}, MayStartFundHistoryManager);
    acShowReadmeDoc->setToolTip("Допълнителна информация (readme.doc)");
    Lay({{Toolbar({acEditArticle, nullptr, acFilter, acColumns, acExport, acPrint})},
         {Group("Дати на последни актуализации", RowsOfLists())},
         {"Връзки \"Лекарство - заболяване\":"},
         {dgrDrugDisease},
         {acShowReadmeDoc, acNZOKChangedCodes, acNZOKHistoryManager, acClose}});
    FormStore.Keep({dgrDrugDisease});
    FitToColumns();
    dgrDrugDisease->setFocus();
}

void TLastNZOKUpdateInfoForm::acEditArticleExecute()
{
    TArticle Article;
    if (!Article.FindByText((*FLinks)["NZOK_CODE"].AsString(), {.NZOKOnly = true}))
        throw EError("Няма активна стока с този код по НЗОК.");
    if (Article.Edit())
        FLinks->Refresh();
}

// Shows the letter of the maker that may be in the archive of a list.
void TLastNZOKUpdateInfoForm::acShowReadmeDocExecute()
{
    const QDate Date = AppliedDateOf(ukDrugs);
    if (!Date.isValid()) {
        ShowInfo("Няма данни за приложена актуализация - лекарства!");
        return;
    }
    const QString Name = "Update-tavori-" + Date.toString("dd-MM-yyyy") + ".zip";
    const QString Folder =
        QDir::tempPath() + "/nu_" + QDateTime::currentDateTime().toString("yyyyMMddHHmmss");
    if (!QDir().mkpath(Folder)) // never deleted: the letter is still open when this returns
        throw EError("Грешка при създаване на временна директория!");
    {
        TDVExecWaitForm Wait("Сваляне на файл " + Name);
        Wait.Show();
        if (!ExtractArchive(FetchFundFile(Name, Folder), Folder, {}, TArchiveFolders::Dropped))
            throw EError("Грешка при сваляне на актуализационните файлове!");
    }
    const QString Letter = QDir(Folder).filePath("readme.doc");
    if (!QFile::exists(Letter))
        ShowInfo("Приложената актуализация не съдържа файл с допълнителни данни (readme.doc)!");
    else if (Confirm("Да се отвори ли изтегленият документ readme.doc?"))
        OpenDocument(Letter);
}

void TLastNZOKUpdateInfoForm::acNZOKChangedCodesExecute()
{
    ExecuteNZOKChangedCodes();
}

void TLastNZOKUpdateInfoForm::acNZOKHistoryManagerExecute()
{
    StartFundHistoryManager();
}

void ShowLastNZOKUpdateInfo()
{
    TLastNZOKUpdateInfoForm().ShowModal();
}

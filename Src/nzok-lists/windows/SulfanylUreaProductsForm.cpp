#include "Src/nzok-lists/windows/SulfanylUreaProductsForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/Messages.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/nzok-lists/server/ListDownloads.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"

TSulfanylUreaProductsForm::TSulfanylUreaProductsForm(QWidget* Owner)
    : TListForm("Сулфанилурейни продукти - НЗОК", Owner)
{
    List(dgrProducts, R"(
        SELECT A.ID, S.NZOK_CODE, A.CYR_NAME
        FROM NHIF_SU_GROUP S
        LEFT JOIN ARTICLE_NZOK N ON N.NZOK_CODE = S.NZOK_CODE
        LEFT JOIN ARTICLE A ON A.ID = N.ID)",
         "S.NZOK_CODE", {acDownload});
    acDownload->OnUpdate = {};
}

static void RemoveFromNHIFSUGroup(const QString& Code)
{
    ChangeDatabase({lkArticles}, [&] {
        ExecSQL("DELETE FROM NHIF_SU_GROUP WHERE NZOK_CODE = :CODE", {{"CODE", Code}});
    });
}

static void AddToNHIFSUGroup(const QString& Code)
{
    if (!IsInNHIFSUGroup(Code))
        ChangeDatabase({lkArticles}, [&] {
            ExecSQL("INSERT INTO NHIF_SU_GROUP (NZOK_CODE) VALUES (:CODE)", {{"CODE", Code}});
        });
}

// Replaces a code by another one: the record holds nothing else.
int TSulfanylUreaProductsForm::EditRecord(int ID)
{
    const bool IsNew = ID < 0;
    const QString Old = IsNew ? QString() : Records()["NZOK_CODE"].AsString();
    QString Code = Old;
    if (!InputQueryDlg("Сулфанилурейни продукти", "НЗОК код:", Code) || Code.trimmed().toUpper() == Old)
        return 0;
    Code = Code.trimmed().toUpper();
    constexpr int CodeLength = 5;
    if (Code.size() != CodeLength)
        throw EError("Кодът по НЗОК има 5 знака.");
    ChangeDatabase({lkArticles}, [&] {
        RemoveFromNHIFSUGroup(Old);
        AddToNHIFSUGroup(Code);
    });
    Records().Refresh();
    Records().Locate("NZOK_CODE", Code);
    return 0;
}

void TSulfanylUreaProductsForm::DeleteRecord(int)
{
    RemoveFromNHIFSUGroup(Records()["NZOK_CODE"].AsString());
}

QString TSulfanylUreaProductsForm::DeleteQuestion() const
{
    return QString("Да се изтрие ли кодът %1 от списъка?").arg(Records()["NZOK_CODE"].AsString());
}

void TSulfanylUreaProductsForm::acDownloadExecute()
{
    DownloadNHIFSUGroupList();
    Records().Refresh();
}

TForm* NewSulfanylUreaProductsForm()
{
    return new TSulfanylUreaProductsForm;
}

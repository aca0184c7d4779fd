#include "Src/nomenclatures/article-windows/ArticleSupplierCodesEditDlgForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/lists/QueryPickList.h"

TArticleSupplierCodesEditDlgForm::TArticleSupplierCodesEditDlgForm(const TArticle& Article,
                                                                   bool HasRightsToEditArticle,
                                                                   QWidget* Owner)
    : TGridForm("Кодове на съответствие", Owner), FArticleID(Article.ID())
{
    dgrSupplierCodes->Change("SUPPLIER_ID",
                             QueryPickList("SELECT ID, NAME FROM SUPPLIER WHERE ID > 0 ORDER BY NAME"));
    FCodes.Open();
    FCodes.CopyFrom(*OpenQuery(
        R"(
        SELECT SC.ID, S.STICKER, SC.SUPPLIER_ID, SC.SUPPLIER_CODE
        FROM SUPPLIER_CODE SC
        INNER JOIN SUPPLIER S ON S.ID = SC.SUPPLIER_ID
        WHERE SC.ARTICLE_ID = :ID
        ORDER BY S.STICKER)",
        {{"ID", FArticleID}}));
    FCodes.First();
    FCodes.BeforePost = [this] { StoreRow(); };
    dgrSupplierCodes->SetDataSet(&FCodes);
    dgrSupplierCodes->SetReadOnly(!HasRightsToEditArticle);
    dgrSupplierCodes->MayInsert = HasRightsToEditArticle;

    acAdd->OnUpdate = [=, this] { acAdd->setEnabled(HasRightsToEditArticle); };
    for (TAction* Action : {acEdit, acDelete})
        Action->OnUpdate = [=, this] { Action->setEnabled(HasRightsToEditArticle && !FCodes.IsEmpty()); };
    dgrSupplierCodes->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrSupplierCodes->addActions({acAdd, acEdit, acDelete});
    Lay({{Toolbar({acAdd, acEdit, acDelete})}, {dgrSupplierCodes}, {acClose}});
    ServeGrid(dgrSupplierCodes);
    FitToColumns();
    dgrSupplierCodes->setFocus();
}

void TArticleSupplierCodesEditDlgForm::acDeleteExecute()
{
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете кода на съответствие?"))
        return;
    ChangeDatabase({lkArticles}, [this] {
        ExecSQL("DELETE FROM SUPPLIER_CODE WHERE ID = :ID", {{"ID", FCodes["ID"].Value()}});
    });
    FCodes.Delete();
}

void TArticleSupplierCodesEditDlgForm::acCloseExecute()
{
    FCodes.CheckBrowse(); // takes over the row that the user is still in
    CloseWith(mrOk);
}

void TArticleSupplierCodesEditDlgForm::StoreRow()
{
    const QVariant SupplierID = FCodes["SUPPLIER_ID"].Value();
    const QString Code = FCodes["SUPPLIER_CODE"].AsString().trimmed();
    if (SupplierID.isNull())
        throw EError("Въведете доставчик!");
    if (Code.isEmpty())
        throw EError("Въведете кода на доставчика за това лекарство!");
    const int OldID = FCodes["ID"].AsInteger();
    if (QueryHasRows(R"(
        SELECT ID
        FROM SUPPLIER_CODE
        WHERE SUPPLIER_ID = :SUPPLIER AND ARTICLE_ID = :ARTICLE AND ID <> :ID)",
                     {{"SUPPLIER", SupplierID}, {"ARTICLE", FArticleID}, {"ID", OldID}}))
        throw EError("За този доставчик вече е определен код на съответствие! Редактирайте него.");
    if (QueryHasRows(R"(
        SELECT ID
        FROM SUPPLIER_CODE
        WHERE SUPPLIER_ID = :SUPPLIER AND SUPPLIER_CODE = :CODE AND ID <> :ID)",
                     {{"SUPPLIER", SupplierID}, {"CODE", Code}, {"ID", OldID}}))
        throw EError("Вече има такъв код на съответствие за този доставчик!");

    const int ID = OldID > 0 ? OldID : NextID("SUPPLIER_CODE_ID");
    ChangeDatabase({lkArticles}, [&] {
        ExecSQL(R"(
            UPDATE OR INSERT INTO SUPPLIER_CODE (ID, ARTICLE_ID, SUPPLIER_ID, SUPPLIER_CODE)
            VALUES (:ID, :ARTICLE, :SUPPLIER, :CODE))",
                {{"ID", ID}, {"ARTICLE", FArticleID}, {"SUPPLIER", SupplierID}, {"CODE", Code}});
    });
    FCodes["ID"] = ID;
    FCodes["SUPPLIER_CODE"] = Code;
    FCodes["STICKER"] = GetQueryValue("SELECT STICKER FROM SUPPLIER WHERE ID = :ID", {{"ID", SupplierID}});
}

void EditArticleSupplierCodes(const TArticle& Article, bool HasRightsToEditArticle, QWidget* Owner)
{
    if (Article.IsNew())
        throw EError("Стоката трябва да се запази преди да могат да й се добавят кодове на съответствие!");
    TArticleSupplierCodesEditDlgForm(
        Article, HasRightsToEditArticle || GeneralOptions->UnlockArticlePropsWhenUserHasNoRights(), Owner)
        .ShowModal();
}

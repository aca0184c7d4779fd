#pragma once

#include "Platform/data/MemTable.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/shared-ui/lists/GridForm.h"

// What suppliers call an article: their files and price lists are matched by these codes. Each supplier has
// one code for an article, and no two articles share one. A row is stored as soon as the user leaves it.
class TArticleSupplierCodesEditDlgForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrSupplierCodes,
            {
                {"STICKER", "Стикер", 8},
                {"SUPPLIER_ID", "Наименование", 36, Editable()},
                {"SUPPLIER_CODE", "Код при доставчика", 20, Editable()},
            });

public:
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acEdit, "&Редактирай", "F6");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acClose, "&Затвори", "Ctrl+Return");
    ACTION(acGiveUp, "", "Esc");

    TArticleSupplierCodesEditDlgForm(const TArticle& Article, bool HasRightsToEditArticle,
                                     QWidget* Owner = nullptr);

private:
    void acAddExecute() { dgrSupplierCodes->AppendRow(); }
    void acEditExecute() { dgrSupplierCodes->EditRow(); }
    void acDeleteExecute();
    void acCloseExecute();
    void acGiveUpExecute() { CloseWith(mrOk); }

    void StoreRow();

    const int FArticleID;
    TMemTable FCodes{{{"ID", TFieldType::Integer},
                      {"STICKER", TFieldType::String, 10},
                      {"SUPPLIER_ID", TFieldType::Integer},
                      {"SUPPLIER_CODE", TFieldType::String, 50}}};
};

// Opens the window for a stored article. Others have no codes yet, which the user is told.
void EditArticleSupplierCodes(const TArticle& Article, bool HasRightsToEditArticle, QWidget* Owner = nullptr);

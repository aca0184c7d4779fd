#pragma once

#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

// What a supplier offers through his ordering service, beside the pharmacy's own articles: here the
// supplier's codes are linked with them, and his catalogue is refreshed.
class TSupplierArticleNomForm : public TGridForm {
    Q_OBJECT

public:
    CONTROL(TGrid, dgrSupplierArticles);
    ACTION(acUpdate, "&Актуализирай", "F3");
    ACTION(acArticleLink, "Код на съотв.", "F6");
    ACTION(acArticleLinkSpecial, "...", "Shift+F6");
    ACTION(acNewArticle, "Нова стока", "F5");
    ACTION(acClose, "&Затвори", "Esc");

    explicit TSupplierArticleNomForm(int SupplierID, QWidget* Owner = nullptr);
    ~TSupplierArticleNomForm() override { dgrSupplierArticles->SetDataSet(nullptr); }

protected:
    void OpenRow() override { acArticleLink->Execute(); }

private:
    void ShowCaption();
    void Link(int ArticleID);
    void acUpdateExecute();
    void acArticleLinkExecute();
    void acArticleLinkSpecialExecute();
    void acNewArticleExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const int FSupplierID;
    const QString FSupplierName;
    const std::unique_ptr<TQuery> FList;
};

void ShowSupplierCatalogue(int SupplierID);

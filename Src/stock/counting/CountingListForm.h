#pragma once

#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"
#include "Src/stock/counting/CountingControls.h"

// The window in which an inventory is counted, article after article. It follows what the other workstations
// count, and closes when one of them ends the inventory.
class TCountingListForm : public TGridForm {
    Q_OBJECT

protected:
    CONTROL(TScanField, edSearch);
    ACTION(acLookup, "Избор на стока", "F1");
    ACTION(acEdit, "&Редактирай", "F6");
    ACTION(acClose, "&Затвори", "Esc");

    TCountingListForm(const QString& Caption, const QString& Sql, QWidget* Owner);
    void ServeArticles(TGrid* Grid);
    int CurrentArticle() const { return (*FRows)["ARTICLE_ID"].AsInteger(); }
    void Follow();

    virtual bool IsRunning() const = 0;
    virtual int FindArticle(const QString& Text) = 0; // answers less than 1 when there is none
    virtual void Count(int ArticleID) = 0;

    void OpenRow() override { acEdit->Execute(); }
    bool OpenScanned(const QString& Code) override;
    void DatabaseChanged() override { Follow(); }
    void DoAfterShow() override { edSearch->setFocus(); }

    const std::unique_ptr<TQuery> FRows; // the rows have ARTICLE_ID

private:
    void CountIfRunning(int ArticleID);
    void acLookupExecute();
    void acEditExecute() { CountIfRunning(CurrentArticle()); }
    void acCloseExecute() { CloseWith(mrCancel); }
};

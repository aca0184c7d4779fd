#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/grid/Grid.h"
#include "Src/stock/counting/CountingListForm.h"

// The articles of the running full inventory, with what is left and what was found of each. They are blue
// where the two differ, and grey where they were counted and agree.
class TInvProtocolForm : public TCountingListForm {
    Q_OBJECT
    CONTROL(TDVCombo, cbGroup);
    CONTROL(TGrid, dgrArticles,
            {
                {"ARTICLE_ID", "Код", 6},
                {"NZOK_CODE", "НЗОК Код", 6},
                {"ARTICLE_CYR_NAME", "Наименование", 36, ::Count("0 стоки|1 стока")},
                {"ARTICLE_GROUP_NAME", "Група стоки", 20},
                {"BARCODE1", "Баркод 1", 14},
                {"BARCODE2", "Баркод 2", 14},
                {"QUANTITY_LEFT_VISUAL", "Общо налично", 9, SortedBy("PACKS_LEFT"), Aligned(Qt::AlignRight)},
                {"QUANTITY_FOUND_VISUAL", "Общо намерено", 9, SortedBy("PACKS_FOUND"),
                 Aligned(Qt::AlignRight)},
                {"MEASURE_SHORT_NAMES", "Мерки", 16},
            });
    ACTION(acZero, "За&нули", "F8");
    ACTION(acRestore, "&Възстанови", "F5");
    ACTION(acZeroSelected, "Занули кол. на селектираните", "");
    ACTION(acRestoreSelected, "Възстанови кол. на селектираните", "");
    ACTION(acZeroAll, "Занули всички", "Ctrl+F8");
    ACTION(acRemark, "За&бележка", "");
    ACTION(acArticleInfo, "Лек. справочник", "F7");

public:
    explicit TInvProtocolForm(QWidget* Owner = nullptr);

protected:
    bool IsRunning() const override;
    int FindArticle(const QString& Text) override;
    void Count(int ArticleID) override;

private:
    enum class EFound { Nothing, AsBooked };

    void OfferGroups();
    void OpenList();
    bool Changes(int Row, EFound Found) const;
    void SetFound(const QList<int>& Rows, EFound Found, const QString& Progress = {});

    void acZeroExecute() { SetFound({FRows->Row()}, EFound::Nothing); }
    void acRestoreExecute() { SetFound({FRows->Row()}, EFound::AsBooked); }
    void acZeroSelectedExecute();
    void acRestoreSelectedExecute();
    void acZeroAllExecute();
    void acRemarkExecute();
    void acArticleInfoExecute();
};

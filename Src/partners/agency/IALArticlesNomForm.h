#pragma once

#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QComboBox>
#include <QLabel>

// The drug agency's medicines, and below them the articles that the current one is linked to.
class TIALArticlesNomForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrIALArticles,
            {
                {"DRUG_ID", "Код", 9},
                {"NHIF_CODE", "НЗОК код", 9},
                {"DRUG_TRADE_NAME", "Търг. наименование (лат.)", 28, Count("Брой стоки: 0")},
                {"BG_DRUG_TRADE_NAME", "Търг. наименование (кир.)", 28},
                {"INN", "INN", 18},
                {"FORMA", "Мярка", 14},
                {"ACTIVE_SUBSTANCE_SIGNATURE", "Акт. съставка", 18},
                {"NUMBER_IN_PACKAGE", "Кол. в опаковка", 10},
                {"NSCRLP_CODE", "НСЦРЛП|Код", 9},
                {"NSCRLP_DRUG_ID", "НСЦРЛП|Идент.", 9},
                {"IS_ACTIVE", "Активна", 8, CheckBox()},
                {"LINKS_COUNT", "Брой свързани стоки", 9},
            });
    CONTROL(TGrid, dgrArticleLinks,
            {
                {"ARTICLE_ID", "Код", 9},
                {"NZOK_CODE", "НЗОК код", 9},
                {"ARTICLE_CYR_NAME", "Наименование (кир.)", 44},
                {"ARTICLE_NAME", "Наименование (лат.)", 44},
            });
    CONTROL(QLabel, lblLinksStatusInfo);
    CONTROL(QComboBox, cbLinkedStatus);
    CONTROL(QComboBox, cbIsActive);

public:
    ACTION(acUpdate, "&Актуализирай", "F5");
    ACTION(acLink, "&Връзка", "F6");
    ACTION(acQuickLink, "Бърза връзка", "Ctrl+F6");
    ACTION(acAutoLinks, "Ав&т. връзки", "");
    ACTION(acDeleteLink, "&Изтрий", "F8");
    ACTION(acClose, "&Затвори", "Esc");

    explicit TIALArticlesNomForm(QWidget* Owner = nullptr);
    ~TIALArticlesNomForm() override;

protected:
    void DoAfterShow() override;
    void OpenRow() override { RefreshLinks(); }

private:
    void RefreshArticles();
    void RefreshLinks();
    void Paint(TGridCell& Cell) const;
    void TellOfLinks(int Made);
    void LinkArticle(bool IsQuick);

    void acUpdateExecute();
    void acLinkExecute();
    void acQuickLinkExecute() { LinkArticle(true); }
    void acAutoLinksExecute();
    void acDeleteLinkExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    std::unique_ptr<TQuery> FArticles, FLinks;
};

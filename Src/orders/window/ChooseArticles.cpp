#include "Src/orders/window/ChooseArticles.h"

#include "Platform/grid/GridCell.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/ArticleMarks.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/orders/window/MultipleLookup.h"
#include "Src/settings/AppGeneralOptions.h"

static void ColourDrugs(TGridCell& Cell)
{
    if (const QColor Form = DrugFormColour(Cell["DRUG_TYPE_ID"].toInt()); Form.isValid())
        Cell.Background = Form;
    if (Cell.Is("CYR_NAME"))
        MarkArticleName(Cell);
}

std::vector<TWanted> ChooseArticles(const TOrderParams& Params, int CurrentID, QWidget* Owner)
{
    const TArticleConditions Of{.NZOKOnly = Params.Store == dkNZOK,
                                .ActiveNZOKData = true,
                                .ForOrders = true,
                                .Drugs = GeneralOptions->LICENCE_DRUGS().isEmpty() ? EDrugs::NotControlled
                                                                                   : EDrugs::All};
    const bool WithGroups = AppOptions->ShowArticleGroupAndProducerWhileChoosingArticleInDeliveryOrder();
    if (AppOptions->DeliveryOrderArticleInsertMode() == 0) {
        int ID = CurrentID;
        const bool IsChosen = WithGroups ? SelectArticleWithGroups(ID, Of) : SelectArticle(ID, Of);
        return IsChosen ? std::vector<TWanted>{{.ArticleID = ID}} : std::vector<TWanted>();
    }

    TMultipleLookup Articles;
    Articles.Caption = "Стоки";
    Articles.Key = "ArticleSelect";
    Articles.Columns = {{"ID", "Код", 8, SortedBy("A.ID")},
                        {"CYR_NAME", "Наименование", 48, SortedBy("A.CYR_NAME")},
                        {"NZOK_CODE", "НЗОК код", 9, SortedBy("AN.NZOK_CODE")}};
    if (WithGroups) {
        Articles.Columns.push_back({"ARTICLE_GROUP_NAME", "Група стоки", 22});
        Articles.Columns.push_back({"PRODUCER_NAME", "Производител", 22});
    }
    Articles.Sql =
        "SELECT A.ID, A.CYR_NAME, A.DRUG_TYPE_ID, AN.NZOK_CODE" +
        QString(WithGroups
                    ? ", (SELECT G.NAME FROM ARTICLE_GROUP G WHERE G.ID = A.GROUP_ID) ARTICLE_GROUP_NAME"
                      ", (SELECT P.NAME FROM PRODUCER P WHERE P.ID = A.PRODUCER_ID) PRODUCER_NAME"
                    : "") +
        ' ' + Of.From() + "WHERE " + Of.Where() + " ORDER BY A.CYR_NAME";
    Articles.Params = Of.Params();
    Articles.NameField = "CYR_NAME";
    if (CurrentID > 0)
        Articles.Current = CurrentID;
    Articles.OnCell = ColourDrugs;
    Articles.FindKey = [Of](const QString& Scanned) {
        const int ID = FindArticleIDByText(Scanned, Of);
        return ID > 0 ? QString::number(ID) : QString();
    };
    std::vector<TWanted> Wanted;
    for (const TMarkedRow& Row : ExecuteMultipleDocumentLookup(Articles, Owner))
        Wanted.push_back({.ArticleID = Row.Key.toInt(), .Quantity = Row.Quantity});
    return Wanted;
}

#include "Src/nomenclatures/articles/ArticleMarks.h"

#include "Platform/grid/Grid.h"
#include "Src/core/workstation/Colors.h"
#include "Src/nomenclatures/articles/ArticleKinds.h"
#include "Src/settings/AppGeneralOptions.h"

static std::optional<int> ColourOfArticle(const QString& Name)
{
    if (!GeneralOptions || !GeneralOptions->MarkSpecialArticles())
        return {};
    const QString Sign = GeneralOptions->SpecialArticlesMarkSigns();
    return !Sign.isEmpty() && Name.contains(Sign) ? GeneralOptions->SpecialArticlesMarkColor()
                                                  : GeneralOptions->ArticlesMarkSigns.FindMarkColor(Name);
}

void MarkArticleName(TGridCell& Cell)
{
    if (const std::optional<int> Colour = ColourOfArticle(Cell.Text)) {
        Cell.Colour = ToQColor(*Colour);
        Cell.Font.setBold(true);
    }
}

QColor DrugFormColour(int DrugTypeID)
{
    return DrugTypeID == GreenForm    ? QColor(210, 255, 210)
           : DrugTypeID == YellowForm ? QColor(255, 255, 215)
                                      : QColor();
}

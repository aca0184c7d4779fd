#include "Src/nomenclatures/articles/ArticleMarks.h"

#include "Platform/grid/Grid.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/Colors.h"

void MarkArticleName(TGridCell& Cell)
{
    if (const auto Color =
            GeneralOptions ? GeneralOptions->ArticlesMarkSigns.FindMarkColor(Cell.Text) : std::nullopt) {
        Cell.Colour = ToQColor(*Color);
        Cell.Font.setBold(true);
    }
}

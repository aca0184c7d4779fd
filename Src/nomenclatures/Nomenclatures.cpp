#include "Src/nomenclatures/Nomenclatures.h"

#include "Src/nomenclatures/ArticleGroupsForm.h"

TForm* NewArticleGroupsForm()
{
    return new TArticleGroupsForm;
}

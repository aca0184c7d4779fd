#include "Src/nomenclatures/Nomenclatures.h"

#include "Src/nomenclatures/ArticleGroupsForm.h"
#include "Src/nomenclatures/ArticlesForm.h"
#include "Src/nomenclatures/DoctorsForm.h"
#include "Src/nomenclatures/MeasureNamesForm.h"
#include "Src/nomenclatures/ProducersForm.h"
#include "Src/nomenclatures/ShelvesForm.h"
#include "Src/nomenclatures/SuppliersNomForm.h"

TForm* NewArticlesForm()
{
    return new TArticlesForm;
}

TForm* NewSuppliersForm()
{
    return new TSuppliersNomForm;
}

TForm* NewProducersForm()
{
    return new TProducersForm;
}

TForm* NewDoctorsForm()
{
    return new TDoctorsForm;
}

TForm* NewArticleGroupsForm()
{
    return new TArticleGroupsForm;
}

TForm* NewMeasureNamesForm()
{
    return new TMeasureNamesForm;
}

TForm* NewShelvesForm()
{
    return new TShelvesForm;
}

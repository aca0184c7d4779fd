#include "Src/nomenclatures/Nomenclatures.h"

#include "Src/nomenclatures/ArticleNomForm.h"
#include "Src/nomenclatures/DoctorNomForm.h"
#include "Src/nomenclatures/GroupNomForm.h"
#include "Src/nomenclatures/MeasureNomForm.h"
#include "Src/nomenclatures/ProducersNomForm.h"
#include "Src/nomenclatures/ShelfNomForm.h"
#include "Src/nomenclatures/SuppliersNomForm.h"

TForm* NewArticlesForm()
{
    return new TArticleNomForm;
}

TForm* NewSuppliersForm()
{
    return new TSuppliersNomForm;
}

TForm* NewProducersForm()
{
    return new TProducersNomForm;
}

TForm* NewDoctorsForm()
{
    return new TDoctorNomForm;
}

TForm* NewArticleGroupsForm()
{
    return new TGroupNomForm;
}

TForm* NewMeasureNamesForm()
{
    return new TMeasureNomForm;
}

TForm* NewShelvesForm()
{
    return new TShelfNomForm;
}

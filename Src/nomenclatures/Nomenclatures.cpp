#include "Src/nomenclatures/Nomenclatures.h"

#include "Src/nomenclatures/article-windows/ArticleNomForm.h"
#include "Src/nomenclatures/distributor/ArticleOrvelNomForm.h"
#include "Src/nomenclatures/doctors/DoctorNomForm.h"
#include "Src/nomenclatures/groups/GroupNomForm.h"
#include "Src/nomenclatures/groups/MeasureNomForm.h"
#include "Src/nomenclatures/groups/ShelfNomForm.h"
#include "Src/nomenclatures/parcels/ParcelsNomForm.h"
#include "Src/nomenclatures/suppliers/ProducersNomForm.h"
#include "Src/nomenclatures/suppliers/SuppliersNomForm.h"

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

TForm* NewParcelsForm()
{
    return new TParcelsNomForm;
}

TForm* NewDistributorCatalogueForm()
{
    return new TArticleOrvelNomForm;
}

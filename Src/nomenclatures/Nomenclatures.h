#pragma once

class TForm;

// The windows of master data, for whoever opens them.
TForm* NewArticlesForm();
TForm* NewSuppliersForm();
TForm* NewProducersForm();
TForm* NewDoctorsForm();
TForm* NewArticleGroupsForm();
TForm* NewMeasureNamesForm();
TForm* NewShelvesForm();
TForm* NewParcelsForm();

#pragma once

#include <functional>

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
TForm* NewDistributorCatalogueForm();

// The user looks up one article after the other; each opens in its window.
void ShowArticleCards();
bool EditArticleCard(int ID, bool DrugReferenceMode = false); // true when it was confirmed and saved

// What the list of articles starts above its own floor.
inline std::function<void()> OpenInactiveArticles;

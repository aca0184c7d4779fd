#pragma once

#include <functional>

class TForm;

// The windows of master data, as the rest of the program opens them.
TForm* NewArticlesForm();
TForm* NewSuppliersForm();
TForm* NewProducersForm();
TForm* NewDoctorsForm();
TForm* NewArticleGroupsForm();
TForm* NewMeasureNamesForm();
TForm* NewShelvesForm();
TForm* NewParcelsForm();
TForm* NewDistributorCatalogueForm();

// Lets the user look up one article after the other, and opens each in its window.
void ShowArticleCards();
bool EditArticleCard(int ID, bool DrugReferenceMode = false); // true when the article was saved

// What the list of articles starts above its own floor.
inline std::function<void()> OpenInactiveArticles;

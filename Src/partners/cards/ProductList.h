#pragma once

#include "Src/partners/cards/CardProgramme.h"

// The products of a programme stand in a table of their own, each with the pharmacy's article that it is; no
// article is two of them. The programme's service tells when its list has changed. One workstation at a time
// asks it, and a new list, its version and the links are stored together or not at all.

void UpdateDueProducts();                      // of all programmes, once a day
void UpdateProducts(TCardProgramme Programme); // when the user wants it; makes no links by itself

// While a customer waits with his card: answers how many products have no article, and shows nothing.
int UpdateProductsAtCounter(TCardProgramme Programme);
QString UnlinkedProductsNote(TCardProgramme Programme, int Count);

void UnlinkProduct(TCardProgramme Programme, int ProductID);
void LinkProduct(TCardProgramme Programme, int ProductID, int ArticleID); // raises where that one is taken

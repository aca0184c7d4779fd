#pragma once

#include <QString>

// The pharmacy's copy of the product list that it shares
// with its suppliers, and the links of its articles with it.

enum class ESharedList { Products, Manufacturers, Suppliers, Mappings, CodeChanges };

// Takes over what the list has got since the last time: all of it and its new version, or nothing.
void UpdateSharedList(ESharedList Which);

void LinkSharedProduct(int ArticleID, const QString& UPC); // an empty UPC ends the link

// The user picks a product; an article's names narrow the choice. Empty when he gave up.
QString SelectUPLProduct();
QString SelectUPLProductBySimilarName(const QString& Name, const QString& CyrName);

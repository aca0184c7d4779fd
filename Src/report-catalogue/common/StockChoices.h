#pragma once

#include "Platform/db/Routines.h"

// Conditions and values that the reports on lots share. A store is the key of an input "Тип:".

// " AND ..." for the lots of a store, whose DEL_TYPE_ID is in the column. Free sale includes consignment.
// It serves for a SALE_TYPE_ID too, which has the same numbers.
QString OnlyStore(const QString& Column, int Store);

// FROM_DEL_TYPE_ID and TO_DEL_TYPE_ID, for the procedures that take a range.
TParams StoreRange(int Store);

// ", ... DELIVERY_TYPE_NAME" for the select list of rows SP with a DELIVERY_TYPE_ID.
extern const char AndStoreName[];

// " AND ..." when only the articles that are still sold are meant, of rows with an ARTICLE_IS_SALABLE.
QString OnlySalable(bool Only);

// OnlySalableArticles, and StrikeNotSalableArticles for layouts that mark the others.
TParams SalableValues(bool Only);

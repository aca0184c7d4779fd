#pragma once

#include "Src/core/files/SavedFile.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

class TDelivery;

// The file of the first window; further ones that receive goods at once have others beside it.
QString DeliveryRecoverFile(TDeliveryKind Kind);

bool SaveWithRecoverFile(TDelivery& Delivery, const QString& FileName); // answers what Save does

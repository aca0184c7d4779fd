#pragma once

#include "Src/core/files/SavedFile.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

class TDelivery;

QString DeliveryRecoverFile(TDeliveryKind Kind); // the first; who receives more at once has others beside it

bool SaveWithRecoverFile(TDelivery& Delivery, const QString& FileName); // as its Save

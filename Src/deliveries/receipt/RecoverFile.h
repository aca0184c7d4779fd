#pragma once

#include "Src/core/files/KeptWork.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

class TDelivery;

// The file from which an unfinished delivery is resumed. It can't go in the same step as the delivery is
// committed, and resuming one that was would bring its goods in a second time. So the commit notes the file's
// digest, and the note stays until the file is gone.

QString DeliveryRecoverFile(TDeliveryKind Kind); // the first; who receives more at once has others beside it

bool SaveWithRecoverFile(TDelivery& Delivery, const QString& FileName); // as its Save

// The number of the delivery that the file was saved as; 0 while it is unfinished.
int SavedFromRecoverFile(const QString& FileName);

void DropRecoverFile(TKeptWork& Kept);

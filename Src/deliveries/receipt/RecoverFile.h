#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

class TDelivery;

// The file from which a workstation's unfinished delivery is resumed; there is one for each kind. It can't go
// in the same step as the delivery is committed, and resuming one that was would bring its goods in a second
// time. So the commit notes the file's digest, and the note stays until the file is gone.

QString DeliveryRecoverFile(TDeliveryKind Kind);

bool SaveWithRecoverFile(TDelivery& Delivery); // as its Save

// The number of the delivery that the file was saved as; 0 while it is unfinished.
int SavedFromRecoverFile(TDeliveryKind Kind);

void DeleteRecoverFile(TDeliveryKind Kind);

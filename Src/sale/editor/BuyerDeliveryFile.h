#pragma once

#include <QStringList>

class TSale;

// Writes a sale as a supplier's file, which the buyer's pharmacy takes in as a delivery: a record for each
// lot. The file counts whole packs. Answers the lines of a warning where a quantity had to be rounded up.
QStringList WriteBuyerDeliveryFile(const TSale& Sale, const QString& FileName);

// As its invoice, for the buyer reads the number from it; else as the sale. Empty before that is stored.
QString GetDeliveryFileName(const TSale& Sale);

void ExportBuyerDeliveryFile(const TSale& Sale); // asks where to, and tells how it went

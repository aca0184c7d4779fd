#pragma once

#include <QStringList>

class TSale;

// Writes a sale as a supplier's file, which the buyer's pharmacy takes in as a delivery: a record for each
// lot. The file counts whole packs. Answers the lines of a warning where a quantity had to be rounded up.
QStringList WriteBuyerDeliveryFile(const TSale& Sale, const QString& FileName);

// The file is named after the sale's invoice, from which the buyer's pharmacy reads the number, or else after
// the sale. Empty before that is stored.
QString GetDeliveryFileName(const TSale& Sale);

void ExportBuyerDeliveryFile(const TSale& Sale); // asks for the file, and tells how it went

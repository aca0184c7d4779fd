#pragma once

#include <QString>

// A package (.eqf) with the data of another pharmacy of the chain: its groups, shelves, producers and
// suppliers' codes, and its goods in files, one for each kind. Importing it changes nothing of the
// pharmacy's own; afterwards each file can be received as a delivery.

int ImportPackage(
    const QString& PackageFile); // answers the import's ID; takes all, or raises and takes nothing
bool ImportDeliveryItem(int ImportDataItemID); // true when the delivery was stored
void DeleteImportData(int ImportDataID);       // the deliveries that were made of it stay

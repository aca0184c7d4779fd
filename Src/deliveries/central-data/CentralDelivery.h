#pragma once

#include "Src/deliveries/central-data/CentralFile.h"
#include "Src/deliveries/supplier-files/ADelivery.h"

#include <QHash>

// The goods of another pharmacy of the chain, from a file of an imported package. That pharmacy has articles
// and measures of its own.
class TCentralDelivery : public TADelivery {
public:
    // The package's file, and the same written to a disk.
    TCentralDelivery(int ImportDataItemID, const TCentralFile& Described, const QString& Path,
                     int SupplierID);

    const int ImportDataID;

    void SetArticle(TADeliveryItem& Line, int ArticleID) override;
    int MatchArticle(const TADeliveryItem& Line) override;

    // Nothing but that pharmacy's number tells what the goods are. A package doesn't say which pharmacy it
    // comes from, and each has numbers of its own.
    bool IsGuessed(const TADeliveryItem& Line) const;

    void Store() override; // and marks the file as received, with the quantities that were rounded

protected:
    void ReadFile() override;

private:
    void NoteRoundedQuantities();

    const int FItemID;
    const QVariant FEarlierDelivery; // that the file has become when this one was opened
    QHash<int, TFound> FKnown;       // our article by that pharmacy's: what is found once holds for the file
};

// Who delivers them; made when there is none. -1 while the chain's server has still to add him.
int GetCentralImportSupplierId();

// In the smallest units of this pharmacy, of which a pack has so many. Rounds up where it must, to whole
// packs if the two have no common measure, and notes that.
int ConvertCentralQuantity(TSourceArticle& Source, int AtomicFactor);

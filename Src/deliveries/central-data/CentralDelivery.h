#pragma once

#include "Src/deliveries/central-data/CentralFile.h"
#include "Src/deliveries/supplier-files/ADelivery.h"

#include <QHash>

// The goods of another pharmacy of the chain, from a file of an imported package. That pharmacy has articles
// and measures of its own.
class TCentralDelivery : public TADelivery {
public:
    // Described is the file in the package, Path the same file written to a disk.
    TCentralDelivery(int ImportDataItemID, const TCentralFile& Described, const QString& Path,
                     int SupplierID);

    const int ImportDataID;

    void SetArticle(TADeliveryItem& Line, int ArticleID) override;
    int MatchArticle(const TADeliveryItem& Line) override;

    // Whether an article was found only by the other pharmacy's number. A package doesn't say which pharmacy
    // it comes from, and each has numbers of its own.
    bool IsGuessed(const TADeliveryItem& Line) const;

    void Store() override; // also marks the file as received, and notes the quantities that were rounded

protected:
    void ReadFile() override;

private:
    void NoteRoundedQuantities();

    const int FItemID;
    const QVariant FEarlierDelivery; // the delivery that the file had become already when this one was opened
    // Our articles by the other pharmacy's numbers: what is found once holds for the whole file.
    QHash<int, TFound> FKnown;
};

// The supplier of such deliveries, who is made when there is
// none. -1 while the chain's server has still to add him.
int GetCentralImportSupplierId();

// Converts the quantity to the smallest units of this pharmacy, of which a pack has AtomicFactor. Rounds up
// where it must, to whole packs if the two have no common measure, and notes that in Source.
int ConvertCentralQuantity(TSourceArticle& Source, int AtomicFactor);

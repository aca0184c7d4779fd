#pragma once

#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/supplier-files/ADeliveryItem.h"
#include "Src/deliveries/supplier-files/DeliveryFile.h"

enum TInfoType {
    itBadFormat = 0,
    itAboveRegulatedPrice = 2,
    itAboveNZOKPrice,
    itNoSalePrice,
    itAboveFreeSalePrice,
    itShortExpiry,
    itOtherExpiry,
    itBlockedBatch
};

// Something that the user should know of a line. It never stops the import.
struct TInfoItem {
    TInfoType InfoType;
    QString Reason; // for a bad format: which line of the file it is, and what is wrong
    TDeliveryItem Line;

    QString Text() const;
};

// A delivery that is read from a supplier's file. Its Lines are those of the file; Store makes lots of them.
//
//     TADelivery Delivery(File, SupplierID);
//     Delivery.Read();
//     ... the user links the lines that have no article ...
//     Delivery.MakeLots();
//     Delivery.Store();
class TADelivery : public TDelivery {
public:
    using TProgress = std::function<void(int Done, int Total)>;

    TADelivery(const TDeliveryFile& File, int SupplierID);
    bool IsAutomatic() const override { return true; }

    const TDeliveryFile File;
    TADeliveryItems Lines;
    std::vector<TInfoItem> Infos;

    void Read(const TProgress& Progress = {}); // raises when there is no line
    void AddFaulty(const TADeliveryItem& Line, const QString& Reason);
    void AddRejected(const QString& Name, const QString& Reason);
    QStringList FormatFaults() const; // the first few faults, for a message

    virtual void SetArticle(TADeliveryItem& Line, int ArticleID); // -1 for no article
    // A supplier has one code for each article, so a link may change other lines, too. They go by their names
    // in the file.
    struct TOtherLines {
        QStringList Unlinked; // they had the article under another code
        QStringList Linked;   // other names under the same code
    };
    // Links a line as the user has chosen; the next files follow that.
    TOtherLines Link(TADeliveryItem& Line, int ArticleID);
    void ShowSalePrice(TADeliveryItem& Line); // call it when article or typed price have changed

    // Prices the lines, and notes remarkable ones. Raises when the user has to type a price first.
    void MakeLots(const TProgress& Progress = {});
    // Batches in stock keep their expiry, unless the user takes the file's for all of them.
    QString OtherExpiries() const; // in words; empty when there are none
    void TakeFilesExpiries();
    // Stores everything or nothing, with the supplier's codes and the descriptions of the articles.
    virtual void Store();

    virtual int MatchArticle(const TADeliveryItem& Line); // -1 when no article is known

protected:
    // One way to find a line's article. An empty value finds nothing.
    struct TMatch {
        QString Value;
        QString From; // tables to search, with the article as A
        QString Where;
        // Only active articles count; otherwise a delivery for the fund would find nothing.
        bool MustBeActive = false;
        TParams More = {};
        bool IsGuess = false; // other goods may have the same value
    };
    struct TFound {
        int ArticleID = -1;
        bool IsGuess = false;
    };
    TFound FindArticle(const std::vector<TMatch>& Ways) const; // uses the first way that finds one

    // A condition for articles that are sold and not barred from deliveries.
    static const QString Deliverable;

    virtual void ReadFile();

    std::optional<TAutomaticPricing> FPricing;

private:
    void AverageZeroPricedLines();
    TDeliveryItem InPacks(const TADeliveryItem& Line) const;
    TPriceSourceType PriceLot(TDeliveryItem& Lot, const TADeliveryItem& Line);
    void CheckBatch(TDeliveryItem& Lot);
    void CheckLimits(const TDeliveryItem& Lot, const TArticle& Article);
    void CheckExpiry(const TDeliveryItem& Lot);

    QString FSticker;
    int FDefaultShelfID;
    std::vector<std::pair<size_t, QDate>> FOtherExpiries; // lots, and the expiry that the file gives them
    const int FKnownDelivery; // the newest one of its invoice when the file was read
};

#pragma once

#include "Platform/values/Errors.h"
#include "Src/partners/cards/CardProgramme.h"

#include <optional>
#include <vector>

// The service has understood the question, and the answer is no.
class ECardRefusal : public ENotDone {
public:
    using ENotDone::ENotDone;
};

// What is sold on a card. The sale's ID is 0 as long as it isn't stored: then the service only says whether
// it would take the order.
struct TCardOrder {
    struct TItem {
        QString ProductCode;
        int LotID;
        int Packs;
        Currency Price;    // of a pack, with the card
        Currency Discount; // that the card gave on it

        bool operator==(const TItem&) const = default;
    };

    int SaleID = 0;
    std::vector<TItem> Items = {};
};

struct TCardProduct {
    QString Code, Name, FundCode, Barcode1, Barcode2;
    bool IsActive = true;
};
struct TCardProductList {
    QString Version;
    std::vector<TCardProduct> Products;
};

struct TCardStock {
    QString ProductCode;
    double Packs;
};

// Asks the service of a programme while the user waits. What goes wrong or is refused raises a sentence.
class TCardService {
public:
    explicit TCardService(TCardProgramme Programme); // raises when its settings aren't complete

    void CheckCard(const QString& Card) const;
    // Nothing, without asking the service, for an article that is no product of the programme.
    std::optional<TCardTerms> AskTerms(const QString& Card, int ArticleID, int Packs) const;
    void SendOrder(const QString& Card, const TCardOrder& Order) const; // a refusal names the articles

    std::optional<TCardProductList> AskNewProducts() const; // nothing when the pharmacy has the newest list
    void SendStock(const std::vector<TCardStock>& Stock) const;

private:
    const TCardProgramme FProgramme;
    const QString FVersion; // of the product list that the pharmacy has
};

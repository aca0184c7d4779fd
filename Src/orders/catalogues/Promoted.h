#pragma once

#include "Src/orders/lines/Offer.h"
#include "Src/orders/lines/Wanted.h"

#include <QStringList>

class QWidget;

enum class EPromoted { Promotions, DeliveredRefusals, TopOffers };

struct TPromotedChoice {
    int SupplierID = 0;
    TDeliveryKind Store = dkFreeSale;
    EPromoted What = EPromoted::Promotions;
    QStringList Codes = {}; // goods that were refused and have been delivered since
    bool IsDistributor = false;

    int Steps() const { return IsDistributor ? 5 : 1; }
};

// Goods with the terms on which they are promoted, for the user to choose from.
struct TPromoted {
    QString Code, Name, NZOKCode, Producer, Text;
    std::optional<Currency> Price, FundPrice;
    std::vector<TPromotionStep> Steps; // the fifth step is shown, but an order can't reach it
    bool IsDaily = false, IsExclusive = false, InTargetAction = false;
    bool IsMarked = false;
    int Ordered = 0;

    void Mark(bool Is); // marks the row and proposes the first quantity that is promoted
    void Order(int Quantity);
    int ReachedStep() const; // counted from 1; 0 when no step is reached, or the row isn't marked
};

std::vector<TPromoted> ReadPromoted(const TPromotedChoice& Choice);

// Lets the user choose. Answers nothing when he has marked none.
std::vector<TWanted> ChoosePromoted(const TPromotedChoice& Choice, QWidget* Owner);

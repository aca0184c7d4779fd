#pragma once

#include "Src/orders/internet/OrderChannel.h"

// Orders to the distributor, by way of his order server. Each one is a file in the folder of orders; it is
// sent once, whatever happens on the way.
class TDistributorChannel : public TOrderChannel {
public:
    std::vector<TTour> Tours(const TInternetOrder& Order) override;
    TOrderAnswer Send(TInternetOrder& Order) override;
    std::vector<TEarlierLine> OrderedToday(const TInternetOrder& Order) override;
    QStringList DeliveredRefusals() override;

    // Finds out what has become of an order whose sending was broken off. Nothing when the server doesn't
    // have it; then it goes as a new one. Lines that have been changed since stay in the order.
    std::optional<TOrderAnswer> Settle(TInternetOrder& Order);

private:
    QStringList Records(const TInternetOrder& Order);
    TOrderAnswer AskProforma(const TInternetOrder& Order);
};

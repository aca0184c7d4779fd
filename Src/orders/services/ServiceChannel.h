#pragma once

#include "Src/orders/services/OrderingService.h"

// Orders to a supplier by way of his ordering service. Each is stored before it goes, and keeps its number
// over all attempts, so that he takes it once.
class TServiceChannel : public TOrderChannel {
public:
    // While an order is on its way, it is kept in this file, too; with none, only in the database.
    explicit TServiceChannel(int SupplierID, QString KeptFile = {});

    TWSOrderSettings Settings; // who orders for another pharmacy puts its login in

    std::vector<TTour> Tours(const TInternetOrder& Order) override; // none where he has no schedule
    TOrderAnswer Send(TInternetOrder& Order) override;              // its document is a page in HTML
    std::vector<TEarlierLine> OrderedToday(const TInternetOrder& Order) override;
    QStringList DeliveredRefusals() override;

private:
    TOrderAnswer Ask(const TInternetOrder& Order) const;
    TOrderAnswer Place(const TInternetOrder& Sent, TInternetOrder& Order) const;
    TOrderAnswer SendAgain(TInternetOrder& Order) const;
    void Remember(TInternetOrder& Order, const QString& Number) const;
    void Forget(TInternetOrder& Order) const;

    const EServiceDialect FDialect;
    const QString FKeptFile;
};

// Asks for the day and the tour, and puts them into the order. False when the user gave up.
bool ChooseServiceDelivery(TInternetOrder& Order, TServiceChannel& Channel);

void ShowServiceAnswer(const TOrderAnswer& Answer);

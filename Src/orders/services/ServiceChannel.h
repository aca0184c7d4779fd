#pragma once

#include "Src/orders/services/OrderingService.h"

// Who orders for another pharmacy puts its login in place of ours.
using TServiceLogin = std::function<void(TWSOrderSettings& Settings)>;

// Orders to a supplier by way of his ordering service. Each is stored before it goes, and keeps its number
// over all attempts, so that he takes it once.
class TServiceChannel : public TOrderChannel {
public:
    explicit TServiceChannel(int SupplierID, TServiceLogin LogIn = {});

    const TWSOrderSettings& Settings() const { return FSettings; }

    std::vector<TTour> Tours(const TInternetOrder& Order) override; // none where he has no schedule
    TOrderAnswer Send(TInternetOrder& Order) override;              // its document is a page in HTML
    std::vector<TEarlierLine> OrderedToday(const TInternetOrder& Order) override;
    QStringList DeliveredRefusals() override;

private:
    void ReadSettings(); // before each exchange: they may have been mended while the order is open
    TOrderAnswer Ask(const TInternetOrder& Order) const;
    TOrderAnswer Place(const TInternetOrder& Sent, TInternetOrder& Order) const;
    TOrderAnswer SendAgain(TInternetOrder& Order) const;

    const int FSupplierID;
    const TServiceLogin FLogIn;
    const EServiceDialect FDialect;
    TWSOrderSettings FSettings;
};

// Asks for the day and the tour, and puts them into the order. False when the user gave up.
bool ChooseServiceDelivery(TInternetOrder& Order, TServiceChannel& Channel);

void ShowServiceAnswer(const TOrderAnswer& Answer);

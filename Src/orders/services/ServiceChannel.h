#pragma once

#include "Src/orders/services/OrderingService.h"

// Replaces the pharmacy's login when it orders for another one.
using TServiceLogin = std::function<void(TWSOrderSettings& Settings)>;

// Orders to a supplier by way of his ordering service. Each is stored before it goes, and keeps its number
// over all attempts, so that the supplier takes it once.
class TServiceChannel : public TOrderChannel {
public:
    explicit TServiceChannel(int SupplierID, TServiceLogin LogIn = {});

    const TWSOrderSettings& Settings() const { return FSettings; }

    std::vector<TTour> Tours(const TInternetOrder& Order) override; // none when the supplier has no schedule
    TOrderAnswer Send(TInternetOrder& Order) override;              // the answer's document is a page in HTML
    std::vector<TEarlierLine> OrderedToday(const TInternetOrder& Order) override;
    QStringList DeliveredRefusals() override;

private:
    void ReadSettings(); // called before each exchange: settings may have been mended while the order is open
    TOrderAnswer Ask(const TInternetOrder& Order) const;
    TOrderAnswer Place(const TInternetOrder& Sent, TInternetOrder& Order) const;
    TOrderAnswer SendAgain(TInternetOrder& Order) const;

    const int FSupplierID;
    const TServiceLogin FLogIn;
    const EServiceDialect FDialect;
    TWSOrderSettings FSettings;
};

// Asks for day and tour, and notes them in the order. False when the user gave up.
bool ChooseServiceDelivery(TInternetOrder& Order, TServiceChannel& Channel);

void ShowServiceAnswer(const TOrderAnswer& Answer);

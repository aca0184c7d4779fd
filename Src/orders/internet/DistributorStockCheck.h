#pragma once

#include "Src/orders/internet/InternetOrderForm.h"

// Asks the distributor's server in the background, every few seconds, whether he has the goods that were
// added. The answer colours the lines. Without one they stay as they are until something is added again.
class TDistributorStockCheck : public QObject, public TOrderAddOn {
public:
    explicit TDistributorStockCheck(TInternetOrderForm& Window, int PauseMs = 7000);

    void Opened() override { FIsDue = true; }
    void LineChanged(TOrderLine&) override { FIsDue = true; }

private:
    void Ask();
    void Mark(const QStringList& Asked, const QStringList& Available);

    TInternetOrderForm& FWindow;
    QTimer FTimer;
    bool FIsDue = true, FIsAsking = false;
};

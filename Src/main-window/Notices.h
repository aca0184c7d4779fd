#pragma once

#include <QDateTime>
#include <QTimer>

#include <array>

class TAction;
class TMainActions;

// A button of the toolbar that comes up when there is something to see, and blinks until the user has looked.
class TNotice : public QObject {
    Q_OBJECT

public:
    explicit TNotice(TAction* Action);

    TAction& Action() const { return FAction; }
    void Show(const QString& Text);
    void ShowCount(int Count); // the number behind the caption; 0 shows none
    void Offer(bool Wanted);   // shows the button without any news, as the way to its window
    void SetPicture(const QIcon& Picture);
    void Blink();
    void Rest(); // ends the blinking; the picture stays

private:
    TAction& FAction;
    QIcon FIcon;
    const QString FCaption;
    QTimer FTimer;
};

// What other places want from this workstation, on the toolbar: goods offered by the chain, orders to be
// dealt with, postponed verifications, news. Opening the window behind a notice settles it.
class TNotices : public QObject {
    Q_OBJECT

public:
    TNotices(const TMainActions& Actions, QObject* Owner);

    void Start(); // for the user who has logged in

    void RaiseCentralTransferNotice();
    void CountPartnerOrder() { Count(FOrders[0]); }
    void CountPharmacyOrder() { Count(FOrders[1]); }
    void CountCentralStoreOrder() { Count(FOrders[2]); }
    void RefreshVerificationNotice(bool Blink);
    void TellOfReceivedDeliveryFiles();
    void SetNewsInfo(int Count, bool Important, const QDateTime& Newest);

    const QDateTime& NewestNews() const { return FNewestNews; }

private:
    struct TOrders {
        TNotice Notice;
        bool IsActive = false;
        int Count = 0;
    };
    void Count(TOrders& Orders);
    void Show(TOrders& Orders);

    TNotice FTransfer, FVerification, FDeferred, FDeliveries, FNews;
    std::array<TOrders, 3> FOrders;
    QDateTime FNewestNews;
};

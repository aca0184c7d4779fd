#pragma once

#include <QStringList>
#include <QTimer>

// After an order was sent through the internet the distributor answers with files, some time within the next
// day. This looks for them every quarter of an hour until they come, or for as many times as the counter in
// the local settings allows.
class TDeliveryFilesWatch : public QObject {
    Q_OBJECT

public:
    explicit TDeliveryFilesWatch(QObject* Owner);

    void StartAutoDeliveryFilesChecker(); // when the program starts, and when an order was sent
    void StopAutoDeliveryFilesChecker();

    QTimer TimerAutoDeliveryFilesChecker;

signals:
    void Received(const QStringList& Files);

private:
    void CheckNow();
    static void CountCheck();
};

bool IsDeliveryCheckRunning();

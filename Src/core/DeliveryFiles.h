#pragma once

#include <QStringList>
#include <QTimer>

#include <functional>

// After an order was sent through the internet the distributor answers with files, some time within the next
// day. This looks for them every quarter of an hour until they come, or for as many times as the counter in
// the local settings allows.
class TDeliveryFilesWatch : public QObject {
    Q_OBJECT

public:
    explicit TDeliveryFilesWatch(QObject* Owner = nullptr);
    ~TDeliveryFilesWatch() override;

    void StartAutoDeliveryFilesChecker(); // called at the program's start, and when an order was sent
    void StopAutoDeliveryFilesChecker();

    QTimer TimerAutoDeliveryFilesChecker;

signals:
    void Received(const QStringList& Files);

private:
    void CheckNow();
    static void CountCheck();
};

// Made by the program's start; null before.
extern TDeliveryFilesWatch* DeliveryFilesWatch;

bool IsDeliveryCheckRunning();

// Asks the distributor, on a thread of its own, and always says when it has finished: with what it found, or
// with nothing. The subsystem of orders fills it in.
extern std::function<void(const QString& PharmacyCode,
                          std::function<void(const QStringList& Files)> Finished)>
    CheckDeliveryFiles;

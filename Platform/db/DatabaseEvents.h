#pragma once

#include <QObject>
#include <QStringList>
#include <QTimer>

#include <memory>

class TDatabase;

// Hears the events that other connections post ("POST_EVENT") and tells them
// on its own thread, the main one. An event arrives when the transaction that
// posted it commits, and by a timer: it waits as long as timers are held.
class TDatabaseEvents : public QObject {
    Q_OBJECT

public:
    explicit TDatabaseEvents(TDatabase& Database, QObject* Owner = nullptr);
    ~TDatabaseEvents() override;

    void Listen(const QStringList& Names);
    void StopListening();

signals:
    void Happened(const QString& Name, int Count);

private:
    class TListener;

    void Wait();
    void Arrived(const QByteArray& Counts);

    TDatabase& FDatabase;
    QByteArray FRequest; // the names with the counts known so far, as the server wants them
    bool FFirst = true;
    QList<std::pair<QString, int>> FNews;
    QTimer FTelling;
    std::shared_ptr<TListener> FListener;
};

#pragma once

#include "Tests/Peers/http/HttpServer.h"

#include <QList>
#include <QMutex>

#include <atomic>

// The robot of a pharmacy. It hands out whole packs at one of its outputs, and refuses a list that it can't
// read.
class TRobotServer {
public:
    struct TOutput {
        QByteArray Article;
        int Packs, Destination;
        bool operator==(const TOutput&) const = default;
    };

    explicit TRobotServer(int Port = 0); // 0: any free one

    int Port() const { return FServer.Port(); }
    QString Address() const { return FServer.Address(); }
    QList<TOutput> Outputs(); // all, in their order

    std::function<void(const TOutput&)> OnOutput; // in the server's thread
    std::atomic<bool> IsLosingAnswers = false;    // it hands out and hangs up
    std::atomic<bool> IsMumbling = false;         // it hands out and answers nothing that can be understood
    std::atomic<bool> IsEmpty = false;            // it refuses everything

private:
    QByteArray Serve(const THTTPRequest& Request);

    QList<TOutput> FOutputs;
    QMutex FMutex;
    THTTPServer FServer; // the last to come and the first to go
};

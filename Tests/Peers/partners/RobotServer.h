#pragma once

#include "Tests/Peers/http/HttpServer.h"

#include <QList>
#include <QMutex>

#include <atomic>

// The robot of a pharmacy. It hands out whole packs at one
// of its outputs, and refuses lists that it can't read.
class TRobotServer {
public:
    struct TOutput {
        QByteArray Article;
        int Packs, Destination;
        bool operator==(const TOutput&) const = default;
    };

    explicit TRobotServer(int Port = 0); // 0: any free port

    int Port() const { return FServer.Port(); }
    QString Address() const { return FServer.Address(); }
    QList<TOutput> Outputs(); // all that was handed out, in its order

    std::function<void(const TOutput&)> OnOutput; // called in the server's thread
    std::atomic<bool> IsLosingAnswers = false;    // hands out and hangs up
    std::atomic<bool> IsMumbling = false;         // hands out, and its answer can't be understood
    std::atomic<bool> IsEmpty = false;            // refuses everything

private:
    QByteArray Serve(const THTTPRequest& Request);

    QList<TOutput> FOutputs;
    QMutex FMutex;
    THTTPServer FServer; // declared last, since its thread uses the others
};

#pragma once

#include <QTcpServer>

#include <optional>

// The companion program that signs and forwards questions to the fund; it works in the thread's event loop.
// The doctors of the sample are valid, and every patient has two diagnoses.
class TSimulatedToolServer {
public:
    explicit TSimulatedToolServer(quint16 Port = 0); // 0: any free one

    quint16 Port() const { return FServer.serverPort(); }

    QString LastCommand;
    QByteArray LastPayload;
    std::optional<QByteArray> Raw; // what it sends in place of its reply, the length included
    bool HangsUp = true;           // after that

private:
    void Serve(QTcpSocket& Socket);
    QString Reply() const;

    QTcpServer FServer;
};

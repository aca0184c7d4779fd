#pragma once

#include <QTcpServer>

#include <optional>

// The companion program that signs questions to the fund and passes them on. It works in the event loop of
// the thread. All doctors of the sample are valid, and every patient has two diagnoses.
class TSimulatedToolServer {
public:
    explicit TSimulatedToolServer(quint16 Port = 0); // 0: any free port

    quint16 Port() const { return FServer.serverPort(); }

    QString LastCommand;
    QByteArray LastPayload;
    std::optional<QByteArray> Raw; // sent instead of the reply, with its length
    bool HangsUp = true;           // after Raw was sent

private:
    void Serve(QTcpSocket& Socket);
    QString Reply() const;

    QTcpServer FServer;
};

#pragma once

#include "Src/e-prescriptions/fund/LumethToolsRequest.h"

#include <QFile>
#include <QTcpSocket>
#include <QTimer>

inline quint16 LumethToolsPort = 3060;

// One request on its way to the tool server and back, over a connection of its own: the command and the file
// go out, each behind its length, and the reply comes in likewise. Nothing blocks. Done is called once, from
// the event loop, when the request has its answer or its error.
class TLumethToolsExchange : public QObject {
public:
    TLumethToolsExchange(TLumethToolsRequest& Request, const std::function<void()>& Done);
    ~TLumethToolsExchange() override { GiveUp(); }

    void GiveUp(); // Done is not called any more

private:
    void Start();
    void SendPayload();
    void Receive();
    void End(const QString& Error = {});

    TLumethToolsRequest& FRequest;
    QFile FPayload;
    QTimer FSilence;
    QTimer FEnded;
    QTcpSocket FSocket;
};

// Runs the request while the user waits. He may give up, which then counts as the request's error.
void RunLumethToolsRequest(const QString& Caption, TLumethToolsRequest& Request);

#pragma once

#include "Library/exchange/ComponentStream.h"
#include "Platform/values/Errors.h"

#include <functional>

// There was no connection: the server has got nothing.
class ENotConnected : public ENotDone {
public:
    using ENotDone::ENotDone;
};

// Sends a command as a component over TCP and waits for the reply, in any thread. Each exchange has a
// connection of its own; the length of a message stands before it.
//
//     TComponentClient Client(Protocol);
//     Client.Host = "orders.example";
//     Client.Port = 3051;
//     const TComponent Reply = Client.Ask({"TPing", {{"Text", "abc"}}}, "TPong");
//
// Any other failure than ENotConnected leaves open whether the server has acted on the command.
class TComponentClient {
public:
    explicit TComponentClient(const TComponentProtocol& Protocol) : FProtocol(Protocol) {}

    QString Host;
    int Port = 0;
    int ConnectTimeout = 10000; // ms
    int ReadTimeout = 30000;    // ms of silence
    int TotalTimeout = 0;       // ms from the command to the last byte of the reply; 0 as long as bytes come

    bool MustArrive = false; // the reply is given once: the program's end waits for it, too

    // Many times a second. What it raises ends the exchange;
    // until it is told so, the command isn't on its way.
    std::function<void(bool IsSent)> OnWaiting;

    TComponent Ask(const TComponent& Command, const QString& ReplyClass) const;

private:
    const TComponentProtocol& FProtocol;
};

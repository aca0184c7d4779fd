#pragma once

#include "Src/WS/gateway/GatewayCalls.h"

#include <functional>

// The national health information system. The gateway signs a message with the user's own signature where he
// has one, else with the pharmacy's.

// Brought by the e-prescriptions: the request that wraps a message for signing, and their log. Without the
// first, nothing can be sent.
extern std::function<TXMLDocument(const QString& Action, const QString& Data)> BuildNhisSignableCallRequest;
extern std::function<void(const QString& Request, const QString& Action)> LogNHISRequest;

// The system's own answer; without a root when the gateway passed none on.
TXMLDocument CallTVNConnectNhisServices(const QString& Action, const QString& Data);

// A nomenclature, into a file.
void GetTVNConnectNhisCLData(const QString& Action, const QString& Data, const QString& FileName);

// Lets the gateway fetch what it needs for signing.
TXMLDocument CheckTVNConnectJreVersion();

// Helps support: sends what is typed, the action in its first line, and shows the answer.
void ShowNHISTestDialog();

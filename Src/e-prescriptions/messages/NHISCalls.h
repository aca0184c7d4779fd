#pragma once

#include "Src/e-prescriptions/messages/NHISMessages.h"
#include "Src/e-prescriptions/messages/NHISPrescription.h"

// The exchanges with the health system. Each waits for its answer and raises EGateway without one.

// Sends a message and gives the answer, even if that is a refusal. A test is checked by the health system and
// changes nothing there.
TNHISXml SendNHISMessage(const TNHISXml& Message, bool IsTest = false);
// Sends a message and raises when the answer is a refusal.
TNHISXml AskNHIS(const TNHISXml& Message);

QList<TNHISPrescription> SearchNHISPrescriptions(int IdentifierType, const QString& Identifier,
                                                 const QString& SenderID);
QList<TCertifiedDiagnosis> GetNHISBookletDiagnoses(int IdentifierType, const QString& Identifier,
                                                   const QString& SenderID);

// The log of what was sent, received and looked at. A kind is a message's type, which may have "echo_" before
// it, or else "preview" or "epk_preview". Work goes on when the log can't be written.
void LogNHISEvent(const QString& Kind, const QString& Xml);
int NHISEventID(const QString& Kind); // -1 for any other kind
// Logs only the message inside a request to the gateway: the rest holds the signature's password.
void LogNHISGatewayRequest(const QString& Request, const QString& Action);

#pragma once

#include "Src/e-prescriptions/messages/NHISMessages.h"
#include "Src/e-prescriptions/messages/NHISPrescription.h"

// The exchanges with the health system. Each waits for its answer and raises EGateway without one.

// The answer, be it a refusal. A test is checked by the health system and changes nothing there.
TNHISXml SendNHISMessage(const TNHISXml& Message, bool IsTest = false);
// The same, but only a success is an answer.
TNHISXml AskNHIS(const TNHISXml& Message);

QList<TNHISPrescription> SearchNHISPrescriptions(int IdentifierType, const QString& Identifier,
                                                 const QString& SenderID);
QList<TCertifiedDiagnosis> GetNHISBookletDiagnoses(int IdentifierType, const QString& Identifier,
                                                   const QString& SenderID);

// The log of what was sent, received and looked at. A kind is a message's type, the same behind "echo_",
// "preview" or "epk_preview". Work goes on when the log can't be written.
void LogNHISEvent(const QString& Kind, const QString& Xml);
int NHISEventID(const QString& Kind); // -1 for any other kind
// Of a request to the gateway only the message inside it: the rest holds the signature's password.
void LogNHISGatewayRequest(const QString& Request, const QString& Action);

#pragma once

#include <functional>

// What the rules on personal data ask of a pharmacy: a record of who
// touched whose data, a reminder of missing consents, and ways to erase
// data. Functions that write are a unit of work, or join the one that runs.

enum TGDPRAction { gaCreated = 1, gaChanged, gaDeleted };
int LogGDPREvent(int UserID, int CustomerID, TGDPRAction Action); // the event's ID; -1: no real person

// Warns of customers whose data lack a consent, and then answers false. It checks only once in the pharmacy's
// interval. Data that have still to be sent to the drug agency are checked, too.
bool CheckGDPRData();
extern std::function<void()> CheckUnsentSespaData;

void CleanupGDPRData(int CustomerID); // erases the data that need a consent; the customer stays

// Gives the documents, booklets, protocols, diagnoses and
// files of one customer to another, and deletes the first.
void MergeCustomerInto(int OldID, int NewID);

bool HasOpenPayments(int CustomerID); // he has to pay or to get money back, by his name

// Whether the fund, or the state for a veteran, has still to hear of a prescription of the customer. They pay
// for none without a name. Prescriptions are reported within the month.
bool HasUnreportedPrescriptions(int CustomerID);

// Erases the person wherever the database names him. His documents go to the anonymous customer.
void EraseCustomer(int CustomerID);
int GetGDPRAnonymousCustomerID();

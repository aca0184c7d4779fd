#pragma once

#include <functional>

// What the rules on personal data ask of a pharmacy: a record of who touched whose data, a reminder of
// missing consents, and ways to forget. Whatever writes here is a unit of work, or joins the one that runs.

enum TGDPRAction { gaCreated = 1, gaChanged, gaDeleted };
int LogGDPREvent(int UserID, int CustomerID, TGDPRAction Action); // its ID; -1 for who is no real person

// Once in the pharmacy's interval: warns of customers whose data lack a consent, and then answers false. The
// data that the drug agency still waits for are checked along with it.
bool CheckGDPRData();
extern std::function<void()> CheckUnsentSespaData;

void CleanupGDPRData(int CustomerID); // erases what needs a consent; the customer stays

// The documents, booklets, protocols, diagnoses and files of one customer become the other's, and he is
// deleted.
void MergeCustomerInto(int OldID, int NewID);

bool HasOpenPayments(int CustomerID); // he has something to pay or to get back, which needs his name

// The fund, or the state for a veteran, still has to hear of a prescription of his, and pays for no nameless
// one. Both want them within the month.
bool HasUnreportedPrescriptions(int CustomerID);

// Forgets the person wherever the database names him; his documents go to the anonymous customer.
void EraseCustomer(int CustomerID);
int GetGDPRAnonymousCustomerID();

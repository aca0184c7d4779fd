#pragma once

#include <QString>

class TForm;
class TSettingsPages;

// Customers and patients as the rest of the program opens them. The record itself is in record/Customer.h.

void ConnectCustomers(); // called once, when the program starts

TForm* NewCustomersForm();

// Edits the settings of discounts and promotions, in a window over that of all settings, which saves them.
void EditPromotionSettings(TSettingsPages& Pages);

// These let the user choose a customer from a list. It opens on ID, and changes that when a customer was
// chosen. Filter leaves those whose name or EGN begins with it.
bool SelectClient(int& ID, bool ExcludeDefault = false);
bool SelectClientByEGN(int& ID, bool ExcludeDefault = false, const QString& Filter = {});
bool SelectClientWithVeteranBooklet(int& ID, bool ExcludeDefault = false, const QString& Filter = {});
bool SelectWholesaleClient(int& ID, bool ExcludeDefault = false);
bool SelectPatientBooklet(int PatientID, int& BookletID);

// The hint of a field into which a customer is typed.
inline constexpr char TypedCustomerHint[] =
    "Въведете име на клиента или баркод на клиентската карта, по които да се намери клиента";

// Counts a saved sale (1) or prescription (2). If it is the
// one that gets a gift, this tells the user and answers true.
bool CheckPromotionGift(int SaleTypeID);

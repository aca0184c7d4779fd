#pragma once

#include <QString>

class TForm;
class TSettingsPages;

// Customers and patients as the rest of the program opens them. The record is record/Customer.h.

void ConnectCustomers(); // once, when the program starts

TForm* NewCustomersForm();

// The settings of discounts and promotions, over those of the window of all settings, which saves them.
void EditPromotionSettings(TSettingsPages& Pages);

// Choosing a customer from a list. It opens on ID and changes it when one was chosen; Filter narrows it to
// those whose name, or EGN, begins so.
bool SelectClient(int& ID, bool ExcludeDefault = false);
bool SelectClientByEGN(int& ID, bool ExcludeDefault = false, const QString& Filter = {});
bool SelectClientWithVeteranBooklet(int& ID, bool ExcludeDefault = false, const QString& Filter = {});
bool SelectWholesaleClient(int& ID, bool ExcludeDefault = false);
bool SelectPatientBooklet(int PatientID, int& BookletID);

// Counts a saved sale (1) or prescription (2); when it is the one that gets a gift, says so and answers true.
bool CheckPromotionGift(int SaleTypeID);

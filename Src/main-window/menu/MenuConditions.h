#pragma once

#include "Src/main-window/menu/MainItem.h"

class TAppGeneralOptions;

// What the table of the main menu asks beside the rights. All of it is known without the database: the
// answers are wanted whenever the program comes to rest.
bool UnderN18();
bool OutsideN18();
bool OutsidePharmacyServer();
bool NoDeliveryCheckRuns();
bool InventoryRuns();
bool FastInventoryRuns();
bool NoFastInventoryRuns();
bool NoInventoryRuns();
bool ChecksVeteranGenerica();
bool HasPriceCalculator();

// Where the database lies must be mended before anybody can log in.
bool NobodyOrWithLocalSettings();

// A yes or no of the general settings: Option(&TAppGeneralOptions::ShowCashBookInMenu)
TMainItem::TCondition Option(const bool& (TAppGeneralOptions::*Flag)() const);

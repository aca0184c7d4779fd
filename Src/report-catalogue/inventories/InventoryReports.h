#pragma once

// The protocols of inventories and of changed prices, and the papers of consignment.
void RegisterInventoryReports();

#pragma once

void ConnectWholesale(); // connects its windows to the list of sales while the pharmacy works as a wholesaler

#pragma once

void ConnectWholesale(); // the list of sales opens its windows while the pharmacy works as a wholesaler

#pragma once

// Is the fiscal device ready for a receipt? Connects, sets its clock, takes the user's operator, leaves no
// receipt open and settles those whose end was not known. Shows what is wrong and answers false; outside N-18
// mode true at once. The first runs before a sale of any kind is begun and also looks at the workstation's
// settings, the second when a sale is confirmed.
bool CheckN18DeviceBeforeSale();
bool CheckN18DeviceConnection();

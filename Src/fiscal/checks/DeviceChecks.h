#pragma once

// Is the fiscal device ready for a receipt? Connects, sets its clock, takes the user's operator, leaves no
// receipt open and settles those whose end was not known. Shows what is wrong and answers false; outside N-18
// mode true at once. The first runs before a sale of any kind is begun and also looks at the workstation's
// settings, the second when a sale is confirmed.
bool CheckN18DeviceBeforeSale();
bool CheckN18DeviceConnection();

// The single steps of these checks. Each raises what is wrong, in any mode.
void CheckN18Settings();         // a device and a workstation are chosen
void ConnectN18Device();         // takes the local settings and asks the device who it is
void CheckN18OperatorSettings(); // the user has operators on that device; they are taken

inline constexpr char JournalFullText[] =
    "Електронният журнал (КЛЕН) на фискалното устройство е почти пълен и продажби не са възможни.\r\n"
    "Отпечатайте дневния отчет и се обадете на сервиза за нов журнал.";

// In N-18 mode, has the database the tables for it? Says so when it hasn't.
bool CheckN18DatabaseSchema();

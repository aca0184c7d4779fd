#pragma once

#include <QDate>

// Lists what the fund's report would lack: the lots, given on prescriptions of these days, whose batch nobody
// has entered. Who may change deliveries fills them in at once.
void ShowNZOKLotDataCheck(bool ReadOnly, QDate Last, QDate First);

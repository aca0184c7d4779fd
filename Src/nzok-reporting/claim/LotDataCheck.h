#pragma once

#include <QDate>

// Lists lots without a batch that were given on prescriptions of these days: the fund's report would lack it.
// Users who may change deliveries can fill it in at once.
void ShowNZOKLotDataCheck(bool ReadOnly, QDate Last, QDate First);

#pragma once

#include "Platform/grid/GridColumn.h"

// The names that a column shows and offers in place of the IDs it holds, from a query of ID and NAME:
//
//     dgrCodes->Change("SUPPLIER_ID", QueryPickList("SELECT ID, NAME FROM SUPPLIER ORDER BY NAME"));
TColumnWord QueryPickList(const QString& Sql);

#include "Src/core/documents/DocumentNumbers.h"

#include "Src/core/database/DatabaseRoutines.h"

int NextNumber(const QString& Table, const TParams& Series)
{
    QStringList Conditions, Order;
    for (const auto& [Column, Value] : Series) {
        Conditions += Column + " = :" + Column;
        Order += Column + " DESC";
    }
    Order += "DOCUMENT_NO DESC";
    const QString Where = Conditions.isEmpty() ? "" : " WHERE " + Conditions.join(" AND ");
    const QString Last = "SELECT FIRST 1 DOCUMENT_NO FROM " + Table + Where + " ORDER BY " + Order.join(", ");
    return GetQueryValue(Last, Series).toInt() + 1;
}

#include "Src/verification/codes/ProductInfo.h"

#include <QRegularExpression>

namespace {

const QStringList SchemaNames{"UNKNOWN", "PPN", "GS1", "GTIN"};

} // namespace

QString ProductCodeSchemaName(TProductCodeSchema Schema)
{
    return SchemaNames.value(Schema);
}

TProductCodeSchema ProductCodeSchemaFromName(const QString& Name)
{
    return TProductCodeSchema(std::max<qsizetype>(SchemaNames.indexOf(Name), pcsUnknown));
}

QString ProductStateName(TProductState State)
{
    static const QStringList Names{"UNKNOWN",  "ACTIVE",     "SUPPLIED", "STOLEN",    "SAMPLE",
                                   "EXPORTED", "FREESAMPLE", "LOCKED",   "DESTROYED", "CHECKED_OUT",
                                   "EXPIRED",  "RECALLED",   "WITHDRAWN"};
    return Names.value(State);
}

QDate DecodeGS1Date(const QString& YYMMDD)
{
    static const QRegularExpression SixDigits("\\A[0-9]{6}\\z");
    if (!SixDigits.match(YYMMDD).hasMatch())
        return {};
    const QDate Month(2000 + YYMMDD.left(2).toInt(), YYMMDD.mid(2, 2).toInt(), 1);
    const int Day = YYMMDD.right(2).toInt();
    return {Month.year(), Month.month(), Day > 0 ? Day : Month.daysInMonth()};
}

#include "Src/shared-ui/lists/MarkedRows.h"

#include "Library/texts/Texts.h"
#include "Platform/values/Format.h"

QString TellOfMarked(TMemTable& Rows, const QString& NameField)
{
    QStringList Hidden;
    for (const auto& Row : Rows.Rows())
        if (Row["IS_MARKED"] == "T")
            Hidden += Row[NameField].toString();
    const qsizetype All = Hidden.size();
    TDataSet& InSight = Rows;
    for (int Row = 0; Row < InSight.RowCount(); ++Row)
        if (InSight.Value(Row, "IS_MARKED") == "T")
            Hidden.removeOne(InSight.Value(Row, NameField).toString());
    return Format("\r\n\r\nМаркирани: %d", {All}) +
           (Hidden.isEmpty() ? QString()
                             : Format(", от които %d не се виждат заради филтъра:\r\n", {Hidden.size()}) +
                                   FirstFew(Hidden).join("\r\n"));
}

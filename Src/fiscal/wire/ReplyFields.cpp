#include "Src/fiscal/wire/ReplyFields.h"

#include "Library/texts/Splitting.h"
#include "Platform/values/Errors.h"

TReplyFields::TReplyFields(const QString& Data, QChar Separator)
    : FData(Data), FFields(SplitBySeparators(Data, Separator, true))
{}

void TReplyFields::Need(int Count) const
{
    if (Size() < Count)
        throw EError(QString("Отговорът има %1 полета вместо %2.").arg(Size()).arg(Count));
}

QString TReplyFields::Text(int At) const
{
    Need(At + 1);
    return FFields[At];
}

int TReplyFields::Integer(int At) const
{
    bool Ok = false;
    const int Value = Text(At).trimmed().toInt(&Ok);
    if (!Ok)
        throw EError(QString("\"%1\" не е цяло число.").arg(Text(At)));
    return Value;
}

Currency TReplyFields::Amount(int At) const
{
    bool Ok = false;
    const Currency Value = Currency::FromString(Text(At), &Ok);
    if (!Ok)
        throw EError(QString("\"%1\" не е сума.").arg(Text(At)));
    return Value;
}

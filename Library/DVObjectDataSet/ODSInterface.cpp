#include "Library/DVObjectDataSet/ODSInterface.h"

#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"

#include <QDateTime>

EPropKind KindOf(QMetaType Type)
{
    switch (Type.id()) {
    case QMetaType::QString:
        return EPropKind::String;
    case QMetaType::Short:
        return EPropKind::SmallInt;
    case QMetaType::Int:
        return EPropKind::Integer;
    case QMetaType::UShort:
        return EPropKind::Word;
    case QMetaType::Bool:
        return EPropKind::Boolean;
    case QMetaType::Double:
        return EPropKind::Float;
    case QMetaType::QDate:
        return EPropKind::Date;
    case QMetaType::QTime:
        return EPropKind::Time;
    case QMetaType::QDateTime:
        return EPropKind::DateTime;
    case QMetaType::LongLong:
        return EPropKind::LargeInt;
    default:
        break;
    }
    if (Type == QMetaType::fromType<Currency>())
        return EPropKind::Currency;
    Check(Type.flags() & QMetaType::IsEnumeration,
          QString("A column can't show values of type ") + Type.name());
    return EPropKind::Integer;
}

// Must be quick: every value of a grid or a printed row is asked for by its name.
int FindFieldDef(const TPropFieldDefs& Defs, const QString& Name)
{
    for (int Field = 0; Field < static_cast<int>(Defs.size()); ++Field)
        if (Defs[Field].Name.size() == Name.size() &&
            Defs[Field].Name.compare(Name, Qt::CaseInsensitive) == 0)
            return Field;
    return -1;
}

TValue ToValue(const QVariant& Value)
{
    if (Value.typeId() == QMetaType::QTime)
        return QDateTime(QDate(1899, 12, 30), Value.toTime());
    return TValue(Value);
}

IDataView::~IDataView()
{
    for (IDataViewNotify* Listener : QList(FListeners))
        Listener->DataViewGone(*this);
}

IDataEdit* IDataView::GetDataEdit()
{
    return dynamic_cast<IDataEdit*>(this);
}

void IDataView::AddListener(IDataViewNotify& Listener)
{
    FListeners += &Listener;
}

void IDataView::RemoveListener(IDataViewNotify& Listener)
{
    FListeners.removeOne(&Listener);
}

void IDataView::Notify(EDataChange Kind, int Index)
{
    for (IDataViewNotify* Listener : QList(FListeners))
        if (FListeners.contains(Listener)) // a listener may have removed another one
            Listener->DataChanged(*this, Kind, Index);
}

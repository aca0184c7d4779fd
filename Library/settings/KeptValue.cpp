#include "Library/settings/KeptValue.h"

#include "Platform/settings/KeptControl.h"

#include <QMetaProperty>
#include <QSplitter>

void StoreControl(const QWidget& Control, TSettings& R)
{
    if (auto* Kept = dynamic_cast<const IKeptControl*>(&Control))
        return Kept->StoreSettings(R);
    if (auto* Splitter = qobject_cast<const QSplitter*>(&Control))
        return R.Write(Control.objectName(), QString::fromLatin1(Splitter->saveState().toBase64()));
    const QVariant Value = Control.metaObject()->userProperty().read(&Control);
    if (Value.typeId() == QMetaType::Bool)
        R.Write(Control.objectName(), Value.toBool());
    else
        R.Write(Control.objectName(), Value.toString());
}

void RestoreControl(QWidget& Control, const TSettings& R)
{
    if (auto* Kept = dynamic_cast<IKeptControl*>(&Control))
        return Kept->RestoreSettings(R);
    if (!R.Has({}, Control.objectName()))
        return;
    const QString Stored = R.Read(Control.objectName(), "");
    if (auto* Splitter = qobject_cast<QSplitter*>(&Control)) {
        Splitter->restoreState(QByteArray::fromBase64(Stored.toLatin1()));
        return;
    }
    const QMetaProperty Property = Control.metaObject()->userProperty();
    if (QVariant Value = Stored; Value.convert(Property.metaType()))
        Property.write(&Control, Value);
}

#pragma once

#include "Platform/values/TypedText.h"

#include <QMetaProperty>
#include <QPointer>
#include <QVariant>

class QWidget;

// How every control reaches the property that it names. Failures name the control; Null is written as the
// property's own empty value.
QMetaProperty PropertyForControl(const QObject& Object, const QString& Property, const QString& Control);
void WriteFromControl(QObject* Object, const QMetaProperty& Property, QVariant Value, const QString& Control);

// One published property of one object, as a bound control
// sees it. Failures name the control and the property.
class TObjectBinding {
public:
    TObjectBinding(QWidget& Control, const QString& Property) : FControl(Control), FProperty(Property) {}

    QObject* DataObject() const { return FObject; }
    const QString& DataProperty() const { return FProperty; }
    void Bind(QObject* Object, const QString& Property); // raises when the object has no such property
    bool IsBound() const { return FObject && !FProperty.isEmpty(); }
    bool IsReadOnly() const { return !FMeta.isWritable(); }
    int TypeId() const { return FMeta.typeId(); }
    TDVEditDataType EditType() const { return EditTypeOf(FMeta.metaType()); }
    bool IsWhole() const; // 32 or 64 bits, or the number of an enumeration

    int TextLength() const; // what the object can keep; 0: any

    QVariant Read() const;

    // Null is written as the property's own empty value. Then every bound control of the window shows its
    // property again, because values follow from each other.
    void Write(const QVariant& Value);

private:
    QWidget& FControl;
    QPointer<QObject> FObject;
    QString FProperty;
    QMetaProperty FMeta;
};

// A control that shows a property of an object.
class IObjectControl {
public:
    explicit IObjectControl(QWidget& Control, const QString& Property) : FBinding(Control, Property) {}
    virtual ~IObjectControl() = default;

    TObjectBinding& Binding() { return FBinding; }
    const TObjectBinding& Binding() const { return FBinding; }
    void SetDataObject(QObject* Object);
    void SetDataProperty(const QString& Property);

    virtual void RefreshFromObject() = 0;

protected:
    virtual void Bound() {} // the property is known: settle what follows from its type, or refuse it

private:
    void Rebind(QObject* Object, const QString& Property);

    TObjectBinding FBinding;
};

// Binds every control of the window that names a property
// to the object; those of another object stay as they are.
void BindControls(QWidget& Window, QObject* Object);
void RefreshBoundControls(QWidget& Window);

// The control, at any depth, that shows the property; none when there is none.
QWidget* FindControlByDataProperty(const QWidget& Parent, const QString& Property);

// Leads the user to that control: opens the pages that it stands on and gives it the focus.
void FocusDataProperty(QWidget& Window, const QString& Property);

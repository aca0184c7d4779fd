#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/values/TypedText.h"

#include <QMetaProperty>
#include <QPointer>

class TDVObjectSource;

// A control that reads and writes through an object source.
class IDVObjectControl {
public:
    virtual ~IDVObjectControl() = default;

    virtual void Refresh(bool Force) = 0; // forced: another object is being shown
    virtual QString GetControlName() const = 0;
    virtual QVariant GetValue() const = 0;
    virtual bool GetReadOnly() const = 0;
    virtual QString GetObjectProperty() const = 0;
};

// One object behind any number of controls; each names the property that it shows. Changing the object shows
// all controls again, and so does every value that one of them writes.
class TDVObjectSource : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

    QObject* DataObject() const { return FDataObject; }
    void SetDataObject(QObject* Object);

    void RegisterControl(IDVObjectControl* Control);
    void UnregisterControl(IDVObjectControl* Control);
    void WriteValue(const IDVObjectControl& Control);
    QVariant ReadValue(const IDVObjectControl& Control) const;
    TDVEditDataType GetValueKind(const IDVObjectControl& Control) const;
    bool IsPropertyReadOnly(const IDVObjectControl& Control) const;
    void RefreshControls();

private:
    QMetaProperty Property(const IDVObjectControl& Control) const;

    QPointer<QObject> FDataObject;
    QList<IDVObjectControl*> FControls;
    bool FForcing = false;
};

// Ties a value control to a source.
template <typename TControl>
class TSourceControl : public TControl, public IDVObjectControl {
public:
    using TControl::TControl;
    ~TSourceControl() override
    {
        if (FSource)
            FSource->UnregisterControl(this);
    }

    void SetObjectSource(TDVObjectSource* Source)
    {
        if (FSource != Source) {
            if (FSource)
                FSource->UnregisterControl(this);
            FSource = Source;
            if (FSource)
                FSource->RegisterControl(this);
        }
        Rebind();
    }

    void SetObjectProperty(const QString& Property)
    {
        FProperty = Property;
        Rebind();
    }

    void Refresh(bool Force) override
    {
        if (!IsBound())
            return;
        const QScopedValueRollback Updating(FUpdating, true);
        const QScopedValueRollback Forced(FForced, Force);
        if (Force)
            FitTo(FSource->GetValueKind(*this));
        this->SetValue(FSource->ReadValue(*this));
    }

    QString GetControlName() const override { return this->objectName(); }
    QVariant GetValue() const override { return this->Value(); }
    bool GetReadOnly() const override { return this->IsReadOnly(); }
    QString GetObjectProperty() const override { return FProperty; }

protected:
    virtual void FitTo(TDVEditDataType Kind) {}

    void ValueChanged(const QVariant& OldValue) override
    {
        if (!FUpdating && IsBound())
            FSource->WriteValue(*this);
        if (!FForced)
            TControl::ValueChanged(OldValue);
    }

private:
    bool IsBound() const { return FSource && FSource->DataObject() && !FProperty.isEmpty(); }
    void Rebind() { Refresh(true); }

    QPointer<TDVObjectSource> FSource;
    QString FProperty;
    bool FUpdating = false;
    bool FForced = false;
};

class TDVObjectText : public TSourceControl<TDVText> {
    Q_OBJECT
};

class TDVObjectCombo : public TSourceControl<TDVCombo> {
    Q_OBJECT
};

// Whole properties get no decimals, and a 32-bit one its own limits where none were set.
class TDVObjectNumber : public TSourceControl<TDVNumber> {
    Q_OBJECT

protected:
    void FitTo(TDVEditDataType Kind) override;
};

#pragma once

#include "Library/Controls/KeyedItems.h"
#include "Platform/forms/Layout.h"

#include <QPointer>
#include <QVariant>
#include <QWidget>

#include <functional>

class TDVDialog;

// What a parameter has in the window while its dialog is open.
struct TParamControl {
    QPointer<QWidget> Widget;
    std::function<void(const QVariant& Value)> Show;
    std::function<QVariant()> Read;
};

// A parameter of a TDVDialog without its type; see there.
class TDVCustomParam {
public:
    QString Label;
    QString Unit;          // behind the control
    TKeyItems Items;       // to choose from
    bool IsChoice = false; // declared with items: it stays a choice when there are none
    bool Visible = true;
    bool LooksAhead = false;                     // a date: see its picker
    bool IsMonth = false;                        // a date: the end of a month, typed as on packs
    const TDVCustomParam* PeriodStart = nullptr; // of the period that ends with this date
    std::function<void()> OnChanged; // the user changed it; the value follows when he confirms

    QWidget* Control() const { return FControl.Widget; } // while the dialog is open
    TLayoutRow Row() const;

protected:
    TDVCustomParam(TDVDialog& Dialog, const char* Name, const QString& Label) : Label(Label), FName(Name)
    {
        Register(Dialog);
    }
    TDVCustomParam(const TDVCustomParam&) = delete;
    ~TDVCustomParam() = default;

    virtual QVariant Stored() const = 0;
    virtual void Store(const QVariant& Value) = 0;

    TParamControl FControl;

private:
    friend class TDVDialog;
    void Register(TDVDialog& Dialog);
    void MakeControl(QWidget& Form);

    QString FName;
};

// A value that callers set before the dialog runs and read after it.
template <typename T>
class TDVParam : public TDVCustomParam {
public:
    TDVParam(TDVDialog& Dialog, const char* Name, const QString& Label, const T& Value = {})
        : TDVCustomParam(Dialog, Name, Label), FValue(Value)
    {}
    TDVParam(TDVDialog& Dialog, const char* Name, const QString& Label, const T& Value, const char* Unit)
        : TDVParam(Dialog, Name, Label, Value)
    {
        this->Unit = Unit;
    }
    TDVParam(TDVDialog& Dialog, const char* Name, const QString& Label, const T& Value, TKeyItems Items)
        : TDVParam(Dialog, Name, Label, Value)
    {
        this->Items = std::move(Items);
        IsChoice = true;
    }

    operator const T&() const { return FValue; }
    const T& operator()() const { return FValue; }
    void operator=(const T& Value) { FValue = Value; }

    // What the open window shows, not yet confirmed.
    T Entered() const { return FControl.Read().template value<T>(); }
    void Show(const T& Value) { FControl.Show(QVariant::fromValue(Value)); }

protected:
    QVariant Stored() const override { return QVariant::fromValue(FValue); }
    void Store(const QVariant& Value) override { FValue = Value.value<T>(); }

private:
    T FValue;
};

// PARAMETER(type, name, label, first value, unit or items) in a TDVDialog.
#define PARAMETER(Type, Name, ...)                                                                           \
    TDVParam<Type> Name                                                                                      \
    {                                                                                                        \
        *this, #Name, __VA_ARGS__                                                                            \
    }

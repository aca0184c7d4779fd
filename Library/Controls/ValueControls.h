#pragma once

#include "Library/Controls/EntryControl.h"
#include "Library/Controls/KeyedItems.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>

// Plain controls with one way to read and set what they hold, whatever it is:
// option dialogs and generated windows work with them. Setting a value in
// code that differs tells OnValueChanged, too; so does leaving the control.
template <typename TWidget>
class TValueControl : public TEntryControl<TWidget> {
public:
    using TEntryControl<TWidget>::TEntryControl;

    TValueChanged OnValueChanged;

    virtual QVariant Value() const = 0;

    void SetValue(const QVariant& Value)
    {
        FEnterValue = this->Value();
        ShowValue(Value);
        if (FEnterValue != this->Value())
            ValueChanged(FEnterValue);
        FEnterValue = this->Value();
    }

    // The user can't change it; code can.
    bool IsReadOnly() const { return FReadOnly; }
    void SetReadOnly(bool ReadOnly)
    {
        FReadOnly = ReadOnly;
        if constexpr (requires { this->setReadOnly(ReadOnly); })
            this->setReadOnly(ReadOnly);
    }

protected:
    virtual void ShowValue(const QVariant& Value) = 0;
    virtual void ValueChanged(const QVariant& OldValue)
    {
        if (OnValueChanged)
            OnValueChanged(OldValue, Value());
    }

    void Entered() override { FEnterValue = Value(); }
    void Leaving() override
    {
        if (FEnterValue != Value())
            ValueChanged(FEnterValue);
    }

private:
    QVariant FEnterValue;
    bool FReadOnly = false;
};

class TDVText : public TValueControl<QLineEdit> {
    Q_OBJECT

public:
    QVariant Value() const override { return text(); }

protected:
    void ShowValue(const QVariant& Value) override { setText(Value.toString()); }
    void Leaving() override;
};

// A number with limits and decimals. One value, BlankValue, is shown as BlankText and means "none".
class TDVNumber : public TValueControl<QLineEdit> {
    Q_OBJECT

public:
    TDVNumber();

    QVariant BlankValue = -1;
    QString BlankText;
    int DecimalPlaces = 2;
    double MinValue = 0; // no limits while both are 0
    double MaxValue = 0;

    QVariant Value() const override { return FNumber; }
    QSize sizeHint() const override;

protected:
    void ShowValue(const QVariant& Value) override;
    void Leaving() override;

private:
    bool IsBlank() const { return FNumber == BlankValue.toDouble(); }
    QString NumberText() const;

    double FNumber = 0;
};

class TDVCheck : public TValueControl<QCheckBox> {
    Q_OBJECT

public:
    explicit TDVCheck(const QString& Caption = {});
    QVariant Value() const override { return isChecked(); }

protected:
    void ShowValue(const QVariant& Value) override;
    void nextCheckState() override;
};

// A list of texts. With AddKeyItem each has a number, and the number is the value; otherwise the text is.
class TDVCombo : public TValueControl<QComboBox> {
    Q_OBJECT

public:
    TDVCombo();

    void AddKeyItem(const QString& Text, int Key) { addItem(Text, Key); }
    void InsertKeyItem(int Index, const QString& Text, int Key) { insertItem(Index, Text, Key); }
    int KeyValue() const;
    void SetKeyValue(int Key) { SetValue(Key); }
    QVariant Value() const override;

protected:
    void ShowValue(const QVariant& Value) override;

private:
    bool IsKeyed() const { return count() > 0 && itemData(0).isValid(); }
};

// stText shows the value as the caption, stRequired only keeps it.
enum TDVStaticType { stText, stRequired };

class TDVStatic : public QLabel {
    Q_OBJECT

public:
    explicit TDVStatic(TDVStaticType Type = stText) : ValueType(Type) {}

    TDVStaticType ValueType;
    const QVariant& Value() const { return FValue; }
    void SetValue(const QVariant& Value);

private:
    QVariant FValue;
};

// Enables or disables a control with everything inside it.
void SetControlTreeEnabled(QWidget& Control, bool Enabled);

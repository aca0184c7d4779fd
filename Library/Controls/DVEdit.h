#pragma once

#include "Library/Controls/EntryControl.h"
#include "Library/Controls/ObjectBinding.h"
#include "Platform/values/TypedText.h"

#include <QLineEdit>

// The numbers that an edit takes.
struct TNumberRange {
    double Min = -std::numeric_limits<double>::infinity();
    double Max = std::numeric_limits<double>::infinity();

    void Demand(double Number) const; // raises for any other
};

constexpr TNumberRange NotNegative{.Min = 0};
constexpr TNumberRange UpTo100Percent{0, 100};
constexpr TNumberRange DiscountOrSurcharge{-99.99, 100}; // a price is divided by 100 % plus the discount

// An edit that holds a typed value beside its text. The text follows from the value, its type and its display
// format; when the user leaves the edit, the text becomes a value again, or is refused and he stays.
class TDVCustomEdit : public TEntryControl<QLineEdit> {
    Q_OBJECT

public:
    explicit TDVCustomEdit(TDVEditDataType Type = etUnknown, const QString& Format = {});

    TDVEditDataType EditDataType;
    QString DisplayFormat;
    TNumberRange Range;
    bool Required = false;
    std::function<QVariant(const QString& Text)> OnConvert; // in place of the conversion by type
    TValueChanged OnValueChanged;

    const QVariant& Value() const { return FValue; }
    void SetValue(const QVariant& Value);

    QSize sizeHint() const override;

protected:
    virtual void Changed() {} // a value was set in code
    virtual void ValueChanged(const QVariant& OldValue);

    void Entered() override { FEnterText = text(); }
    void Leaving() override;
    void mouseReleaseEvent(QMouseEvent* Event) override;

private:
    QVariant FValue;
    std::optional<QString> FEnterText; // none where any text has to be taken
};

class TDVEdit : public TDVCustomEdit {
    Q_OBJECT
    Q_PROPERTY(QVariant Value READ Value WRITE SetValue)

public:
    using TDVCustomEdit::TDVCustomEdit;
};

// An edit that shows and changes a property: CONTROL(TDVObjectEdit, edPrice, "PRICE", "0.00", NotNegative).
// The property decides the type of its value, and the record how long a text may be.
class TDVObjectEdit : public TDVCustomEdit, public IObjectControl {
    Q_OBJECT

public:
    explicit TDVObjectEdit(const QString& Property = {}, const QString& Format = {}, TNumberRange Range = {});
    void RefreshFromObject() override;

protected:
    void Bound() override;
    void Changed() override;
    void ValueChanged(const QVariant& OldValue) override;

private:
    bool FUpdating = false;
};

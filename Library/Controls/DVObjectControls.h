#pragma once

#include "Library/Controls/EntryControl.h"
#include "Library/Controls/KeyedItems.h"
#include "Library/Controls/ObjectBinding.h"
#include "Library/Controls/TypedDate.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QDateTimeEdit>
#include <QGroupBox>
#include <QLabel>
#include <QListWidget>
#include <QPlainTextEdit>

// The controls that show and change one property of an object, beside TDVObjectEdit. Each names its property;
// the window hands them the object. A control writes when the user leaves it, the check box at once, and the
// date as soon as it is whole.

// What the two lists share: the number stored for each item, -1 where none is chosen.
template <typename TWidget>
class TKeyedControl : public TEntryControl<TWidget>, public IObjectControl {
public:
    std::function<void(int OldKey, int NewKey)> OnKeyValueChanged;

    int KeyValue() const { return FKeyValue; }

    void RefreshFromObject() override
    {
        FKeyValue = Binding().Read().toInt();
        ShowKey();
    }

protected:
    explicit TKeyedControl(const QString& Property) : IObjectControl(*this, Property) {}

    virtual void ShowKey() = 0;

    void Bound() override;
    void Entered() override { FEnterKey = FKeyValue; }
    void Leaving() override
    {
        if (FKeyValue == FEnterKey)
            return;
        if (Binding().IsBound())
            Binding().Write(FKeyValue);
        if (OnKeyValueChanged)
            OnKeyValueChanged(FEnterKey, FKeyValue);
    }

    int FKeyValue = -1;

private:
    int FEnterKey = -1;
};

class TDVObjectComboBox : public TKeyedControl<QComboBox> {
    Q_OBJECT

public:
    explicit TDVObjectComboBox(const QString& Property = {}, const TKeyItems& Items = {});

    void AddKeyItem(const QString& Text, int Key);
    void SetKeyItems(const TKeyItems& Items);
    void SetKeyValue(int Key); // writes at once

protected:
    void ShowKey() override;
    void keyPressEvent(QKeyEvent* Event) override;
};

class TDVObjectListBox : public TKeyedControl<QListWidget> {
    Q_OBJECT

public:
    explicit TDVObjectListBox(const QString& Property = {}, const TKeyItems& Items = {});
    void SetKeyValue(int Key);

protected:
    void ShowKey() override;
};

class TDVObjectCheckBox : public TEntryControl<QCheckBox>, public IObjectControl {
    Q_OBJECT

public:
    explicit TDVObjectCheckBox(const QString& Caption = {}, const QString& Property = {});
    std::function<void(bool Checked)> OnToggled; // after the user's toggle is in the object
    void RefreshFromObject() override;

protected:
    void Bound() override;
};

// Radio buttons in a frame; the property holds the number of the chosen one, from 0.
class TDVObjectRadioGroup : public QGroupBox, public IObjectControl {
    Q_OBJECT

public:
    TDVObjectRadioGroup(const QString& Title, const QString& Property, const QStringList& Items);
    int ItemIndex() const { return FButtons.checkedId(); }
    std::function<void(int ItemIndex)> OnChanged;
    void RefreshFromObject() override;

protected:
    void Bound() override;

private:
    QButtonGroup FButtons;
};

class TDVObjectDateTimePicker;

// Tells the picker of a period's end where the period begins:
//
//     CONTROL(TDVObjectDateTimePicker, dtpStartDate);
//     CONTROL(TDVObjectDateTimePicker, dtpEndDate, TSince(dtpStartDate));
struct TSince {
    explicit TSince(TDVObjectDateTimePicker* Picker) : Picker(Picker) {}
    TDVObjectDateTimePicker* Picker;
};

// An empty date is shown blank; typing into it, or opening its calendar, begins with today. Tab leaves the
// control, the arrows go from the day to the month and the year.
class TDVObjectDateTimePicker : public TEntryControl<QDateTimeEdit>, public IObjectControl {
    Q_OBJECT

public:
    explicit TDVObjectDateTimePicker(const QString& Property = {}, const QString& Format = "dd.MM.yyyy");
    explicit TDVObjectDateTimePicker(TSince Start, const QString& Property = {},
                                     const QString& Format = "dd.MM.yyyy");

    // A year of two digits lies at most so far ahead: "35" is when something expires, and "85" was long ago.
    // Nobody is born ahead: with 0, "40" is 1940.
    int YearsAhead = 20;
    bool LooksAhead = false; // for a day until which something holds: "31.12" is never the one just gone
    TDVObjectDateTimePicker* PeriodStart = nullptr; // of the period that ends here

    QDateTime Value() const; // invalid while it is blank
    void SetValue(const QDateTime& Value);
    void RefreshFromObject() override;
    QSize sizeHint() const override;

protected:
    void Bound() override;
    bool focusNextPrevChild(bool Next) override;
    void focusInEvent(QFocusEvent* Event) override;
    void focusOutEvent(QFocusEvent* Event) override;
    void keyPressEvent(QKeyEvent* Event) override;
    void mousePressEvent(QMouseEvent* Event) override;
    bool eventFilter(QObject* Watched, QEvent* Event) override;
    void stepBy(int Steps) override;
    void Leaving() override;

private:
    bool Begin(); // false when there is a date already
    void ShowTyped();
    void TakeTyped();
    void BeginBefore(QDate End);
    QDateTime Shown() const; // today while it is blank
    TDateField Field() const;

    TTypedDate FTyped;
    QDateTime FBeforeTyping;
    bool FIsWrong = false; // a click has led into a date that doesn't exist
    // The date whose year nobody has typed, and the one that stood there before. The next day and month are
    // typed over that one: in January "31.12" is in last year, and "04.01" after it isn't.
    QDate FFound, FFoundFor;
    bool FWasWhole = false; // the date is full: one more digit changes nothing
    int FYearsBack = 0;     // that the date has gone since it was found, to begin before the period's end
};

class TDVObjectMemo : public TEntryControl<QPlainTextEdit>, public IObjectControl {
    Q_OBJECT

public:
    explicit TDVObjectMemo(const QString& Property = {});
    void RefreshFromObject() override;

protected:
    void Bound() override;
    void Entered() override { FEnterText = toPlainText(); }
    void Leaving() override;

private:
    QString FEnterText;
};

// Shows a property and never writes it.
class TDVObjectLabel : public QLabel, public IObjectControl {
    Q_OBJECT

public:
    explicit TDVObjectLabel(const QString& Property = {}, const QString& Format = {});
    void RefreshFromObject() override;

private:
    QString FFormat;
};

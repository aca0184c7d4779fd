#pragma once

#include "Library/Controls/EntryControl.h"

#include <QDate>
#include <QLineEdit>

enum TDayOfMonth { domStartOfMonth, domEndOfMonth };

// Month and year, as printed on medicine packs; the year may be typed with four digits. The value is the last
// (or first) day of that month, Null while the field is empty.
class TDVExpiryDateEdit : public TEntryControl<QLineEdit> {
    Q_OBJECT
    Q_PROPERTY(QVariant Value READ Value WRITE SetValue)

public:
    explicit TDVExpiryDateEdit(TDayOfMonth Day = domEndOfMonth);

    TDayOfMonth DayOfMonth;
    TValueChanged OnValueChanged;

    // So many of the hundred short years belong to the last century: with 20, 80 is 1980 and 79 is 2079.
    int YearsInLastCentury() const { return FYearsInLastCentury; }
    void SetYearsInLastCentury(int Years) { FYearsInLastCentury = qMin(Years, 100); }

    const QVariant& Value() const { return FValue; }
    void SetValue(const QVariant& Value);

    QSize sizeHint() const override;

protected:
    void Leaving() override;
    void focusInEvent(QFocusEvent* Event) override;
    void keyPressEvent(QKeyEvent* Event) override;
    void mouseReleaseEvent(QMouseEvent* Event) override;
    bool event(QEvent* Event) override;

private:
    bool HasTypedText() const;
    QDate ReadText() const;
    QDate Fitted(QDate Date) const;

    QVariant FValue;
    int FYearsInLastCentury = 20;
};

#include "Library/Controls/DVObjectControls.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/values/TypedText.h"

#include <QLineEdit>
#include <QRadioButton>
#include <QSignalBlocker>
#include <QVBoxLayout>

namespace {

void Demand(bool Fits, const QWidget& Control, const char* Types)
{
    if (!Fits)
        throw EConvertError(
            QString("Control: %1 [Property must be of type %2.]").arg(Control.objectName(), Types));
}

} // namespace

template <typename TWidget>
void TKeyedControl<TWidget>::Bound()
{
    Demand(Binding().IsWhole(), *this, "Integer");
}

TDVObjectComboBox::TDVObjectComboBox(const QString& Property, const TKeyItems& Items)
    : TKeyedControl(Property)
{
    SetKeyItems(Items);
    setFocusPolicy(Qt::StrongFocus);
    connect(this, &QComboBox::currentIndexChanged, this,
            [this](int Index) { FKeyValue = Index < 0 ? -1 : itemData(Index).toInt(); });
}

void TDVObjectComboBox::AddKeyItem(const QString& Text, int Key)
{
    const QSignalBlocker Quiet(this);
    addItem(Text, Key);
    ShowKey();
}

void TDVObjectComboBox::SetKeyItems(const TKeyItems& Items)
{
    const QSignalBlocker Quiet(this);
    clear();
    for (const TKeyItem& Item : Items)
        addItem(Item.Text, Item.Key);
    ShowKey();
}

void TDVObjectComboBox::SetKeyValue(int Key)
{
    FKeyValue = Key;
    ShowKey();
    if (Binding().IsBound())
        Binding().Write(Key);
}

void TDVObjectComboBox::ShowKey()
{
    const QSignalBlocker Quiet(this);
    setCurrentIndex(findData(FKeyValue));
}

void TDVObjectComboBox::keyPressEvent(QKeyEvent* Event)
{
    if (Event->key() == Qt::Key_F4 || (Event->key() == Qt::Key_Down && Event->modifiers() & Qt::AltModifier))
        return showPopup();
    TKeyedControl::keyPressEvent(Event);
}

TDVObjectListBox::TDVObjectListBox(const QString& Property, const TKeyItems& Items) : TKeyedControl(Property)
{
    for (const TKeyItem& Item : Items) {
        auto* Entry = new QListWidgetItem(Item.Text, this);
        Entry->setData(Qt::UserRole, Item.Key);
    }
    connect(this, &QListWidget::currentItemChanged, this,
            [this](QListWidgetItem* Item) { FKeyValue = Item ? Item->data(Qt::UserRole).toInt() : -1; });
}

void TDVObjectListBox::SetKeyValue(int Key)
{
    FKeyValue = Key;
    ShowKey();
}

void TDVObjectListBox::ShowKey()
{
    const QSignalBlocker Quiet(this);
    setCurrentItem(nullptr);
    for (int At = 0; At < count(); ++At)
        if (item(At)->data(Qt::UserRole).toInt() == FKeyValue)
            setCurrentRow(At);
}

TDVObjectCheckBox::TDVObjectCheckBox(const QString& Caption, const QString& Property)
    : IObjectControl(*this, Property)
{
    setText(Caption);
    connect(this, &QCheckBox::clicked, this, [this](bool Checked) {
        Guarded([&] {
            if (Binding().IsBound())
                Binding().Write(Checked);
            if (OnToggled)
                OnToggled(Checked);
        });
    });
}

void TDVObjectCheckBox::Bound()
{
    Demand(Binding().TypeId() == QMetaType::Bool, *this, "Boolean");
}

void TDVObjectCheckBox::RefreshFromObject()
{
    setChecked(Binding().Read().toBool());
}

TDVObjectRadioGroup::TDVObjectRadioGroup(const QString& Title, const QString& Property,
                                         const QStringList& Items)
    : QGroupBox(Title), IObjectControl(*this, Property)
{
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    auto* Lines = new QVBoxLayout(this);
    for (int At = 0; At < Items.size(); ++At) {
        auto* Button = new TEntryControl<QRadioButton>(Items[At]);
        FButtons.addButton(Button, At);
        Lines->addWidget(Button);
    }
    connect(&FButtons, &QButtonGroup::idClicked, this, [this](int Index) {
        Guarded([&] {
            if (Binding().IsBound())
                Binding().Write(Index);
            if (OnChanged)
                OnChanged(Index);
        });
    });
}

void TDVObjectRadioGroup::Bound()
{
    Demand(Binding().IsWhole(), *this, "Integer");
}

void TDVObjectRadioGroup::RefreshFromObject()
{
    if (QAbstractButton* Button = FButtons.button(Binding().Read().toInt()))
        Button->setChecked(true);
}

TDVObjectDateTimePicker::TDVObjectDateTimePicker(TSince Start, const QString& Property, const QString& Format)
    : TDVObjectDateTimePicker(Property, Format)
{
    PeriodStart = Start.Picker;
}

TDVObjectDateTimePicker::TDVObjectDateTimePicker(const QString& Property, const QString& Format)
    : IObjectControl(*this, Property)
{
    setFocusPolicy(Qt::StrongFocus);
    setDisplayFormat(Format);
    if (Format.contains('d')) {
        setCalendarPopup(true);
        setSpecialValueText(" "); // shown for the earliest date, which stands for none
        SetValue({});
    }
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    connect(lineEdit(), &QLineEdit::textChanged, this, [this] { FTyped = {}; }); // changed without typing
    lineEdit()->installEventFilter(this);
    connect(this, &QDateTimeEdit::dateTimeChanged, this, [this] {
        if (Binding().IsBound())
            Guarded([this] { Binding().Write(Value().isValid() ? QVariant(Value()) : QVariant()); });
    });
}

void TDVObjectDateTimePicker::Bound()
{
    const int Type = Binding().TypeId();
    Demand(Type == QMetaType::QDate || Type == QMetaType::QTime || Type == QMetaType::QDateTime, *this,
           "TDateTime");
}

void TDVObjectDateTimePicker::RefreshFromObject()
{
    const QVariant Value = Binding().Read();
    SetValue(Binding().TypeId() == QMetaType::QTime ? QDateTime(QDate(2000, 1, 1), Value.toTime())
                                                    : Value.toDateTime());
}

// The toolkit reckons with the arrows of a number, but on Windows the calendar's is wider and hides the
// date's last digit.
QSize TDVObjectDateTimePicker::sizeHint() const
{
    return QDateTimeEdit::sizeHint() + QSize(calendarPopup() ? fontMetrics().averageCharWidth() : 0, 0);
}

QDateTime TDVObjectDateTimePicker::Value() const
{
    const bool IsBlank = !specialValueText().isEmpty() && date() <= minimumDate();
    return IsBlank ? QDateTime() : dateTime();
}

void TDVObjectDateTimePicker::SetValue(const QDateTime& Value)
{
    const QSignalBlocker Quiet(this);
    setDateTime(Value.isValid() ? Value : minimumDateTime());
}

bool TDVObjectDateTimePicker::Begin()
{
    if (Value().isValid())
        return false;
    setDate(QDate::currentDate());
    setSelectedSection(sectionAt(0));
    return true;
}

void TDVObjectDateTimePicker::stepBy(int Steps)
{
    TakeTyped();
    FTyped = {};
    if (!Begin())
        TEntryControl::stepBy(Steps);
}

// Leaves the date at once, where the toolkit would go on to its next part: what is typed begins with the day.
bool TDVObjectDateTimePicker::focusNextPrevChild(bool Next)
{
    return QWidget::focusNextPrevChild(Next);
}

void TDVObjectDateTimePicker::focusInEvent(QFocusEvent* Event)
{
    TEntryControl::focusInEvent(Event);
    if (Event->reason() == Qt::BacktabFocusReason)
        setSelectedSection(sectionAt(0));
}

void TDVObjectDateTimePicker::focusOutEvent(QFocusEvent* Event)
{
    TakeTyped();
    FWasWhole = false;
    TEntryControl::focusOutEvent(Event);
}

void TDVObjectDateTimePicker::Leaving()
{
    TakeTyped();
    if (!FTyped.IsEmpty()) {
        const QString Wrong = std::exchange(FTyped, {}).Texts(Field().Before).join('.');
        setDateTime(FBeforeTyping); // behind a click the toolkit has taken the text for a date
        throw EError(QString("Няма такава дата: %1.").arg(Wrong));
    }
    interpretText();
    if (hasFocus())
        setSelectedSection(sectionAt(0)); // whoever stays, since the date was refused, types it anew
}

void TDVObjectDateTimePicker::keyPressEvent(QKeyEvent* Event)
{
    const QChar Typed = Event->text().isEmpty() ? QChar() : Event->text()[0];
    const bool IsBetween = Typed.isPunct() || Typed == ' ', IsErasing = Event->key() == Qt::Key_Backspace;
    const bool IsDate = displayFormat().startsWith("dd.MM.yyyy");
    // A click leaves nothing selected, and a part that is full takes no digit: so this selects the part.
    if (Typed.isDigit() && FTyped.IsEmpty() && !lineEdit()->hasSelectedText() &&
        text().size() == displayFormat().size()) {
        const bool IsBehind = lineEdit()->cursorPosition() == text().size();
        if (IsBehind && FWasWhole)
            return;
        setSelectedSection(IsBehind && IsDate ? DaySection : currentSection());
    }
    const bool WasWhole = std::exchange(FWasWhole, FWasWhole && Typed.isDigit());
    const int Section = Value().isValid() ? currentSectionIndex() : 0;
    if (std::exchange(FIsWrong, false) && !FTyped.IsEmpty() && Typed.isDigit() && Section < 3) {
        const TTypedDate Corrected = FTyped.Corrected(Section);
        setDateTime(FBeforeTyping); // the toolkit may have taken the text for a date
        FTyped = Corrected;
    }
    const bool IsErased = Section > 0 && text().size() < displayFormat().size(); // the toolkit goes on there
    if (FTyped.IsEmpty() ? IsDate && Section < 3 && !IsErased && Typed.isDigit()
                         : Typed.isDigit() || (IsBetween && !FTyped.HasYear()) || IsErasing) {
        if (FTyped.IsEmpty()) {
            FTyped = TTypedDate(Section);
            FBeforeTyping = dateTime();
        }
        IsErasing ? FTyped.Erase() : FTyped.Type(Typed);
        return ShowTyped();
    }
    const bool IsOn = IsBetween || (Event->key() == Qt::Key_Right && (WasWhole || !FTyped.IsEmpty()));
    const bool HasLedOn = IsOn && lineEdit()->hasSelectedText(); // the last digit has already led on
    TakeTyped();
    if (HasLedOn)
        return;
    const int By = IsBetween || Event->key() == Qt::Key_Right ? 1 : Event->key() == Qt::Key_Left ? -1 : 0;
    if (By && !(Event->modifiers() & ~Qt::KeypadModifier) && Value().isValid())
        return setSelectedSection(sectionAt(std::clamp(currentSectionIndex() + By, 0, sectionCount() - 1)));
    TEntryControl::keyPressEvent(Event);
}

void TDVObjectDateTimePicker::ShowTyped()
{
    if (FTyped.IsWhole() && FTyped.Over(Field()).isValid()) {
        TakeTyped();
        FWasWhole = true;
        if (sectionCount() > 3)
            setSelectedSection(sectionAt(3));
        else
            lineEdit()->end(false);
        return;
    }
    const QString Time = textFromDateTime(Shown()).mid(10);
    const QSignalBlocker Quiet(lineEdit()); // the toolkit would read the text
    lineEdit()->setText(FTyped.Texts(Field().Before).join('.') + Time);
    // The toolkit puts a 0 before some digits.
    const QStringList Parts = lineEdit()->text().chopped(Time.size()).split('.');
    const int Part = FTyped.Part(), Start = Parts.first(Part).join("").size() + Part;
    if (FTyped.IsWithin())
        lineEdit()->setCursorPosition(Start + Parts[Part].size());
    else
        lineEdit()->setSelection(Start, Parts[Part].size());
}

// Makes a date of what was typed. A date that doesn't exist stays as it was typed until the user leaves.
void TDVObjectDateTimePicker::TakeTyped()
{
    FTyped.End();
    const TDateField TypedInto = Field();
    const QDate Date = FTyped.Over(TypedInto);
    if (FTyped.IsEmpty() || !Date.isValid())
        return;
    FFound = FTyped.IsWithoutYear() && !LooksAhead ? Date : QDate();
    FFoundFor = TypedInto.Before;
    FYearsBack = 0;
    const int Part = std::exchange(FTyped, {}).Part();
    setDate(Date);
    setSelectedSection(sectionAt(Part));
    if (PeriodStart && FFound.isValid())
        PeriodStart->BeginBefore(Date);
}

// In January "01.01" is this year's, until "31.12" ends the period: then both are last year's.
void TDVObjectDateTimePicker::BeginBefore(QDate End)
{
    if (!FFound.isValid() || FFound != Value().date())
        return;
    const QDate Found = FFound.addYears(FYearsBack);
    FYearsBack = std::max(0, Found.year() - End.year());
    FFound = Found.addYears(-FYearsBack);
    setDate(FFound);
}

QDateTime TDVObjectDateTimePicker::Shown() const
{
    return Value().isValid() ? dateTime() : QDate::currentDate().startOfDay();
}

TDateField TDVObjectDateTimePicker::Field() const
{
    const QDate Day = Shown().date();
    return {.Today = QDate::currentDate(),
            .Before = FTyped.IsWithoutYear() && Day == FFound ? FFoundFor : Day,
            .LooksAhead = LooksAhead,
            .PeriodStart = PeriodStart ? PeriodStart->Value().date() : QDate(),
            .Earliest = minimumDate(),
            .YearsAhead = YearsAhead};
}

// Whoever clicks into the text corrects what he has typed. The next digits are no longer its year.
bool TDVObjectDateTimePicker::eventFilter(QObject* Watched, QEvent* Event)
{
    if (Watched == lineEdit() && Event->type() == QEvent::MouseButtonPress) {
        TakeTyped();
        FWasWhole = false;
        FIsWrong = !FTyped.IsEmpty();
    }
    return TEntryControl::eventFilter(Watched, Event);
}

void TDVObjectDateTimePicker::mousePressEvent(QMouseEvent* Event) // a press on the arrow, not on the text
{
    TakeTyped();
    FTyped = {};
    Begin();
    TEntryControl::mousePressEvent(Event);
}

TDVObjectMemo::TDVObjectMemo(const QString& Property) : IObjectControl(*this, Property)
{
    EnterAsTab = false;
    setTabChangesFocus(true);
}

void TDVObjectMemo::Bound()
{
    Demand(Binding().TypeId() == QMetaType::QString, *this, "String or WideString");
}

void TDVObjectMemo::RefreshFromObject()
{
    if (const QString Text = Binding().Read().toString(); Text != toPlainText())
        setPlainText(Text);
}

void TDVObjectMemo::Leaving()
{
    const QString Text = toPlainText();
    if (!Binding().IsBound() || Text == FEnterText)
        return;
    CheckStorable(Text);
    if (const int Length = Binding().TextLength(); Length > 0 && Text.size() > Length)
        throw EError(QString("Текстът е %1 знака, а може да бъде най-много %2. Съкратете го.")
                         .arg(Text.size())
                         .arg(Length));
    Binding().Write(Text);
}

TDVObjectLabel::TDVObjectLabel(const QString& Property, const QString& Format)
    : IObjectControl(*this, Property), FFormat(Format)
{
    setTextInteractionFlags(Qt::TextSelectableByMouse);
}

void TDVObjectLabel::RefreshFromObject()
{
    const QVariant Value = Binding().Read();
    const bool HasName = Value.metaType().flags() & QMetaType::IsEnumeration;
    setText(HasName ? Value.toString() : ValueToText(Value, Binding().EditType(), FFormat));
}

#pragma once

#include "Library/Controls/KeyedItems.h"

#include <functional>

struct TDialogControl;

// A word of a control's description, such as Password().
using TDialogWord = std::function<void(TDialogControl& Control)>;

// A line of a generated dialog: the property, its caption and, where needed, a number format, items to choose
// from and words for the rest. A truth becomes a check box, a date a date picker, a property with items a
// combo, any other an edit.
//
//     {"Discount", "Отстъпка %:", "0.00"},
//     {"Kind", "Вид:", TKeyItems{{"Свободни", 10}, {"НЗОК", 20}}},
//     {"GroupID", "Група:", ReadKeyItems(*OpenQuery("SELECT ID, NAME FROM ARTICLE_GROUP ORDER BY NAME"))},
//     {"Password", "Парола:", Password(), MaxLength(20)},
struct TDialogControl {
    template <typename... TWords>
    TDialogControl(const QString& Property, const QString& Caption, const TWords&... Words)
        : Property(Property), Caption(Caption)
    {
        (Add(Words), ...);
    }

    QString Property;
    QString Caption;
    QString Format;
    TKeyItems Items;
    int MaxLength = 0;     // no limit
    bool IsChoice = false; // also when there is nothing to choose
    bool IsPassword = false;
    bool IsReadOnly = false;
    bool IsEnabled = true;
    bool IsLabel = false;
    bool LooksAhead = false; // a date that is never the one just gone

    void Add(const QString& NewFormat) { Format = NewFormat; }
    void Add(const TKeyItems& NewItems)
    {
        Items = NewItems;
        IsChoice = true;
    }
    void Add(const TDialogWord& Word) { Word(*this); }
};

using TDialogControls = std::vector<TDialogControl>;

TDialogWord Password();
TDialogWord MaxLength(int Characters);
TDialogWord ReadOnly();
TDialogWord Disabled();
TDialogWord AsLabel();
TDialogWord LooksAhead();

// Something else that the user can do in a generated dialog: a button, unless it has no caption. The handler
// works on the object being edited; afterwards the dialog shows its new values.
struct TDialogAction {
    const char* Name;
    const char* Caption;
    const char* Shortcut;
    std::function<void()> Handler;
};

using TDialogActions = std::vector<TDialogAction>;

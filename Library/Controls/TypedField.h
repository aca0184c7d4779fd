#pragma once

#include "Library/Controls/EntryControl.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/forms/FocusMoves.h"

#include <QLineEdit>

// A field that shows one thing and takes orders for another: an article's number gives way to a scanned code,
// a customer's name to his card. What the user typed goes to OnTyped when he leaves, and the field shows
// again what it showed before, unless the handler has shown something new. Only when the connection to the
// database breaks does the typed text come back, to be taken once more.
class TTypedField : public TEntryControl<QLineEdit> {
public:
    explicit TTypedField(int MaxLength = 0)
    {
        if (MaxLength > 0)
            setMaxLength(MaxLength);
        // When the focus moves on just after a dialog, the window isn't active yet and the toolkit doesn't
        // tell the field.
        OnFocusMoved(*this, [this](QWidget* From, QWidget* To) {
            if (!From && To != this) {
                QFocusEvent Left(QEvent::FocusOut, Qt::OtherFocusReason);
                focusOutEvent(&Left);
            }
        });
    }

    std::function<void(const QString& Typed)> OnTyped;

    // What the user has begun to type stays.
    void Show(const QString& Text)
    {
        FShown = Text;
        if (!isModified() && text() != Text)
            Revert();
    }

    void Revert()
    {
        setText(FShown);
        if (hasFocus())
            selectAll();
    }

    // Shows a text that nobody knows, to be corrected. Whoever
    // leaves it as it is gives it up, and isn't asked again.
    void ShowUnknown(const QString& Typed)
    {
        setText(Typed);
        selectAll();
    }
    bool GiveUpUnknown() // false when there is no such text
    {
        const bool IsThere = !isModified() && text() != FShown.left(maxLength());
        if (IsThere)
            Revert();
        return IsThere;
    }

    void TakeTyped()
    {
        if (GiveUpUnknown() || !isModified())
            return;
        const QString Typed = text().trimmed();
        Revert();
        try {
            OnTyped(Typed);
        } catch (const EDatabaseError& Failure) {
            if (Failure.IsConnectionLost())
                Type(Typed);
            throw;
        }
    }

    // Sets the text as if the user had typed it.
    void Type(const QString& Text)
    {
        setText(Text);
        setModified(true);
        selectAll();
    }

    void Enter()
    {
        setFocus();
        selectAll();
    }

protected:
    void Leaving() override { TakeTyped(); }

private:
    QString FShown;
};

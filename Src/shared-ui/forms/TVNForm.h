#pragma once

#include "Library/Controls/ObjectBinding.h"
#include "Library/settings/FormStore.h"
#include "Platform/forms/Form.h"

// The base of every window of the program: it keeps its
// place, and binds its controls to the object that it edits.
class TTVNForm : public TForm {
    Q_OBJECT

public:
    using TForm::TForm;

protected:
    // Another workstation has changed something that this window may show.
    virtual void DatabaseChanged() {}
    bool event(QEvent* Event) override;

    void Edit(QObject& Object) { BindControls(*this, &Object); }

    // A card calls this once it is laid out and bound: then Esc asks before it drops what was entered.
    void AskBeforeDropping();
    virtual bool IsEntered() const;
    void CloseUnchanged(); // confirmed, but there is nothing to store
    bool CloseQuery(int& Result) override;

    TDVFormStore FormStore{*this};

private:
    bool FAsksBeforeDropping = false;
    bool FIsTouched = false;
};

#pragma once

#include "Library/dialogs/DVDialog.h"

class TDVOptions;

// Shows the settings object in a window and, when the user confirms, takes
// over what he has set. The program's dialog makes a form of its own,
// fills it in OptionsChanged or InitForm and reads it back in ApplyForm.
class TDVOptionsDialog : public TDVDialog {
public:
    TDVOptionsDialog() : TDVDialog("Options") {}

    void SetOptions(TDVOptions& Options);
    TDVOptions& Options() const { return *FOptions; }

protected:
    virtual void OptionsChanged() {}

private:
    TDVOptions* FOptions = nullptr;
};

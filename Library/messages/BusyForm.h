#pragma once

#include "Library/messages/MessageText.h"
#include "Platform/forms/Form.h"

#include <QPointer>

// A window that is seen while the main thread works. All others take no input as long as it shows, the user
// can't close it, and what it says appears at once. It goes with the object, also when the work raises.
class TBusyForm : public TForm {
    Q_OBJECT

public:
    explicit TBusyForm(const QString& Caption);
    ~TBusyForm() override;

    void Show();
    void Hide();
    void SetMessage(const QString& Text);

protected:
    void Refresh(); // paints, and lets the user press what the window has
    bool CloseQuery(int& Result) override { return false; }

    TMessageText* const FMessage;

private:
    QPointer<QWidget> FActive; // before this one came
};

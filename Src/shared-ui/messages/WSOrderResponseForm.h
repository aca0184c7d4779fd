#pragma once

#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/shared-ui/messages/SealedBrowser.h"

// Shows a text in HTML, such as the reply of a service. Nothing in it runs, is fetched or leads anywhere.
class TWSOrderResponseForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TSealedBrowser, wbResponse);
    ACTION(acPrint, "&Печат", "Ctrl+P");
    ACTION(acClose, "&Затвори", "Esc");

public:
    static void ShowResponse(const QString& Html, const QString& Caption = {});

private:
    using TTVNForm::TTVNForm;

    void acPrintExecute();
    void acCloseExecute() { CloseWith(mrCancel); }
};

#pragma once

#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/shared-ui/messages/SealedBrowser.h"

// A page of the maker's web server, without its pictures and forms. The system's browser shows it whole.
class TWhatsNewWebForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TSealedBrowser, wbWhatsNew);
    ACTION(acOpenInBrowser, "&Отвори в браузъра", "F3");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TWhatsNewWebForm(const QString& Caption, const QString& Address);

    void Fetch(const std::function<void()>& Seen = {}); // Seen is called once the page is there
    bool HasFailed() const { return FHasFailed; }

private:
    void acOpenInBrowserExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const QString FAddress;
    bool FHasFailed = false;
};

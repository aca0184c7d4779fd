#pragma once

#include "Src/shared-ui/messages/PopupMessage.h"

#include <QTimer>

// Another workstation wants to update the program: this one closes in half a minute, unless its user closes
// the note that says so.
class TUpdateRequest : public QObject {
    Q_OBJECT

public:
    explicit TUpdateRequest(QWidget& MainWindow);
    ~TUpdateRequest() override;

    void ShowUpdateRequestPopup(); // does nothing while the note is open

    QTimer tmrCloseTVN2;

signals:
    void CloseNow();

private:
    QWidget& FMainWindow;
    QPointer<TPopupFrm> FNote;
};

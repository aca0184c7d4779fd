#pragma once

#include "Src/maker/versions/Release.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>

// What version there is and what runs here. Where the database is, it can be installed at once.
class TNewVersionAvaialableForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLabel, imgOk);
    CONTROL(QLabel, lblCurrent);
    CONTROL(QLabel, lblNew);
    CONTROL(QLabel, lblDate);
    CONTROL(QLabel, UpdateLink);
    ACTION(acDownloadAndApply, "&Свали и приложи", "Ctrl+Return");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TNewVersionAvaialableForm(const TTVN2ReleaseVersionInfo& Release);

private:
    void acDownloadAndApplyExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const TTVN2ReleaseVersionInfo FRelease;
};

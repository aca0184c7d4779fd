#include "Src/maker/versions/NewVersionForm.h"

#include "Src/core/files/Downloads.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/maker/versions/Installer.h"

#include <QDesktopServices>
#include <QUrl>

TNewVersionAvaialableForm::TNewVersionAvaialableForm(const TTVN2ReleaseVersionInfo& Release)
    : TTVNForm("Проверка за нова версия"), FRelease(Release)
{
    imgOk->setText(Release.IsNewer() ? "Има нова версия." : "Работите с най-новата версия.");
    lblCurrent->setText("Текуща версия : " + VersionText(Release.Running));
    lblNew->setText("Актуална версия : " + VersionText(Release.Latest));
    lblDate->setText("Дата : " + Release.ReleaseDate);
    UpdateLink->setTextFormat(Qt::RichText);
    UpdateLink->setText("<a href=\"installer\">Кликни тук, за да свалиш последното обновяване</a>");
    const QUrl Installer(Release.InstallerAddress);
    UpdateLink->setVisible(Installer.scheme().startsWith("http") &&
                           !IsReachedInTheClear(Release.InstallerAddress));
    connect(UpdateLink, &QLabel::linkActivated, this, [this, Installer] {
        if (AppOptions->IsLocalDatabaseHost()) // an installer from the browser would leave the database behind
            acDownloadAndApply->Execute();
        else
            QDesktopServices::openUrl(Installer);
    });
    acDownloadAndApply->setVisible(AppOptions->IsLocalDatabaseHost());
    acDownloadAndApply->setEnabled(Release.Latest >= Release.Running && !Release.InstallerAddress.isEmpty());
    Lay({{imgOk}, {lblCurrent}, {lblNew}, {lblDate}, {UpdateLink}, {acDownloadAndApply, acClose}});
}

void TNewVersionAvaialableForm::acDownloadAndApplyExecute()
{
    if (DownloadAndStartUpdate(FRelease))
        CloseWith(mrOk);
}

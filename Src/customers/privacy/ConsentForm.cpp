#include "Src/customers/privacy/ConsentForm.h"

#include "Library/messages/WaitForm.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/customers/documents/OpenDocument.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>

namespace {

QFileInfo AgreementFile()
{
    return QFileInfo(QDir(TAppOptions::ProgramFolder()),
                     QFileInfo(GeneralOptions->GDPRAgreementFileName()).fileName());
}

QString FreeNumberedName(const QFileInfo& File)
{
    for (int Number = 1;; ++Number)
        if (const QString Name = File.dir().filePath(
                QString("%1(%2).%3").arg(File.completeBaseName(), QString::number(Number), File.suffix()));
            !QFile::exists(Name))
            return Name;
}

void RenameAgreement(const QString& From, const QString& To)
{
    if (!QFile::rename(From, To))
        throw EError(
            QString("Файлът „%1“ не може да бъде преименуван. Затворете го и опитайте отново.").arg(From));
}

} // namespace

void ShowGDPRAgreement()
{
    if (!AgreementFile().exists()) {
        if (!Confirm(
                "Не е открито локално копие на декларацията за съгласие за предоставяне на лични данни!\n"
                "Желаете ли да бъде изтеглено актуално копие на шаблонна бланка, предоставена от КВАРНЕЛ Фарма?"))
            return;
        DownloadGDPRAgreement("Възникна грешка при изтеглянето на актуално копие на декларацията!");
    }
    OpenDocument(AgreementFile().filePath());
}

void DownloadGDPRAgreement(const QString& Failure)
{
    const QFileInfo Target = AgreementFile();
    const QString Fetched = Target.filePath() + ".temp";
    TDVExecWaitForm Wait("Актуализиране на декларация...");
    Wait.Show();
    if (!DownloadURLToFile(GetChainHttpFolderURL() + "/x/gdpr/" + Target.fileName() + GetNoCacheURLSuffix(),
                           Fetched))
        throw EError(Failure);
    if (Target.exists())
        RenameAgreement(Target.filePath(), FreeNumberedName(Target));
    RenameAgreement(Fetched, Target.filePath());
}

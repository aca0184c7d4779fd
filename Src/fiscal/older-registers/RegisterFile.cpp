#include "Src/fiscal/older-registers/RegisterFile.h"

#include "Library/processes/Running.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QDir>

void TRegisterFile::Add(const QString& Record)
{
    FRecords += ToWin1251(Record);
}

void TRegisterFile::AddMIK(const QString& Record)
{
    FRecords += ToMik(Record);
}

void TRegisterFile::Save(const QString& FileName, TLastLine LastLine) const
{
    WriteFile(FileName, [&](QIODevice& File) {
        WriteAll(File, FRecords.join("\r\n") + (LastLine == Ended ? "\r\n" : ""));
    });
}

QString TicketFolder()
{
    const QString Folder = AppOptions->TicketFilePath();
    if (Folder.isEmpty() || !QFileInfo(Folder).isDir())
        throw EError("Посоченият в настройките път за запис на фискалните бонове е невалиден.\r\n" + Folder);
    return Folder + QDir::separator();
}

QString DriverFolder()
{
    return QDir::toNativeSeparators(QFileInfo(AppOptions->ExternalDriver()).absolutePath()) +
           QDir::separator();
}

QString Stotinki(Currency Amount, int Digits)
{
    return QString::number(ToCents(Amount).Units() / 100).rightJustified(Digits, '0');
}

QChar WorkstationDecimalSign()
{
    return QLocale().decimalPoint().front();
}

int AwaitRegisterDriver(const QString& ReceiptFile, const QStringList& Arguments, TWindowShow Show,
                        const QString& Folder)
{
    TProcess Driver;
    if (!Driver.Start(AppOptions->ExternalDriver(), Arguments, Show, Folder))
        FailRegisterDriver(ReceiptFile);
    {
        const TProgressMessage Progress("Отпечатване на фискален бон...");
        for (const QDeadlineTimer Patience(DriverPatience); !Driver.Wait(20) && !Patience.hasExpired();)
            QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }
    // The maker's program may be waiting for a register that nobody has switched on.
    if (Driver.IsRunning() &&
        !WaitForHidden(Driver, "Програмата на касовия апарат още не е приключила с бона.\n"
                               "Проверете дали апаратът е включен, свързан и с хартия.")) {
        QFile::remove(ReceiptFile);
        throw EDriverStopped("Програмата на касовия апарат е прекъсната.");
    }
    return Driver.ExitCode();
}

void RunRegisterDriver(const QString& ReceiptFile, const QStringList& Arguments, TWindowShow Show)
{
    if (AwaitRegisterDriver(ReceiptFile, Arguments, Show) != 0)
        FailRegisterDriver(ReceiptFile);
}

void FailRegisterDriver(const QString& ReceiptFile)
{
    QFile::remove(ReceiptFile);
    throw EError(QString("Драйверът %1 за касовия апарат не може да бъде стартиран!\r\n"
                         "Не може да бъде отпечатана касова бележка.")
                     .arg(AppOptions->ExternalDriver()));
}

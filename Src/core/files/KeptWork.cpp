#include "Src/core/files/KeptWork.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"

#include <QDir>

namespace {

constexpr int MostAtOnce = 50;

// "Delivery.rci", "Delivery 2.rci" ...
QString Numbered(const QFileInfo& File, int No)
{
    return No == 1
               ? File.filePath()
               : File.dir().filePath(
                     QString("%1 %2.%3").arg(File.completeBaseName(), QString::number(No), File.suffix()));
}

} // namespace

TKeptWork::TKeptWork(const QString& FileName, EFile First) : FFirstName(FileName), FFileName(FileName)
{
    FTimer.callOnTimeout([this] { SaveOrTellOnce(); });
    QDir().mkpath(QFileInfo(FileName).path());
    if (First == EFile::New || !HoldFirst(true))
        HoldFirst(false);
}

bool TKeptWork::HoldFirst(bool IsWaiting)
{
    for (int No = 1; No <= MostAtOnce; ++No)
        if (const QString Name = Numbered(QFileInfo(FFirstName), No);
            QFile::exists(Name) == IsWaiting && Hold(Name))
            return true;
    if (!IsWaiting)
        throw EError("Започнати са твърде много неща наведнъж. Първо приключете някое от тях.");
    return false;
}

// Work lasts for hours, so only the end of its owner frees a file. In a folder that takes no files nobody can
// keep anything, and the window opens all the same.
bool TKeptWork::Hold(const QString& FileName)
{
    FLock.emplace(FileName + ".lock");
    FLock->setStaleLockTime(0);
    if (!FLock->tryLock() && FLock->error() == QLockFile::LockFailedError)
        return false;
    FFileName = FileName;
    return true;
}

bool TKeptWork::IsWaiting() const
{
    return QFile::exists(FFileName);
}

bool TKeptWork::Resume(const QString& Question, const TTransfer& Read)
{
    if (!IsWaiting())
        return false;
    const int Answer = Question.isEmpty()
                           ? mrYes
                           : ConfirmYesNoCancel(Question + "\r\n\r\n„Не“ изтрива въведеното, „Отказ“ "
                                                           "го оставя за по-късно.");
    if (Answer == mrNo) {
        Drop();
        return false;
    }
    if (Answer != mrYes) {
        HoldFirst(false);
        return false;
    }
    try {
        Read(FFileName);
        return true;
    } catch (const EAbort&) {
        throw;
    } catch (const EDatabaseError&) { // the database failed, and not the file
        throw;
    } catch (const EError& Error) {
        PutAside(Error.Message());
        return false;
    }
}

void TKeptWork::PutAside(const QString& Why)
{
    const QString Aside = FFileName + N18Now().toString("'.'yyyyMMdd-HHmmss'.bad'");
    if (!QFile::rename(FFileName, Aside))
        throw EError("Незавършената работа във файла " + QDir::toNativeSeparators(FFileName) +
                     " не може да бъде прочетена. " + Why);
    ShowError("Незавършената работа не може да бъде прочетена. Файлът е запазен като\r\n" +
              QDir::toNativeSeparators(Aside) + "\r\n\r\n" + Why);
}

void TKeptWork::Begin(int Seconds, TTransfer Write)
{
    FWrite = std::move(Write);
    FKeeping.emplace([this] { Save(); });
    if (Seconds > 0)
        FTimer.start(std::chrono::seconds(Seconds));
}

void TKeptWork::Changed()
{
    if (FTimer.isActive())
        SaveOrTellOnce();
}

void TKeptWork::Save()
{
    if (FWrite)
        FWrite(FFileName);
}

bool TKeptWork::MayClose()
{
    try {
        Save();
        return true;
    } catch (const EError& Failure) {
        return ConfirmWithCare(
            "Въведеното не може да бъде запазено за по-късно и ще бъде изгубено при затварянето.\r\n" +
            Failure.Message() + "\r\n\r\nЖелаете ли да затворите въпреки това?");
    }
}

// A full disk shall not interrupt the work at each turn, nor may one message pile on another.
void TKeptWork::SaveOrTellOnce()
{
    FTimer.stop();
    Guarded([this] {
        try {
            Save();
            FIsFailureTold = false;
        } catch (const EError&) {
            if (!std::exchange(FIsFailureTold, true))
                throw;
        }
    });
    if (FKeeping)
        FTimer.start();
}

void TKeptWork::End()
{
    FTimer.stop();
    FKeeping.reset();
    FWrite = {};
}

void TKeptWork::Drop()
{
    End();
    if (QFile File(FFileName); File.exists() && !File.remove())
        ShowWarning("Файлът " + QDir::toNativeSeparators(File.fileName()) +
                    " не може да бъде изтрит. Не продължавайте работата от него.");
}

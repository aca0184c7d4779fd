#include "Src/core/DeliveryFiles.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"

#include <QPointer>

TDeliveryFilesWatch* DeliveryFilesWatch = nullptr;
std::function<void(const QString& PharmacyCode, std::function<void(const QStringList& Files)> Finished)>
    CheckDeliveryFiles;

static bool IsRunning = false;

bool IsDeliveryCheckRunning()
{
    return IsRunning;
}

TDeliveryFilesWatch::TDeliveryFilesWatch(QObject* Owner) : QObject(Owner)
{
    DeliveryFilesWatch = this;
    TimerAutoDeliveryFilesChecker.setInterval(900000);
    connect(&TimerAutoDeliveryFilesChecker, &QTimer::timeout, this, &TDeliveryFilesWatch::CheckNow);
}

TDeliveryFilesWatch::~TDeliveryFilesWatch()
{
    DeliveryFilesWatch = nullptr;
}

void TDeliveryFilesWatch::StartAutoDeliveryFilesChecker()
{
    CountCheck();
    TimerAutoDeliveryFilesChecker.start();
}

void TDeliveryFilesWatch::StopAutoDeliveryFilesChecker()
{
    TimerAutoDeliveryFilesChecker.stop();
    AppOptions->SetAutoOrderFilesCheckNo(0);
}

void TDeliveryFilesWatch::CountCheck()
{
    constexpr int ChecksOfOneDay = 96;
    const int Checks = AppOptions->AutoOrderFilesCheckNo();
    if (Checks > 0)
        AppOptions->SetAutoOrderFilesCheckNo(Checks >= ChecksOfOneDay ? 0 : Checks + 1);
}

void TDeliveryFilesWatch::CheckNow()
{
    if (AppOptions->AutoOrderFilesCheckNo() == 0 || !CheckDeliveryFiles)
        return StopAutoDeliveryFilesChecker();
    if (IsRunning)
        return;
    CountCheck();
    const QString Pharmacy =
        GetQueryValue("SELECT PHARMACY_CODE FROM SUPPLIER WHERE STICKER = 'LA'").toString();
    IsRunning = true;
    CheckDeliveryFiles(Pharmacy, [Self = QPointer(this)](const QStringList& Files) {
        IsRunning = false;
        if (!Self || Files.isEmpty())
            return;
        Self->StopAutoDeliveryFilesChecker();
        emit Self->Received(Files);
    });
}

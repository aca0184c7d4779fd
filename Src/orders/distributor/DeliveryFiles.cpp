#include "Src/orders/distributor/DeliveryFiles.h"

#include "Platform/forms/Background.h"
#include "Src/core/DeliveryFiles.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/files/ProgramFiles.h"
#include "Src/core/Messages.h"
#include "Src/orders/distributor/DeliveryFilesForm.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/distributor/DistributorTalk.h"
#include "Src/orders/Orders.h"

#include <QCoreApplication>
#include <QScopeGuard>
#include <QThread>

namespace {

struct TReceivedFiles {
    QStringList Names, Failures;
};

// Stores the files that the server hands out. One that can't be written doesn't keep the others from it. An
// answer that broke off may have held further ones, which is told.
TReceivedFiles SaveDeliveries(TDistributorServer& Server)
{
    TReceivedFiles Received;
    std::vector<TDistributorServer::TDocument> Files;
    try {
        Files = Server.Deliveries();
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        if (!Error.MayBeDone())
            throw;
        Received.Failures += "Отговорът на сървъра не беше получен докрай. " + Error.Message();
    }
    for (const TDistributorServer::TDocument& File : Files)
        try {
            WriteOrdersText(File.Name, File.Lines);
            Received.Names += File.Name;
        } catch (const EError& Error) {
            Received.Failures += Error.Message();
        }
    return Received;
}

void TellLost(const QStringList& Failures)
{
    if (!Failures.isEmpty())
        ShowError(
            "Възможно е да има файлове за автоматично завеждане, които не бяха получени и записани. Сървърът ги дава "
            "само веднъж: поискайте ги отново от КВАРНЕЛ.\r\n\r\n" +
            Failures.join("\r\n"));
}

// For a check for which nobody waits: only lost files are told.
QStringList TakeQuietly(TOutcome<TReceivedFiles> Files)
{
    TReceivedFiles Received;
    try {
        Received = Files.Take();
    } catch (const EError&) { // the next check may reach the server
    }
    TellLost(Received.Failures);
    return Received.Names;
}

// Fetches files in the background. This doesn't give way to the user's own exchange: files that are broken
// off on their way would be lost.
void Receive(const std::function<void(TOutcome<TReceivedFiles>)>& Finished)
{
    InBackground(
        qApp,
        [Server = TDistributorServer(ReadDistributorAccess())]() mutable { return SaveDeliveries(Server); },
        Finished);
}

// Fetches files while the user waits. If he gives that up, they still come, and he is told.
TReceivedFiles ReceiveInFront()
{
    struct TCheck {
        bool IsAwaited = true;
        std::optional<TOutcome<TReceivedFiles>> Files;
    };
    const auto Check = std::make_shared<TCheck>();
    const TDistributorTalk Talk("Свързване със сървъра за автоматични заявки...");
    const auto Leave = qScopeGuard([Check] { Check->IsAwaited = false; });
    Receive([Check](TOutcome<TReceivedFiles> Files) {
        if (Check->IsAwaited)
            Check->Files = std::move(Files);
        else if (const QStringList Names = TakeQuietly(std::move(Files));
                 !Names.isEmpty() && DeliveryFilesWatch)
            emit DeliveryFilesWatch->Received(Names);
    });
    for (; !Check->Files; QThread::msleep(10))
        Talk.Server.OnWaiting(true);
    return Check->Files->Take();
}

} // namespace

void CheckInternetOrder()
{
    const TReceivedFiles Received = ReceiveInFront();
    TellLost(Received.Failures);
    QStringList Names = Received.Names;
    if (Names.isEmpty() && !Received.Failures.isEmpty())
        return;
    if (Names.isEmpty()) {
        Names = ListDeliveryFiles();
        if (Names.isEmpty()) {
            ShowInfo("Не са намерени файлове за автоматично завеждане. \r\n\r\n"
                     "Ако сте изпратили заявка за доставка, то може би\r\n"
                     "тя все още не е обработена от манипулантите на КВАРНЕЛ.\r\n"
                     "Моля изчакайте известно време и опитайте отново.");
            return;
        }
        if (!Confirm(
                "Не са намерени текущо-обработени заявки на сървъра на КВАРНЕЛ, \r\n"
                "но на Вашия компютър има вече получени и незаведени фактури.\r\nЖелаете ли да ги заведете?"))
            return;
    }
    if (DeliveryFilesWatch && DeliveryFilesWatch->TimerAutoDeliveryFilesChecker.isActive())
        DeliveryFilesWatch->StopAutoDeliveryFilesChecker();
    OfferReceivedFiles(GetDistributorSupplierID(), Names, {});
}

void OfferWaitingDeliveryFiles()
{
    const QStringList Names = ListDeliveryFiles();
    if (Names.isEmpty())
        ShowInfo("Всички получени файлове са вече заведени.");
    else
        OfferReceivedFiles(GetDistributorSupplierID(), Names, {});
}

void CheckDeliveriesInBackground(const QString&,
                                 const std::function<void(const QStringList& Files)>& Finished)
{
    Receive([Finished](TOutcome<TReceivedFiles> Files) { Finished(TakeQuietly(std::move(Files))); });
}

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

namespace {

// The server has them no longer: one that can't be written doesn't keep the others from it.
QStringList SaveDeliveries(TDistributorServer& Server)
{
    QStringList Names;
    QString Failure;
    for (const TDistributorServer::TDocument& File : Server.Deliveries())
        try {
            WriteOrdersText(File.Name, File.Lines);
            Names += File.Name;
        } catch (const EError& Error) {
            Failure = Error.Message();
        }
    if (Names.isEmpty() && !Failure.isEmpty())
        throw EError(Failure);
    return Names;
}

} // namespace

void CheckInternetOrder()
{
    QStringList Names;
    {
        TDistributorTalk Talk("Свързване със сървъра за автоматични заявки...");
        Names = SaveDeliveries(Talk.Server);
        Talk.Server.OnStep(QString("Получени са %1 файла за автоматично завеждане.").arg(Names.size()));
    }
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
    // Without giving way to the user: what is broken off on its way here would be lost.
    InBackground(
        qApp,
        [Server = TDistributorServer(ReadDistributorAccess())]() mutable { return SaveDeliveries(Server); },
        [Finished](auto Files) {
            QStringList Names;
            try {
                Names = Files.Take();
            } catch (const EError&) { // the next check may reach the server
            }
            Finished(Names);
        });
}

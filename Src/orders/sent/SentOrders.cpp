#include "Src/orders/sent/SentOrders.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/distributor/DistributorFile.h"

#include <QDir>

namespace {

QString ReadStatus(const QString& OrderName)
{
    const QString Path = OrderFilePath(CompanionOf(OrderName, "_STATUS.TXT"));
    if (!QFile::exists(Path))
        return {};
    return FromWin1251(ReadFile(Path)).split("\r\n", Qt::SkipEmptyParts).join(' ');
}

} // namespace

std::vector<TSentOrder> ListSentOrders(QDate From, QDate To, int Store)
{
    std::vector<TSentOrder> Orders;
    for (const QFileInfo& File : QDir(TAppOptions::OrdersFolder()).entryInfoList({"*.lib"}, QDir::Files)) {
        const QString Name = File.fileName();
        const QDate Day = File.lastModified().date();
        if (IsProformaFile(Name) || Day < From || Day > To ||
            (Store != 0 && Store != StoreID(StoreOfOrderFile(Name))))
            continue;
        Orders.push_back({.Name = Name,
                          .SentAt = File.lastModified(),
                          .Status = ReadStatus(Name),
                          .HasRefusals = QFile::exists(OrderFilePath(CompanionOf(Name, "_OTKAZI.TXT")))});
    }
    return Orders;
}

void KeepOrderStatus(const QString& OrderName, const QString& Status)
{
    WriteOrdersText(CompanionOf(OrderName, "_STATUS.TXT"), {Status});
}

QStringList DeleteSentOrder(const QString& OrderName)
{
    if (!QFile::remove(OrderFilePath(OrderName)))
        throw EError("Грешка при изтриване на файла на заявката!");
    QStringList Failures;
    for (const auto& [Ending, Failure] : std::initializer_list<std::pair<const char*, const char*>>{
             {"_OTKAZI.TXT", "Грешка при изтриване на файла с откази към заявката!"},
             {"_PROFORMA.TXT", "Грешка при изтриване на файла към проформа фактурата към заявката!"},
             {"_STATUS.TXT", "Грешка при изтриване на файла със статус на заявката!"}}) {
        const QString Path = OrderFilePath(CompanionOf(OrderName, Ending));
        if (QFile::exists(Path) && !QFile::remove(Path))
            Failures += Failure;
    }
    return Failures;
}

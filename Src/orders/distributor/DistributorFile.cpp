#include "Src/orders/distributor/DistributorFile.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/distributor/DistributorServer.h"

#include <QDir>

#include <algorithm>

namespace {

constexpr char GoodsRecord[] = "011";

// Makes a record. A field must neither end it nor shift the others.
QString Record(const QString& No, const QStringList& Fields)
{
    QString Line = No;
    for (QString Field : Fields)
        Line += '\t' + Field.replace('\t', ' ').replace('\r', ' ').replace('\n', ' ');
    return FromWin1251(
        ToWin1251(Line)); // signs that the alphabet lacks become the same in the file and at the server
}

QString OrNothing(int ID)
{
    return ID > 0 ? QString::number(ID) : QString();
}

QString StoreLetter(TDeliveryKind Store)
{
    return Store == dkNZOK ? "K" : "S";
}

} // namespace

QString OrderFilePath(const QString& Name)
{
    const QDir Folder(TAppOptions::OrdersFolder());
    if (!Folder.mkpath("."))
        throw EError("Файл " + QDir::toNativeSeparators(Folder.filePath(Name)) +
                     " не може да бъде създаден!");
    return Folder.filePath(Name);
}

QString NewOrderFileName(TDeliveryKind Store, bool IsProforma)
{
    const QString Kind = StoreLetter(Store) + (IsProforma ? "P" : "");
    for (QDateTime At = N18Now();; At = At.addSecs(1)) {
        const QString Name = At.toString("yyMMdd") + Kind + At.toString("hhmmss") + ".lib";
        if (!QFile::exists(OrderFilePath(Name)))
            return Name;
    }
}

QStringList OrderRecords(const TInternetOrder& Order, const TOrderingPharmacy& Pharmacy)
{
    const bool IsFund = Order.Params.Store == dkNZOK;
    QStringList Records = {
        Record("001", {Pharmacy.Name}),
        Record("002", {Pharmacy.Address}),
        Record("003", {Pharmacy.Phone}),
        Record("004", {Pharmacy.MOL}),
        Record("005", {Pharmacy.ManagerEGN}),
        Record("006", {Pharmacy.PharmacyNo}),
        Record("007", {Pharmacy.Licence}),
        Record("008", {Pharmacy.TaxNo}),
        Record("009", {Pharmacy.Bulstat}),
        Record("010", {IsFund            ? "2"
                       : Order.DueRebate ? "3"
                                         : "1",
                       QString::number(Order.PaymentAfterDays)}),
        Record("012", {QString::number(Pharmacy.CustomerCode)}),
    };
    if (Order.Delivery)
        Records += Record("013", {Order.Delivery->toString("dd.MM.yyyy hh:mm")});
    if (!Order.SpecialFormNo.isEmpty())
        Records += Record("014", {Order.SpecialFormNo});
    if (Order.DueRebate)
        Records += Record("015", {Order.DueRebate->From.toString("dd.MM.yyyy"),
                                  Order.DueRebate->To.toString("dd.MM.yyyy"), "0"});
    for (const TOrderLine& Line : Order.Lines()) {
        if (Line.Offer.Code.isEmpty())
            continue;
        QStringList Fields = {Line.Offer.Code, Line.Article.NZOKCode, Line.Offer.Name,
                              QString::number(Line.Ordered)};
        if (Order.Orders.size() == 1 || Order.IsProforma) // one of several orders goes without its promotions
            Fields += {OrNothing(Line.Action), OrNothing(Line.TargetAction), ""};
        Records += Record(GoodsRecord, Fields);
    }
    return Records;
}

void WriteOrdersText(const QString& Name, const QStringList& Lines)
{
    WriteFile(OrderFilePath(Name), [&](QIODevice& File) {
        for (const QString& Line : Lines)
            WriteAll(File, ToWin1251(Line) + "\r\n");
    });
}

std::vector<TFiledLine> ReadOrderFile(const QString& Name)
{
    std::vector<TFiledLine> Lines;
    for (const QString& Line : FromWin1251(ReadFile(OrderFilePath(Name))).split("\r\n")) {
        const QStringList Fields = Line.split('\t');
        if (Fields[0] != GoodsRecord)
            continue;
        bool IsCode = false, IsNumber = false;
        Fields.value(1).trimmed().toInt(&IsCode);
        const int Ordered = Fields.value(4).trimmed().toInt(&IsNumber);
        if (!IsCode || !IsNumber)
            throw EError("Грешка при прочитане на данните от заявката!\r\n" + Name + ": " + Line.left(200));
        Lines.push_back({Fields[1].trimmed(), Fields[2].trimmed(), Fields[3].trimmed(), Ordered});
    }
    return Lines;
}

// False for orders that were made for other sites of the chain: they lie in the same folder.
static bool IsOurs(const QString& Name, int CustomerCode)
{
    const QString Text = FromWin1251(ReadFile(OrderFilePath(Name)));
    return !Text.contains("\r\n012\t") || Text.contains(QString("\r\n012\t%1\r\n").arg(CustomerCode));
}

std::vector<TEarlierLine> ReadOrderedToday(TDeliveryKind Store, const QString& ExceptFile)
{
    const int Us = ReadDistributorAccess().Pharmacy.CustomerCode;
    std::vector<TEarlierLine> Ordered;
    const QString Mask = N18Now().toString("yyMMdd") + '*' + StoreLetter(Store) + "*.lib";
    for (const QString& Name : QDir(TAppOptions::OrdersFolder()).entryList({Mask}, QDir::Files)) {
        if (IsProformaFile(Name) || Name == ExceptFile || !IsOurs(Name, Us))
            continue;
        for (const TFiledLine& Line : ReadOrderFile(Name)) {
            const auto Known = std::ranges::find(Ordered, Line.Code, &TEarlierLine::Code);
            if (Known == Ordered.end())
                Ordered.push_back({Line.Code, Line.Name, Line.Ordered});
            else
                Known->Ordered += Line.Ordered;
        }
    }
    return Ordered;
}

bool IsProformaFile(const QString& Name)
{
    return Name.contains('P', Qt::CaseInsensitive);
}

TDeliveryKind StoreOfOrderFile(const QString& Name)
{
    return Name.contains('S') ? dkFreeSale : dkNZOK;
}

QString CompanionOf(const QString& OrderName, const QString& Ending)
{
    return OrderName.chopped(4) + Ending;
}

QString DecodeRefusals(const QByteArray& Bytes)
{
    const auto Count = [&](uchar From, uchar To) {
        return std::ranges::count_if(Bytes, [=](uchar Byte) { return Byte >= From && Byte <= To; });
    };
    const auto LettersOfMik = Count(0x80, 0xBF), LettersOfWindows = Count(0xC0, 0xFF);
    return LettersOfMik > LettersOfWindows ? FromMik(Bytes) : FromWin1251(Bytes);
}

QString ReadRefusals(const QString& OrderName)
{
    const QString Path = OrderFilePath(CompanionOf(OrderName, "_OTKAZI.TXT"));
    return QFile::exists(Path) ? DecodeRefusals(ReadFile(Path)) : QString();
}

void WriteRefusalsBeside(const QString& OrderPath, const QString& RefusalsPath)
{
    const QFileInfo Order(OrderPath);
    if (RefusalsPath.isEmpty() || !Order.fileName().startsWith("O_"))
        return;
    const QByteArray AsReceived = ReadFile(RefusalsPath);
    WriteFile(Order.dir().filePath("R_" + Order.fileName().mid(2)),
              [&](QIODevice& File) { WriteAll(File, AsReceived); });
}

#include "Bench/under-fire/Register.h"

#include "Bench/under-fire/Goods.h"
#include "Platform/files/Files.h"

namespace {

const QStringList Makes{"eltrade", "datecs", "datecs-keypad", "daisy", "tremol", "datecs-x"};

QString JournalFile(const QString& Folder)
{
    return Folder + "/journal";
}

} // namespace

TRegister::TRegister(int Till, const QString& Folder)
    : FDevice(MakeSimulatedDevice(Makes[DeviceTypeOf(Till) - 1])), FJournal(JournalFile(Folder))
{
    Check(FJournal.open(QFile::Append | QFile::Unbuffered), "The journal can't be written");
    FDevice->SerialNumber = SerialNumberOf(Till);
    FDevice->Till.OnPaper = [this](const QString&) { WriteJournal(); };
    FTerminal.BaudRate = 115200;
    FServing = std::thread([this] { FTerminal.Serve(*FDevice); });
}

TRegister::~TRegister()
{
    FTerminal.Stop();
    FServing.join();
}

void TRegister::WriteJournal()
{
    const TTill& Till = FDevice->Till;
    if (std::exchange(FWritten, Till.Receipts().size()) == Till.Receipts().size())
        return;
    const TTill::TReceipt& Receipt = Till.Receipts().back();
    const Currency Tokens = Receipt.TaxGroups.size() == 2 ? Receipt.TaxGroups.last() : Currency();
    FJournal.write(QString("%1;%2;%3;%4\n")
                       .arg(Tokens.Units() / TokenPrice.Units())
                       .arg(Receipt.Total.Units())
                       .arg(Till.DocumentNo())
                       .arg(Receipt.UNP)
                       .toUtf8());
}

int DeviceTypeOf(int Till)
{
    return Till % int(Makes.size()) + 1;
}

QString SerialNumberOf(int Till)
{
    return QString("DT%1").arg(100'000 + Till);
}

QList<TJournalEntry> ReadJournal(const QString& Folder)
{
    QList<TJournalEntry> Entries;
    QByteArrayList Lines = ReadFile(JournalFile(Folder)).split('\n');
    Lines.removeLast(); // the last line may be incomplete
    for (const QByteArray& Line : Lines) {
        const QByteArrayList Fields = Line.split(';');
        Entries.append(
            {Fields[0].toInt(), Currency::FromUnits(Fields[1].toLongLong()), Fields[2].toInt(), Fields[3]});
    }
    return Entries;
}

bool HasReceipt(const QString& Folder, const QString& UNP, int Customer)
{
    return std::ranges::any_of(ReadJournal(Folder), [&](const TJournalEntry& Receipt) {
        return KeyOfSale(Receipt.UNP, Receipt.Customer) == KeyOfSale(UNP, Customer);
    });
}

QString KeyOfSale(const QString& UNP, int Customer)
{
    return UNP.isEmpty() ? QString("of customer %1").arg(Customer) : UNP;
}

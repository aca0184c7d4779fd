#include "Src/fiscal/receipts/PaymentMapping.h"

#include "Library/texts/Splitting.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/fiscal/FiscalDeviceSettings.h"

#include <QFile>

namespace {

QString GetPaymentMappingFileName()
{
    return FDProgramFolder() + "/fd_mapping.txt";
}

int MappingNumber(const QString& Field)
{
    bool IsNumber = false;
    const int Number = Field.toInt(&IsNumber);
    return IsNumber ? Number : -1;
}

} // namespace

TPaymentMappings TPaymentMappings::Load()
{
    TPaymentMappings Mappings;
    QFile File(GetPaymentMappingFileName());
    if (!File.open(QIODevice::ReadOnly))
        return Mappings;
    for (const QString& Line : FromWin1251(File.readAll()).remove('\t').remove('\r').split('\n')) {
        const QStringList Fields = SplitQuotedTextToList(Line, ";");
        const int Type = MappingNumber(Fields.value(0)), Index = MappingNumber(Fields.value(1));
        if (Type >= 0 && Index >= 0)
            Mappings.Items += TFDPaymentTypeMapping{TPaymentType(Type), Index, Fields.value(2)};
    }
    return Mappings;
}

void TPaymentMappings::Save() const
{
    QString Lines;
    for (const auto& [PaymentType, DeviceIndex, Text] : Items)
        Lines +=
            QString("%1;%2;%3\r\n").arg(int(PaymentType)).arg(DeviceIndex).arg(QString(Text).remove(';'));
    WriteFile(GetPaymentMappingFileName(), [&](QIODevice& File) { WriteAll(File, ToWin1251(Lines)); });
}

const TFDPaymentTypeMapping* TPaymentMappings::Find(TPaymentType PaymentType) const
{
    const auto Found = std::ranges::find(Items, PaymentType, &TFDPaymentTypeMapping::PaymentType);
    return Found == Items.end() ? nullptr : &*Found;
}

int TPaymentMappings::GetDevicePaymentIndex(int Default, TPaymentType PaymentType) const
{
    const TFDPaymentTypeMapping* Mapping = Find(PaymentType);
    return Mapping ? Mapping->DeviceIndex : Default;
}

QString TPaymentMappings::GetDevicePaymentText(const QString& Default, int MaxLength,
                                               TPaymentType PaymentType) const
{
    const TFDPaymentTypeMapping* Mapping = Find(PaymentType);
    return Mapping ? (Mapping->Text.isEmpty() ? Default : Mapping->Text).left(MaxLength) : Default;
}

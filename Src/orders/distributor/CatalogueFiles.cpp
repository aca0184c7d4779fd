#include "Src/orders/distributor/CatalogueFiles.h"

#include "Library/exchange/SizedPacking.h"
#include "Library/exchange/XMLText.h"
#include "Library/exchange/ZlibStreams.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/CommandLine.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/distributor/DistributorTalk.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QBuffer>
#include <QDir>
#include <QRegularExpression>

namespace {

struct TCatalogueFile {
    const char* Command;
    QStringList Names; // when there are several, the answer holds their sections one behind the other
};
const std::vector<TCatalogueFile> CatalogueFiles = {
    {"TPriceListCommand", {"VERMAKCust.XML"}},
    {"TActionSaleListCommand", {"VERMAKASale.XML"}},
    {"TArticleTargetActionListCommand", {"ArticleTargetAction.XML"}},
    {"TProducerListCommand", {"OrvelProducer.XML"}},
    {"TTargetActionListCommand", {"TargetAction.XML", "TargetActionItem.XML", "TargetActionRabat.XML"}},
};

void WriteBesideProgram(const QString& Name, const std::function<void(QIODevice&)>& Write)
{
    WriteFile(QDir(TAppOptions::ProgramFolder()).filePath(Name), Write);
}

void Unpack(QByteArray Packed, const QString& Name)
{
    constexpr qint32 MostBytes = 512 << 20;
    QBuffer Source(&Packed);
    Source.open(QIODevice::ReadOnly);
    if (ReadInt32(Source) > MostBytes)
        throw EPackedData();
    Source.seek(0);
    WriteBesideProgram(Name, [&](QIODevice& File) { DecompressStreamSized(Source, File); });
}

void Save(const TComponent& Reply, const QStringList& Names)
{
    QByteArray Data = Reply["Data"].toByteArray();
    if (Reply.Values.contains("ArticleList") || !Reply.Values.contains("Data")) {
        WriteBesideProgram(Names[0], [&](QIODevice& File) {
            for (const QString& Line : Reply["ArticleList"].toStringList())
                WriteAll(File, ToWin1251(Line) + "\r\n");
        });
        return;
    }
    if (Names.size() == 1)
        return Unpack(Data, Names[0]);
    QBuffer Sections(&Data);
    Sections.open(QIODevice::ReadOnly);
    for (const QString& Name : Names)
        Unpack(ReadExactly(Sections, ReadInt32(Sections)), Name);
}

struct TServerSettings {
    QString Address;
    int CustomerCode = 0;
};

// Nothing when the server doesn't tell both address and code.
std::optional<TServerSettings> AskServerSettings()
{
    TDistributorTalk Talk("Свързване със сървъра...");
    const QString Rows = FromWin1251(Talk.Server.Ask("TReDirectOrderSettingsCommand")["Data"].toByteArray());
    QHash<QString, QString> Found;
    for (const QString& Row : Rows.split("</ROW>"))
        Found[GetXMLTagText(Row, "VAR_NAME").toLower()] = GetXMLTagText(Row, "VAR_VALUE").trimmed();
    bool IsNumber = false;
    const TServerSettings Settings{Found["internetaddress"], Found["customercode"].toInt(&IsNumber)};
    static const QRegularExpression HostName("^[A-Za-z0-9]([A-Za-z0-9.-]{0,198}[A-Za-z0-9])?$");
    return IsNumber && Settings.CustomerCode > 0 && HostName.match(Settings.Address).hasMatch()
               ? std::optional(Settings)
               : std::nullopt;
}

} // namespace

void RefreshOrderServerSettings()
{
    static QString Declined;
    std::optional<TServerSettings> Told;
    try {
        Told = AskServerSettings();
    } catch (const EAbort&) {
        throw;
    } catch (const EError&) { // the stored settings stay
    }
    if (!Told || StartValues.IsOrderMode)
        return;
    const QString Own = GeneralOptions->AUTOMATIC_ORDER_ADDRESS();
    const bool TakesAddress =
        Told->Address != Own && Told->Address != Declined &&
        Confirm(QString("Сървърът за заявки съобщава, че се премества на адрес %1 (досега %2).\r\n"
                        "Паролата на аптеката ще се изпраща на новия адрес.\r\nЖелаете ли да го приемете?")
                    .arg(Told->Address, Own));
    if (!TakesAddress)
        Declined = Told->Address;
    if (!TakesAddress && Told->CustomerCode == ReadDistributorAccess().Pharmacy.CustomerCode)
        return;
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE SUPPLIER SET PHARMACY_CODE = :CODE WHERE STICKER = 'LA'",
                {{"CODE", Told->CustomerCode}});
        if (TakesAddress)
            ExecSQL("UPDATE COMPANY_DATA SET AUTOMATIC_ORDER_ADDRESS = :ADDRESS",
                    {{"ADDRESS", Told->Address}});
    });
    GeneralOptions->Load();
}

void DownloadCatalogueFiles()
{
    RefreshOrderServerSettings();
    TDistributorTalk Talk("Сваляне на номенклатура...");
    Talk.Server.Login(); // the catalogue is asked from the server that answers this
    Talk.Server.OnStep("Получаване на данни за номенклатура...");
    for (const TCatalogueFile& File : CatalogueFiles)
        Save(Talk.Server.Ask(File.Command, {}, ETimes::Once, Talk.Server.Access().CatalogueTimeout),
             File.Names);
}

#include "Src/e-prescriptions/messages/NHISCodes.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/e-prescriptions/messages/NHISMessages.h"
#include "Src/WS/gateway/HealthSystemCalls.h"

#include <QFile>
#include <QTemporaryDir>

namespace {

TNHISXml FetchNomenclature(const QString& Name, const QString& SenderID)
{
    const QTemporaryDir Folder;
    QFile File(Folder.filePath(Name + ".xml"));
    const TNHISXml Request = BuildNHISNomenclatureRequest(Name, SenderID);
    GetTVNConnectNhisCLData(Request.MessageType(), Request.ToText(), File.fileName());
    try {
        return TNHISXml(TXMLDocument::FromBytes(File.open(QFile::ReadOnly) ? File.readAll() : QByteArray()));
    } catch (const EXMLError&) {
        throw EGateway("Отговорът на НЗИС не може да бъде прочетен. Опитайте отново.");
    }
}

} // namespace

QString TranslateNHISCode(TNHISNomenclature Nomenclature, const QString& Code, int Column)
{
    const QString Text = GetQueryValue(QString("SELECT FIRST 1 DATA%1 FROM %2 WHERE KEY_DATA = :CODE")
                                           .arg(Column)
                                           .arg(NHISNomenclatures[Nomenclature].Table()),
                                       {{"CODE", TrimTruncate(Code, 10)}})
                             .toString();
    return Text.isEmpty() ? Code : Text;
}

int DownloadNHISNomenclature(TNHISNomenclature Nomenclature, const QString& SenderID)
{
    const TNHISNomenclatureInfo& Info = NHISNomenclatures[Nomenclature];
    const TNHISXml Answer = FetchNomenclature(Info.Name, SenderID);
    if (Answer.IsRefusal())
        throw EGateway(Answer.GetErrorsText());
    const QList<TNHISCode> Codes = ReadNHISNomenclature(Answer);
    if (Codes.isEmpty())
        throw EGateway("Отговорът на НЗИС не съдържа номенклатурата. Досегашната е запазена.");

    const QString Insert = "INSERT INTO " + Info.Table() + " VALUES (:CODE, :ENGLISH, :NAME" +
                           (Info.HasFundCode ? ", :FUND)" : ")");
    ChangeDatabase({lkBarcodes}, [&] {
        ExecSQL("DELETE FROM " + Info.Table());
        for (const TNHISCode& Code : Codes) {
            TParams Values{{"CODE", TrimTruncate(Code.Key, 50)},
                           {"ENGLISH", TrimTruncate(Code.EnglishName, 500)},
                           {"NAME", TrimTruncate(Code.Name, 500)}};
            if (Info.HasFundCode)
                Values.append({"FUND", TrimTruncate(Code.FundCode, 500)});
            ExecSQL(Insert, Values);
        }
    });
    return int(Codes.size());
}

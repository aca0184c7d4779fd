#include "Src/partners/agency/ReportFile.h"

#include "Platform/files/Files.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/partners/agency/AgencyReport.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

namespace {

QString CleanSespaExportValue(QString Value)
{
    if (Value.isEmpty() || Value == "*******")
        return "0";
    return Value.remove('\r').remove('\n').replace('\t', ' ');
}

QString ExportedMoment(const QDateTime& Moment)
{
    return Moment.toString("yyyy-MM-ddTHH:mm:ss.zzzZ").replace(".000Z", "Z").remove("T00:00:00Z");
}

} // namespace

void ExportSespaReportFile(const TSespaPeriod& Period, const QString& FileName)
{
    TProgressMessage Progress("Генериране на файл за отчет към СЕСПА ...");
    const QString Actor = SespaActorRegNo();
    QStringList Columns{"p_actor_reg_no", "p_report_date", "p_drug_code",     "p_batch_no",
                        "p_quantity",     "p_trn_type",    "p_recipient_code"};
    if (GeneralOptions->WholeSalerMode())
        Columns << "p_country";
    const auto Rows = OpenQuery(R"(
        SELECT *
        FROM SP_SPR_SESPA_PERIOD_REPORT(:FROM_DATE, :TO_DATE, :DEL_TYPE_ID, :TRADE_OBJECT_TYPE)
        WHERE P_TRANSACTION_TYPE <> 0
        ORDER BY P_REPORT_DATE)",
                                SespaParams(Period));
    const int Count = Rows->RowCount();
    constexpr int Packet = 500;
    WriteFile(FileName, [&](QIODevice& File) {
        WriteAll(File, Columns.join('\t').toUtf8() + "\r\n");
        for (int Row = 0; Row < Count; ++Row) {
            if (Row % Packet == 0)
                Progress.SetDetail(Format("Експортиране на пакет %d/%d (%d%%)",
                                          {Row, Count, int(qint64(Row) * 100 / Count)}));
            const auto Value = [&](const char* Column) { return Rows->Value(Row, Column); };
            const double Packs = Value("P_QUANTITY").toDouble() / qMax(1, Value("ATOMIC_FACTOR").toInt());
            QStringList Values{Actor,
                               ExportedMoment(Value("P_REPORT_DATE").toDateTime()),
                               Value("P_DRUG_CODE").toString(),
                               Value("P_BATCH_NO").toString(),
                               QString::number(Packs, 'f', 5),
                               Value("P_TRANSACTION_TYPE").toString(),
                               Value("P_RECIPIENT_CODE").toString(),
                               Value("P_COUNTRY").toString()};
            Values.resize(Columns.size());
            for (qsizetype At = 1; At < Values.size(); ++At)
                Values[At] = CleanSespaExportValue(Values[At]);
            WriteAll(File, Values.join('\t').toUtf8() + "\r\n");
        }
    });
}

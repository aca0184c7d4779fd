#include "Platform/db/DatabaseService.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/db/FirebirdApi.h"
#include "Platform/values/CodePages.h"

#include <QtEndian>
#include <QThread>

namespace {

// Inside a request a text has two bytes of length and a number four of its own.
QByteArray Text(char Tag, const QString& Value)
{
    const QByteArray Bytes = Value.toUtf8();
    QByteArray Result(3, Tag);
    qToLittleEndian(static_cast<quint16>(Bytes.size()), Result.data() + 1);
    return Result + Bytes;
}

QByteArray Number(char Tag, quint32 Value)
{
    QByteArray Result(5, Tag);
    qToLittleEndian(Value, Result.data() + 1);
    return Result;
}

} // namespace

TDatabaseService::TDatabaseService(const QString& Host, const QString& User, const QString& Password)
    : FAddress((Host.isEmpty() ? "service_mgr" : Host + ":service_mgr").toUtf8())
{
    Fb::TParameterBlock Login{isc_spb_version, isc_spb_current_version};
    Login.Add(isc_spb_user_name, User.toUtf8());
    if (!Password.isEmpty())
        Login.Add(isc_spb_password, Password.toUtf8());
    FLogin = Login.Bytes();
}

void TDatabaseService::SetForcedWrites(const QString& File, bool On)
{
    QByteArray Mode(2, isc_spb_prp_write_mode);
    Mode[1] = static_cast<char>(On ? isc_spb_prp_wm_sync : isc_spb_prp_wm_async);
    Run(QByteArray(1, isc_action_svc_properties) + Text(isc_spb_dbname, File) + Mode, {});
}

void TDatabaseService::Backup(const QString& File, const QString& BackupFile, const TLine& Progress)
{
    Run(QByteArray(1, isc_action_svc_backup) + Text(isc_spb_dbname, File) +
            Text(isc_spb_bkp_file, BackupFile) + QByteArray(1, isc_spb_verbose),
        Progress);
}

void TDatabaseService::Restore(const QString& BackupFile, const QString& File, const TLine& Progress)
{
    Run(QByteArray(1, isc_action_svc_restore) + Text(isc_spb_bkp_file, BackupFile) +
            Text(isc_spb_dbname, File) + Number(isc_spb_options, isc_spb_res_create) +
            QByteArray(1, isc_spb_verbose),
        Progress);
}

void TDatabaseService::Run(const QByteArray& Request, const TLine& Progress)
{
    // A connection of its own for each piece of work: one that failed stays busy for a moment.
    Fb::TStatus Status;
    const Fb::TRef<Fb::IService> Service(Fb::Provider().attachServiceManager(
        &Status, FAddress.constData(), static_cast<unsigned>(FLogin.size()),
        reinterpret_cast<const unsigned char*>(FLogin.constData())));
    Service->start(&Status, static_cast<unsigned>(Request.size()),
                   reinterpret_cast<const unsigned char*>(Request.constData()));
    const auto Ask = [&](unsigned char Wanted, auto& Answer) {
        Service->query(&Status, 0, nullptr, 1, &Wanted, sizeof Answer, Answer);
        return Answer[0] == Wanted ? Answer + 1 : nullptr;
    };
    unsigned char Answer[4096];
    while (const unsigned char* Line = Ask(isc_info_svc_line, Answer)) {
        const int Length = qFromLittleEndian<quint16>(Line);
        if (Length == 0)
            break;
        if (Progress)
            Progress(QString::fromUtf8(reinterpret_cast<const char*>(Line) + 2, Length).trimmed());
    }
    // It goes on after its last line, and may tell only then that it failed.
    while (const unsigned char* Running = Ask(isc_info_svc_running, Answer)) {
        if (qFromLittleEndian<quint32>(Running) == 0)
            break;
        QThread::msleep(5);
    }
}

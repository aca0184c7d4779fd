#include "Platform/db/DatabaseError.h"

#include "Platform/db/FirebirdApi.h"
#include "Platform/values/CodePages.h"

#include <algorithm>

namespace {

struct TAdvice {
    ISC_STATUS Code;
    const char* Sentence;
};

// The causes that somebody in the pharmacy can mend. The first that occurs in the server's answer holds.
constexpr TAdvice Advices[] = {
    {isc_login, "Името или паролата за базата данни са грешни. Проверете ги в локалните настройки."},
    {isc_bad_db_format, "Файлът не е база данни. Проверете папката в локалните настройки."},
    {isc_wrong_ods, "Базата данни е направена с друга версия на сървъра."},
    {isc_network_error,
     "Няма връзка със сървъра на базата данни. Проверете дали компютърът му работи и мрежата."},
    {isc_net_read_err, "Връзката със сървъра на базата данни прекъсна."},
    {isc_net_write_err, "Връзката със сървъра на базата данни прекъсна."},
    {isc_lost_db_connection, "Връзката със сървъра на базата данни прекъсна."},
    {isc_shutdown, "Базата данни е спряна за поддръжка. Опитайте по-късно."},
    {isc_att_shutdown, "Базата данни е спряна за поддръжка. Опитайте по-късно."},
    {isc_gbak_open_bkup_error, "Архивният файл не може да се отвори. Проверете папката и правата за нея."},
    {isc_gbak_disk_space_ex, "Няма място за архива. Освободете място на диска или изберете друга папка."},
    {isc_gbak_missing_bkup_desc, "Файлът не е архив на база данни."},
    {isc_gbak_db_exists, "Вече има база данни с това име. Изберете друго."},
    {isc_io_write_err, "Базата данни не може да се запише. Проверете свободното място на диска."},
    {isc_io_open_err,
     "Файлът на базата данни не може да се отвори. Проверете папката в локалните настройки."},
};

bool Holds(const ISC_STATUS* Vector, ISC_STATUS Code)
{
    while (*Vector != isc_arg_end) {
        if (*Vector == isc_arg_gds && Vector[1] == Code)
            return true;
        Vector += *Vector == isc_arg_cstring ? 3 : 2;
    }
    return false;
}

QString TextOf(Fb::IStatus* Status)
{
    char Buffer[4096];
    const unsigned Length = Fb::Master().getUtilInterface()->formatStatus(Buffer, sizeof Buffer, Status);
    const QByteArray Bytes(Buffer, static_cast<int>(Length));
    const QString Text = QString::fromUtf8(Bytes);
    return Text.contains(QChar::ReplacementCharacter) ? FromWin1251(Bytes) : Text;
}

} // namespace

void Fb::TStatus::checkException(TStatus* Status)
{
    if (!Status->dirty || !(Status->getState() & IStatus::STATE_ERRORS))
        return;
    const ISC_STATUS* Vector = Status->getErrors();
    const QString ServerText = TextOf(Status);
    QString Message = ServerText;
    for (const TAdvice& Advice : Advices)
        if (Holds(Vector, Advice.Code)) {
            Message = QString::fromUtf8(Advice.Sentence) + "\r\n\r\n" + ServerText;
            break;
        }
    const int Code = static_cast<int>(Vector[1]);
    const int SqlCode = isc_sqlcode(Vector);
    Status->clearException();
    throw EDatabaseError(Message, ServerText, Code, SqlCode);
}

static bool IsOneOf(int Code, std::initializer_list<ISC_STATUS> Codes)
{
    return std::find(Codes.begin(), Codes.end(), Code) != Codes.end();
}

bool EDatabaseError::IsConflict() const
{
    return IsOneOf(FCode, {isc_deadlock, isc_lock_conflict, isc_update_conflict, isc_lock_timeout});
}

bool EDatabaseError::IsConnectionLost() const
{
    return IsOneOf(FCode, {isc_network_error, isc_net_read_err, isc_net_write_err, isc_lost_db_connection,
                           isc_shutdown, isc_att_shutdown, isc_conn_lost});
}

Fb::IMaster& Fb::Master()
{
    static IMaster* const Instance = fb_get_master_interface();
    return *Instance;
}

Fb::IProvider& Fb::Provider()
{
    static IProvider* const Instance = Master().getDispatcher();
    return *Instance;
}

#include "Platform/db/DatabaseError.h"

#include "Platform/db/FirebirdApi.h"
#include "Platform/values/CodePages.h"

#include <QRegularExpression>

#include <algorithm>

namespace {

struct TAdvice {
    ISC_STATUS Code;
    const char* Sentence;
    bool SaysAll = false; // the server's own words are left out
};

constexpr char Conflict[] =
    "Друга работна станция променя същите данни. Нищо не е записано; опитайте отново.";

constexpr char NoServer[] =
    "Няма връзка със сървъра на базата данни. Проверете дали компютърът му работи и мрежата.";

constexpr char BrokenOff[] = "Връзката със сървъра на базата данни прекъсна. Опитайте отново.";

// The first of these codes that occurs in the server's answer gives the advice.
constexpr TAdvice Advices[] = {
    {isc_login,
     "Името или паролата за базата данни са грешни. Проверете ги в локалните настройки.\r\nАко са верни, задайте "
     "паролата на сървъра наново: той може още да я пази по стар начин.",
     true},
    {isc_wirecrypt_incompatible,
     "Сървърът на базата данни не шифрова връзката. Задайте WireCrypt = Required в неговия firebird.conf.",
     true},
    {isc_no_priv, "Потребителят на базата данни няма права в нея. Проверете го в локалните настройки."},
    {isc_bad_db_format, "Файлът не е база данни. Проверете папката в локалните настройки."},
    {isc_wrong_ods, "Базата данни е направена с друга версия на сървъра."},
    {isc_network_error, NoServer, true},
    {isc_connect_reject, NoServer, true}, // the server is starting or ending
    {isc_net_read_err, BrokenOff, true},
    {isc_net_write_err, BrokenOff, true},
    {isc_lost_db_connection, BrokenOff, true},
    {isc_conn_lost, BrokenOff, true},
    {isc_bad_db_handle, BrokenOff, true}, // what each call says after the first failure
    {isc_bad_trans_handle, BrokenOff, true},
    {isc_shutdown, "Базата данни е спряна за поддръжка. Опитайте по-късно.", true},
    {isc_att_shutdown, BrokenOff, true},
    {isc_gbak_missing_bkup_desc, "Файлът не е архив на база данни."},
    {isc_gbak_read_error, "Архивът е непълен. Изберете друг."},
    {isc_gbak_db_exists, "Вече има база данни с това име. Изберете друго."},
    {isc_already_opened,
     "Друга програма държи файла на базата данни само за себе си. Затворете я и опитайте отново.", true},
    {isc_io_write_err,
     "Базата данни не може да се запише. Проверете свободното място на диска на компютъра, на който е тя."},
    {isc_io_open_err,
     "Файлът на базата данни не може да се отвори. Проверете папката в локалните настройки."},
    {isc_deadlock, Conflict, true},
    {isc_lock_conflict, Conflict, true},
    {isc_lock_timeout, Conflict, true},
    {isc_update_conflict, Conflict, true},
    {isc_string_truncation, "Текстът е по-дълъг, отколкото може да се запише. Съкратете го."},
    {isc_transliteration_failed, "Текстът съдържа знак, който не може да се запише. Заменете го."},
    {isc_numeric_out_of_range, "Числото е твърде голямо. Проверете въведените количества и суми."},
    {isc_exception_integer_overflow, "Числото е твърде голямо. Проверете въведените количества и суми."},
    {isc_convert_error, "Въведен е текст там, където се очаква число или дата."},
    {isc_unique_key_violation, "Вече има запис със същия код или номер."},
    {isc_no_dup, "Вече има запис със същия код или номер."},
    {isc_foreign_key_references_present, "Записът се използва от други данни и не може да бъде изтрит."},
    {isc_foreign_key, "Записът сочи към данни, които вече са изтрити. Изберете ги наново."},
    {isc_not_valid, "Задължително поле е празно или има недопустима стойност."},
    {isc_check_constraint, "Количество или мярка излиза извън допустимото. Проверете наличността."},
};
constexpr TAdvice UnknownCause{
    0, "Базата данни отказа операцията. Ако това се повтаря, съобщете на поддръжката."};

const ISC_STATUS* NextItem(const ISC_STATUS* Item)
{
    return Item + (*Item == isc_arg_cstring ? 3 : 2);
}

// The server answers with a row of codes, each followed
// by its arguments. Null when this code isn't among them.
const ISC_STATUS* FindCode(const ISC_STATUS* Item, ISC_STATUS Code)
{
    for (; *Item != isc_arg_end; Item = NextItem(Item))
        if (*Item == isc_arg_gds && Item[1] == Code)
            return Item;
    return nullptr;
}

QString ArgumentOf(const ISC_STATUS* Code)
{
    const ISC_STATUS* Item = Code ? NextItem(Code) : nullptr;
    if (Item && *Item == isc_arg_number)
        return QString::number(Item[1]);
    return Item && (*Item == isc_arg_string || *Item == isc_arg_interpreted)
               ? FromWin1251(reinterpret_cast<const char*>(Item[1]))
               : QString();
}

QString MessageOf(const ISC_STATUS* Vector, const QString& ServerText)
{
    // An exception of our own procedures: its name, then its sentence.
    if (const ISC_STATUS* Raised = FindCode(Vector, isc_except))
        if (const ISC_STATUS* Name = FindCode(Raised, isc_random))
            if (const ISC_STATUS* Sentence = FindCode(NextItem(Name), isc_random))
                return ArgumentOf(Sentence);
    if (ServerText.startsWith("cannot update erased record")) // another transaction has; this has no code
        return "Друга работна станция току-що изтри тези данни. Нищо не е записано.";
    const auto Found =
        std::ranges::find_if(Advices, [&](const TAdvice& Each) { return FindCode(Vector, Each.Code); });
    const TAdvice& Advice = Found != std::end(Advices) ? *Found : UnknownCause;
    return Advice.SaysAll ? Advice.Sentence : Advice.Sentence + ("\r\n\r\n" + ServerText);
}

EDatabaseError::EFile FileOf(const ISC_STATUS* Vector)
{
    using enum EDatabaseError::EFile;
    if (const ISC_STATUS* Refused = FindCode(Vector, isc_io_open_err)) {
        const ISC_STATUS* Cause = NextItem(Refused);
        const bool IsMissing = (*Cause == isc_arg_unix && Cause[1] == 2) ||
                               (*Cause == isc_arg_win32 && (Cause[1] == 2 || Cause[1] == 3));
        static const QRegularExpression ToldByServer("No such file|cannot find the|не може да намери");
        return IsMissing || ArgumentOf(Refused).contains(ToldByServer) ? Missing : Whole;
    }
    const bool IsDamaged = FindCode(Vector, isc_bad_db_format) || FindCode(Vector, isc_db_corrupt) ||
                           FindCode(Vector, isc_bug_check) ||
                           ArgumentOf(FindCode(Vector, isc_io_error)) == "read"; // the file is cut short
    return IsDamaged ? Damaged : Whole;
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
    const EDatabaseError Error(
        MessageOf(Vector, ServerText), ServerText, static_cast<int>(Vector[1]), isc_sqlcode(Vector),
        ArgumentOf(FindCode(Vector, isc_concurrent_transaction)).toLongLong(), FileOf(Vector));
    Status->clearException();
    throw Error;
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
                           isc_shutdown, isc_att_shutdown, isc_conn_lost, isc_connect_reject,
                           isc_bad_db_handle, isc_bad_trans_handle});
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

bool EDatabaseError::IsLoginRefused() const
{
    return FCode == isc_login;
}

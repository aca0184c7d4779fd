#include "Src/counter/saving/AutoRecover.h"

#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Platform/files/Files.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/saving/SaleSaving.h"

#include <QDir>
#include <QtEndian>

namespace {

// A recovery file ends with this mark and the eight bytes of the sale's EntryKey.
const QByteArray EntryKeyMark = "ENTRY_KEY";

QStringList FilesInUse;
QHash<const TSaleDocument*, TAutoRecover*> Kept;

// Cuts the key off the content. A file may have none.
std::optional<qint64> TakeEntryKey(QByteArray& Content)
{
    const qsizetype At = Content.size() - EntryKeyMark.size() - qsizetype(sizeof(qint64));
    if (At < 0 || !Content.sliced(At).startsWith(EntryKeyMark))
        return {};
    const auto Key = qFromLittleEndian<qint64>(Content.constData() + At + EntryKeyMark.size());
    Content.truncate(At);
    return Key;
}

} // namespace

TAutoRecover::TAutoRecover(QString FileName, TSaleDocument& Sale, std::function<void(TDVWriter&)> Write)
    : FFileName(std::move(FileName)), FSale(Sale), FWrite(std::move(Write))
{
    FilesInUse.append(FFileName);
    if (N18Mode)
        return;
    FKept.emplace([this] { Save(); });
    Kept.insert(&Sale, this);
    FTimer.callOnTimeout([this] { Guarded([this] { SaveOrTellOnce(); }); });
    if (const int Seconds = AppOptions->SaleAutoSaveIntervalInSeconds(); Seconds > 0)
        FTimer.start(std::chrono::seconds(Seconds));
}

TAutoRecover::~TAutoRecover()
{
    FilesInUse.removeOne(FFileName);
    Kept.remove(&FSale);
    QFile::remove(FFileName);
}

void TAutoRecover::Stop()
{
    FTimer.stop();
    FKept.reset();
    Kept.remove(&FSale);
}

// Tells of a failure once a day: a full disk must not interrupt every sale.
void TAutoRecover::SaveOrTellOnce()
{
    static QDate ToldOn;
    try {
        Save();
    } catch (const EError& Failure) {
        if (std::exchange(ToldOn, N18Date()) != N18Date())
            throw EError("Продажбите не могат да се пазят за след прекъсване на тока.\n" + Failure.Message());
    }
}

void TAutoRecover::Save()
{
    const qint64_le Key(FSale.EntryKey);
    QFileInfo(FFileName).dir().mkpath(".");
    WriteFile(FFileName, [&](QIODevice& File) {
        TDVBinWriter Writer(&File);
        FWrite(Writer);
        Writer.Write(EntryKeyMark + QByteArray(reinterpret_cast<const char*>(&Key), sizeof Key));
    }, AccessOfDatabase());
}

void TAutoRecover::SaveNow(const TSaleDocument& Sale)
{
    if (TAutoRecover* Recovery = Kept.value(&Sale))
        Recovery->Save();
}

void TAutoRecover::Restore(const std::function<void(TDVReader&)>& Read)
{
    QByteArray Content = ReadFile(FFileName);
    const auto Key = TakeEntryKey(Content);
    QBuffer Stream(&Content);
    Stream.open(QIODevice::ReadOnly);
    TDVBinReader Reader(&Stream);
    try {
        Read(Reader);
    } catch (const EInvalidValue&) {
        throw EError("Файлът с прекъснатата продажба е повреден. Въведете продажбата отново.");
    }
    FSale.EntryKey = Key.value_or(FSale.EntryKey);
    FSale.IsCreatedNew = FSale.IsNew();
}

QString RecoveryFile(const QString& Name)
{
    return QDir(AppOptions->BackupFolder()).filePath(Name);
}

bool HasInterruptedSale(const QString& FileName)
{
    if (FilesInUse.contains(FileName) || !QFile::exists(FileName))
        return false;
    QByteArray Content = ReadFile(FileName);
    if (const auto Key = TakeEntryKey(Content); !Key || FindSaleByEntryKey(*Key) < 0)
        return true;
    DropInterruptedSale(FileName);
    return false;
}

void DropInterruptedSale(const QString& FileName)
{
    if (QFile File(FileName); File.exists() && !File.remove())
        throw EError(QString("Файлът „%1“ не може да бъде изтрит: %2").arg(FileName, File.errorString()));
}

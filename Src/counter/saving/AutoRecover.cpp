#include "Src/counter/saving/AutoRecover.h"

#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Platform/files/Files.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/settings/AppOptions.h"

#include <QDir>
#include <QtEndian>

namespace {

// A file ends with this mark and the four bytes of the ID.
const QByteArray ReservedIDMark = "SALE_ID";

QStringList FilesInUse;

// Cuts it off the content; -1 for a file that has none.
int TakeReservedID(QByteArray& Content)
{
    const qsizetype At = Content.size() - ReservedIDMark.size() - qsizetype(sizeof(qint32));
    if (At < 0 || !Content.sliced(At).startsWith(ReservedIDMark))
        return -1;
    const int ID = qFromLittleEndian<qint32>(Content.constData() + At + ReservedIDMark.size());
    Content.truncate(At);
    return ID;
}

// After a crash a protocol takes its goods back: to go on with its sale would take them a second time.
bool IsSaleOfProtocol(int SaleID)
{
    return QueryHasRows("SELECT 1 FROM INV_COR_TRANSFORM WHERE SALE_ID = :ID", {{"ID", SaleID}});
}

} // namespace

TAutoRecover::TAutoRecover(QString FileName, TSaleDocument& Sale, std::function<void(TDVWriter&)> Write)
    : FFileName(std::move(FileName)), FSale(Sale), FWrite(std::move(Write))
{
    FilesInUse.append(FFileName);
    FTimer.callOnTimeout([this] { Guarded([this] { Save(); }); });
    if (const int Seconds = AppOptions->SaleAutoSaveIntervalInSeconds(); Seconds > 0)
        FTimer.start(std::chrono::seconds(Seconds));
}

TAutoRecover::~TAutoRecover()
{
    FilesInUse.removeOne(FFileName);
    QFile::remove(FFileName);
}

void TAutoRecover::Save()
{
    const qint32_le ID(FSale.IsCreatedNew ? FSale.ReserveID() : -1);
    QFileInfo(FFileName).dir().mkpath(".");
    WriteFile(FFileName, [&](QIODevice& File) {
        TDVBinWriter Writer(&File);
        FWrite(Writer);
        Writer.Write(ReservedIDMark + QByteArray(reinterpret_cast<const char*>(&ID), sizeof ID));
    });
}

void TAutoRecover::Restore(const std::function<void(TDVReader&)>& Read)
{
    QByteArray Content = ReadFile(FFileName);
    const int ReservedID = TakeReservedID(Content);
    QBuffer Stream(&Content);
    Stream.open(QIODevice::ReadOnly);
    TDVBinReader Reader(&Stream);
    try {
        Read(Reader);
    } catch (const EInvalidValue&) {
        throw EError("Файлът с прекъснатата продажба е повреден. Въведете продажбата отново.");
    }
    FSale.SetReservedID(ReservedID);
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
    if (const int ID = TakeReservedID(Content); !SaleExists(ID) && !IsSaleOfProtocol(ID))
        return true;
    DropInterruptedSale(FileName);
    return false;
}

void DropInterruptedSale(const QString& FileName)
{
    if (QFile File(FileName); File.exists() && !File.remove())
        throw EError(QString("Файлът „%1“ не може да бъде изтрит: %2").arg(FileName, File.errorString()));
}

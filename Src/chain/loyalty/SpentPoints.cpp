#include "Src/chain/loyalty/SpentPoints.h"

#include "Platform/files/Files.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/counter/saving/AutoRecover.h"
#include "Src/counter/saving/SaleSaving.h"

#include <QDir>
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>

namespace {

QString NotesFile()
{
    return RecoveryFile("LoyaltyPoints.json");
}

// By card. A damaged file raises: who has paid is not guessed.
QJsonObject ReadNotes()
{
    if (!QFile::exists(NotesFile()))
        return {};
    const QJsonDocument Notes = QJsonDocument::fromJson(ReadFile(NotesFile()));
    if (!Notes.isObject())
        throw EError("Файлът с неприключени отстъпки от точки е повреден:\n" + NotesFile() +
                     "\nПроверете точките на клиента при администратора на програмата и изтрийте файла.");
    return Notes.object();
}

void WriteNotes(const QJsonObject& Notes)
{
    QFileInfo(NotesFile()).dir().mkpath(".");
    WriteFile(
        NotesFile(), [&](QIODevice& File) { WriteAll(File, QJsonDocument(Notes).toJson()); },
        ModeOfDatabase());
}

bool HasGotDiscount(qint64 EntryKey)
{
    const int SaleID = FindSaleByEntryKey(EntryKey);
    return SaleID >= 0 &&
           GetQueryValue("SELECT LOYALTY_DISCOUNT_SUM FROM LOYALTY_SALE WHERE ID = :ID", {{"ID", SaleID}})
                   .value<Currency>() > 0;
}

} // namespace

void NoteSpentPoints(const TSpentPoints& Spent)
{
    QJsonObject Notes = ReadNotes();
    Notes[Spent.Card] = QJsonObject{{"before", Spent.Before},
                                    {"given", Spent.Given},
                                    {"sum", Spent.Sum.ToString()},
                                    {"entry_key", QString::number(Spent.EntryKey)},
                                    {"event", Spent.EventID}};
    WriteNotes(Notes);
}

void ForgetSpentPoints(const QString& Card)
{
    QJsonObject Notes = ReadNotes();
    if (!Notes.contains(Card))
        return;
    Notes.remove(Card);
    WriteNotes(Notes);
}

std::optional<TSpentPoints> FindSpentPoints(const QString& Card, double OnCard)
{
    const QJsonObject Note = ReadNotes()[Card].toObject();
    if (Note.isEmpty())
        return {};
    const TSpentPoints Spent{Card,
                             Note["before"].toDouble(),
                             Note["given"].toDouble(),
                             Currency::FromString(Note["sum"].toString()),
                             Note["entry_key"].toString().toLongLong(),
                             Note["event"].toInt(-1)};
    const bool IsPaid = Spent.EventID >= 0 || std::abs(Spent.Before - OnCard - Spent.Given) < 0.005;
    if (IsPaid && !HasGotDiscount(Spent.EntryKey))
        return Spent;
    ForgetSpentPoints(Card);
    return {};
}

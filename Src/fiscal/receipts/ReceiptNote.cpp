#include "Src/fiscal/receipts/ReceiptNote.h"

#include "Library/messages/MessageForm.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/documents/Storno.h"
#include "Src/fiscal/windows/N18Messages.h"

#include <QKeyEvent>
#include <QSysInfo>

#include <map>

namespace {

// When this run of the program has last told that a document still lacks its receipt.
std::map<std::pair<TN18DocumentType, int>, QDate> ToldOn;

const QString OfDocument = "DOCUMENT_TYPE = :DOCUMENT_TYPE AND DOCUMENT_ID = :ID";

TParams DocumentKey(TN18DocumentType Type, int ID)
{
    return {{"DOCUMENT_TYPE", static_cast<int>(Type)}, {"ID", ID}};
}

// Names the computer, too: without Ordinance N-18 workstations
// have no numbers. With it, one computer may serve several.
QString ThisWorkstation()
{
    return QString("%1/%2").arg(QSysInfo::machineHostName().left(80)).arg(AppOptions->N18WorkStationID());
}

QList<TReceiptNote> LoadNotes(const QString& Condition, const TParams& Params)
{
    QList<TReceiptNote> Notes;
    for (const auto Rows = OpenQuery(
             "SELECT * FROM PENDING_RECEIPT WHERE IS_OWED IS DISTINCT FROM 'T' AND (" + Condition + ")",
             Params);
         !Rows->IsEof(); Rows->Next()) {
        const QVariant LastNo = Rows->Field("LAST_DOCUMENT_NO").Value();
        Notes += TReceiptNote{
            .DocumentType = static_cast<TN18DocumentType>(Rows->Field("DOCUMENT_TYPE").AsInteger()),
            .DocumentID = Rows->Field("DOCUMENT_ID").AsInteger(),
            .DeviceSerial = Rows->Field("DEVICE_SERIAL").AsString(),
            .BegunAt = Rows->Field("BEGUN_AT").AsDateTime(),
            .LastDocumentNo = LastNo.isNull() ? std::nullopt : std::optional(LastNo.toInt()),
            .FreesPrescriptionNo = IsTrue(Rows->Field("FREES_PRESCRIPTION_NO").AsString()),
            .IsOwn = Rows->Field("WORKSTATION").AsString() == ThisWorkstation(),
        };
    }
    return Notes;
}

bool IsMarkedPrinted(TN18DocumentType Type, int ID)
{
    return QueryHasRows(QString("SELECT ID FROM %1 WHERE ID = :ID AND IS_TICKET_PRINTED = 'T'")
                            .arg(Type == dtSale ? "SALE" : "N18_SALE_COR"),
                        {{"ID", ID}});
}

void RefuseBegunReceipt(const TParams& Key)
{
    if (!LoadNotes(OfDocument, Key).isEmpty())
        throw EError("Бонът към този документ се отпечатва на друго работно място.");
}

// Stores the device as well, which may be another one than the sale was begun on: a storno must name the
// receipt as that device knows it.
void MarkPrinted(const TReceiptNote& Note, int ReceiptNo)
{
    const TParams Document{{"ID", Note.DocumentID}};
    ExecSQL(QString(R"(UPDATE %1
                       SET FD_DOCUMENT_NO = :RECEIPT_NO, REGISTER_DATE = COALESCE(:BEGUN_AT, REGISTER_DATE),
                           FISCAL_DEVICE_ID = COALESCE((SELECT MAX(ID)
                                                        FROM N18_FISCAL_DEVICE
                                                        WHERE SERIAL_NUMBER = :SERIAL), FISCAL_DEVICE_ID)
                       WHERE ID = :ID)")
                .arg(N18Table(Note.DocumentType)),
            Document + TParams{{"RECEIPT_NO", ReceiptNo},
                               {"BEGUN_AT", Note.BegunAt},
                               {"SERIAL", Note.DeviceSerial.left(20)}});
    if (Note.DocumentType == dtSale) {
        ExecSQL("UPDATE SALE SET IS_TICKET_PRINTED = 'T' WHERE ID = :ID", Document);
        return;
    }
    ExecSQL("UPDATE N18_SALE_COR SET IS_TICKET_PRINTED = 'T' WHERE ID = :ID", Document);
    MarkN18SaleStorned(GetQueryValue("SELECT SALE_ID FROM SALE_COR WHERE ID = :ID", Document).toInt(),
                       Note.FreesPrescriptionNo);
}

// "продажба № 512 от 26.12.2026 10:15 (УНП ...)", or "рецепта № 324 ..." for a prescription of the fund;
// empty for a sale that is gone.
QString DescribedSale(int ID)
{
    const QVariantList Row = GetQueryValue(R"(SELECT D.DOCUMENT_NO, D.SALE_DATE, N.UNP, P.PRESCRIPTION_NO
                                              FROM SALE D
                                              LEFT JOIN N18_SALE N ON N.ID = D.ID
                                              LEFT JOIN PRESCRIPTION P ON P.ID = D.ID
                                              WHERE D.ID = :ID)",
                                           {{"ID", ID}})
                                 .toList();
    if (Row.isEmpty())
        return {};
    const bool IsOfFund = !Row[3].isNull();
    return QString("%1 № %2 от %3%4")
        .arg(IsOfFund ? "рецепта" : "продажба", Row[IsOfFund ? 3 : 0].toString(),
             Row[1].toDateTime().toString("dd.MM.yyyy hh:mm"),
             Row[2].toString().isEmpty() ? QString() : " (УНП " + Row[2].toString() + ")");
}

// Describes the document of a note, which may also be
// "сторно № 5 от 27.12.2026 09:00 към продажба № 512 ...".
QString Described(const TReceiptNote& Note)
{
    if (Note.DocumentType == dtSale)
        return DescribedSale(Note.DocumentID);
    const QVariantList Row =
        GetQueryValue("SELECT DOCUMENT_NO, DOCUMENT_DATE, SALE_ID FROM SALE_COR WHERE ID = :ID",
                      {{"ID", Note.DocumentID}})
            .toList();
    return Row.isEmpty() ? QString()
                         : QString("сторно № %1 от %2 към %3")
                               .arg(Row[0].toString(), Row[1].toDateTime().toString("dd.MM.yyyy hh:mm"),
                                    DescribedSale(Row[2].toInt()));
}

// This question comes where the cashier expects a new sale and may be scanning already: neither a letter nor
// Enter may answer it.
class TLostReceiptQuestion : public TOrvelMessageForm {
public:
    explicit TLostReceiptQuestion(const QString& Document)
        : TOrvelMessageForm("Прекъснат фискален бон",
                            "Отпечатването на фискалния бон към " + Document +
                                " е било прекъснато.\r\nПогледнете лентата или електронния дневник на "
                                "устройството.\r\n\r\nИзлезе ли този бон докрай?",
                            mtWarning)
    {
        AddButton("Cancel", "Ще &проверя", mrCancel);
        AddButton("Yes", "&Да, излезе", mrYes);
        AddButton("No", "&Не излезе", mrNo);
    }

private:
    bool KeyPreview(QKeyEvent& Key) override
    {
        return !(Key.modifiers() & Qt::AltModifier) && Key.text().size() == 1 && Key.text()[0].isLetter();
    }
};

void TellWhatIsOwed(TN18DocumentType Type, const QString& Documents)
{
    const bool IsStorno = Type == dtSaleCor;
    const QString WhatToDo =
        IsStorno ? ", щракнете върху нея с десния бутон, изберете \"Сторно документи към продажбата\" и "
                   "потвърдете сторното."
                 : " и отпечатайте бона с F3. Ако стоките не са взети, анулирайте я там с Ctrl+Shift+X.";
    ShowN18Message(QString("Не е издаден %1 бон за:\r\n").arg(IsStorno ? "сторно" : "фискален") + Documents +
                   "\r\n\r\nЗаписано е, не го въвеждайте отново. Намерете продажбата по датата ѝ в "
                   "\"Директни продажби\" или \"Рецепти НЗОК\"" +
                   WhatToDo + " Ако не я виждате там, кажете на управителя.");
}

void AskCashier(const TReceiptNote& Note, int ReceiptNo = 0)
{
    const QString Document = Described(Note);
    if (Document.isEmpty())
        return Note.Drop();
    if (IsMarkedPrinted(Note.DocumentType, Note.DocumentID))
        return Note.StorePrinted(ReceiptNo);
    const int Answer = TLostReceiptQuestion(Document).ShowModal();
    if (Answer == mrYes)
        Note.StorePrinted(ReceiptNo);
    else if (Answer == mrNo)
        Note.CountAsOwed();
    else
        throw EAbort();
}

void SettleByDevice(const TReceiptNote& Note, ELeftReceipt Left)
{
    if (Left == ELeftReceipt::Annulled)
        return Note.CountAsOwed();
    const std::optional<int> LastNo = FPTryGetLastDocumentNo();
    if (Left == ELeftReceipt::PaidAndClosed)
        return Note.StorePrinted(LastNo.value_or(0));
    const bool IsComparable = LastNo && Note.LastDocumentNo;
    if (IsComparable && *LastNo == *Note.LastDocumentNo)
        return Note.CountAsOwed();
    AskCashier(Note, IsComparable && *LastNo == *Note.LastDocumentNo + 1 ? *LastNo : 0);
}

// Whether the note's device is connected now. The workstation that began the receipt must reach it, or this
// raises: the receipt may still be open there.
bool ReachesDeviceOf(const TReceiptNote& Note)
{
    if (Note.DeviceSerial.isEmpty() || !AppOptions->N18FiscalDeviceConnected())
        return false;
    try {
        const TN18Progress Progress("Свързване с фискалното устройство...");
        ConnectN18Device();
    } catch (const EFiscalDevice&) {
        if (Note.IsOwn)
            throw;
    }
    return FDComSettings().FPSerialNumber == Note.DeviceSerial;
}

} // namespace

bool TReceiptNote::Write() const
{
    bool IsDue = true;
    if (DocumentID < 0)
        return IsDue;
    ChangeDatabase({lkSales}, [&] {
        const TParams Key = DocumentKey(DocumentType, DocumentID);
        RefuseBegunReceipt(Key);
        ForgetOwedReceipt(DocumentID, DocumentType);
        IsDue = !IsMarkedPrinted(DocumentType, DocumentID);
        if (IsDue)
            ExecSQL(
                R"(INSERT INTO PENDING_RECEIPT (DOCUMENT_TYPE, DOCUMENT_ID, WORKSTATION, DEVICE_SERIAL, BEGUN_AT,
                       LAST_DOCUMENT_NO, FREES_PRESCRIPTION_NO)
                   VALUES (:DOCUMENT_TYPE, :ID, :WORKSTATION, :SERIAL, :BEGUN_AT, :LAST_NO, :FREES))",
                Key + TParams{{"WORKSTATION", ThisWorkstation()},
                              {"BEGUN_AT", BegunAt},
                              {"SERIAL", DeviceSerial.left(20)},
                              {"LAST_NO", LastDocumentNo ? QVariant(*LastDocumentNo) : QVariant()},
                              {"FREES", FreesPrescriptionNo ? "T" : "F"}});
    });
    return IsDue;
}

void TReceiptNote::StorePrinted(int ReceiptNo) const
{
    if (DocumentID < 0)
        return;
    ChangeDatabase({lkSales}, [&] {
        const bool IsNews = !IsMarkedPrinted(DocumentType, DocumentID);
        MarkPrinted(*this, ReceiptNo);
        Drop();
        if (IsNews && DocumentType == dtSaleCor)
            NoteOwedReceipt(DocumentID, DocumentType);
    });
}

void TReceiptNote::StorePrintedWithoutNumber() const
{
    if (DocumentID >= 0)
        ChangeDatabase({lkSales}, [&] { MarkPrinted(*this, 0); });
}

void TReceiptNote::Drop() const
{
    ChangeDatabase({}, [&] {
        ExecSQL("DELETE FROM PENDING_RECEIPT WHERE " + OfDocument, DocumentKey(DocumentType, DocumentID));
    });
}

void TReceiptNote::CountAsOwed() const
{
    ChangeDatabase({}, [&] {
        Drop();
        if (N18Mode && DocumentID >= 0)
            NoteOwedReceipt(DocumentID, DocumentType);
    });
}

void NoteOwedReceipt(int DocumentID, TN18DocumentType Type)
{
    RefuseBegunReceipt(DocumentKey(Type, DocumentID));
    ToldOn.erase({Type, DocumentID});
    ExecSQL(R"(UPDATE OR INSERT INTO PENDING_RECEIPT (DOCUMENT_TYPE, DOCUMENT_ID, WORKSTATION, IS_OWED)
               VALUES (:DOCUMENT_TYPE, :ID, :WORKSTATION, 'T'))",
            DocumentKey(Type, DocumentID) + TParams{{"WORKSTATION", ThisWorkstation()}});
}

void ForgetOwedReceipt(int DocumentID, TN18DocumentType Type)
{
    ExecSQL("DELETE FROM PENDING_RECEIPT WHERE IS_OWED = 'T' AND " + OfDocument,
            DocumentKey(Type, DocumentID));
}

void TellOwedReceipts()
{
    for (const TN18DocumentType Type : {dtSale, dtSaleCor}) {
        QStringList Documents;
        QList<int> Settled, UntoldStornos;
        for (const auto Rows = OpenQuery(R"(SELECT DOCUMENT_ID
                                            FROM PENDING_RECEIPT
                                            WHERE IS_OWED = 'T' AND WORKSTATION = :WORKSTATION
                                              AND DOCUMENT_TYPE = :DOCUMENT_TYPE)",
                                         {{"WORKSTATION", ThisWorkstation()}, {"DOCUMENT_TYPE", int(Type)}});
             !Rows->IsEof(); Rows->Next()) {
            const int ID = Rows->Field("DOCUMENT_ID").AsInteger();
            const QString Document = Described({.DocumentType = Type, .DocumentID = ID});
            const bool IsPrinted = IsMarkedPrinted(Type, ID);
            if (Document.isEmpty() || (IsPrinted && Type == dtSale))
                Settled << ID;
            else if (IsPrinted)
                UntoldStornos << ID;
            else if (std::exchange(ToldOn[{Type, ID}], N18Date()) != N18Date())
                Documents << Document;
        }
        if (!Documents.isEmpty())
            TellWhatIsOwed(Type, Documents.join("\r\n"));
        if (!Settled.isEmpty())
            ChangeDatabase({}, [&] {
                for (const int ID : Settled)
                    ForgetOwedReceipt(ID, Type);
            });
        for (const int ID : std::as_const(UntoldStornos))
            if (TellOfStorno)
                Guarded([ID] { TellOfStorno(ID); });
    }
}

void ResolvePendingFiscalReceipt()
{
    const QString Serial = FDComSettings().FPSerialNumber;
    const QList<TReceiptNote> Notes =
        LoadNotes("DEVICE_SERIAL = :SERIAL OR WORKSTATION = :WORKSTATION",
                  {{"SERIAL", Serial.left(20)}, {"WORKSTATION", ThisWorkstation()}});
    const ELeftReceipt Left = FPCloseOpenTransaction();
    QString Closed;
    for (const TReceiptNote& Note : Notes) {
        if (Note.DeviceSerial == Serial) {
            SettleByDevice(Note, Left);
            Closed = " към " + Described(Note);
        }
    }
    if (Left == ELeftReceipt::PaidAndClosed)
        ShowN18Message("Във фискалното устройство беше останал отворен бон" + Closed +
                       ".\r\nПлащането му беше започнало, затова сега е приключен.");
    for (const TReceiptNote& Note : Notes)
        if (Note.DeviceSerial != Serial)
            AskCashier(Note);
}

void ResolveOwnReceiptNotes()
{
    for (const TReceiptNote& Note :
         LoadNotes("WORKSTATION = :WORKSTATION", {{"WORKSTATION", ThisWorkstation()}}))
        AskCashier(Note);
}

EReceipt SettleReceipt(int DocumentID, TN18DocumentType Type)
{
    if (IsMarkedPrinted(Type, DocumentID))
        return EReceipt::Printed;
    for (const TReceiptNote& Note : LoadNotes(OfDocument, DocumentKey(Type, DocumentID))) {
        const auto Settle = [&] { ReachesDeviceOf(Note) ? ResolvePendingFiscalReceipt() : AskCashier(Note); };
        if (!ShowingN18Errors(Settle, "Не е известно дали фискалният бон е отпечатан."))
            return EReceipt::Unknown;
    }
    // Asks again even without a note: another workstation may just have stored the mark and deleted its note.
    return IsMarkedPrinted(Type, DocumentID) ? EReceipt::Printed : EReceipt::NotPrinted;
}
